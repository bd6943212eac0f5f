/*
 * Turns tab-separated text into rows that can be looked up by id or by cell values. A Table keeps
 * the cells; a Row holds just a pointer to it and an index, and goes back to the table on each
 * read. A Table must therefore outlive its Rows and stay where it is while they are in use. The
 * faults that it recognises don't stop the parsing: they are noted with their line.
 */
#pragma once

#include <charconv>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <initializer_list>
#include <iterator>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <system_error>
#include <utility>
#include <vector>

// Tables as they are written: a row a line, its cells parted by tabs. The first line names the columns, the first
// column is the row's id.
namespace rules {

inline std::string ReadFile(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("can't read " + file.string());
  return {std::istreambuf_iterator<char>(in), {}};
}

// There is one part more than there are separators, so "a||b" split at '|' gives "a", "" and "b",
// and an empty text gives one empty part. The default parts are views into the text, which must
// live as long as they do.
template <class Part = std::string_view>
std::vector<Part> Split(std::string_view text, char separator) {
  std::vector<Part> parts;
  for (;;) {
    const std::size_t end = text.find(separator);
    parts.emplace_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
  }
}

// The whole text must be a number, with blanks around it allowed; anything else is 0.
template <class T>
T ToNumber(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const std::size_t first = text.find_first_not_of(kBlanks);
  if (first == text.npos) return 0;
  text = text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
  // from_chars takes a minus but no plus, so a plus is cut off first. In "+-5" it stays, which
  // makes the whole text invalid and the result 0.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The test of the end turns "12a" into 0 instead of 12. A float cell such as "inf" or "nan"
  // parses without error, hence the test for a finite value.
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(value) ? value : 0;
}
inline int ToInt(std::string_view text) { return ToNumber<int>(text); }
inline float ToFloat(std::string_view text) { return ToNumber<float>(text); }

class Table;

// A missing row or column reads as "" and 0.
class Row {
 public:
  Row() = default;
  Row(const Table* table, std::size_t index) : table_(table), index_(index) {}

  explicit operator bool() const { return table_ != nullptr; }
  const std::string& Id() const;
  const std::string& Text(std::string_view column) const;
  int Int(std::string_view column) const { return ToInt(Text(column)); }
  float Float(std::string_view column) const { return ToFloat(Text(column)); }
  const std::vector<std::string>& Cells() const;  // one for each column; only of a row that is there
  std::string Where() const;                      // "file:line"

 private:
  const Table* table_ = nullptr;
  std::size_t index_ = 0;
};

class Table {
 public:
  using Cells = std::vector<std::string>;

  Table() = default;
  explicit Table(std::string_view text, std::string file = {}) : file_(std::move(file)) {
    // A missing last line break hints at a text that was cut off. It is only noted; the rows are
    // still read.
    if (!text.ends_with('\n')) Mistake(1, "ends in the middle of a row");
    // Left in, the UTF-8 byte order mark would become part of the first column's name.
    if (text.starts_with("\xef\xbb\xbf")) text.remove_prefix(3);
    int number = 0;
    for (std::string_view line : Split(text, '\n')) {
      ++number;
      if (line.ends_with('\r')) line.remove_suffix(1);
      if (line.empty()) continue;
      Add(Split<std::string>(line, '\t'), number);
    }
  }

  const Cells& Columns() const { return columns_; }
  Row Get(std::string_view id) const {  // the first of that id
    const auto found = ids_.find(id);
    return found == ids_.end() ? Row() : Row(this, found->second);
  }
  Row Get(int id) const { return Get(std::to_string(id)); }
  // The first that has all these cells.
  Row Find(std::initializer_list<std::pair<std::string_view, std::string_view>> cells) const {
    for (const Row& row : Rows()) {
      bool all = true;
      for (const auto& [column, value] : cells) all = all && row.Text(column) == value;
      if (all) return row;
    }
    return {};
  }
  std::vector<Row> Rows() const {  // in the order of the file
    std::vector<Row> rows;
    for (std::size_t i = 0; i < rows_.size(); ++i) rows.emplace_back(this, i);
    return rows;
  }
  const std::string& File() const { return file_; }
  const std::vector<std::string>& Mistakes() const { return mistakes_; }  // "file:line: reason"

 private:
  friend class Row;
  struct Line {
    Cells cells;
    int number;
  };

  void Mistake(int line, const std::string& reason) {
    mistakes_.push_back(file_ + ":" + std::to_string(line) + ": " + reason);
  }

  void Add(Cells cells, int number) {
    if (columns_.empty()) {
      // emplace keeps the first of two equal names, so Text reads the left one.
      for (std::size_t i = 0; i < cells.size(); ++i)
        if (!places_.emplace(cells[i], i).second) Mistake(number, "column \"" + cells[i] + "\" twice");
      columns_ = std::move(cells);
      return;
    }
    if (cells.size() > columns_.size())
      Mistake(number, std::to_string(cells.size()) + " cells for " + std::to_string(columns_.size()) + " columns");
    // rows_.size() is the index that the row is about to get. A repeated id keeps pointing at its
    // first row; the later one is still stored, and Rows and Find reach it.
    if (!ids_.emplace(cells[0], rows_.size()).second) Mistake(number, "id \"" + cells[0] + "\" twice");
    // Short rows are filled up with "" and long ones cut, so that each place in places_ is a valid
    // index in every row.
    cells.resize(columns_.size());
    rows_.push_back({std::move(cells), number});
  }

  std::string file_;
  Cells columns_;
  std::map<std::string, std::size_t, std::less<>> places_, ids_;
  std::vector<Line> rows_;
  std::vector<std::string> mistakes_;
};

// Id and Text return references, so the empty answer has to be an object that outlasts the call.
inline const std::string kNoText;

inline const std::string& Row::Id() const { return table_ ? table_->rows_[index_].cells[0] : kNoText; }

inline const std::string& Row::Text(std::string_view column) const {
  if (!table_) return kNoText;
  const auto place = table_->places_.find(column);
  return place == table_->places_.end() ? kNoText : table_->rows_[index_].cells[place->second];
}

inline const std::vector<std::string>& Row::Cells() const { return table_->rows_.at(index_).cells; }

inline std::string Row::Where() const {
  return table_ ? table_->file_ + ":" + std::to_string(table_->rows_[index_].number) : "";
}

}  // namespace rules

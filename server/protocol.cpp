/*
 * Cuts request lines into fields and puts answer lines together. A Request splits its line at each
 * carriage return and keeps copies, which Text and Int read without going beyond the end. On the
 * way out the Field functions turn values into text free of blanks and separators, and Line joins
 * them. Line checks nothing itself, so text from outside has to pass through Field first.
 */
#include "server/protocol.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace server {
namespace {

// Runs while compiling, with the message list expanded to its ids alone. Each id finds itself
// once, so a count above 1 means a twin.
constexpr bool AllDiffer() {
#define ID_OF(name, id, traits) std::string_view(id),
  const std::string_view ids[] = {SOCKET_MESSAGES(ID_OF)};
#undef ID_OF
  for (const std::string_view& one : ids)
    if (std::count(std::begin(ids), std::end(ids), one) > 1) return false;
  return true;
}
static_assert(AllDiffer(), "two messages in src/rules/protocol.h have the same id");

// The whole text must be the number: "12" gives 12, while "12a", "+12", "" and a number too big
// for T give nothing.
template <class T>
std::optional<T> Parse(std::string_view text) {
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// Needs exactly four hexadecimal digits: "00ff" gives 255, "0ff" gives -1.
int EchoOf(std::string_view id) {
  int number = 0;
  const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number, 16);
  return id.size() == 4 && error == std::errc() && end == id.data() + id.size() && number >= 0 ? number : -1;
}

}  // namespace

Request::Request(std::string_view line) {
  for (std::string_view field : Split(line, '\r')) fields_.emplace_back(field);
  echo_ = EchoOf(fields_[0]);
}

const std::string& Request::Text(std::size_t field) const {
  // Text returns a reference, so the empty answer has to outlive the call.
  static const std::string kNone;
  return field < fields_.size() ? fields_[field] : kNone;
}

std::optional<int> Request::Int(std::size_t field) const { return Parse<int>(Text(field)); }

std::string Request::Line() const {
  std::string line;
  for (const std::string& field : fields_) line += (line.empty() ? "" : "\r") + field;
  return line;
}

void Request::Become(std::string_view id, std::vector<std::size_t> without) {
  fields_[0] = id;
  // Highest position first, so that an erasure doesn't move those still to go: for 1 and 3,
  // erasing 1 first would make 3 mean the old field 4. `echo_` stays, so answers still name the id
  // that the client sent.
  std::sort(without.rbegin(), without.rend());
  for (std::size_t field : without)
    if (field < fields_.size()) fields_.erase(fields_.begin() + static_cast<std::ptrdiff_t>(field));
}

std::string Field(std::string_view text) {
  std::string field(text);
  for (char& c : field)
    if (c == ' ' || c == '\r' || c == '\n') c = '_';
  return field;
}

std::string Field(const char* text) { return Field(std::string_view(text)); }
std::string Field(const std::string& text) { return Field(std::string_view(text)); }

std::string Field(const Json& json) {
  const std::string text = json.dump(-1, ' ', false, Json::error_handler_t::replace);
  std::string field;
  field.reserve(text.size());
  for (char c : text) {
    if (c == ' ')
      field += "\\u0020";
    else
      field += c;
  }
  return field;
}

std::string Field(int number) { return std::to_string(number); }
std::string Field(long number) { return std::to_string(number); }

std::string Field(double number) {
  if (!std::isfinite(number)) return "0";
  std::string text = fmt::format("{:.2f}", number);
  // 12.50 becomes "12.5", and 3.00 becomes "3." and then "3". The point stops the erasing, so
  // 100.00 keeps its zeros. -0.001 ends as "-0" and is sent as "0".
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text == "-0" ? "0" : text;
}

std::string Line(std::string_view id, const std::vector<std::string>& fields) {
  std::string line(id);
  line += '\r';
  // Each field ends with a separator, the last one too, so the line closes with \r\r\n.
  for (const std::string& field : fields) (line += field) += '\r';
  return line += "\r\n";
}

}  // namespace server

#pragma once

#include <string>
#include <string_view>
#include <vector>

// Cuts the server's byte stream into lines, wherever the reads end. On the wire every field, the last one too, has a
// separator behind it and the line ends with CR LF; the line handed on has neither.
class LineCutter {
 public:
  static constexpr size_t LongestLine = 16 << 20;  // bytes; the login of a great resort has a hundredth of that

  std::vector<std::string> Feed(std::string_view bytes);       // the lines that these bytes complete
  bool TooLong() const { return rest_.size() > LongestLine; }  // a line that seems to have no end

 private:
  std::string rest_;     // the line not yet finished
  size_t searched_ = 0;  // no line end begins before this place
};

// The text with U+FFFD in the place of every byte that makes no UTF-8.
std::string ValidUtf8(std::string_view bytes);

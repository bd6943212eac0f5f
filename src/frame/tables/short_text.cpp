/*
 * Shortens reward amounts and fills numbered gaps in texts.
 */
#include "frame/tables/short_text.h"

std::string ShortNumber(int value) {
  std::string text = std::to_string(value);
  if (value < 10000) return text;
  // 12345 gives the rest 34 and becomes 12.34k; 12300 gives 30, which loses its zero: 12.3k.
  std::string rest = text.substr(text.size() - 3, 2);
  while (rest.ends_with('0')) rest.pop_back();
  text.resize(text.size() - 3);
  for (int at = static_cast<int>(text.size()) - 3; at > 0; at -= 3) text.insert(at, 1, '.');
  return text + (rest.empty() ? "" : "." + rest) + "k";
}

std::string FillIn(std::string text, std::initializer_list<std::string> values) {
  for (size_t at = text.find('{'); at != text.npos && at + 2 < text.size(); at = text.find('{', at)) {
    // A character below 0 wraps to a huge number, so the range check refuses it too.
    const size_t number = text[at + 1] - '0';
    if (number >= values.size() || text[at + 2] != '}') {
      ++at;
      continue;
    }
    const std::string& value = values.begin()[number];
    text.replace(at, 3, value);
    at += value.size();  // what a value holds is no gap
  }
  return text;
}

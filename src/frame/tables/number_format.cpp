/*
 * Writes numbers as text by a pattern of zeros, hashes and a comma. The double version does the
 * work on a whole number: it scales by the count of decimals, rounds, then cuts the digit string
 * in two. The float version and both money texts end there, while the one without a pattern goes
 * to fmt directly.
 */
#include "frame/tables/number_format.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

std::string FormatNumber(std::string_view pattern, double value) {
  const size_t point = std::min(pattern.find('.'), pattern.size());
  const std::string_view whole = pattern.substr(0, point), fraction = pattern.substr(point);
  const long decimals = std::ranges::count_if(fraction, [](char c) { return c == '0' || c == '#'; });
  // fraction starts with the point, so the place of its last 0 is also the count of decimals up to
  // it: ".0#" gives 1.
  const long least_decimals = fraction.find_last_of('0') == fraction.npos ? 0 : fraction.find_last_of('0');
  const size_t first_zero = whole.find('0');
  const long least_digits = first_zero == whole.npos ? 0 : std::ranges::count(whole.substr(first_zero), '0');

  // Rounds the next larger number, as the multiplication may end just below a half. From 1e15 on there are no halves.
  const double scaled = std::abs(value) * std::pow(10, decimals);
  const double rounded = scaled < 1e15 ? std::round(std::nextafter(scaled, HUGE_VAL)) : scaled;
  std::string digits = fmt::format("{:.0f}", rounded);
  // 0.05 by "0.##" has the digits 5, padded to 005, so that the cut below leaves 0 and 05.
  if (static_cast<long>(digits.size()) < decimals + least_digits)
    digits.insert(0, decimals + least_digits - digits.size(), '0');

  std::string text = digits.substr(0, digits.size() - decimals), rest = digits.substr(text.size());
  if (least_digits == 0 && text == "0") text.clear();
  while (static_cast<long>(rest.size()) > least_decimals && rest.ends_with('0')) rest.pop_back();
  if (whole.find(',') != whole.npos)
    for (long at = static_cast<long>(text.size()) - 3; at > 0; at -= 3) text.insert(at, 1, ',');
  if (!rest.empty()) text += "." + rest;
  return value < 0 && rounded != 0 ? "-" + text : text;
}

std::string FormatNumber(std::string_view pattern, float value) {
  double as_written = 0;  // 0.1f means 0.1, not the 0.100000001490116 that it holds
  // 0.35f holds a little less than 0.35 and would become 0.3 by "0.#"; read back from its shortest
  // text it gives 0.4.
  const std::string text = fmt::format("{}", value);
  std::from_chars(text.data(), text.data() + text.size(), as_written);
  return FormatNumber(pattern, as_written);
}

std::string FormatNumber(float value) {
  // From 1e7 on, seven significant digits would switch to an exponent, so larger numbers are
  // written whole.
  return std::abs(value) < 1e7f ? fmt::format("{:.7G}", value) : fmt::format("{:.0f}", value);
}

std::string Sum(double value) { return FormatNumber("#,0.##", value); }

std::string CashText(float value, bool a_day) {
  if (value < 10) return FormatNumber("0.#", value);
  return FormatNumber(a_day && value >= 1000 ? "0,0" : "0,0.##", value);
}

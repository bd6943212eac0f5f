/*
 * Turns carriage returns into blanks, so that one split cuts the line; numbers are converted from
 * the text at each call.
 */
#include "net/reply.h"

#include <algorithm>

#include "frame/tables/extension_string.h"

Reply::Reply(std::string_view line) {
  std::string text(line);
  std::ranges::replace(text, '\r', ' ');
  fields_ = ToStrArray2(text, ' ');
}

const std::string& Reply::Text(int field) const {
  // Static, so that the returned reference outlives the call; field must be 0 or more.
  static const std::string kNone;
  return field < Count() ? fields_[field] : kNone;
}

int Reply::Int(int field) const { return ToInt(Text(field)); }
int64_t Reply::Long(int field) const { return ToLong(Text(field)); }
float Reply::Real(int field) const { return ToFloat(Text(field)); }

void Reply::SetText(int field, std::string text) {
  if (field < Count()) fields_[field] = std::move(text);
}

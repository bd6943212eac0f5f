/*
 * Collects outgoing fields in one string that GetString closes into a line, and reads incoming
 * fields from `strList` in order.
 */
#include "spare/message.h"

#include "frame/tables/extension_string.h"

namespace TestStub::Common {

void Message::Write(std::string_view text) {
  all_string_ += text;
  all_string_ += msgSplietChar;
}

const std::string& Message::GetString() {
  // Type 26 with the fields "a" and "b" gives "1a\ra\rb\r\r\n"; `sent_` keeps a second call from
  // adding the id again.
  if (!sent_) all_string_ = fmt::format("{:x}{}{}\r\n", Type, msgSplietChar, all_string_);
  sent_ = true;
  return all_string_;
}

const std::vector<uint8_t>& Message::GetByte() {
  if (all_bytes_.empty()) all_bytes_.assign(GetString().begin(), GetString().end());
  return all_bytes_;
}

const std::string& Message::ReadString() {
  // Throws before Position moves, so a failed read leaves the cursor in place.
  const std::string& text = strList.at(Position);
  ++Position;
  return text;
}

uint8_t Message::ReadByte() { return static_cast<uint8_t>(ToInt(ReadString())); }
int16_t Message::ReadShort() { return static_cast<int16_t>(ToInt(ReadString())); }
int Message::ReadInt() { return ToInt(ReadString()); }
float Message::ReadFloat() { return ToFloat(ReadString()); }

}  // namespace TestStub::Common

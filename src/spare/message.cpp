#include "spare/message.h"

#include "frame/tables/extension_string.h"

namespace TestStub::Common {

void Message::Write(std::string_view text) {
  allString += text;
  allString += msgSplietChar;
}

const std::string& Message::GetString() {
  if (!bSend) allString = fmt::format("{:x}{}{}\r\n", Type, msgSplietChar, allString);
  bSend = true;
  return allString;
}

const std::vector<uint8_t>& Message::GetByte() {
  if (allBytes.empty()) allBytes.assign(GetString().begin(), GetString().end());
  return allBytes;
}

const std::string& Message::ReadString() {
  const std::string& text = strList.at(Position);
  ++Position;
  return text;
}

uint8_t Message::ReadByte() { return static_cast<uint8_t>(ToInt(ReadString())); }
int16_t Message::ReadShort() { return static_cast<int16_t>(ToInt(ReadString())); }
int Message::ReadInt() { return ToInt(ReadString()); }
float Message::ReadFloat() { return ToFloat(ReadString()); }

}  // namespace TestStub::Common

#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace TestStub::Common {

// Builds one line in the server's own form: id, then every field with a separator behind it.
class Message {
 public:
  static constexpr const char* msgSplietChar = "\r";

  explicit Message(uint16_t type) : Type(type) {}

  void Write(std::string_view text);
  template <class T>
  requires std::is_arithmetic_v<T>
  void Write(T value) {
    Write(std::string_view(fmt::to_string(+value)));  // a boolean is 1 or 0, a byte a number
  }
  const std::string& GetString();  // ends the line; what is written afterwards is lost
  const std::vector<uint8_t>& GetByte();

  bool ReadBool() { return ReadString() != "0"; }
  uint8_t ReadByte();
  int16_t ReadShort();
  int ReadInt();
  float ReadFloat();
  const std::string& ReadString();  // the next of strList; throws std::out_of_range after the last

  uint16_t Type;
  int Position = 0;
  std::vector<std::string> strList;

 private:
  std::string all_string_;
  bool sent_ = false;
  std::vector<uint8_t> all_bytes_;
};

}  // namespace TestStub::Common

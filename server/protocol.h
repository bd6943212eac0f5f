#pragma once

#include <cstddef>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "rules/protocol.h"
#include "rules/table.h"

namespace server {

using Json = nlohmann::ordered_json;
using rules::Split;
using rules::ToFloat;
using rules::ToInt;
using Id = SocketMessage;

// One request line, cut at its separators. Field 0 is the request's id, as the protocol has it.
class Request {
 public:
  explicit Request(std::string_view line);

  const std::string& Id() const { return fields_[0]; }
  bool IsLogin() const { return Id() == SocketMessage::Net_login || Id() == SocketMessage::Net_loginByToken; }
  int Echo() const { return echo_; }                 // the id as a number, which every answer names; -1 = no id at all
  const std::string& Text(std::size_t field) const;  // "" beyond the end
  std::optional<int> Int(std::size_t field) const;   // nothing unless the field is a plain decimal number
  std::string Line() const;                          // as it came, without the line's end
  void Become(std::string_view id, std::vector<std::size_t> without);  // another id, fewer fields, the same echo

 private:
  std::vector<std::string> fields_;
  int echo_ = -1;
};

// A field of an answer: no blank and no separator may stand in it.
std::string Field(std::string_view text);
std::string Field(const char* text);
std::string Field(const std::string& text);
std::string Field(const Json& json);  // compact, blanks written as \u0020
std::string Field(int number);
std::string Field(long number);
std::string Field(double number);  // no exponent, at most two decimals

// A whole answer line with its end.
std::string Line(std::string_view id, const std::vector<std::string>& fields);

}  // namespace server

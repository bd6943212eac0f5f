#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

// JSON as the server sends it: numbers may come as numbers or as texts, so every plain value is read through its text.
namespace JsonText {

using engine::Json;

Json Parse(std::string_view text);   // null when it is no JSON, or nested deeper than any record
Json Object(std::string_view text);  // an empty one when it is none
std::string Text(const Json& value);
int Int(const Json& value);               // 0 when it is no whole number
float Real(const Json& value);            // 0 when it is no number
std::vector<int> Ints(const Json& list);  // nothing when it is no list
std::vector<std::string> Texts(const Json& list);

}  // namespace JsonText

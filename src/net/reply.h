#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// One line of the server cut into its fields: 0 the reply's id, 1 the id of the answered request, then the data.
// Beyond the last field everything reads as "" and 0.
class Reply {
 public:
  explicit Reply(std::string_view line);  // fields stand between blanks or carriage returns

  int Count() const { return static_cast<int>(fields_.size()); }
  const std::string& Text(int field) const;
  int Int(int field) const;
  int64_t Long(int field) const;
  float Real(int field) const;
  const std::string& Last() const { return fields_.back(); }
  void SetText(int field, std::string text);

 private:
  std::vector<std::string> fields_;
};

#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace plan {

// One line of a plan: a word, places "x,z", a size "WxD", a repeat "xN", names, and options "key=value".
struct Statement {
  struct Place {
    double x = 0, z = 0;
  };
  int line = 0;
  bool inner = false;  // indented: belongs to the area or set above
  std::string word{};
  std::vector<std::string> names{};
  std::vector<Place> places{};
  Place size{};
  int repeat = 1;
  std::map<std::string, std::string> options{};

  std::string Text(const std::string& key, const std::string& other = {}) const;
  double Number(const std::string& key, double other) const;  // throws when the option is no number
  Place Pair(const std::string& key, Place other) const;
};

// Throws when there is no such file. What its words mean is for others to say.
std::vector<Statement> ReadStatements(const std::filesystem::path& file);

}  // namespace plan

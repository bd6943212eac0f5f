/*
 * Turns the text of a plan into a list of statements, one for each line that holds something, and
 * gives later stages typed access to their options. ReadStatements cuts the file into lines and
 * numbers them, ReadStatement sorts the parts of a line by their form alone, and Text, Number and
 * Pair look options up with a fallback. No word gets a meaning here.
 */
#include "tools/plan/plan_file.h"

#include <fmt/format.h>

#include <cstdlib>
#include <sstream>
#include <stdexcept>

#include "tools/plan/tables.h"

namespace plan {
namespace {

// The whole text has to be a number: "4m" and "" fail, though number is written even then.
bool ReadNumber(const std::string& text, double& number) {
  char* end = nullptr;
  number = std::strtod(text.c_str(), &end);
  return !text.empty() && *end == 0;
}

bool ReadPair(const std::string& text, char separator, Statement::Place& pair) {
  const size_t at = text.find(separator);
  return at != text.npos && ReadNumber(text.substr(0, at), pair.x) && ReadNumber(text.substr(at + 1), pair.z);
}

Statement ReadStatement(const std::string& text, int line) {
  Statement s{.line = line, .inner = text[0] == ' ' || text[0] == '\t'};
  std::istringstream in(text);
  in >> s.word;
  double number = 0;
  for (std::string part; in >> part;) {
    // Only a "#" that stands alone ends the line, so color=#ffd84d stays whole.
    if (part == "#") break;  // a comment at the end
    Statement::Place pair;
    // What fits none of these forms becomes a name, a bare number too: the 3 of "map 3" is
    // names[0].
    if (const size_t equals = part.find('='); equals != part.npos)
      s.options[part.substr(0, equals)] = part.substr(equals + 1);
    else if (ReadPair(part, ',', pair))
      s.places.push_back(pair);
    else if (part[0] == 'x' && ReadNumber(part.substr(1), number))
      s.repeat = static_cast<int>(number);
    else if (ReadPair(part, 'x', pair))
      s.size = pair;
    else
      s.names.push_back(part);
  }
  return s;
}

}  // namespace

std::string Statement::Text(const std::string& key, const std::string& other) const {
  const auto found = options.find(key);
  return found == options.end() ? other : found->second;
}

double Statement::Number(const std::string& key, double other) const {
  const auto found = options.find(key);
  return found == options.end() ? other : ToNumber(found->second);
}

Statement::Place Statement::Pair(const std::string& key, Place other) const {
  const auto found = options.find(key);
  if (found == options.end()) return other;
  Place pair;
  if (!ReadPair(found->second, ',', pair))
    throw std::runtime_error(fmt::format("{}={} is not x,z", key, found->second));
  return pair;
}

std::vector<Statement> ReadStatements(const std::filesystem::path& file) {
  std::vector<Statement> statements;
  int line = 0;
  for (const std::string& text : Split(ReadFile(file), '\n')) {
    // Blank lines and comments count too, so that line matches the file.
    ++line;
    const size_t first = text.find_first_not_of(" \t\r");
    if (first != text.npos && text[first] != '#') statements.push_back(ReadStatement(text, line));
  }
  return statements;
}

}  // namespace plan

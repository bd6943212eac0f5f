#pragma once

#include <fmt/format.h>

#include <CLI/CLI.hpp>
#include <string>

namespace server {

// For options of the command line; unlike CLI::Range it takes "nan" for no number.
inline CLI::Validator NumberFrom(double least, double most) {
  const auto check = [=](const std::string& text) {
    double number = 0;
    const bool fits = CLI::detail::lexical_cast(text, number) && number >= least && number <= most;
    return fits ? std::string() : fmt::format("'{}' is no number from {} to {}", text, least, most);
  };
  return CLI::Validator(check, "");
}

}  // namespace server

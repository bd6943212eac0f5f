#pragma once

#include <filesystem>
#include <string>

namespace pack {

struct Options {
  std::filesystem::path content, out;
  bool skip_bad = false;  // leaves out what has mistakes instead of packing nothing
};

struct Report {
  std::string mistakes{};  // "file:line: reason", one a line
  std::string notes{};     // what a designer should know, one a line
  int bundles = 0;
  int written = 0;  // the others were there already, byte for byte
  bool packed = false;
};

// Turns a content folder into the game's data folder: bundles, their manifest and lists, built-in resources.
Report Pack(const Options& options);

}  // namespace pack

#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/component.h"
#include "frame/mono_singleton.h"

// Two to four numbers joined by dots. 1.2 and 1.2.0 are different versions.
struct VersionValue {
  std::vector<int> numbers;

  static std::optional<VersionValue> Parse(std::string_view text);  // nothing when the text is no version
  std::string Text() const;
  bool operator==(const VersionValue&) const = default;
};

// Compares the program's version with the one that the update server publishes.
class UpdateVersionManager : public MonoSingleton<UpdateVersionManager> {
 public:
  VersionValue curVersion, onlineVersion;
  bool IsNeedUpdate = false;

  // Calls back once with true when they differ, with false when they don't or the server can't tell.
  void CheckVersion(std::function<void(bool)> onComplate);

 private:
  engine::Task Check(std::function<void(bool)> onComplate);
};

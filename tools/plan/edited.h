#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

#include "tools/plan/site.h"

namespace plan {

// A layout that was saved by the layout editor. The game plays it in place of what the map's plan yields, and the
// scenery follows: walls, carpets and roofs stand around the areas as they were painted.
class Edited {
 public:
  // "Assets/Resources/Stage/Map2.json" beside the content folder; nothing when there is none. Throws when it is
  // damaged.
  static std::optional<Edited> Read(const std::filesystem::path& content, std::string_view map);

  const std::string& File() const { return file_; }  // as messages name it
  const std::string& Text() const { return text_; }  // UTF-8, as the planner writes layouts

  struct Rectangle {
    int x = 0, z = 0, width = 0, depth = 0, height = 0;  // in cells of the layout
    bool operator==(const Rectangle&) const = default;
  };
  static Rectangle CellsOf(const Area& area, const Map& map);  // that the planner gives it

  void Resize(Area& area, const Map& map) const;          // to what was painted
  void CompareWith(const Site& plan);                     // for the following
  bool CoversNow(Vec at) const;                           // an area was painted over a place where the plan has none
  void TakeOver(Site& site, const Tables& tables) const;  // items, chairs and waypoints in place of the plan's

 private:
  std::string file_, text_;
  std::map<std::string, Rectangle> painted_;
  std::vector<std::pair<Area, Area>> grown_;  // as planned, and as painted
};

}  // namespace plan

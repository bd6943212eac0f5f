#include "tools/plan/site.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <stdexcept>

#include "tools/plan/plan_file.h"

namespace plan {
namespace {

constexpr double kWall = 0.2, kDoor = 2.6;

std::string Brighter(const std::string& color) {
  unsigned rgb = std::stoul(color.substr(1), nullptr, 16), bright = 0;
  for (int shift : {0, 8, 16}) bright |= std::min((rgb >> shift & 255) * 9 / 8 + 8, 255u) << shift;
  return fmt::format("#{:06x}", bright);
}

// Where statements work: places are relative to the origin and turned with it.
struct Frame {
  Vec origin;
  double yaw = 0;
  size_t area = 0;  // index into Site::areas
  std::string wall_color = "#e8dcc8";
};

class Builder {
 public:
  Builder(Site& site, const Tables& tables, Models& models) : site_(site), tables_(tables), models_(models) {
    const Table& levels = tables["SceneAreaFacilityLevel"];
    for (int row = 0; row < static_cast<int>(levels.Size()); ++row)
      if (levels.Cell(row, "lv") == "1") level_one_.emplace(std::atoi(levels.Cell(row, "list_id").c_str()), row);
    for (const auto& [list, row] : level_one_)
      if (const int model = ModelRow(row); model >= 0 && tables["Model"].Cell(model, "type") == "5")
        chairs_.emplace(Family(tables["Model"].Cell(model, "model")), list);
  }

  void Run(const std::vector<Statement>& plan, const std::vector<Statement>& sets) {
    ReadSets(sets);
    site_.areas.push_back({.name = "other"});
    Frame ground, inside;
    bool lost = false;  // the area above makes no sense, so what belongs to it doesn't either
    for (const Statement& s : plan) {
      try {
        if (s.word == "map") continue;
        if (s.word == "level") {
          ground.origin.y = std::stod(s.names.at(0));
        } else if (s.word == "area") {
          lost = true;
          inside = OpenArea(s, ground);
          lost = false;
        } else if (lost && s.inner) {
          continue;
        } else if (!s.inner) {
          inside = ground;
          Do(s, ground);
        } else {
          Do(s, inside);
        }
      } catch (const std::out_of_range&) {
        site_.Mistake(s.line, "\"" + s.word + "\" misses a name or a place");
      } catch (const std::exception& e) {
        site_.Mistake(s.line, e.what());
      }
    }
    std::rotate(site_.areas.begin(), site_.areas.begin() + 1, site_.areas.end());
  }

 private:
  void ReadSets(const std::vector<Statement>& statements) {
    std::string name;
    for (const Statement& s : statements) {
      if (!s.inner)
        name = s.names.empty() ? "" : s.names[0];
      else
        sets_[name].push_back(s);
    }
  }

  const std::string& Cell(const char* table, int id, const char* column) const {
    return tables_[table].Cell(tables_[table].Row(std::to_string(id)), column);
  }

  int ModelRow(int level_row) const {
    return tables_["Model"].Row(tables_["SceneAreaFacilityLevel"].Cell(level_row, "model_id"));
  }

  Vec At(const Frame& frame, Statement::Place place, double y = 0) const {
    return frame.origin + Turn({place.x, y, place.z}, frame.yaw);
  }

  void Slab(Vec center, Vec size, const std::string& color, double yaw = 0) {
    site_.scenery += WriteShape({"box", center, size, {0, yaw, 0}, color, ""});
  }

  void Solid(Vec center, Vec size, std::string what, double yaw = 0) {
    site_.solids.push_back({center, size, yaw, 0, std::move(what)});
  }

  // A wall between two corners of a turned frame, standing on the frame's floor.
  void Wall(const Frame& frame, Statement::Place from, Statement::Place to, double high, const std::string& color) {
    const Vec a = At(frame, from), b = At(frame, to), middle = (a + b) * 0.5 + Vec{0, high / 2, 0};
    const Vec size{std::max(std::abs(a.x - b.x), kWall), high, std::max(std::abs(a.z - b.z), kWall)};
    Slab(middle, size, color);
    Solid(middle, size, "wall");
  }

  Frame OpenArea(const Statement& s, const Frame& ground) {
    Area area{.name = s.names.at(0), .line = s.line};
    const Table& areas = tables_["SceneArea"];
    int row = -1;
    for (int i = 0; i < static_cast<int>(areas.Size()) && row < 0; ++i)
      if (areas.Cell(i, "scene_id") == site_.map->id && areas.Cell(i, "area_id") == area.name) row = i;
    if (row < 0) throw std::runtime_error("table SceneArea has no area \"" + area.name + "\" on this map");
    for (const Area& other : site_.areas)
      if (other.name == area.name) throw std::runtime_error("area \"" + area.name + "\" stands here twice");
    area.id = std::atoi(areas.Id(row).c_str());
    area.locked = areas.Cell(row, "open_type") == "1" && area.name != "manager_area";
    const auto [x, z] = s.places.at(0);
    const double floor = s.Number("h", ground.origin.y);
    area.x = x, area.z = z, area.width = s.size.x, area.depth = s.size.z, area.floor = floor;
    if (s.size.x < 1 || s.size.z < 1) throw std::runtime_error("an area needs a size \"WxD\"");
    site_.areas.push_back(area);
    Frame inside{{x, floor, z}, 0, site_.areas.size() - 1, s.Text("wall", "#e8dcc8")};
    if (const std::string color = s.Text("color"); !color.empty()) {
      const Vec middle{x + s.size.x / 2, floor + 0.015, z + s.size.z / 2};
      Slab(middle, {s.size.x, 0.05, s.size.z}, color);
      if (s.size.x > 4 && s.size.z > 4)  // a brighter carpet within a border
        Slab(middle + Vec{0, 0.006, 0}, {s.size.x - 1.8, 0.05, s.size.z - 1.8}, Brighter(color));
    }
    Walls(s, inside);
    return inside;
  }

  // Walls face the camera from the far sides, so the near ones stay low.
  void Walls(const Statement& s, const Frame& inside) {
    const std::string walls = s.Text("walls", "room"), doors = s.Text("door");
    const double w = s.size.x, d = s.size.z;
    struct Side {
      char name;
      Statement::Place from, way, in;
      double length, high;
    };
    const double far = walls == "low" ? 1.1 : 2.8;
    for (const Side& side : {Side{'s', {0, 0}, {1, 0}, {0, 1}, w, 1.1}, Side{'n', {0, d}, {1, 0}, {0, -1}, w, far},
                             Side{'w', {0, 0}, {0, 1}, {1, 0}, d, 1.1}, Side{'e', {w, 0}, {0, 1}, {-1, 0}, d, far}}) {
      const auto along = [&](double t, double in = 0) {
        return Statement::Place{side.from.x + side.way.x * t + side.in.x * in,
                                side.from.z + side.way.z * t + side.in.z * in};
      };
      std::vector<double> gaps;
      if (!doors.empty())
        for (const std::string& door : Split(doors, ','))
          if (door[0] == side.name) gaps.push_back(door.size() > 2 ? std::stod(door.substr(2)) : side.length / 2);
      std::ranges::sort(gaps);
      double begin = 0;
      for (double gap : gaps) {
        if (walls != "none") Wall(inside, along(begin), along(gap - kDoor / 2), side.high, inside.wall_color);
        begin = gap + kDoor / 2;
        AddPoint(inside.area, kMove, At(inside, along(gap, 1.2)), 0, s.line);
        AddPoint(0, kMove, At(inside, along(gap, -1.4)), 0, s.line);
      }
      if (walls != "none") Wall(inside, along(begin), along(side.length), side.high, inside.wall_color);
    }
  }

  void AddPoint(size_t area, int kind, Vec at, double yaw, int line, std::string relation = {}) {
    if (kind == kGuest && relation.empty() && IsVipRoom(site_.areas[area].name))
      throw std::runtime_error("in a VIP room a Guest point belongs to a table: use \"seat\"");
    site_.areas[area].points.push_back({kind, at, yaw, std::move(relation), line});
  }

  void Do(const Statement& s, const Frame& frame) {
    const Statement::Place step = s.Pair("step", {});
    for (int i = 0; i < s.repeat; ++i) {
      Frame moved = frame;
      moved.origin = At(frame, {step.x * i, step.z * i});
      if (const auto set = sets_.find(s.word); set != sets_.end()) {
        for (const auto place : s.places) {
          Frame inner = moved;
          inner.origin = At(moved, place);
          inner.yaw += s.Number("rot", 0);
          for (Statement part : set->second) {
            part.line = s.line;
            Do(part, inner);
          }
        }
      } else {
        DoOne(s, moved);
      }
    }
  }

  void DoOne(const Statement& s, const Frame& frame) {
    Area& area = site_.areas[frame.area];
    const double yaw = frame.yaw + s.Number("rot", 0), y = s.Number("y", 0);
    const std::string name = s.names.empty() ? "" : s.names[0];
    if (s.word == "item") {
      for (const auto place : s.places) AddItem(area, s, At(frame, place, y), yaw);
    } else if (s.word == "seat") {
      const auto chair = chairs_.find(s.names.at(0));
      if (chair == chairs_.end()) throw std::runtime_error("no chair \"" + name + "\" among the facilities");
      if (area.items.empty() || Cell("Model", area.items.back().model, "type") != "4")
        throw std::runtime_error("a seat needs a table before it");
      const int model =
          std::atoi(tables_["SceneAreaFacilityLevel"].Cell(level_one_.at(chair->second), "model_id").c_str());
      for (const auto place : s.places)
        area.seats.push_back(
            {name, chair->second, area.items.back().level, model, At(frame, place, y), yaw, Relation(area), s.line});
    } else if (s.word == "point" || s.word == "tied") {
      const int kind = PointKindByName(s.names.at(0));
      if (kind == 0) throw std::runtime_error("no kind of point \"" + name + "\"");
      for (const auto place : s.places)
        AddPoint(frame.area, kind, At(frame, place, y), yaw, s.line, s.word == "tied" ? Relation(area) : "");
    } else if (s.word == "path") {
      for (const auto place : s.places) AddPoint(frame.area, kMove, At(frame, place, y), yaw, s.line);
    } else if (s.word == "prop") {
      AddProp(s, frame, yaw, y);
    } else if (s.word == "wall") {
      for (size_t i = 1; i < s.places.size(); ++i)
        Wall(frame, s.places[i - 1], s.places[i], s.Number("high", 1.1), s.Text("color", frame.wall_color));
    } else if (s.word == "lamp") {
      for (const auto place : s.places) site_.lamps.push_back({At(frame, place, y)});
    } else if (s.word == "barrier") {
      site_.pieces.push_back({"RoadBar", "road_barrier", "", "RoadBarAction", At(frame, s.places.at(0), y), {}, yaw});
    } else if (s.word == "object") {
      site_.pieces.push_back({name, s.names.at(1), s.Text("colors"), "", At(frame, s.places.at(0), y), {}, yaw});
    } else if (s.word == "trigger") {
      const Vec size{s.size.x, 2, s.size.z};
      site_.pieces.push_back(
          {s.names.at(0), "", "", name, At(frame, s.places.at(0), 1) + size * 0.5 - Vec{0, 1, 0}, size, 0});
    } else if (s.word == "board") {
      Board(At(frame, s.places.at(0)), yaw);
    } else if (s.word == "view") {
      const auto corner = [&](size_t i) { return Vec{s.places.at(i).x, 0, s.places.at(i).z}; };
      site_.view_low = corner(0), site_.view_high = corner(1);
      site_.first_look = s.places.size() > 2 ? corner(2) + Vec{0, s.Number("h", 0), 0} : (corner(0) + corner(1)) * 0.5;
    } else if (s.word == "bays") {
      AddBays(s, frame);
    } else {
      Surface(s, frame);
    }
  }

  // A notice board with the free places for guests, rooms and vehicles.
  void Board(Vec at, double yaw) {
    const Model* model = models_.Find("notice_board");
    if (!model) throw std::runtime_error("no model \"notice_board\"");
    site_.scenery += Place(*model, at, yaw, 1, {});
    double high = 3.3;
    for (const char* text : {"CapacityText", "RoomText", "CarNumText"}) {
      site_.pieces.push_back({text, "", "", "TextMesh", at + Turn({0.35, high, -0.2}, yaw), {}, yaw});
      high -= 0.8;
    }
  }

  std::string Relation(const Area& area) const {
    if (area.items.empty()) throw std::runtime_error("a tied point needs a table before it");
    return RelationKey(*site_.map, area.items.back().at);
  }

  void AddItem(Area& area, const Statement& s, Vec at, double yaw) {
    if (area.id == 0) throw std::runtime_error("an item stands in an area");
    const int list = area.id * 100 + static_cast<int>(area.items.size()) + 1;
    const auto level = level_one_.find(list);
    const std::string& family = s.names.at(0);
    if (level == level_one_.end())
      throw std::runtime_error(
          fmt::format("table SceneAreaFacilityLevel has no level 1 of {} {} in {}", list, family, area.name));
    const int model = ModelRow(level->second);
    // What costs nothing comes with the area.
    const bool given = tables_["SceneAreaFacilityLevel"].Cell(level->second, "price") == "0";
    const int start = static_cast<int>(s.Number("level", given ? 1 : 0));
    if (const std::string& named = tables_["Model"].Cell(model, "model"); Family(named) != Family(family))
      throw std::runtime_error(
          fmt::format("facility {} is a \"{}\" in SceneAreaFacilityLevel, here a \"{}\"", list, named, family));
    const int built =
        start > 1 ? ModelRow(tables_["SceneAreaFacilityLevel"].Row(std::to_string(list * 100 + start))) : model;
    if (built < 0) throw std::runtime_error(fmt::format("facility {} has no level {}", list, start));
    area.items.push_back({family, list, start, std::atoi(tables_["Model"].Id(built).c_str()), at, yaw, "", s.line});
  }

  void AddProp(const Statement& s, const Frame& frame, double yaw, double y) {
    const Model* model = models_.Find(s.names.at(0));
    if (!model) throw std::runtime_error("no model \"" + s.names[0] + "\"");
    const std::string colors = s.Text("colors");
    const double scale = s.Number("scale", 1);
    for (const auto place : s.places) {
      const Vec at = At(frame, place, y);
      site_.scenery += Place(*model, at, yaw, scale, Split(colors, ','));
      if (s.Text("solid", "no") == "no") continue;
      const Vec size = (model->high - model->low) * scale;
      Solid(at + Turn((model->low + model->high) * (scale / 2), yaw), size, s.names[0], yaw);
    }
  }

  // One lane point before every bay, and hedges between the bays, so that vehicles turn in from the point before
  // theirs.
  void AddBays(const Statement& s, const Frame& frame) {
    const double lane = s.Number("lane", 7);
    const std::vector<Bay> bays = Bays(*site_.map);
    std::vector<Vec> stops;
    for (size_t i = 0; i < bays.size(); ++i) {
      const Vec front = Turn({0, 0, 1}, bays[i].yaw), side = Turn({1, 0, 0}, bays[i].yaw);
      const Vec stop = bays[i].at + front * lane;
      if (std::ranges::none_of(stops, [&](Vec other) { return Length(other - stop) < 1; })) {
        stops.push_back(stop);
        AddPoint(frame.area, kMove, stop, bays[i].yaw, s.line);
      }
      if (const std::string color = s.Text("color", "#c9ced6"); color != "none")
        Slab(bays[i].at + Vec{0, 0.03, 0}, {2.6, 0.04, 5}, color, bays[i].yaw);
      for (double way : {1.0, -1.0}) {
        double gap = 12;  // to the next bay on this side
        for (const Bay& other : bays)
          if (const double along = Dot(other.at - bays[i].at, side) * way;
              along > 0.1 && std::abs(Dot(other.at - bays[i].at, front)) < 1)
            gap = std::min(gap, along);
        if (gap < 12 && way < 0) continue;  // the neighbour's
        const double reach = lane * 0.62, back = lane > 0 ? -1 : 1;
        const Vec size{0.3, 1, std::abs(reach - back * 2)};
        const Vec middle =
            bays[i].at + side * (way * (gap < 12 ? gap / 2 : 1.65)) + front * (reach / 2 + back) + Vec{0, 0.5, 0};
        Slab(middle, size, s.Text("hedge", "#4b8b3b"), bays[i].yaw);
        Solid(middle, size, "hedge between bays", bays[i].yaw);
      }
    }
  }

  void Surface(const Statement& s, const Frame& frame) {
    const auto [x, z] = s.places.at(0);
    const double w = s.size.x, d = s.size.z;
    const double h = s.word == "ramp" ? 0 : s.Number("h", frame.origin.y);
    if (w <= 0 || d <= 0) throw std::runtime_error("no \"" + s.word + "\" here, or its size is missing");
    const Vec corner = frame.area == 0 ? Vec{x, 0, z} : frame.origin + Vec{x, -frame.origin.y, z};
    const Vec middle = corner + Vec{w / 2, h, d / 2};
    if (s.word == "ground") {
      const double thick = s.Number("thick", 1);
      Slab(middle - Vec{0, thick / 2, 0}, {w, thick, d}, s.Text("color", "#d9cba6"));
      Solid(middle - Vec{0, thick / 2, 0}, {w, thick, d}, "ground");
    } else if (s.word == "paint") {
      // Each coat lies a little higher than the one before, so that crossing ones don't flicker.
      coat_ = coat_ < 0.06 ? coat_ + 0.002 : 0.03;
      Slab(middle + Vec{0, s.Number("y", coat_), 0}, {w, 0.04, d}, s.Text("color", "#8a8f98"));
    } else if (s.word == "block") {
      const double high = s.Number("high", 3);
      Slab(middle + Vec{0, high / 2, 0}, {w, high, d}, s.Text("color", "#cfc4ae"));
      Solid(middle + Vec{0, high / 2, 0}, {w, high, d}, "building");
    } else if (s.word == "water") {
      const double deep = s.Number("deep", 0.45);
      site_.water += WriteShape({"box",
                                 middle + Vec{0, deep / 2 + 0.02, 0},
                                 {w, deep, d},
                                 {},
                                 s.Text("color", "#3fb6d8"),
                                 " alpha=\"0.55\""});
    } else if (s.word == "ramp") {
      Ramp(s, middle, w, d);
    } else {
      throw std::runtime_error("unknown word \"" + s.word + "\"");
    }
  }

  // "h=low>high to=n": rises towards that side. A waypoint at either end keeps people on the slope.
  void Ramp(const Statement& s, Vec middle, double w, double d) {
    const auto heights = Split(s.Text("h"), '>');
    if (heights.size() != 2) throw std::runtime_error("a ramp needs h=low>high");
    const double low = std::stod(heights[0]), high = std::stod(heights[1]);
    const std::string to = s.Text("to", "n");
    const double yaw = to == "n" ? 0 : to == "e" ? 90 : to == "s" ? 180 : 270;
    const bool along_z = to == "n" || to == "s";
    const double run = along_z ? d : w, wide = along_z ? w : d, rise = high - low;
    const double pitch = -std::atan2(rise, run) * 180 / std::numbers::pi, length = std::hypot(run, rise);
    Box box{{middle.x, (low + high) / 2, middle.z}, {wide, 0.4, length}, yaw, pitch, "ramp"};
    box.center = box.ToWorld({0, -0.2, 0});
    site_.scenery += WriteShape({"box", box.center, box.size, {pitch, yaw, 0}, s.Text("color", "#cdbf9f"), ""});
    site_.solids.push_back(box);
    if (s.Text("people", "yes") == "yes") {
      AddPoint(0, kMove, Vec{middle.x, low, middle.z} + Turn({0, 0, -run / 2 - 0.6}, yaw), yaw, s.line);
      AddPoint(0, kMove, Vec{middle.x, high, middle.z} + Turn({0, 0, run / 2 + 0.6}, yaw), yaw, s.line);
    }
    const double rail = 1.1;
    for (double side : {-1.0, 1.0}) {
      Box edge = box;
      edge.what = "handrail";
      edge.size = {0.15, rail, length};
      edge.center = box.ToWorld({side * (wide / 2), 0.2 + rail / 2, 0});
      site_.scenery += WriteShape({"box", edge.center, edge.size, {pitch, yaw, 0}, s.Text("rail", "#f4efe4"), ""});
      site_.solids.push_back(edge);
    }
  }

  Site& site_;
  const Tables& tables_;
  Models& models_;
  std::map<int, int> level_one_;  // facility family -> its row at level 1
  std::map<std::string, int, std::less<>> chairs_;
  std::map<std::string, std::vector<Statement>> sets_;
  double coat_ = 0.03;
};

}  // namespace

void Site::Mistake(int line, const std::string& reason) {
  mistakes.push_back(fmt::format("{}:{}: {}", file, line, reason));
}

std::string RelationKey(const MapRule& map, Vec at) {
  const auto cut = [](double value) {
    return std::to_string(static_cast<int>(std::stof(fmt::format("{:.2f}", value))));
  };
  return cut(at.x + map.shift_x) + cut(at.y) + cut(at.z + map.shift_z);
}

Site Build(const std::filesystem::path& file, const Tables& tables, Models& models) {
  Site site{.file = file.string()};
  const std::vector<Statement> plan = ReadStatements(file);
  if (plan.empty() || plan[0].word != "map" || plan[0].names.empty() || !(site.map = FindMap(plan[0].names[0]))) {
    site.Mistake(1, "a plan begins with \"map\" and the number of a map that the game knows");
    return site;
  }
  const auto sets = file.parent_path() / "sets.txt";
  Builder(site, tables, models)
      .Run(plan, std::filesystem::exists(sets) ? ReadStatements(sets) : std::vector<Statement>{});
  return site;
}

}  // namespace plan

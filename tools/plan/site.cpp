/*
 * Builds a Site from a plan file: areas with their items, seats and waypoints, and the ground,
 * walls, lamps and pieces around them. Build checks the map line and its table rows, then hands
 * the statements to a Builder, which keeps a current area and passes each word to one of its own
 * methods or to Terrain. The order of the lines counts: indented ones go to the area above, and
 * item numbers, seats and tied points depend on the items before them. An error ends its statement
 * and is noted as a mistake, and reading goes on.
 */
#include "tools/plan/site.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>
#include <stdexcept>

#include "tools/plan/edited.h"
#include "tools/plan/furnish.h"
#include "tools/plan/plan_file.h"
#include "tools/plan/terrain.h"

namespace plan {
namespace {

constexpr double kToCamera = 225;  // degrees: whoever lingers at a waypoint shows the face
// Width of a doorway: a door at 5 leaves the wall open from 3.7 to 6.3.
constexpr double kDoor = 2.6;

// A plan leaves out the ending of the enum's names: "Move" means MovePoint. PointName goes the
// other way.
NPCPointType PointKind(const std::string& name) {
  const auto members = EnumNames<NPCPointType>();
  const auto found = std::ranges::find(members, name + "Point", &EnumName::name);
  if (found == members.end()) throw std::runtime_error("no kind of point \"" + name + "\"");
  return static_cast<NPCPointType>(found->value);
}

bool IsVipRoom(std::string_view area) {
  return std::ranges::any_of(std::array{"viproom", "nroom", "vip_room"},
                             [&](std::string_view part) { return area.find(part) != area.npos; });
}

class Builder {
 public:
  Builder(Site& site, const Tables& tables, Models& models, const Edited* edited)
      : edited_(edited),
        site_(site),
        tables_(tables),
        models_(models),
        levels_(tables["SceneAreaFacilityLevel"]),
        terrain_(site, models) {
    for (const Row& row : levels_.Rows())
      if (row.Int("lv") == 1) level_one_.emplace(row.Int("list_id"), row);
    // Needs level_one_ complete. Its lists come in rising order, so of several chairs of one
    // family the lowest list stands for it.
    for (const auto& [list, row] : level_one_)
      if (Model(row, "type") == "5") chairs_.emplace(map_rules::Family(Model(row, "model")), list);
  }

  void Run(const std::vector<Statement>& plan, const std::vector<Statement>& groups) {
    std::string name;
    // In the statements of groups an unindented line opens a group by its first name, and the
    // indented ones below are its parts.
    for (const Statement& s : groups) {
      if (!s.inner) name = s.names.empty() ? "" : s.names[0];
      if (s.inner) groups_[name].push_back(s);
    }
    // Has to be index 0: AddPoint(0, ...) and the test frame.area == 0 mean what lies outside the
    // areas of the plan.
    site_.areas.push_back({.name = "other"});
    for (const Statement& s : plan) {
      try {
        Read(s);
      } catch (const std::out_of_range&) {
        // Thrown by names.at and places.at, whose own text would tell a designer nothing. This
        // handler stands first because out_of_range is a std::exception too.
        site_.Mistake(s.line, "\"" + s.word + "\" misses a name or a place");
      } catch (const std::exception& e) {
        site_.Mistake(s.line, e.what());
      }
    }
    // Before furniture and groves, so that both work on the edited places.
    if (edited_) TakeOver();
    FurnishRooms(site_, models_);
    PlantGroves(site_, models_);
    // Moves "other" from the front to the end. From here on the indexes kept in frames no longer
    // fit, so this stays the last step.
    std::rotate(site_.areas.begin(), site_.areas.begin() + 1, site_.areas.end());
  }

 private:
  // Keeps the plan's rugs by list number and puts them back after the edited layout has been taken
  // over; an item that the plan lacks gets an empty rug. site_.file changes first, so that
  // mistakes noted from then on name the edited file.
  void TakeOver() {
    std::map<int, std::string> rugs;
    for (const Area& area : site_.areas)
      for (const Item& item : area.items) rugs[item.list] = item.rug;
    site_.file = edited_->File();
    edited_->TakeOver(site_, tables_);
    for (Area& area : site_.areas)
      for (Item& item : area.items) item.rug = rugs[item.list];
  }

  using Word = void (Builder::*)(const Statement&, const Frame&);

  void Read(const Statement& s) {
    CheckOptions(s);
    if (s.word == "map") {
      site_.roof = s.Text("roof", site_.roof);
      site_.sky = s.Text("sky", site_.sky);
      site_.sun = s.Text("sun", site_.sun);
    } else if (s.word == "level") {
      ground_.origin.y = ToNumber(s.names.at(0));
    } else if (s.word == "area") {
      // Stays true when OpenArea throws, and the indented lines below are then passed over without
      // a mistake for each.
      lost_ = true;
      inside_ = OpenArea(s);
      lost_ = false;
    } else if (!s.inner) {
      lost_ = false;
      // An unindented word ends the area, so indented lines after it stand on open ground.
      inside_ = ground_;
      Do(s, ground_);
    } else if (!lost_) {
      Do(s, inside_);
    }
  }

  // Text, Number and Pair fall back silently when a key is absent, so a misspelt option would
  // otherwise have no effect and no message. A new option has to be added to this set.
  void CheckOptions(const Statement& s) const {
    static const std::set<std::string, std::less<>> known = {
        "color", "colors", "deep",    "door",   "glow",  "every", "h",    "hedge", "high",
        "lane",  "level",  "pattern", "people", "rail",  "roof",  "rug",  "sky",   "sun",
        "rot",   "scale",  "solid",   "step",   "thick", "to",    "wall", "walls", "y"};
    for (const auto& [key, value] : s.options)
      if (!known.contains(key)) throw std::runtime_error("unknown option \"" + key + "\"");
  }

  // A group goes before a built-in word of the same name. With "x3 step=2,0" the copies stand 0, 2
  // and 4 along the frame's x axis; "x0" places nothing. A group is placed once for each place of
  // its line, and so not at all without one.
  void Do(const Statement& s, const Frame& frame) {
    const Statement::Place step = s.Pair("step", {});
    const auto group = groups_.find(s.word);
    for (int i = 0; i < s.repeat; ++i) {
      Frame moved = frame;
      moved.origin = frame.At({step.x * i, step.z * i});
      if (group == groups_.end())
        DoWord(s, moved);
      else
        for (const auto place : s.places) PlaceGroup(group->second, s, place, moved);
    }
  }

  void PlaceGroup(const std::vector<Statement>& group, const Statement& s, Statement::Place place, Frame frame) {
    // frame is a copy, so this counts how deep groups are nested and not how many there are. The
    // seventh level throws, which ends the recursion of a group that names itself.
    if (++frame.groups > 6) throw std::runtime_error("group \"" + s.word + "\" holds itself");
    // The place is read in the outer frame; the turn added next counts only for the parts inside.
    frame.origin = frame.At(place);
    frame.yaw += s.Number("rot", 0);
    for (Statement part : group) {
      // The parts come from the file of groups, but a mistake is reported against the plan, so
      // they take the line that placed them.
      part.line = s.line;
      Do(part, frame);
    }
  }

  void DoWord(const Statement& s, const Frame& frame) {
    // Where the edited layout covers a place outside the areas, the plan's prop or lamp there is
    // left out. The second call has fewer places, so this ends.
    if (edited_ && frame.area == 0 && (s.word == "prop" || s.word == "lamp")) {
      Statement left = s;
      std::erase_if(left.places, [&](const auto& place) { return edited_->CoversNow(frame.At(place)); });
      if (left.places.size() < s.places.size()) return left.places.empty() ? void() : DoWord(left, frame);
    }
    static const std::map<std::string, Word, std::less<>> words = {
        {"item", &Builder::Items},    {"seat", &Builder::Seats},      {"point", &Builder::Points},
        {"tied", &Builder::Points},   {"path", &Builder::Path},       {"bays", &Builder::Bays},
        {"ramp", &Builder::Ramp},     {"lamp", &Builder::Lamps},      {"barrier", &Builder::Barrier},
        {"object", &Builder::Object}, {"trigger", &Builder::Trigger}, {"grove", &Builder::Grove},
        {"view", &Builder::View}};
    static const std::map<std::string, void (Terrain::*)(const Statement&, const Frame&), std::less<>> on_terrain = {
        {"wall", &Terrain::Walls},  {"ground", &Terrain::Ground}, {"paint", &Terrain::Paint},
        {"block", &Terrain::Block}, {"water", &Terrain::Water},   {"prop", &Terrain::Prop},
        {"board", &Terrain::Board}};
    if (const auto word = words.find(s.word); word != words.end())
      (this->*word->second)(s, frame);
    else if (const auto shape = on_terrain.find(s.word); shape != on_terrain.end())
      (terrain_.*shape->second)(s, frame);
    else
      throw std::runtime_error("unknown word \"" + s.word + "\"");
  }

  Frame OpenArea(const Statement& s) {
    const std::string& name = s.names.at(0);
    const Row row = tables_["SceneArea"].Find({{"scene_id", site_.map->id}, {"area_id", name}});
    if (!row) throw std::runtime_error("table SceneArea has no area \"" + name + "\" on this map");
    if (std::ranges::count(site_.areas, name, &Area::name) > 0)
      throw std::runtime_error("area \"" + name + "\" stands here twice");
    if (s.size.x < 1 || s.size.z < 1) throw std::runtime_error("an area needs a size \"WxD\"");
    const auto [x, z] = s.places.at(0);
    Area area{.name = name,
              .id = row.Int("id"),
              .locked = row.Text("open_type") == "1" && name != "manager_area",
              .room = s.Text("walls") != "none",
              .x = x,
              .z = z,
              .width = s.size.x,
              .depth = s.size.z,
              .floor = s.Number("h", ground_.origin.y),
              .color = s.Text("color"),
              .wall = s.Text("wall", "#e8dcc8"),
              .line = s.line};
    if (edited_) edited_->Resize(area, *site_.map);
    if (!area.color.empty()) terrain_.Carpet(area, area.color, s.Text("pattern", area.room ? "carpet" : "slabs"));
    site_.areas.push_back(area);
    // Walls follow the corner and size that Resize may have changed. The frame returned below
    // starts at the corner in the plan, so what the plan places in the area stays where it was.
    Enclose(s, {{area.x, area.floor, area.z}, 0, site_.areas.size() - 1, area.wall});
    return {{x, area.floor, z}, 0, site_.areas.size() - 1, area.wall};
  }

  // Walls face the camera from the far sides, so the near ones stay low. A door is a gap with a waypoint on either
  // side.
  void Enclose(const Statement& s, const Frame& inside) {
    const std::string walls = s.Text("walls", "room");
    const double w = site_.areas[inside.area].width, d = site_.areas[inside.area].depth, low = 1.1,
                 far = walls == "low" ? low : 2.8;
    // One side of the area: from is its first corner, way the direction along it, in the direction
    // into the area. For side e of an area 10 wide, along(4, 1.2) is 10 - 1.2 = 8.8 on x and 4 on
    // z.
    struct Side {
      char name = 0;
      Statement::Place from, way, in;
      double length = 0, high = 0;
    };
    for (const Side& side : {Side{'s', {0, 0}, {1, 0}, {0, 1}, w, low}, Side{'n', {0, d}, {1, 0}, {0, -1}, w, far},
                             Side{'w', {0, 0}, {0, 1}, {1, 0}, d, low}, Side{'e', {w, 0}, {0, 1}, {-1, 0}, d, far}}) {
      const auto along = [&](double t, double in = 0) {
        return Statement::Place{side.from.x + side.way.x * t + side.in.x * in,
                                side.from.z + side.way.z * t + side.in.z * in};
      };
      // With walls=none this lays nothing, yet the loop below still makes the waypoints of the
      // doors. Only sides higher than low get wall furniture: n and e, and neither with walls=low.
      const auto wall = [&](double from, double to) {
        if (walls == "none") return;
        terrain_.Wall(inside, along(from), along(to), side.high, inside.wall_color);
        if (side.high > low)
          FurnishWall(site_, models_, site_.areas[inside.area], inside.At(along(from)), inside.At(along(to)),
                      {side.in.x, 0, side.in.z});
      };
      double begin = 0;
      // The planned corner as seen from the edited one. If the edited area begins at 8 and the
      // plan says 10, this is 2, and a door at 3 goes to 5 on the new wall: at 13 either way.
      const Vec planned{s.places.at(0).x - inside.origin.x, 0, s.places.at(0).z - inside.origin.z};
      for (double door : Doors(s, side.name, side.way.x > 0 ? s.size.x : s.size.z)) {
        door += side.way.x * planned.x + side.way.z * planned.z;  // stays where the ways lead
        wall(begin, door - kDoor / 2);
        begin = door + kDoor / 2;
        AddPoint(inside.area, MovePoint, inside.At(along(door, 1.2)), kToCamera, s.line);
        AddPoint(0, MovePoint, inside.At(along(door, -1.4)), 0, s.line);
      }
      wall(begin, side.length);
    }
  }

  // "s,e@4": in the middle of the south side, and four metres along the east side.
  static std::vector<double> Doors(const Statement& s, char side, double length) {
    std::vector<double> doors;
    if (s.Text("door").empty()) return doors;
    for (const std::string& door : Split(s.Text("door"), ',')) {
      if (door.empty() || std::string_view("nesw").find(door[0]) == std::string_view::npos)
        throw std::runtime_error("a door is on side n, e, s or w");
      if (door[0] == side) doors.push_back(door.size() > 2 ? ToNumber(door.substr(2)) : length / 2);
    }
    // Enclose builds from gap to gap and needs them in rising order.
    std::ranges::sort(doors);
    return doors;
  }

  void AddPoint(size_t area, NPCPointType kind, Vec at, double yaw, int line, std::string relation = {}) {
    if (kind == GuestPoint && relation.empty() && IsVipRoom(site_.areas[area].name))
      throw std::runtime_error("in a VIP room a Guest point belongs to a table: use \"seat\"");
    site_.areas[area].points.push_back({kind, at, yaw, std::move(relation), line});
  }

  void Points(const Statement& s, const Frame& frame) {
    const NPCPointType kind = PointKind(s.names.at(0));
    for (const auto place : s.places)
      AddPoint(frame.area, kind, frame.At(place, s.Number("y", 0)), frame.yaw + s.Number("rot", 0), s.line,
               s.word == "tied" ? Relation(site_.areas[frame.area]) : "");
  }

  void Path(const Statement& s, const Frame& frame) {
    for (const auto place : s.places) AddPoint(frame.area, MovePoint, frame.At(place), kToCamera, s.line);
  }

  void Ramp(const Statement& s, const Frame& frame) {
    const std::vector<Vec> ends = terrain_.Ramp(s, frame);
    if (s.Text("people", "yes") == "yes")
      for (Vec end : ends) AddPoint(0, MovePoint, end, 0, s.line);
  }

  void Bays(const Statement& s, const Frame& frame) {
    for (Vec stop : terrain_.Bays(s)) AddPoint(frame.area, MovePoint, stop, 0, s.line);
  }

  // The key comes from the place of the last item so far, so a tied point or a seat belongs behind
  // its table and before the next item.
  std::string Relation(const Area& area) const {
    if (area.items.empty()) throw std::runtime_error("a tied point needs a table before it");
    return RelationKey(*site_.map, area.items.back().at);
  }

  const std::string& Model(const Row& level, const char* column) const {
    return tables_["Model"].Get(level.Text("model_id")).Text(column);
  }

  void Items(const Statement& s, const Frame& frame) {
    for (const auto place : s.places)
      AddItem(site_.areas[frame.area], s, frame.At(place, s.Number("y", 0)), frame.yaw + s.Number("rot", 0));
  }

  void AddItem(Area& area, const Statement& s, Vec at, double yaw) {
    if (area.id == 0) throw std::runtime_error("an item stands in an area");
    // Items are numbered by their order in the area: the third one in area 12 is list 1203, and
    // its level 2 is row 120302. Adding or removing a line shifts the numbers after it. The family
    // in the plan is checked against the table below, so a shift between different kinds is
    // noticed.
    const int list = area.id * 100 + static_cast<int>(area.items.size()) + 1;
    const std::string& family = s.names.at(0);
    const auto first = level_one_.find(list);
    if (first == level_one_.end())
      throw std::runtime_error(
          fmt::format("table SceneAreaFacilityLevel has no level 1 of {} {} in {}", list, family, area.name));
    if (const std::string& named = Model(first->second, "model"); map_rules::Family(named) != map_rules::Family(family))
      throw std::runtime_error(
          fmt::format("facility {} is a \"{}\" in SceneAreaFacilityLevel, here a \"{}\"", list, named, family));
    // What costs nothing comes with the area.
    const int level = static_cast<int>(s.Number("level", first->second.Text("price") == "0" ? 1 : 0));
    // Level 0 still takes the row of level 1, for its model.
    const Row row = level > 1 ? levels_.Get(list * 100 + level) : first->second;
    if (!row) throw std::runtime_error(fmt::format("facility {} has no level {}", list, level));
    area.items.push_back(
        {family, list, level, std::atoi(Model(row, "id").c_str()), at, yaw, "", s.line, s.Text("rug")});
  }

  void Seats(const Statement& s, const Frame& frame) {
    Area& area = site_.areas[frame.area];
    const auto chair = chairs_.find(s.names.at(0));
    if (chair == chairs_.end()) throw std::runtime_error("no chair \"" + s.names[0] + "\" among the facilities");
    if (area.items.empty() || Model(level_one_.at(area.items.back().list), "type") != "4")
      throw std::runtime_error("a seat needs a table before it");
    // The seat gets its level and relation from the table before it, but its model from level 1 of
    // the chair.
    const int model = std::atoi(Model(level_one_.at(chair->second), "id").c_str());
    for (const auto place : s.places)
      area.seats.push_back({s.names[0], chair->second, area.items.back().level, model,
                            frame.At(place, s.Number("y", 0)), frame.yaw + s.Number("rot", 0), Relation(area), s.line,
                            ""});
  }

  void Grove(const Statement& s, const Frame& frame) {
    const auto [x, z] = s.places.at(0);
    for (const std::string& model : s.names)
      if (!models_.Find(model)) throw std::runtime_error("no model \"" + model + "\"");
    const double step = s.Number("every", 9);
    // Written with ! so that a step that is not a number fails too: >= is false for it.
    if (!(step >= 1)) throw std::runtime_error(fmt::format("every={} is less than a metre", step));
    // Only noted here; PlantGroves gets it when the whole plan is read. The frame shifts the
    // rectangle and doesn't turn it.
    site_.groves.push_back({frame.origin.x + x, frame.origin.z + z, s.size.x, s.size.z, frame.origin.y, step, s.names,
                            Split(s.Text("colors"), ',')});
  }

  void Lamps(const Statement& s, const Frame& frame) {
    for (const auto place : s.places) site_.lamps.push_back({frame.At(place)});
  }

  void Barrier(const Statement& s, const Frame& frame) {
    AddPiece({"RoadBar", "road_barrier", "", "RoadBarAction"}, s, frame);
  }

  void Object(const Statement& s, const Frame& frame) {
    AddPiece({s.names.at(0), s.names.at(1), s.Text("colors")}, s, frame);
  }

  void AddPiece(Piece piece, const Statement& s, const Frame& frame) {
    piece.at = frame.At(s.places.at(0));
    piece.yaw = frame.yaw + s.Number("rot", 0);
    site_.pieces.push_back(std::move(piece));
  }

  // The place is the low corner and the box needs its middle: 4x6 at 10,20 on open ground gives
  // 12,23, and 1 above the ground. The one name serves as node and as component.
  void Trigger(const Statement& s, const Frame& frame) {
    const Vec size{s.size.x, 2, s.size.z};
    site_.pieces.push_back({s.names.at(0), "", "", s.names[0], frame.At(s.places.at(0)) + size * 0.5, size, 0});
  }

  void View(const Statement& s, const Frame&) {
    // Three places on the map itself, with no frame added: the low and the high corner of the
    // view, and what is seen first.
    const auto place = [&](size_t i) { return Vec{s.places.at(i).x, 0, s.places.at(i).z}; };
    site_.view_low = place(0), site_.view_high = place(1);
    site_.first_look = place(2) + Vec{0, s.Number("h", 0), 0};
  }

  const Edited* edited_;
  Site& site_;
  const Tables& tables_;
  Models& models_;
  const Table& levels_;
  Terrain terrain_;
  Frame ground_, inside_;         // outside of all areas, and in the one above
  bool lost_ = false;             // the area above makes no sense, so what belongs to it doesn't either
  std::map<int, Row> level_one_;  // facility family -> its row at level 1
  // Family of the model -> the list that stands for it.
  std::map<std::string, int, std::less<>> chairs_;
  // Name of a group -> its indented lines.
  std::map<std::string, std::vector<Statement>> groups_;
};

}  // namespace

// A line of 0 or less means the file as a whole.
void Site::Mistake(int line, const std::string& reason) {
  mistakes.push_back(line > 0 ? fmt::format("{}:{}: {}", file, line, reason) : fmt::format("{}: {}", file, reason));
}

std::vector<Box> Blinds(const Site& site) {
  constexpr double wider = 0.4;
  std::vector<Box> blinds;
  // A copy each, so the solids keep their size; 0.4 wider is 0.2 on either side.
  for (Box box : site.solids) {
    if (box.what != "wall") continue;
    box.size = box.size + Vec{wider, 0, wider};
    blinds.push_back(std::move(box));
  }
  return blinds;
}

// kind has to be a member of the enum, with a name that ends in Point: MovePoint gives Move.
std::string PointName(NPCPointType kind) {
  const auto members = EnumNames<NPCPointType>();
  std::string name(std::ranges::find(members, static_cast<int>(kind), &EnumName::value)->name);
  name.resize(name.size() - std::string_view("Point").size());
  return name;
}

std::string RelationKey(const Map& map, Vec at) {
  // As the layout text has it.
  const auto written = [](double value) { return std::stof(fmt::format("{:.2f}", value)); };
  // Rounded to two decimals, 3.14159 counts as 3.14. Keys match only when made by the same steps,
  // so a table's place has to come through here for whatever is tied to it.
  return map_rules::RelationKey(written(at.x + map.shift_x), written(at.y), written(at.z + map.shift_z));
}

std::string PlanName(const std::filesystem::path& file) { return "content/maps/" + file.filename().string(); }

namespace {

// Every level of the car park or landing beyond its first adds one.
std::vector<Bay> Bays(const Tables& tables, const Row& map) {
  // The id of a spot begins with its area: 120003 / 10000 is area 12. The table has the places
  // with the map's shift, which is taken off here and added again in RelationKey.
  std::vector<Bay> bays;
  const Vec shift{map.Float("shift_x"), 0, map.Float("shift_z")};
  const Row park = tables["SceneArea"].Find({{"scene_id", map.Id()}, {"area_id", map.Text("parking")}});
  for (const Row& row : tables["ParkingSpot"].Rows())
    if (row.Int("id") / 10'000 == park.Int("id"))
      bays.push_back({Vec{row.Float("x"), row.Float("y"), row.Float("z")} - shift, row.Float("rot")});
  return bays;
}

}  // namespace

Site Build(const std::filesystem::path& file, const Tables& tables, Models& models, const Edited* edited) {
  Site site{.file = PlanName(file)};
  const std::vector<Statement> plan = ReadStatements(file);
  const bool named = !plan.empty() && plan[0].word == "map" && !plan[0].names.empty();
  const Row map = named ? tables["Scene"].Get(plan[0].names[0]) : Row();
  // On failure the site comes back with a mistake and without its map, so mistakes are to be
  // looked at before the rest is used.
  if (!map || file.stem() != "Map" + map.Id()) {
    site.Mistake(1, "MapN.plan begins with \"map N\", where N is the id of a row of table Scene");
    return site;
  }
  const map_rules::Traffic* traffic = map_rules::FindTraffic(map.Text("traffic"));
  if (!traffic) {
    // Added directly, since Mistake would blame the plan for what stands in table Scene.
    site.mistakes.push_back(fmt::format("{}: unknown traffic \"{}\"", map.Where(), map.Text("traffic")));
    return site;
  }
  // Filled before the Builder runs: OpenArea looks areas up by the map's id, and RelationKey needs
  // the shift.
  site.map = {map.Id(), map.Float("shift_x"), map.Float("shift_z"), map.Text("roofs"), map.Text("parking"),
              *traffic, Bays(tables, map)};
  // The groups are optional and shared by the plans in the same folder.
  const auto groups = file.parent_path() / "sets.txt";
  Builder(site, tables, models, edited)
      .Run(plan, std::filesystem::exists(groups) ? ReadStatements(groups) : std::vector<Statement>{});
  return site;
}

}  // namespace plan

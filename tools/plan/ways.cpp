/*
 * Checks that the waypoints of a finished site can be used: that each has floor and room, that
 * those in sight of each other can be walked between, and that a way leads to them. The
 * constructor of Ways gathers markers, obstacles and blinds; Check then judges single markers,
 * joins pairs and follows the joins. Join has to run before CheckBays and CheckReach, which read
 * joined_. Markers are known by their index in markers_, so that list must not change once it is
 * built. What is wrong goes to Site::Mistake with the line of the plan.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "tools/plan/site.h"

namespace plan {
namespace {

using map_rules::kMarkerHeight, map_rules::kMarkerRadius, map_rules::kSight;

// The greatest rise from the present height that still counts as floor to step onto.
constexpr double kStep = 0.35;
// How far to either side of the line a walker is probed, and how high above the floor the head is.
constexpr double kShoulder = 0.06, kHead = 1.4;

// Walking is judged from floor, sight from at, which lies kMarkerHeight above it.
struct Marker {
  size_t area;
  NPCPointType kind;
  int line;
  Vec floor, at;
};

// A solid with the upright box around it, which rules most lines out at once.
struct Obstacle {
  Box box;
  Vec low, high;
  int line;  // of the item; 0 for floors and walls

  // The bounds start inside out, so that the first corner sets both of them.
  Obstacle(Box b, int item_line) : box(std::move(b)), low{1e9, 1e9, 1e9}, high{-1e9, -1e9, -1e9}, line(item_line) {
    for (int corner = 0; corner < 8; ++corner) {
      // Each bit of corner picks the side on one axis: corner 5 is +x, -y, +z.
      const Vec p = box.ToWorld({box.size.x * (corner & 1 ? .5 : -.5), box.size.y * (corner & 2 ? .5 : -.5),
                                 box.size.z * (corner & 4 ? .5 : -.5)});
      low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
      high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
  }
  bool Holds(Vec p) const {
    return p.x >= low.x && p.x <= high.x && p.z >= low.z && p.z <= high.z && p.y >= low.y && p.y <= high.y &&
           box.Contains(p);
  }
  // The line counts only up to the fraction "until" of its way from a to b; a box entered at or
  // after that doesn't block.
  bool Blocks(Vec a, Vec b, double until) const {
    if (std::max(a.x, b.x) < low.x || std::min(a.x, b.x) > high.x || std::max(a.z, b.z) < low.z ||
        std::min(a.z, b.z) > high.z || std::max(a.y, b.y) < low.y || std::min(a.y, b.y) > high.y)
      return false;
    return box.Enter(a, b) < until;
  }
};

bool IsVehicleArea(std::string_view name) {
  static constexpr std::string_view areas[] = {"parking_area", "ship_area", "bus_area", "vipcar_area", "sponsor_car"};
  return std::ranges::count(areas, name) > 0;
}

class Ways {
 public:
  Ways(Site& site, const Tables& tables, Models& models) : site_(site) {
    for (const Box& solid : site.solids) obstacles_.emplace_back(solid, 0);
    // What was added so far are the site's solids. Items come after this mark, so they can stand
    // in the way but are never taken for floor.
    floors_ = obstacles_.size();
    for (const Box& blind : Blinds(site)) blinds_.emplace_back(blind, 0);
    for (size_t area = 0; area < site.areas.size(); ++area) {
      for (const Waypoint& p : site.areas[area].points) Add(area, p.kind, p.line, p.at);
      for (const Item& item : site.areas[area].items) AddItem(area, item, tables, models);
      for (const Item& seat : site.areas[area].seats) Add(area, GuestPoint, seat.line, seat.at);
      if (site.areas[area].name != site.map->parking) continue;
      // The bays' markers are added in one run, so two indexes are enough to find them again; the
      // second is one past the last.
      bays_.first = markers_.size();
      for (const Bay& bay : site.map->bays) {
        Add(area, GuestPoint, site.areas[area].line, bay.at);
        bay_yaw_ = bay.yaw;
      }
      bays_.second = markers_.size();
    }
  }

  void Check() {
    for (const Marker& m : markers_) CheckPlace(m);
    Join();
    CheckBays();
    CheckReach();
    if (markers_.size() > 600)
      site_.Mistake(1, fmt::format("{} waypoints; the game's path tables want 600 at most", markers_.size()));
  }

 private:
  void Add(size_t area, NPCPointType kind, int line, Vec floor) {
    markers_.push_back({area, kind, line, floor, floor + Vec{0, kMarkerHeight, 0}});
  }

  void AddItem(size_t area, const Item& item, const Tables& tables, Models& models) {
    const Row row = tables["Model"].Get(item.model);
    // An item that is a seat becomes a waypoint instead of an obstacle. The key is built from the
    // list number: list 12 asks for 1201.
    if (const map_rules::Seat* seat = map_rules::FindSeat(map_rules::Family(item.family), item.list * 100 + 1))
      return Add(area, seat->kind, item.line, item.at);
    const Model* model = models.Find(row.Text("mesh"));
    if (!model)
      return site_.Mistake(item.line, fmt::format("no mesh \"{}\" for \"{}\"", row.Text("mesh"), item.family));
    const Row level = tables["SceneAreaFacilityLevel"].Get(item.list * 100 + 1);
    const std::string& name = row.Text("model");
    // These items are left out of the obstacles, so they block neither sight nor steps.
    if (map_rules::LetsThrough(name, item.list * 100 + 1) || level.Text("price_type") == "2" ||
        std::ranges::count(map_rules::kLowTables, map_rules::Family(name)) > 0)
      return;
    // The box is centred on the model's middle, turned with the item, as the model's origin may
    // lie elsewhere.
    const Vec middle = (model->low + model->high) * 0.5;
    obstacles_.emplace_back(Box{item.at + Turn(middle, item.yaw), model->high - model->low, item.yaw, 0, item.family},
                            item.line);
  }

  std::string Name(const Marker& m) const {
    return fmt::format("{} point of {} at {}", PointName(m.kind), site_.areas[m.area].name, Place(m.floor));
  }

  // As whoever put it there sees it: in the plan or in the editor.
  std::string Place(Vec at) const {
    // Undoes the map's shift, so that the numbers match those in the editor.
    if (site_.edited) at = at + Vec{site_.map->shift_x, 0, site_.map->shift_z};
    return fmt::format("{:.1f},{:.1f}", at.x, at.z);
  }

  static std::string Line(const Marker& m) { return m.line > 0 ? fmt::format(" (line {})", m.line) : ""; }

  // The highest floor that a character coming at this height would stand on.
  double FloorAt(double x, double z, double height) const {
    // Without any floor the answer stays far below everything, which callers notice as a drop.
    double best = -1e6;
    for (size_t i = 0; i < floors_; ++i) {
      const Obstacle& o = obstacles_[i];
      if (x < o.low.x || x > o.high.x || z < o.low.z || z > o.high.z || o.low.y > height + kStep) continue;
      // Only the way up is limited: from height 0 a top at 0.3 is taken and one at 0.4 is passed
      // over, while a lower floor counts however deep it lies. Callers judge the drop themselves.
      if (const double top = o.box.TopAt(x, z); top <= height + kStep) best = std::max(best, top);
    }
    return best;
  }

  void CheckPlace(const Marker& m) {
    if (std::abs(FloorAt(m.floor.x, m.floor.z, m.floor.y) - m.floor.y) > 0.25)
      site_.Mistake(m.line, "no floor under the " + Name(m));
    const Vec head = m.floor + Vec{0, kHead, 0};
    for (const Obstacle& o : obstacles_) {
      Box wide = o.box;
      // Half of this goes to each side, so a marker needs 0.15 of room around it; the height of
      // the box stays as it is.
      wide.size = wide.size + Vec{0.3, 0, 0.3};
      // The second test follows the upright line from the marker to the head, to find things that
      // hang above the marker. The first obstacle ends the check, so one marker isn't told about
      // twice here.
      if (wide.Contains(m.at) || o.Blocks(m.at, head, 1))
        return site_.Mistake(m.line, fmt::format("{} stands in the way at the {}", o.box.what, Name(m)));
    }
    for (const Marker& other : markers_)
      if (&other != &m && Length(other.at - m.at) < kMarkerRadius)
        return site_.Mistake(m.line, fmt::format("the {} and the {} cover each other", Name(m), Name(other)));
  }

  // The game's rule: markers see each other when nothing solid, other markers included, lies between.
  bool Sees(size_t from, size_t to) const {
    const Vec a = markers_[from].at, b = markers_[to].at;
    const double distance = Length(b - a);
    if (distance > kSight) return false;
    // The line ends at the surface of the target's sphere, not at its centre: were the radius 0.5,
    // markers 2 apart would use the first 0.75 of it. What touches the target only within its
    // sphere doesn't hide it.
    const double until = distance > kMarkerRadius ? 1 - kMarkerRadius / distance : 1;
    for (const Obstacle& o : obstacles_)
      if (o.Blocks(a, b, until)) return false;
    for (const Obstacle& blind : blinds_)
      if (blind.Blocks(a, b, until)) return false;
    // A cheap test in x and z that spares most markers the sphere test; the height isn't compared,
    // so it stays 0.
    const Vec low{std::min(a.x, b.x) - kMarkerRadius, 0, std::min(a.z, b.z) - kMarkerRadius};
    const Vec high{std::max(a.x, b.x) + kMarkerRadius, 0, std::max(a.z, b.z) + kMarkerRadius};
    for (size_t i = 0; i < markers_.size(); ++i) {
      const Vec c = markers_[i].at;
      if (i == from || i == to || c.x < low.x || c.x > high.x || c.z < low.z || c.z > high.z) continue;
      if (EnterSphere(c, kMarkerRadius, a, b) < until) return false;
    }
    return true;
  }

  // What the game joins, people will walk: there must be floor all along and nothing that stops them. They slide past
  // corners, unless the line all but touches one.
  void CheckWalk(const Marker& a, const Marker& b) {
    const Vec way = b.floor - a.floor;
    const double distance = std::hypot(way.x, way.z);
    // Level, at right angles to the way and kShoulder long. The lower limit on the distance avoids
    // dividing by zero when one marker stands above the other.
    const Vec side = Vec{way.z, 0, -way.x} * (kShoulder / std::max(distance, 0.1));
    double height = a.floor.y;
    // Probes lie at most 0.25 apart: over a distance of 5, t grows by 0.05. Anything shorter than
    // 0.25 is probed at its two ends.
    for (double t = 0; t <= 1; t += 0.25 / std::max(distance, 0.25)) {
      const Vec p = a.floor + way * t;
      const double floor = FloorAt(p.x, p.z, height);
      // A drop of more than 0.6 between two probes counts as missing floor, and so does no floor
      // at all.
      if (floor < height - 0.6)
        return Once(b.line, fmt::format("the {} is seen from the {}{} but there is no floor at {}", Name(b), Name(a),
                                        Line(a), Place(p)));
      // The height follows the ground, so a ramp is climbed in small rises, though its head is far
      // more than kStep above its foot.
      height = floor;
      const Vec hip{p.x, floor + 0.5, p.z};
      for (const Obstacle& o : obstacles_)
        if (o.Holds(hip) || o.Holds(hip + side) || o.Holds(hip - side))
          return Once(b.line, fmt::format("{} at {} is in the way from the {}{} to the {}", o.box.what, Place(p),
                                          Name(a), Line(a), Name(b)));
    }
  }

  void Once(int line, const std::string& reason) {
    // One badly placed waypoint can spoil the walk from many others; only the first complaint for
    // its line is passed on.
    if (told_.insert(line).second) site_.Mistake(line, reason);
  }

  void Join() {
    joined_.resize(markers_.size());
    for (size_t a = 0; a < markers_.size(); ++a) {
      for (size_t b = a + 1; b < markers_.size(); ++b) {
        // Each pair is tested once, from the earlier marker to the later one, and joined both
        // ways.
        if (Length(markers_[a].at - markers_[b].at) < map_rules::kSameSpot || !Sees(a, b)) continue;
        joined_[a].push_back(b), joined_[b].push_back(a);
        // The join stays even if the walk fails, because the game joins by sight alone. The
        // complaint goes to the later marker's line.
        CheckWalk(markers_[a], markers_[b]);
      }
    }
  }

  // Locked areas have no markers, so the way to an area may lead through open areas and the area itself only.
  std::vector<bool> Reached(size_t area, auto&& is_start) const {
    std::vector<bool> reached(markers_.size());
    std::vector<size_t> open;
    // Starts count even in a locked area; the lock is only tested on markers reached from others.
    for (size_t i = 0; i < markers_.size(); ++i)
      if (is_start(markers_[i])) open.push_back(i), reached[i] = true;
    while (!open.empty()) {
      const size_t from = open.back();
      open.pop_back();
      for (size_t to : joined_[from]) {
        if (reached[to] || (site_.areas[markers_[to].area].locked && markers_[to].area != area)) continue;
        reached[to] = true;
        open.push_back(to);
      }
    }
    return reached;
  }

  // Cars and boats stop before their bay and back into it along a quarter circle, which ends there only when they come
  // from straight ahead of it.
  void CheckBays() {
    if (!site_.map->traffic.backs) return;
    const auto gate = std::ranges::find_if(markers_, [&](const Marker& m) {
      return m.kind == LineUpPoint && site_.areas[m.area].name == site_.map->parking;
    });
    // Without a line-up point in the parking area there is no route to judge.
    if (gate == markers_.end()) return;
    const std::vector<size_t> before = Routes(gate - markers_.begin());
    const Vec side = Turn({1, 0, 0}, bay_yaw_);
    // Only the offset across the bay matters: a stop 7 ahead and 0.3 aside passes, one 0.6 aside
    // doesn't. A bay that no route reaches still has the gate as its predecessor, so the index is
    // valid.
    for (size_t i = bays_.first; i < bays_.second; ++i)
      if (const Marker& stop = markers_[before[i]]; std::abs(Dot(stop.floor - markers_[i].floor, side)) > 0.5)
        site_.Mistake(stop.line,
                      fmt::format("vehicles turn askew into the {} from the {}", Name(markers_[i]), Name(stop)));
  }

  // For every marker the one before it on the shortest way from `start`.
  std::vector<size_t> Routes(size_t start) const {
    std::vector<double> length(markers_.size(), 1e9);
    std::vector<size_t> before(markers_.size(), start);
    // Ordered by length first, so the front is always the nearest marker still open.
    std::set<std::pair<double, size_t>> open{{0, start}};
    length[start] = 0;
    while (!open.empty()) {
      const size_t from = open.extract(open.begin()).value().second;
      for (size_t to : joined_[from]) {
        const double through = length[from] + Length(markers_[to].at - markers_[from].at);
        if (through >= length[to]) continue;
        // The old entry is found by its old length, so it must go before length[to] changes. On
        // the first visit there is none to erase.
        open.erase({length[to], to});
        length[to] = through, before[to] = from;
        open.emplace(through, to);
      }
    }
    return before;
  }

  void CheckReach() {
    const auto born_in = [&](auto&& fits) {
      // The test is copied into the answer, since it is a temporary of the call that made it.
      return [&, fits](const Marker& m) { return m.kind == BornPoint && fits(site_.areas[m.area].name); };
    };
    // The search is repeated for every area, because which locked area may be entered depends on
    // the goal.
    for (size_t area = 0; area < site_.areas.size(); ++area) {
      const std::string& name = site_.areas[area].name;
      const auto on_foot = Reached(area, born_in([](const std::string& n) { return n == "born_area"; }));
      // Vehicles may start at the parking area's born points or at those of the area itself,
      // people only in "born_area".
      const auto driving =
          Reached(area, born_in([&](const std::string& n) { return n == site_.map->parking || n == name; }));
      const bool flies = site_.map->traffic.flies && (name == "vipcar_area" || name == "sponsor_car");
      for (size_t i = 0; i < markers_.size(); ++i) {
        const Marker& m = markers_[i];
        if (m.area != area) continue;
        // Even in a vehicle area these three kinds must be reached on foot.
        const bool vehicle =
            IsVehicleArea(name) && m.kind != GetOffPoint && m.kind != CardPoint && m.kind != StaffPoint;
        // Where these vehicles fly in, they need no way along the ground.
        if (vehicle && flies) continue;
        if (!(vehicle ? driving : on_foot)[i]) site_.Mistake(m.line, "no way leads to the " + Name(m));
      }
    }
  }

  Site& site_;
  std::vector<Marker> markers_;
  std::vector<Obstacle> obstacles_;  // floors and walls first
  // How many of the first obstacles FloorAt may take for floor.
  size_t floors_ = 0;
  // These block sight only; the checks of places and walks don't look at them.
  std::vector<Obstacle> blinds_;
  std::vector<std::vector<size_t>> joined_;
  std::set<int> told_;
  std::pair<size_t, size_t> bays_;  // their markers, from and to
  double bay_yaw_ = 0;
};

}  // namespace

void CheckWays(Site& site, const Tables& tables, Models& models) {
  // The solids are copied here, so the site must be complete before the call.
  Ways ways(site, tables, models);
  ways.Check();
}

}  // namespace plan

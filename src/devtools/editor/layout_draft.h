#pragma once

#include <string>
#include <vector>

#include "engine/math.h"
#include "world/layout/map_info.h"
#include "world/points/npc_point_type.h"

// The layout of a map while a designer works on it. Every item and waypoint has a number of its own, and chairs and
// waypoints know their table, wherever that goes. What nobody touches is written back as it came. Places are those of
// the layout text, in metres.
//   draft.Begin();
//   for (int thing : draft.WithCompany({table})) draft.Move(thing, draft.Find(thing)->Place() + Vec3(2, 0, 0));
//   draft.Undo();
class LayoutDraft {
 public:
  struct Thing {
    int id = 0;
    bool waypoint = false;  // else an item
    int table = 0;          // that it belongs to; 0: it is free
    int first = 0;          // of a waypoint with several positions the first one; 0: this is it
    std::string area;       // that lists it
    ItemInfo entry;         // with one position

    engine::Vec3 Place() const;
    engine::Quat Turned() const;
    NPCPointType Kind() const;  // of a waypoint
    bool IsTable() const;
  };
  struct Cells {  // from corner to corner, both included
    int x0, z0, x1, z1;
  };

  LayoutDraft() = default;
  explicit LayoutDraft(MapInfo map);                // throws std::invalid_argument when it makes no sense
  MapInfo Record(const std::string& map_id) const;  // for the file

  const std::vector<Thing>& Things() const { return now_.things; }
  const Thing* Find(int id) const;                                         // null when there is none
  const std::vector<RegionSaveInfo>& Areas() const { return now_.areas; }  // without their things
  const RegionSaveInfo* Area(const std::string& name) const;               // null when there is none
  std::string AreaAt(engine::Vec3 place) const;                            // empty: none
  std::vector<int> WithCompany(std::vector<int> things) const;             // and what belongs to the tables among them
  // Tables so near to each other that the game couldn't tell whose chairs are whose.
  std::vector<int> Entangled() const;

  void Begin();               // what follows is one step that can be taken back
  void Replace(MapInfo map);  // everything, in a step; throws as the constructor does
  bool Undo();
  bool Redo();
  bool CanUndo() const { return !before_.empty(); }
  bool CanRedo() const { return !after_.empty(); }
  bool Changed() const { return now_.step != saved_; }
  void Saved() { saved_ = now_.step; }

  void Move(int id, engine::Vec3 place);  // on the floor of another area it belongs there
  void Turn(const std::vector<int>& things,
            float degrees);  // each about itself, or about its table when that turns too
  std::vector<int> Copy(const std::vector<int>& things);
  void Remove(const std::vector<int>& things);
  // A row of "SceneAreaFacilityLevel". A table brings chairs and waypoints like others of its kind.
  std::vector<int> AddItem(int item, engine::Vec3 place);
  int AddWaypoint(NPCPointType kind, engine::Vec3 place, const std::string& area = "");  // empty: the one there
  void SetLevel(int id, int level);  // that it comes with; 0: the player builds it

  void AddArea(const std::string& name);  // unless there is one
  void SetPriority(const std::string& area, int level);
  void Paint(const std::string& area, Cells cells, int height, bool clear);
  void SetCells(const std::string& area, std::vector<AreaMeshData> cells);

 private:
  struct State {
    int step = 0;
    std::vector<RegionSaveInfo> areas;
    std::vector<Thing> things;
  };
  Thing* At(int id) { return const_cast<Thing*>(Find(id)); }
  RegionSaveInfo* AreaOf(const std::string& name) { return const_cast<RegionSaveInfo*>(Area(name)); }
  int Add(Thing thing);
  void Take(const RegionSaveInfo& area, const std::vector<ItemInfo>& entries, bool waypoints);
  void FindTables();
  int NearestTable(engine::Vec3 place) const;
  void BringCompany(int table);

  MapInfo frame_;  // what else the file holds
  State now_;
  std::vector<State> before_, after_;
  int next_id_ = 1, last_step_ = 0, saved_ = 0;
};

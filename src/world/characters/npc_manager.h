#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "player/kinds/npc_type.h"
#include "world/points/find_path.h"

class ActionBase;
struct NPCInfos;

// The director of the characters of a map scene. It keeps the map walkable (waypoints, and the ways between them) and
// makes every character; who comes when is up to its parts beside it: GuestDirector, VehicleDirector …
class NPCManager : public Component, public MsgListener {
 public:
  using Template = std::shared_ptr<const NPCInfos>;

  // A random one of those that fit and are loaded; empty when none is.
  static Template OneOf(const std::function<bool(const NPCInfos&)>& fits);
  // A character at a waypoint, one that left before or a new one, named like "custom12" or "luxury_car7"; `behaviour`
  // is its class. It waits for its own Entrance, DriveIn or Employ. Empty without template or waypoint.
  Ref<ActionBase> CreateNPC(const Template& who, std::string_view behaviour, Ref<Object> bornPoint);
  // It has left: to the pool, and its number is free again.
  void Release(Ref<ActionBase> npc);

  // Readies a character, new or used before, to walk this map from the waypoint where it enters.
  void InitNPC(NPCType npcType, ActionBase& npcAction, int id, Ref<Object> bornPoint) const;

  bool Open() const { return begin_create_ && !finding_path_; }  // guests and vehicles may come

  void OnCreate() override;
  void OnDestroy() override;

 private:
  void BuildPaths();
  void LightTimeGate();
  void OnMapLoaded();
  Task OnReceiveBuild();
  int NewId();
  Ref<Object> Parent();

  FindPath find_path_;
  Ref<Object> npc_parent_, time_gate_;
  std::map<int, Ref<ActionBase>> present_;  // by number
  int id_count_ = -1;                       // handed out last
  TaskId on_receive_build_fun_;
  std::set<std::string> built_;  // regions that it makes ways for
  bool begin_create_ = false;    // the map is ready, and no lesson runs
  bool finding_path_ = false;    // new waypoints are on their way
};

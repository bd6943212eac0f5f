#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "guests/npc_type.h"
#include "world/points/find_path.h"

class ActionBase;

// The director of the characters of a map scene. It keeps the map walkable: waypoints, and the ways between them.
class NPCManager : public Component, public MsgListener {
 public:
  void OnCreate() override;
  void OnDestroy() override;

  // Readies a character, new or used before, to walk this map from the waypoint where it enters.
  void InitNPC(NPCType npcType, ActionBase& npcAction, int id, Ref<Object> bornPoint) const;

 private:
  void BuildPaths();
  Task OnReceiveBuild();

  FindPath findPath;
  Ref<Object> smokePrefab;
  TaskId onReceiveBuildFun;
  bool findingPath = false;  // new waypoints are on their way
};

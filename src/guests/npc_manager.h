#pragma once

#include <string>

#include "engine/names.h"
#include "frame/msg_listener.h"
#include "world/find_path.h"

// The director of the characters of a map scene. It keeps the map walkable: waypoints, and the ways between them.
class NPCManager : public Component, public MsgListener {
 public:
  void OnCreate() override;
  void OnDestroy() override;

  // Waypoints by number, for ActionBase::SetPathIdList.
  const FindPath::PathIds& GetPathIdList() const { return findPath.GetPathIdList(); }

 private:
  void BuildPaths();
  Task OnReceiveBuild();

  FindPath findPath;
  TaskId onReceiveBuildFun;
  bool findingPath = false;  // new waypoints are on their way
};

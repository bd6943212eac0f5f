#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "world/characters/npc_manager.h"

// One side of the director, with characters of its own: a component beside NPCManager.
class DirectorPart : public Component, public MsgListener {
 public:
  virtual void OnMapReady() {}                                  // waypoints and ways are there
  virtual void OnRegionBuilt(const std::string& /*region*/) {}  // made anew, with those of this region

 protected:
  NPCManager& Manager() const { return *Get<NPCManager>(); }
};

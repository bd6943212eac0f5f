#pragma once

#include "engine/names.h"

namespace engine {
class Animator;
}
struct EventData;

// A barrier across the road. It opens for every vehicle that passes and shuts 1.5 s later.
class RoadBarAction : public Component {
 public:
  static constexpr const char* animatKey = "play";
  static constexpr int down = 1, up = 2;

  void OnCreate() override;

  void OnReceivePassRoadBar(EventData& eventData);

 private:
  Task WatchRoad();
  bool SomebodyPasses() const;
  Task OutoDown();

  Ref<engine::Animator> animator_;
  TaskId shut_;
};

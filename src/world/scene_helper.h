#pragma once

#include <string>
#include <vector>

#include "engine/drawing/material.h"
#include "engine/motion/tween.h"
#include "engine/names.h"
#include "frame/singleton.h"
#include "player/kinds/work_type.h"
#include "world/points/path_graph.h"

namespace engine {
class MeshRenderer;
}

namespace Pellmora::Utils {

// Small services of a map scene: highlights, taps on the interface, shortest ways between waypoints.
class SceneHelper : public Singleton<SceneHelper> {
 public:
  PathGraph Ways;  // between the waypoints, by their numbers

  // --- highlights: one of models and one of a region at a time, pulsing also while the game is paused
  void EnableHighLight(const std::vector<Ref<Object>>& objList, int id);
  void EnableAlphaHighLight(const std::vector<Ref<Object>>& objList, int id);  // the objects go when it ends
  void DisableHightLight();
  void SetRegionHighLight(const std::string& regionName, bool show);

  // --- input and screen
  static bool IsPointerOnUI();
  static bool IsPad();  // height / width below 1.5

  // --- light
  static void SetLightObjState(Ref<Object> tf, WorkType workType);

 private:
  struct Highlighted {
    Ref<Object> object;
    std::vector<engine::Asset<engine::Material>> materials;  // before the highlight
  };
  void Glow(Ref<engine::MeshRenderer> renderer, std::vector<engine::Asset<engine::Material>> materials);

  std::vector<engine::TweenId> highlight_tweens_;
  std::vector<Highlighted> prev_objs_;
  bool is_alpha_ = false;  // they are previews, which the highlight owns
  engine::Asset<engine::Material> highlight_;
  Ref<Object> region_high_light_obj_;  // "SelectRegion", the box over a region
  engine::TweenId region_tween_;
};

}  // namespace Pellmora::Utils

using Pellmora::Utils::SceneHelper;

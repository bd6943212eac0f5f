#pragma once

#include "engine/names.h"

// The guided lessons of a map scene.
class TutorialManager : public Component {
 public:
  inline static bool EnableTutorial = false;  // the guided lesson may start at all
  inline static bool IsTutorial = false;      // a lesson is running
};

#pragma once

#include "engine/names.h"

// Tells the player that the program is of another version than the server's assets. It stays until the game is left.
class UpdateVersionWindow : public Component {
 public:
  void OnStart() override;
  void OkCallback();      // opens the page from which the program is updated
  void CancleCallback();  // quits
};

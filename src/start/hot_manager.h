#pragma once

#include "frame/singleton.h"

// The place of a service that would replace code in a running game. This game has none.
class HotManager : public Singleton<HotManager> {
 public:
  void Init() {}
};

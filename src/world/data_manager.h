#pragma once

#include "frame/singleton.h"
#include "world/map_details.h"

// Keeps the world's configuration and the layout of the current map.
class DataManager : public Singleton<DataManager> {
 public:
  ::MapDetails MapDetails;  // empty until a layout is loaded
};

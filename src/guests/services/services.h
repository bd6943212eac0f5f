#pragma once

#include <string>

#include "engine/names.h"

class CustomBase;

// What guests do in an area with a service. `seconds` is how long that takes; the guest has its place there.
using Service = Task (*)(Ref<CustomBase> guest, float seconds);

struct AreaService {
  const char* area = "";
  Service use = nullptr;
  bool ride = false;  // shows its bar by itself, once the guest is on its way
};
const AreaService& ServiceOf(const std::string& area);

namespace services {

// --- stays.cpp
Task Eat(Ref<CustomBase> guest, float seconds);
Task Drink(Ref<CustomBase> guest, float seconds);
Task Watch(Ref<CustomBase> guest, float seconds);
// --- strolls.cpp
Task Dance(Ref<CustomBase> guest, float seconds);
Task Shiver(Ref<CustomBase> guest, float seconds);
Task TakePictures(Ref<CustomBase> guest, float seconds);
// --- water.cpp
Task Swim(Ref<CustomBase> guest, float seconds);
Task Paddle(Ref<CustomBase> guest, float seconds);
Task Soak(Ref<CustomBase> guest, float seconds);
// --- rides.cpp
Task Ski(Ref<CustomBase> guest, float seconds);
Task TravelInTime(Ref<CustomBase> guest, float seconds);
Task Race(Ref<CustomBase> guest, float seconds);

}  // namespace services

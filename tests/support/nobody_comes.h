#pragma once

#include "engine/world.h"

namespace support {

// From now on no guest and no vehicle comes to the map by itself.
inline void NobodyComes() {
  for (const char* stream : {"GuestDirector", "VehicleDirector"})
    engine::Destroy(engine::Find("NPCManager")->Get(stream));
}

}  // namespace support

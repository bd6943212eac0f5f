#pragma once

#include "engine/names.h"
#include "facilities/facility_level.h"

// One more level of a facility, as the player can buy it.
struct Upgrade {
  FacilityLevel now;
  FacilityLevel next = NextLevel(now);  // empty when the facility is complete

  float Profit() const { return next ? next.profit - (now.Built() ? now.profit : 0) : 0; }  // beyond the present one
  int Oxygen() const { return next ? next.consume - (now.Built() ? now.consume : 0) : 0; }
  bool LacksOxygen() const;
  bool LacksCash() const;
  bool Possible() const;  // also when a film would pay what is missing

  // Asks the server, whose answer changes the scene; or offers the film.
  void Buy(Ref<Component> owner) const;
};

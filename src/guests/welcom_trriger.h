#pragma once

#include "engine/names.h"

// Guests who come this way to a hot spring or a ski resort are greeted there.
class WelcomTrriger : public Component {
 public:
  void OnTriggerEnter(Ref<engine::Collider> other) override;
};

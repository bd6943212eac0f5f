#pragma once

inline constexpr int kStarsOfMap = 5;

// What all regular maps together must have before this one opens; each asks for more the later it comes.
template <class Row>
int StarsNeeded(const Row& scene) {
  return scene.Int("star_condition") + kStarsOfMap * (scene.Int("scene_order") - 2);
}

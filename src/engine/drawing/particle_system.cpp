/*
 * Keeps the time of an effect in two numbers: when it started on its clock, and the age at which
 * it was stopped, each -1 while it has not happened. Play, Stop and Rewind only set these, and Age
 * and Playing are derived from them on demand, so nothing needs stepping each frame.
 */
#include "engine/drawing/particle_system.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/fields.h"

namespace engine {

ENGINE_COMPONENT(ParticleSystem);

void ParticleSystem::Fields(engine::Fields& f) {
  f("duration", look_.duration);
  f("loops", look_.loops);
  f("rate", look_.rate);
  f("burst", look_.burst);
  f("life", look_.life);
  f("speed", look_.speed);
  f("size", look_.size);
  f("shrink", look_.shrink);
  f("spread", look_.spread);
  f("radius", look_.radius);
  f("gravity", look_.gravity);
  f("spin", look_.spin);
  f("colors", look_.colors);
  f("sprite", look_.sprite);
  f("unscaled", unscaled_);
  f("playOnEnable", plays_at_once_);
}

// What ends by itself does so while the game is paused, too.
double ParticleSystem::Clock() const { return unscaled_ || !look_.loops ? Time::Real() : Time::Now(); }

void ParticleSystem::OnEnable() {
  // This override hides the base's own hook, so it has to be called by hand.
  Listed::OnEnable();
  Rewind();
  if (plays_at_once_) Play();
}

void ParticleSystem::Play() {
  // A stopped effect whose last particles are still in the air starts afresh.
  if (Playing() && stopped_ < 0) return;
  started_ = Clock();
  stopped_ = -1;
}

void ParticleSystem::Stop() {
  // Only the first Stop counts; a later one would move the end of births.
  if (started_ >= 0 && stopped_ < 0) stopped_ = Age();
}

void ParticleSystem::Rewind() { started_ = stopped_ = -1; }

double ParticleSystem::Age() const { return started_ < 0 ? 0 : Clock() - started_; }

bool ParticleSystem::Playing() const {
  if (started_ < 0) return false;
  if (look_.loops && stopped_ < 0) return true;
  // The last particle is born at the stop or at the end of the duration, whichever is earlier; a
  // stopped loop has only the stop.
  const double last_birth = look_.loops    ? stopped_
                            : stopped_ < 0 ? look_.duration
                                           : std::min<double>(stopped_, look_.duration);
  // With duration 1 and life 0.5 to 1 it plays until age 2; stopped at 0.4, until 1.4. The larger
  // number counts, whatever their order.
  return Age() < last_birth + std::max(look_.life.x, look_.life.y);
}

}  // namespace engine

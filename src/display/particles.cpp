/*
 * Derives particles from the age of their effect instead of moving them a little each frame. Find
 * looks up the effect's cloud, lets Bear add the flights born since the last call, drops those
 * whose life is over and computes the rest from the seconds since their birth. The random values
 * are drawn once, in Begin, so a flight keeps its path. Find marks a cloud as seen and EndFrame
 * drops the unmarked ones, so EndFrame belongs after the frame's last Find.
 */
#include "display/particles.h"

#include <algorithm>
#include <cmath>

namespace display {

using engine::Color;
using engine::ParticleSystem;
using engine::Vec3;

namespace {

Color Mix(Color a, Color b, float t) {
  return {glm::mix(a.r, b.r, t), glm::mix(a.g, b.g, t), glm::mix(a.b, b.b, t), glm::mix(a.a, b.a, t)};
}

// Spreads the colors evenly over a life: with three of them a share of 0.75 gives place 1.5, half
// way from the second to the third. At share 1 both indices stop at the last.
Color At(const std::vector<Color>& colors, float share) {
  if (colors.empty()) return {};
  const float place = share * static_cast<float>(colors.size() - 1);
  const size_t from = std::min(static_cast<size_t>(place), colors.size() - 1);
  return Mix(colors[from], colors[std::min(from + 1, colors.size() - 1)], place - static_cast<float>(from));
}

// Age after which nothing is born any more.
double LastBirth(const ParticleSystem& effect) {
  // A negative StoppedAt counts as not stopped.
  const double end = effect.GetLook().loops ? effect.Age() : effect.GetLook().duration;
  return effect.StoppedAt() < 0 ? end : std::min(end, effect.StoppedAt());
}

}  // namespace

Particles::Flight Particles::Begin(const ParticleSystem& effect, double born) {
  const ParticleSystem::Look& look = effect.GetLook();
  const engine::Ref<engine::Object> object = effect.object();
  // The square root keeps the directions from crowding around the axis of the cone, which is y.
  const float away = glm::radians(look.spread) * std::sqrt(share_(random_)),
              around = Between({0, glm::two_pi<float>()});
  const Vec3 way(std::sin(away) * std::cos(around), std::cos(away), std::sin(away) * std::sin(around));
  // An even height and an even turn cover the sphere's surface evenly; the cube root below does
  // the same for its inside.
  const float height = Between({-1, 1}), turn = Between({0, glm::two_pi<float>()});
  const float wide = std::sqrt(1 - height * height);
  const Vec3 off =
      Vec3(wide * std::cos(turn), height, wide * std::sin(turn)) * look.radius * std::cbrt(share_(random_));
  const float scale = std::abs(object->Scale().x);
  // Life is at least 0.01, since Find divides by it.
  return {born,
          std::max(Between(look.life), 0.01f),
          object->ToWorld(off),
          object->Rotation() * way * Between(look.speed) * scale,
          Between(look.size) * scale,
          look.spin != 0 ? turn : 0,
          glm::radians(look.spin) * (share_(random_) < 0.5f ? -1.f : 1.f)};
}

void Particles::Bear(Cloud& cloud, const ParticleSystem& effect) {
  const ParticleSystem::Look& look = effect.GetLook();
  const double age = effect.Age(), last = LastBirth(effect);
  const double longest = std::max(look.life.x, look.life.y);
  const auto add = [&](double born) {
    // Skips a birth so old that even the longest life would be over.
    if (born + longest > age) cloud.flying.push_back(Begin(effect, born));
  };
  // Particles born before that have gone already.
  const double first = std::max(age - longest, 0.0);
  if (look.loops && look.duration > 0) cloud.round = std::max(cloud.round, std::lround(first / look.duration));
  // Jumps over births long past: at age 100, with a longest life of 2 and a rate of 10, counting
  // goes on from number 980. The maximum keeps the counter from going back and bearing a particle
  // twice.
  cloud.next = std::max(cloud.next, std::lround(first * look.rate));

  for (; cloud.round * look.duration <= std::min(age, last); ++cloud.round) {
    for (int i = 0; i < look.burst; ++i) add(cloud.round * look.duration);
    if (!look.loops || look.duration <= 0) {
      cloud.round = std::numeric_limits<int>::max();
      break;
    }
  }
  // Birth n comes at n / rate, whatever the frame rate: at rate 4 an age of 1.1 has brought
  // numbers 0 to 4.
  if (look.rate > 0)
    for (; static_cast<double>(cloud.next) / look.rate <= std::min(age, last); ++cloud.next)
      add(static_cast<double>(cloud.next) / look.rate);
  cloud.age = age;
}

const std::vector<Particle>& Particles::Find(const ParticleSystem& effect) {
  shown_.clear();
  Cloud& cloud = clouds_[&effect];
  cloud.seen = true;
  const double age = effect.Age();
  // An age that went back means a new start. The fresh cloud has `seen` set by default, so
  // EndFrame still keeps it.
  if (age < cloud.age) cloud = {};
  if (!effect.Playing()) return shown_;
  Bear(cloud, effect);
  std::erase_if(cloud.flying, [&](const Flight& flight) { return age >= flight.born + flight.life; });
  const ParticleSystem::Look& look = effect.GetLook();
  // Half the gravity, for the fall of g * t * t / 2.
  const float fall = look.gravity * std::abs(effect.object()->Scale().x) / 2;
  for (const Flight& flight : cloud.flying) {
    const auto seconds = static_cast<float>(age - flight.born);
    const float share = seconds / flight.life;
    shown_.push_back({flight.from + flight.speed * seconds - Vec3(0, fall * seconds * seconds, 0),
                      flight.size * (1 - look.shrink * share), flight.turn + flight.spin * seconds,
                      At(look.colors, share)});
  }
  return shown_;
}

void Particles::EndFrame() {
  // Erasing must come before the marks are reset, or every cloud would go.
  std::erase_if(clouds_, [](const auto& one) { return !one.second.seen; });
  for (auto& [effect, cloud] : clouds_) cloud.seen = false;
}

}  // namespace display

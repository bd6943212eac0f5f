/*
 * Moves the parts of a house level that a pulled pin sets going. A pulled needle slides aside and
 * is switched off; whatever stood on it finds no floor under its feet in the next frame and falls.
 * The triggers only hold data, which the roles read.
 */
#include "minigames/dream_house/dream_house_pieces.h"

#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/physics/physics.h"

ENGINE_COMPONENT(DreamHouseNeedle);
ENGINE_COMPONENT(DreamHouseTrigger);
ENGINE_COMPONENT(DreamHouseItem);

namespace {

constexpr float kPull = 9.8f;  // metres a second, each second
constexpr float kHips = 0.5f;  // metres above the feet, from where the floor is felt

}  // namespace

std::span<const std::string_view> NamesOf(HouseWay) {
  static constexpr std::string_view kNames[] = {"left", "right", "up", "down"};
  return kNames;
}
std::span<const std::string_view> NamesOf(DreamHouseItem::Kind) {
  static constexpr std::string_view kNames[] = {"trap", "gift", "exit"};
  return kNames;
}

Vec3 ToVec(HouseWay way) {
  // In the order of HouseWay, whose number is the index here and in the names above.
  static constexpr Vec3 kWays[] = {{-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
  return kWays[static_cast<int>(way)];
}

void DreamHouseNeedle::Fields(engine::Fields& f) {
  f("way", way);
  f("cells", cells);
  f("open", open);
}

void DreamHouseNeedle::Pull() {
  // A second pull does nothing. The pin counts as open at once, while it is still sliding.
  if (std::exchange(open, true)) return;
  const Vec3 to = object()->LocalPosition() + ToVec(way) * (kHouseCell * static_cast<float>(cells));
  engine::Tween::MoveLocal(object(), to, 0.2f).OnDone([this] { object()->SetActive(false); });
}

void DreamHouseTrigger::Fields(engine::Fields& f) {
  f("way", way);
  f("cells", cells);
  f("jump", jump);
  f("pins", pins);
}

void DreamHouseItem::Fields(engine::Fields& f) { f("kind", kind); }

void DreamHouseBase::OnFrame() {
  if (paused) return;
  speed_ = std::max(speed_ - kPull * Time::Delta(), fastest_);
  const float way = speed_ * Time::Delta();
  const Vec3 at = object()->Position();
  // The ray reaches as far below the feet as this frame's fall, so no floor is skipped: at -5 m/s
  // and 0.02 s it looks 0.1 m down.
  const auto floor = engine::Physics::RayCast(at + Vec3(0, kHips, 0), {0, -1, 0}, kHips + std::max(0.02f, -way),
                                              engine::Layers({"DreamHouse_bg", "DreamHouse_needle"}));
  // On the way up a floor doesn't count, or a jump would end as it begins.
  standing_ = floor && speed_ <= 0;
  if (standing_) speed_ = 0;
  object()->SetPosition({at.x, standing_ ? floor->point.y : at.y + way, at.z});
}

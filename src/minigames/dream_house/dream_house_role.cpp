/*
 * Plays the hero and his enemies as tasks that run across frames, while OnFrame lets them fall.
 * The hero walks to each trigger he touches, waits there for its pins, then walks or jumps on
 * until he meets an exit, a trap or an enemy. An enemy waits in Guard until it is roused, freezes
 * the hero, walks up and strikes. The two sides share the hero's fate and isDead, the reached flag
 * of the triggers and the spent flag of the traps.
 */
#include "minigames/dream_house/dream_house_role.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "frame/sound/audio_mannager.h"

ENGINE_COMPONENT(DreamHousePlayer);
ENGINE_COMPONENT(DreamHouseEnemy);

using engine::Tween;

namespace {

constexpr float kSpeed = 3;        // metres a second
constexpr float kReach = 1.2f;     // metres at which an enemy strikes
constexpr float kThink = 0.2f;     // seconds before somebody sets out
constexpr float kStartled = 0.4f;  // seconds until an enemy has seen what goes on
constexpr Vec2 kLeap{1.5f, 2};     // metres a second: sideways, up
constexpr float kToUs = 180;       // degrees: we look north

void PlaySound(const char* name) { AudioMannager::Instance().PlaySound(name); }

bool AllOpen(const std::vector<Ref<DreamHouseNeedle>>& pins) {
  return std::ranges::all_of(pins, [](const Ref<DreamHouseNeedle>& pin) { return pin->open; });
}

}  // namespace

void DreamHouseRole::OnFrame() {
  const bool stood = Standing();
  DreamHouseBase::OnFrame();
  // Only a change of footing starts a motion, so a walk isn't cut short in each frame; the dead
  // keep their pose.
  if (Standing() != stood && !isDead) Play(stood ? "leap" : "stand");
}

void DreamHouseRole::Play(const char* motion) { Get<engine::Animator>()->Play(motion); }

void DreamHouseRole::Face(float x) { Tween::Rotate(object(), {0, x == 0 ? kToUs : x > 0 ? 110.f : 250.f, 0}, 0.15f); }

// The way is measured after the wait, from where he has landed. The last step is cut to what is
// left, so he stops at x without overshooting; a pause uses up none of the way.
Task DreamHouseRole::WalkTo(float x) {
  co_await Seconds(kThink);
  while (!Standing()) co_await NextFrame();
  const float way = x - object()->Position().x;
  if (std::abs(way) < 0.05f) co_return;
  Face(way);
  Play("walk");
  for (float left = std::abs(way); left > 0;) {
    co_await NextFrame();
    if (paused) continue;
    const float step = std::min(left, kSpeed * Time::Delta());
    object()->Translate({std::copysign(step, way), 0, 0});
    left -= step;
  }
  Play("stand");
  Face(0);
}

void DreamHouseRole::Dead() {
  isDead = true;
  Tween::Rotate(object(), {0, kToUs, 90}, 0.3f);
}

void DreamHousePlayer::OnTriggerEnter(Ref<engine::Collider> other) {
  if (fate != Fate::Open || isDead) return;
  if (const auto trigger = other->object()->Get<DreamHouseTrigger>()) return Do(Follow(trigger));
  const auto item = other->object()->Get<DreamHouseItem>();
  if (!item || item->spent) return;
  if (item->kind == DreamHouseItem::Kind::Exit) return Win(item);
  // Spent is set before the effect, and enemies look at it too, so one trap strikes either the
  // hero or one enemy.
  item->spent = true;
  if (item->kind == DreamHouseItem::Kind::Trap) return Fail();
  hasGift = true;
  PlaySound("game03_huodelihe");
  Destroy(item->object());
}

// Between the two walks moving_ is false, which makes Waits() true and lets the player pull pins.
// Setting reached may rouse an enemy before the hero has even arrived.
Task DreamHousePlayer::Follow(Ref<DreamHouseTrigger> trigger) {
  trigger->reached = true;
  moving_ = true;
  const float x = trigger->object()->Position().x, way = ToVec(trigger->way).x;
  co_await WalkTo(x);
  moving_ = false;
  while (!AllOpen(trigger->pins)) co_await NextFrame();
  moving_ = true;
  if (trigger->jump)
    co_await Jump(way);
  else
    co_await WalkTo(x + way * kHouseCell * static_cast<float>(trigger->cells));
  moving_ = false;
}

Task DreamHousePlayer::Jump(float way) {
  Face(way);
  Play("leap");
  co_await Seconds(0.1f);
  speed_ = kLeap.y;
  // The check comes after a frame, since Standing() still holds from the ground when the leap
  // begins. On level ground the leap lasts about 2 * 2 / 9.8 = 0.41 s and carries him some 0.6 m.
  do {
    object()->Translate({way * kLeap.x * (paused ? 0 : Time::Delta()), 0, 0});
    co_await NextFrame();
  } while (!Standing());
  Play("stand");
}

void DreamHousePlayer::Win(Ref<DreamHouseItem> exit) {
  fate = Fate::Won;
  StopTask(doing_);
  PlaySound("game03_chenggong");
  if (const Ref<Object> leaf = exit->Child("Leaf")) Tween::Rotate(leaf, {0, 100, 0}, 0.4f);
  Face(0);
  Play("cheer");
}

// Leaves fate open, so that Fail can still follow, while isDead stops taps, pickups and changes of
// motion.
void DreamHousePlayer::Freeze() {
  isDead = true;
  StopTask(doing_);
  Play("stand");
}

void DreamHousePlayer::Fail() {
  if (fate != Fate::Open) return;
  fate = Fate::Lost;
  StopTask(doing_);
  PlaySound("game03_man_oh");
  // Named with its class, because his own Dead() leads back here and, with fate already Lost,
  // would return before he fell over.
  DreamHouseRole::Dead();
}

void DreamHouseEnemy::Fields(engine::Fields& f) {
  f("hero", hero);
  f("pins", pins);
  f("triggers", triggers);
}

bool DreamHouseEnemy::Roused() const {
  if (hero->isDead || hero->fate != DreamHousePlayer::Fate::Open || !Standing() || !hero->Standing()) return false;
  if (std::abs(hero->object()->Position().y - object()->Position().y) > 1) return false;
  // Without the check for empty, an enemy with no pins would be roused at once, as all_of holds
  // for an empty list.
  return (!pins.empty() && AllOpen(pins)) ||
         std::ranges::any_of(triggers, [](const Ref<DreamHouseTrigger>& trigger) { return trigger->reached; });
}

Task DreamHouseEnemy::Guard() {
  do {
    while (!Roused()) co_await NextFrame();
    // Roused is asked again after the start: if the hero has fallen or left the floor meanwhile,
    // the guard begins anew.
    co_await Seconds(kStartled);
  } while (!Roused());
  hero->Freeze();
  const float x = hero->object()->Position().x, way = x - object()->Position().x;
  // Stops within reach on its own side: from 1 to a hero at 5, it walks to 3.8.
  if (std::abs(way) > kReach) co_await WalkTo(x - std::copysign(kReach, way));
  Face(way);
  Play("strike");
  co_await Seconds(0.5f);
  hero->Fail();
}

void DreamHouseEnemy::OnTriggerEnter(Ref<engine::Collider> other) {
  const auto item = other->object()->Get<DreamHouseItem>();
  if (isDead || !item || item->kind != DreamHouseItem::Kind::Trap || item->spent) return;
  item->spent = true;
  Destroy(item->object(), 1);
  Dead();
}

void DreamHouseEnemy::Dead() {
  DreamHouseRole::Dead();
  StopTask(doing_);
  PlaySound("game03-zhangaiwuyundao");
  // Guard, stopped above, can no longer call Fail; without this the frozen hero's fate would stay
  // open and the window would go on waiting.
  if (hero->isDead) hero->Fail();  // who is struck down on his way has frightened him to death
  Later(1, [this] { object()->SetActive(false); });
}

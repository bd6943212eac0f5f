/*
 * Runs what a placed item does by itself once it is in the scene. Starting moves it from its
 * layout place to its scene place, an upgrade makes it bounce and smoke, and two kinds picked by
 * name have a life of their own: cable cars, driven frame by frame, and a show piece, driven by an
 * endless task. Parents, map shift and smoke come from ModelManager, whose Instance must be set
 * before an item starts.
 */
#include "world/models/model.h"

#include <cmath>

#include "engine/motion/animator.h"
#include "engine/physics/collider.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/object_pool_manager.h"
#include "world/layout/data_manager.h"
#include "world/map_rules.h"
#include "world/models/model_manager.h"

ENGINE_COMPONENT(Model);

using engine::Animator;
using engine::Collider;

namespace {

constexpr float kEffect = 2;  // seconds until smoke and bounce are gone
constexpr int kCarsInTurn = 4;

bool IsCableCar(const Object& item) { return map_rules::Family(item.Name()) == "KV4_HXC_lanche"; }

void ShowFire(const std::vector<Ref<Object>>& parts, bool show) {
  for (Ref<Object> part : parts)
    if (part && part->Name().substr(0, part->Name().find('_')) == "BXWP") part->SetActive(show);
}

}  // namespace

void Model::Fields(engine::Fields& f) {
  f("ModelType", ModelType);
  f("ModelKeyID", ModelKeyID);
  f("ModelLevel", ModelLevel);
  f("ItemID", ItemID);
  f("ModelStateType", ModelStateType);
  f("StartPosition", StartPosition);
  f("StartRotation", StartRotation);
  f("StartScale", StartScale);
  f("RegionName", RegionName);
  f("RelationID", RelationID);
}

void Model::OnStart() {
  // CreatItem sets the layout place, and the shift comes off here, once: x 120 with a shift of 100
  // becomes 20. StartPosition keeps the layout's value.
  object()->SetLocalPosition(object()->LocalPosition() - ModelManager::GetMapShiftPos());
  if (IsCableCar(*object())) {
    Get<Animator>()->SetEnabled(false);
    const int number = ++ModelManager::Instance->AddCableCarCount;
    // The first four cars set off after 6, 11, 16 and 21 seconds, so that they hang apart; later
    // ones wait for nothing.
    wait_update_ = number <= kCarsInTurn ? number * 5 + 1 : 0;
  }
  if (object()->Name() == "KV6_GW_long(Clone)") StartTask(ShowPiece());
}

void Model::OnFrame() {
  if (wait_update_ > 0) wait_update_ -= Time::Delta();
  if (wait_update_ <= 0 && IsCableCar(*object())) Ride();
}

// Guests get in during the first half of a round and out during the second.
void Model::Ride() {
  const Ref<Animator> animator = Get<Animator>();
  animator->SetEnabled(true);
  if (!animator->StateIs("ani_lanche")) return;
  float round = animator->NormalizedTime();
  // Takes off the rounds already done: 2.3 becomes 0.3. Exactly 2 becomes 1, the end of a round
  // and not the start of the next.
  if (round > 1) round -= std::ceil(round) - 1;
  const bool first_half = round >= 0.0001f && round < 0.5f;
  // At 0 the switch waits for the first half, at 1 for anything beyond 0.5. It flips after the
  // message, so each half is announced once although this runs every frame.
  if (LancheSwitch == 0 ? !first_half : round <= 0.5f) return;
  Fire("Msg_CanEnterOrLeaveVehicle",
       {LancheSwitch, ModelManager::Instance->GetSceneAreaFacilityID(object(), RegionName)});
  LancheSwitch = 1 - LancheSwitch;
}

void Model::UpgradeItemEff(bool childAnim) {
  if (object()->ActiveInScene()) StartTask(Bounce(childAnim));
}

// Hangs the item below a copy of the bounce animation, and puts it back when that has played once.
// NewBounce has its copies destroyed after kEffect seconds, so the animation must be over by then.
// Colliders are off meanwhile.
Task Model::Bounce(bool childAnim) {
  co_await Seconds(0.1f);
  const std::vector<Ref<Collider>> colliders = object()->GetAll<Collider>();
  for (Ref<Collider> collider : colliders) collider->SetEnabled(false);
  if (YanwuEff) Smoke();

  const Ref<Object> home = ModelManager::Instance->EquipParent();
  const Ref<Object> whole = NewBounce(*object());
  if (childAnim) {
    // Collected before the loop, because moving parts changes what hangs below the item. The item
    // itself is in the list too, and moves on to `whole` after the loop.
    grandFa = object()->Descendants(false);
    grandFa.insert(grandFa.begin(), object());
    for (Ref<Object> part : grandFa) part->SetParent(NewBounce(*part), Keep::World);
  }
  object()->SetParent(whole, Keep::World);
  const Ref<Animator> animator = whole->Get<Animator>();
  co_await Until([animator] { return animator->NormalizedTime() >= 1; });

  // The item goes home first; then its parts hang directly below it, those that were nested deeper
  // as well. Parts that vanished during the wait are skipped.
  object()->SetParent(home, Keep::World);
  if (childAnim)
    for (Ref<Object> part : grandFa)
      if (part && part != object()) part->SetParent(object(), Keep::World);
  for (Ref<Collider> collider : colliders)
    if (collider) collider->SetEnabled(true);
}

Ref<Object> Model::NewBounce(const Object& part) {
  const auto original = DataManager::Instance().Configuration<Template>("tandong");
  const Ref<Object> bounce =
      Instantiate(original->Root(), part.Position(), part.Rotation(), ModelManager::Instance->EquipParent());
  bounce->SetName("Tandong");
  bounce->SetLocalScale(Vec3(1));  // whatever its first picture shows, the part keeps its size
  Destroy(bounce, kEffect);
  return bounce;
}

void Model::Smoke() {
  const Ref<Object> smoke = ModelManager::Instance->TakeSmoke();
  if (!smoke) return;
  smoke->SetPosition(object()->Position());
  smoke_.push_back(smoke);
  Later(kEffect, [this, smoke] {
    // Off the list before it goes back, so that OnDestroy recycles just the smoke that is still
    // out.
    std::erase(smoke_, smoke);
    ObjectPoolManager::Instance().Recycle(smoke);
  });
}

// One turn takes 12.3 seconds: 8 idle, 1 of roaring without fire and 3.3 with it. The parts are
// collected anew each turn; before the first collection the list starts out empty and there is
// nothing to hide.
Task Model::ShowPiece() {
  const Ref<Animator> animator = Get<Animator>();
  for (;;) {
    ShowFire(grandFa, false);
    animator->Play("idle");
    co_await Seconds(8);
    animator->Play("roar");
    co_await Seconds(1);
    grandFa = object()->Descendants();
    grandFa.insert(grandFa.begin(), object());
    ShowFire(grandFa, true);
    animator->Play("roar");
    co_await Seconds(3.3f);
  }
}

void Model::OnDestroy() {
  for (Ref<Object> smoke : smoke_)
    if (smoke) ObjectPoolManager::Instance().Recycle(smoke);
}

#include "cards/gain_card_base.h"

#include <map>
#include <utility>

#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "world/characters/ai_prefab_load.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(GainCardBase);

namespace {

constexpr float kStays = 5;           // seconds at each place
constexpr float kAuraHeight = 0.05f;  // metres above the floor

}  // namespace

void GainCardBase::GainCard(std::string card, std::string star) {
  cardId = std::move(card);
  Init();
  ChangeStepEffect(std::move(star));
  const Ref<Object> place = NextPlace();
  if (!place) return DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), id);
  PlaceOn(place);
  startPoint = endPoint = place;
  Do(Stroll());
}

void GainCardBase::ChangeStepEffect(std::string star) {
  static const std::map<std::string, const char*> kAuras = {{"1", Define::OtherPrefabKey::EFF_puton},
                                                            {"2", Define::OtherPrefabKey::EFF_xique},
                                                            {"3", Define::OtherPrefabKey::EFF_chuanqi}};
  step = std::move(star);
  if (stepTran) Destroy(std::exchange(stepTran, nullptr));
  const auto aura = kAuras.find(step);
  if (aura == kAuras.end()) return;
  const Ref<Object> look = AIPrefabLoad::otherPref[aura->second];
  if (!look) return;
  stepTran = Instantiate(look, object());
  stepTran->SetLocalPosition({0, kAuraHeight, 0});
}

Task GainCardBase::Stroll() {
  for (;;) {
    TurnLike(endPoint);
    Animate(Define::AnimatKey::toStation);
    co_await Stay();
    const Ref<Object> next = NextPlace();
    if (!next) continue;
    PointManager::ResetMovePointTran(endPoint);
    Animate(Define::AnimatKey::stationToWalk);
    co_await WalkTo(next);
  }
}

Task GainCardBase::Stay() { co_await Seconds(kStays); }

Ref<Object> GainCardBase::NextPlace() {
  return PointManager::GetMovePointTran(PointManager::GetRandomRegionName(), NPCPointType::MovePoint, true);
}

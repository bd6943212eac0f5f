#include <memory>

#include "frame/define.h"
#include "guests/services/meanwhile.h"
#include "guests/visits/custom_base.h"
#include "world/points/point_manager.h"

// Comes in a vehicle of its own and goes straight to a table; leaves without a look at the chip counter.
class CustomVIPAction final : public CustomBase {
 public:
  void SetLingerGuestLeave() override {}
  void OnDisable() override {
    star_.reset();
    CustomBase::OnDisable();
  }

 protected:
  Task Visit() override {
    star_ = std::make_unique<Effect>(object(), Define::OtherPrefabKey::EFF_vipX);
    PlaySmokeEffect();
    const std::string table = DataNPCManager::GetPokerArea(regionName, currentCustomId);
    const std::string region = PointManager::GetCorrectRegionName(table);
    if (region.empty()) co_await Instead(GoHome());
    co_await PlayIn(region);
    co_await Play();
  }
  Task WalkOff() override { return GoHome(); }

 private:
  std::unique_ptr<Effect> star_;  // for the whole visit
};
ENGINE_COMPONENT(CustomVIPAction);

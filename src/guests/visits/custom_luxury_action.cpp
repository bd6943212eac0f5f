/*
 * Brings a guest to its stage, announces it there and leaves it dancing. Visit ends once the dance
 * has begun and sets no end to the stay: that comes with the message for which OnCreate registers
 * a listener.
 */
#include <memory>

#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_listener.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "guests/services/meanwhile.h"
#include "guests/visits/custom_base.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

using Area = DataAreaManager::RegionId;

// A sponsor: dances beside its vehicle until its business is done.
class CustomLuxuryAction final : public CustomBase, public MsgListener {
 public:
  void OnCreate() override {
    On("Msg_BusinessmanLeave", [this](const Values&) {
      // The message may come while this guest isn't in the scene, and then there is nobody to send
      // away.
      if (ActiveInScene()) Leave();
    });
  }
  void OnDisable() override {
    glitter_.reset();
    CustomBase::OnDisable();
  }

 protected:
  Task Visit() override {
    glitter_ = std::make_unique<Effect>(object(), Define::OtherPrefabKey::EFF_AI_zanzhushang);
    PlaySmokeEffect();
    Ref<Object> stage = PointManager::GetMovePointTran(Area::sponsor_car, NPCPointType::GuestPoint, false);
    // The leave area stands in when the sponsor's place gives no point; only without either does
    // it go home.
    if (!stage) stage = PointManager::GetMovePointTran(Area::leave_area);
    if (!stage) co_await Instead(GoHome());
    co_await WalkTo(stage);
    DelegeteManager::DispatchEvent(CSExtensions::EnumToString(customType), 0, object());  // 0: it has come
    Animate(Define::AnimatKey::dance);
  }

 private:
  std::unique_ptr<Effect> glitter_;
};
ENGINE_COMPONENT(CustomLuxuryAction);

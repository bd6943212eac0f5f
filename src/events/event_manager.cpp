#include <algorithm>

#include "events/visitor.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "frame/tables/cs_extensions.h"
#include "guests/data_scene_manager.h"
#include "guests/director/stream.h"
#include "player/kinds/car_type.h"
#include "player/kinds/custom_type.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "world/parameters.h"

namespace {

constexpr int kMostBubbles = 5;
constexpr float kCrowded = 0.2f;                    // share of the guests that the resort takes who have nothing to do
constexpr float kFirstCrowd = 10, kNextCrowd = 30;  // seconds

void SetBusButton(bool usable) { ServiceUpManage::instance->uiMainInterface->SetAdButtonIcoIsGray(usable); }

// Offers a bus before one comes by itself.
void CallBus() {
  if (Page::Open("promptDialogBox", {Visitor::Bus, Ref<Object>()})) SetBusButton(false);
}
const MainButton kBus("adButton", {.press = CallBus});

bool Crowded() {
  return Parameters::RECEPTION_NUM > 0 &&
         static_cast<float>(Parameters::CURRENT_LINGER_NUM) >= kCrowded * static_cast<float>(Parameters::RECEPTION_NUM);
}

}  // namespace

// Announces visitors with offers: those whom the directors of the map have brought, a bus every few minutes, and a
// crowd that has nothing to do.
class EventManager final : public Component, public MsgListener {
 public:
  void OnStart() override {
    buses_.Every(DataSceneManager::GetBusTime());
    DelegeteManager::AddEventListener(CSExtensions::EnumToString(CustomType::luxuryGambler),
                                      {this, &EventManager::OnSponsor});
    DelegeteManager::AddEventListener(CSExtensions::EnumToString(CarType::vip_car), {this, &EventManager::OnVip});
    On("Msg_OfferAnswered", [this](const Values& args) { Answered(args.at(0).As<Visitor>(), args.at(1).As<bool>()); });
  }

  void OnFrame() override {
    Bubbles()->SetActive(PageFrame::OpenCode() == 0 && !PageFrame::Hides("effects"));
    const float seconds = Time::Delta();
    calm_ = std::max(0.0f, calm_ - seconds);
    if (Lessons::IsTutorial || Page::IsOpen("promptDialogBox") || Full()) return;
    if (!Waits(Visitor::Bus) && buses_.Next(seconds)) {
      SetBusButton(false);
      Announce(Visitor::Bus);
    }
    if (!Waits(Visitor::Crowd) && calm_ == 0 && Crowded()) Announce(Visitor::Crowd);
  }

 private:
  void OnSponsor(EventData& data) { Announce(Visitor::Sponsor, data.value2.As<Ref<Object>>()); }
  void OnVip(EventData& data) { Announce(Visitor::Vip, data.value1.As<Ref<Object>>()); }

  Ref<Object> Bubbles() const { return Child("Bubbles"); }
  bool Full() const { return Bubbles()->ChildCount() >= kMostBubbles; }
  bool Waits(Visitor kind) const { return static_cast<bool>(Bubbles()->Find(CSExtensions::EnumToString(kind))); }
  void Announce(Visitor kind, Ref<Object> who = {}) {
    if (Full()) return;
    if (const Ref<Object> bubble = Page::Put("triggerEvent", Bubbles(), {kind, who}))
      bubble->SetName(std::string(CSExtensions::EnumToString(kind)));
  }

  void Answered(Visitor kind, bool accepted) {
    if (kind == Visitor::Bus) {
      buses_.Restart();
      if (!accepted) SetBusButton(true);  // else it is once the bus has left
    }
    if (kind == Visitor::Crowd && !accepted) calm_ = kNextCrowd;
  }

  Stream buses_;
  float calm_ = kFirstCrowd;  // seconds until a crowd is worth a word
};
ENGINE_COMPONENT(EventManager);

#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "ui/page.h"
#include "ui/page_frame.h"

// Celebrates gold: a flash, a coin and what came in. Given: the texts of the gold paid to the player and of the gold
// left in the safe.
class AcquireReserveGold final : public Page {
 public:
  void OnStart() override {
    Text("accountGoldTx", "+" + Given<std::string>(0));
    Text("reservGoldTx", "+" + Given<std::string>(1));
    if (const Ref<PageFrame> below = PageFrame::Find("facilitiesManagement")) below_ = below->object();
    if (below_) below_->SetActive(false);
    StartTask(Celebrate());
  }

  void OnDestroy() override {
    if (below_) below_->SetActive(true);
  }

 private:
  Task Celebrate() {
    using engine::Tween;
    const Ref<Object> all = Named("supersetTf"), light = Named("lingtImg");
    Tween::Scale(light, 1, 0.6f);
    co_await Seconds(0.6f);
    Show("goldIco");
    Tween::Scale(light, 0, 0.3f);
    co_await Seconds(0.3f);
    Show("reserveGoldTf");
    Tween::MoveLocalX(Named("reserveGoldTf"), -81, 0.5f);
    co_await Seconds(0.5f);
    co_await Until([] { return engine::Input::PointerUp(); });
    Tween::Scale(all, 1.1f, 0.15f);
    co_await Seconds(0.15f);
    Tween::Scale(all, 0, 0.2f);
    co_await Seconds(0.2f);
    Close();
  }

  Ref<Object> below_;  // the page that makes room meanwhile
};
ENGINE_COMPONENT(AcquireReserveGold);

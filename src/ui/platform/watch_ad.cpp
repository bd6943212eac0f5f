/*
 * Starts a film and keeps a single waiting callback until the message about its end comes in. A
 * later film that starts replaces the reason, owner and callback of the one before.
 */
#include "ui/platform/watch_ad.h"

#include "engine/component.h"
#include "frame/buses/msg_listener.h"
#include "ui/platform/ad_manager.h"

namespace {

// The one film that may be running, and who waits for its end.
class Viewer final : public MsgListener {
 public:
  static Viewer& Only() {
    static auto* const only = new Viewer;
    return *only;
  }

  AdEventId reason{};
  engine::Ref<engine::Component> owner;
  std::function<void()> then;

 private:
  Viewer() {
    On("Msg_AdDoneCallback", [this](const engine::Values& args) {
      if (args.at(0).As<int>() != static_cast<int>(reason) || args.at(1).As<int>() != 0) return;
      // Taken out before it runs, so that it runs once and may itself call WatchAd() without
      // overwriting the function being executed.
      const auto call = std::exchange(then, nullptr);
      if (call && owner) call();
    });
  }
};

}  // namespace

void WatchAd(AdEventId reason, engine::Ref<engine::Component> owner, std::function<void()> then) {
  if (!AdManager::AdButtonClick(reason)) return;
  Viewer& viewer = Viewer::Only();
  viewer.reason = reason;
  viewer.owner = owner;
  viewer.then = std::move(then);
}

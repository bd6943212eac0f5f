/*
 * Keeps a queue of guests fed by messages and, once a frame, derives from it whether the button
 * and the heartbeat should be on. A tap passes the click on to the bubble of the guest at the
 * front. The tap itself doesn't shorten the queue: a guest leaves it when a message says so or
 * when its object is gone.
 */
#include <algorithm>
#include <vector>

#include "engine/sound/audio_clip.h"
#include "engine/ui.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/sound/audio_mannager.h"
#include "staff/call_service.h"
#include "ui/page.h"
#include "ui/page_frame.h"

using Pellmora::Asset::AssetManager;

// Guests who wait for a personal service: a beating button serves the one who has waited longest.
class SpecialService final : public Page {
 public:
  void OnStart() override {
    On("Msg_CallServiceEvent", [this](const Values& args) {
      const auto guest = args.at(0).As<Ref<Object>>();
      // Removed first in either case, so nobody is listed twice; a guest who calls again goes to
      // the back.
      std::erase(waiting_, guest);
      if (args.at(1).As<bool>()) waiting_.push_back(guest);
    });
    Click("SpecialServiceButton", [this] { Serve(); });
  }

  void OnFrame() override {
    std::erase(waiting_, Ref<Object>());
    const bool calls = !waiting_.empty() && Time::Now() >= quiet_until_ && PageFrame::OpenCode() == 0;
    // Button and sound are touched only when the state flips, not on each frame.
    if (std::exchange(calls_, calls) == calls) return;
    Show("SpecialServiceButton", calls);
    Beat(calls);
  }

  void OnDestroy() override {
    if (calls_ && Find("AudioMannager")) Beat(false);  // sounds outlive the map
  }

 private:
  void Beat(bool beats) {
    if (!heart_)
      heart_ = AssetManager::Instance().LoadAsset<engine::AudioClip>(GameConfigs::GetAudioPath("heart_beat_sound"));
    AudioMannager::Instance().PlayLoopSound(heart_, true, beats);
  }

  void Serve() {
    if (waiting_.empty()) return;
    // Hides the button for a second: tapped at 10.0, it can return at 11.0 if somebody still
    // waits.
    quiet_until_ = Time::Now() + 1;
    AudioMannager::Instance().PlaySound("ui_service_click");
    if (const auto bubble = waiting_.front()->GetInChildren<CallService>(true)) bubble->ClickCallServiceTran();
  }

  std::vector<Ref<Object>> waiting_;
  double quiet_until_ = 0;
  bool calls_ = false;
  Asset<engine::AudioClip> heart_;
};
ENGINE_COMPONENT(SpecialService);

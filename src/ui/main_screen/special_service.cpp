/*
 * Keeps a queue of waiting guests, fed by messages, and shows a button with a looping heartbeat
 * while somebody waits. A tap serves the guest at the front, who leaves the queue only when a
 * message says so or the guest is gone.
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

using Pellmora::Asset::AssetManager;

// Guests who wait for a personal service: a beating button serves the one who has waited longest.
class SpecialService final : public Page {
 public:
  void OnStart() override {
    On("Msg_CallServiceEvent", [this](const Values& args) {
      const auto guest = args.at(0).As<Ref<Object>>();
      // Taken out first, so no guest stands in the queue twice; one who calls again goes to the
      // end.
      std::erase(waiting_, guest);
      if (args.at(1).As<bool>()) waiting_.push_back(guest);
    });
    Click("SpecialServiceButton", [this] { Serve(); });
  }

  void OnFrame() override {
    std::erase(waiting_, Ref<Object>());
    const bool calls = !waiting_.empty() && Time::Now() >= quiet_until_;
    // Acts on a change only, so the loop is not started anew on each frame.
    if (std::exchange(calls_, calls) != calls) Call(calls);
  }

 private:
  void Call(bool calls) {
    Show("SpecialServiceButton", calls);
    const auto beat =
        AssetManager::Instance().LoadAsset<engine::AudioClip>(GameConfigs::GetAudioPath("heart_beat_sound"));
    AudioMannager::Instance().PlayLoopSound(beat, true, calls);
  }

  void Serve() {
    if (waiting_.empty()) return;
    // Hides the button for a second; if somebody still waits then, it comes back.
    quiet_until_ = Time::Now() + 1;
    AudioMannager::Instance().PlaySound("ui_service_click");
    if (const auto bubble = waiting_.front()->GetInChildren<CallService>(true)) bubble->ClickCallServiceTran();
  }

  std::vector<Ref<Object>> waiting_;
  double quiet_until_ = 0;
  bool calls_ = false;
};
ENGINE_COMPONENT(SpecialService);

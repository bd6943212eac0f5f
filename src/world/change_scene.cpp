/*
 * Leads from one map to the next behind a loading picture. OnCreate fades the picture in, unloads
 * the previous map and starts a chain of callbacks: update check and download if needed, item
 * templates, scene bundle, and finally the scene, which is held back. OnFrame meanwhile moves the
 * progress bar, and calls Leave once the scene is ready and the picture fully visible. The
 * asynchronous steps hold a Ref to the component, and those that load or check assets test it,
 * since it may be gone by the time they answer.
 */
#include "world/change_scene.h"

#include <algorithm>

#include "engine/assets/bundle.h"
#include "engine/motion/tween.h"
#include "engine/scenes.h"
#include "engine/ui/fade_group.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/updates/update_manager.h"
#include "player/global_data_manater.h"

ENGINE_COMPONENT(ChangeScene);

using engine::Bundle;
using Pellmora::Asset::AssetManager;

namespace {

constexpr float kRetryInterval = 5;  // seconds
constexpr float kFade = 0.3f;        // seconds; maps are loaded so fast that the picture would flash
constexpr float kReady = 0.9f;       // of a scene's load: only the change itself is left

void UnloadMap(const std::string& map) {
  const std::string folder = GameConfigs::AssetRoot() + "/level" + map;
  AssetManager::Instance().UnloadBundle(folder + "/level" + map);
  AssetManager::Instance().UnloadBundle(folder + "/itemperfabs" + map);
}

}  // namespace

void ChangeScene::Fields(engine::Fields& f) {
  f("loadingSlider", loading_slider_);
  f("loadingText", loading_text_);
}

void ChangeScene::OnCreate() {
  On("Msg_changeScene", [this](const Values&) {
    // Drops the pending load, so that a fade out still running finds nothing to let in when it
    // ends.
    operation_.reset();
    engine::Scenes::LoadAsync("ChangeScene");
  });
  const GlobalDataManater& player = Player();
  if (const Ref<Object> picture = object()->Find("Image_" + player.m_mapId)) picture->SetActive(true);
  Get<engine::FadeGroup>()->SetAlpha(0);
  engine::Tween::Fade(Get<engine::FadeGroup>(), 1, kFade).Unscaled();
  UnloadMap(player.PrevMapId);
  FetchMap();
}

// Whoever picks a map here has its latest files already; but it may be another game that has led the player there.
void ChangeScene::FetchMap() {
  // Only bundles have files to update; the other modes go straight to loading.
  if (GameConfigs::LoadAssetMode != AssetLoadMode::AssetBundler) return LoadItems();
  UpdateManager::Instance().CheckLevelAssets(Player().m_mapId, [self = Ref<ChangeScene>(this)](float size) {
    if (!self) return;
    if (size <= 0) return self->LoadItems();
    // Listens before the download starts, so its end can't be missed, and stops at the first
    // message, so that later downloads don't load the map again.
    self->On("Msg_DownloadFinish", [self](const Values&) {
      self->StopListening("Msg_DownloadFinish");
      self->LoadItems();
    });
    UpdateManager::Instance().StartDownload();
  });
}

void ChangeScene::LoadItems() {
  AssetManager::Instance().LoadAssetAsync<Template>(GameConfigs::GetLevelPrefabPath("itemperfabs" + Player().m_mapId),
                                                    [self = Ref<ChangeScene>(this)](engine::Asset<Template>) {
                                                      // Goes on whatever the result; the template itself
                                                      // isn't used here.
                                                      if (self) self->LoadItemsFinish();
                                                    });
}

void ChangeScene::LoadItemsFinish() { LoadSceneAsset("Level" + Player().m_mapId); }

void ChangeScene::LoadSceneAsset(const std::string& sceneName) {
  LogInfo("LoadSceneAsset updateMap");
  AssetManager::Instance().LoadBundleAsync<Bundle>(
      GameConfigs::GetScenePath(sceneName), [self = Ref<ChangeScene>(this), sceneName](engine::Asset<Bundle> bundle) {
        if (!self) return;
        if (bundle) {
          self->StartTask(self->LoadScene(bundle));
        } else {
          LogError("{} can't be loaded; trying again in {} s", sceneName, kRetryInterval);
          // Starts over from the update check, not just from this bundle.
          self->Later(kRetryInterval, [self] { self->FetchMap(); });
        }
      });
}

// Takes the bundle by value: the routine goes on a frame later, when the callback's own parameter
// is gone.
Task ChangeScene::LoadScene(engine::Asset<Bundle> assetBundle) {
  co_await NextFrame();
  operation_ = engine::Scenes::LoadAsync(assetBundle->ScenePaths().at(0));
  operation_->Allow(false);
}

void ChangeScene::OnFrame() {
  target_value_ += speed_ * Time::Delta();
  if (!operation_) {
    // Until the real load exists the bar only pretends, at 15% a second, and waits at 89% after
    // about 6 seconds. From then on the load's progress is shown only when it is ahead of that
    // value, so the bar doesn't jump back.
    target_value_ = std::min(target_value_, 0.89f);
    UpdateProgress(target_value_);
  } else if (const float progress = operation_->Progress(); target_value_ < progress) {
    UpdateProgress(progress >= kReady ? 1 : progress);
  }
  // Waits for the fade in to be complete, so that the two fades don't overlap, and leaving_ keeps
  // it from starting twice.
  if (operation_ && operation_->Progress() >= kReady && Get<engine::FadeGroup>()->Alpha() == 1 && !leaving_) Leave();
}

void ChangeScene::Leave() {
  leaving_ = true;
  UpdateProgress(1);
  engine::Tween::Fade(Get<engine::FadeGroup>(), 0, kFade).Unscaled().OnDone([this] {
    if (operation_) operation_->Allow(true);
  });
}

void ChangeScene::UpdateProgress(float value) {
  if (loading_slider_) loading_slider_->SetValue(value);
  // Cuts off the fraction: 0.999 still shows 99%.
  const int percent = static_cast<int>(value * 100);
  loading_text_->SetText("(" + std::to_string(percent) + "%)");
}

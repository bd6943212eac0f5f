#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"

namespace engine {
class Bundle;
class SceneLoad;
class Slider;
class Text;
}  // namespace engine

// The picture between two maps: lets go of the old map's assets, fetches the new one's, and enters it. When the player
// is sent to another map meanwhile, it begins anew.
class ChangeScene : public Component, public MsgListener {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void Fields(engine::Fields& f) override;

 private:
  void FetchMap();
  void LoadItems();
  void LoadItemsFinish();
  void LoadSceneAsset(const std::string& sceneName);
  Task LoadScene(engine::Asset<engine::Bundle> assetBundle);
  void UpdateProgress(float value);
  void Leave();  // fades, then lets the new scene in

  Ref<engine::Slider> loading_slider_;
  Ref<engine::Text> loading_text_;
  float target_value_ = 0;  // share that is shown
  float speed_ = 0.15f;     // by which it grows a second
  std::shared_ptr<engine::SceneLoad> operation_;
  bool leaving_ = false;
};

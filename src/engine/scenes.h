#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/asset.h"

namespace engine {

// A scene as it comes out of a bundle: its objects are the children of the root.
class SceneAsset final : public AnyAsset {
 public:
  SceneAsset(std::string name, Asset<Template> tree) : AnyAsset(std::move(name)), tree_(std::move(tree)) {}
  const Asset<Template>& Tree() const { return tree_; }

 private:
  Asset<Template> tree_;
};

// A scene on its way in. It replaces the old one between two frames, at the earliest in the next but one.
class SceneLoad {
 public:
  float Progress() const { return progress_; }  // 0.9 when only the change itself is left, 1 when done
  bool Done() const { return done_; }
  void Allow(bool change) { allowed_ = change; }
  void OnDone(std::function<void()> call) { on_done_ = std::move(call); }

 private:
  friend class Scenes;
  std::string name_;
  float progress_ = 0;
  bool done_ = false, allowed_ = true;
  std::function<void()> on_done_;
};

class Scenes {
 public:
  static const std::string& Active();  // name of the scene that is shown
  static std::shared_ptr<SceneLoad> LoadAsync(
      const std::string& name);               // a scene of an opened bundle or a built-in one
  static void Load(const std::string& name);  // at the start of the next frame

 private:
  friend class Engine;
  static void Advance();
  static void Change(SceneLoad& load);
  static void Forget();
};

}  // namespace engine

#pragma once

#include "engine/component.h"
#include "frame/singleton.h"

// The overlay that blocks the interface while the server is awaited. One Hide undoes any number of Shows.
class LoadingHubWindow : public Singleton<LoadingHubWindow> {
 public:
  void Show();
  void Hide();

 private:
  void CreatePanel();

  engine::Ref<engine::Object> panel_;
};

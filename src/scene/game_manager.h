#pragma once

#include <vector>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "player/kinds/work_type.h"

namespace engine {
class Light;
class TextMesh;
}  // namespace engine

// Runs the game clock of a map scene, one game minute every half second, and turns the hour into light and shifts.
class GameManager : public Component, public MsgListener {
 public:
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnDisable() override;
  void Fields(engine::Fields& f) override;

 private:
  struct Fade;

  void FindSceneObjects();
  void CalGameTime();
  void ChangeSun(int hour, int minute);
  void InitSun(int hour);
  void ShowTimeOfDay();  // at once, after a jump of the clock
  void RemindOfTasks();
  void CheckDelayedLessons();
  void OnMapReady();
  void CheckBuildTips();
  void OnChangeScene(const std::string& mapId);
  Task ReportMap();
  Task ShowSites();
  Task ConnectLater();
  void ShowCapacity();
  void ShowRooms();
  static void ShowPlaces(Ref<engine::TextMesh> text, int places);

  float time_cnt_ = 0;
  bool sun_lags_ = false;  // behind a clock that has caught up
  Ref<engine::TextMesh> capacity_text_, room_text_, cur_park_text_;
  int cur_inside_custom_num_ = 0, cur_used_room_num_ = 0;
  std::vector<engine::Color> sun_colors_{
      {1, 0.86f, 0.72f, 1}, {1, 0.98f, 0.92f, 1}, {1, 0.7f, 0.48f, 1}, {0.36f, 0.42f, 0.72f, 1}};
  std::vector<engine::Color> inside_colors_{{0.35f, 0.35f, 0.35f, 1}, {1, 0.88f, 0.66f, 1}};
  Ref<engine::Light> sun_light_, inside_light_;
  bool is_init_ = false;    // the map is ready
  double pause_time_ = -1;  // real time when the application was paused
};

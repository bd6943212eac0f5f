#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/singleton.h"

// The way to another map: brings its files up to date, with a dialog when there is something to fetch, then asks the
// game server to enter or unlock it.
class UpdateMapManager : public Singleton<UpdateMapManager>, public MsgListener {
 public:
  static constexpr const char* kBeforeActivity = "MapBeforeActivity";  // setting: where the player left for its map

  bool IsDownloading = false;

  void ChangeScene(const std::string& mapId);
  void UpdateFinish();
  void ShowAssetUI(float size);  // MiB
  void CloseAssetUI();
  void ResumeUI();  // the dialog again, while a download runs
  void DownloadAsset();
  void UpdateProgress(const std::string& curSize, const std::string& totalSize, int speed);

 private:
  void CreatePanel();
  void ShowButtons(bool downloading);
  void Listen();
  void SendRequest();

  Ref<Object> ui_panel_;
  std::string map_id_;             // of the latest ChangeScene
  std::string downloaded_map_id_;  // whose files the running download fetches
};

#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/task.h"
#include "frame/assets/asset_data.h"
#include "frame/singleton.h"

namespace engine {
class WebRequest;
}

// Keeps the download folder like the update server's: compares the two asset lists and fetches what differs, five files
// at once. A file that fails, or doesn't match its mark, is asked for again, until it comes or the server has sent none
// for long; what was whole stays.
class UpdateManager : public Singleton<UpdateManager> {
 public:
  static constexpr int downloadTogetherNum = 5;
  using ListCallback = std::function<void(std::optional<AssetList>)>;  // nothing: the list could not be had

  bool isExcelUpdate = false;  // a new or changed table bundle is among the downloads of the start
  float totalSizeInM = 0;      // of the batch, in MiB

  void CheckAssets();  // ends in "Msg_ShowDownloadSize" or "Msg_DownloadFinish"
  // The bundles of one map: calls back with MiB to download, 0 when nothing is needed, -1 without a server list.
  void CheckLevelAssets(const std::string& mapId, std::function<void(float)> callback);
  void StartDownload();
  void Download();  // fills the free slots

  void UnpackAssets();  // refreshes downloaded files from the program's own after an update; ends in "msg_UnpackFinish"

  static std::string GetLocalAssetInfo(const std::string& path, std::optional<AssetList>& list);
  engine::Task GetAssetInfo(std::string url, ListCallback callback);
  void SetAssetInfo(const AssetData& asset);
  static void WriteIntoTxt(const std::string& text);
  static void writeFile(const std::string& path, const std::string& bytes);

 private:
  void CompareAtStart(const AssetList& server);
  const AssetData* Recorded(const AssetData& asset) const;  // in the local list
  bool Needed(const AssetData& asset) const;
  void TakeBatch(AssetList batch);
  engine::Task Download(AssetData asset, int batch);
  void ReportProgress(int64_t current);
  bool Keep(const AssetData& asset, const engine::WebRequest& reply);  // false: to be fetched again
  void GiveUp();
  void TellPlayer(const char* text);  // now and then, while files fail
  engine::Task streamingAssetfolderCopyToDownloadFolder();
  static void FinishUnpacking();

  float start_time_ = 0, record_time_ = 0;  // level time when the batch began and when the speed was last computed
  AssetList download_assets_;               // in download order
  int64_t downloaded_size_ = 0;             // bytes of the finished files
  int download_speed_ = 0;                  // KiB a second
  int downloaded_num_ = 0, downloading_num_ = 0;
  std::optional<AssetList> local_asset_datas_;
  int batch_ = 0;             // number of the present one: what is still under way for another ends
  double told_time_ = 0;      // real time of the last tip
  double trouble_since_ = 0;  // real time of the first failure of the server's since a file came; 0: none
};

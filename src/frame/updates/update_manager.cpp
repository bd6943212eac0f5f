/*
 * Brings the download folder up to date with the server's asset list. A check reads the local
 * list, fetches the server's and puts the differing files into a batch; StartDownload then runs
 * that batch through a few slots, each a coroutine that fetches, verifies, writes and records one
 * file and then lets Download fill the slot again. The slots share the counters, the trouble clock
 * and the batch number, which ends coroutines of an earlier batch. Separately, UnpackAssets
 * refreshes downloaded files from the program's own when the app version has changed. Progress and
 * results go out as messages.
 */
#include "frame/updates/update_manager.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/assets/files.h"
#include "engine/assets/settings.h"
#include "engine/assets/web.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "frame/assets/path_utils.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/coroutine_manager.h"
#include "frame/game_configs.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"

using engine::LogError;
using engine::LogInfo;
using engine::Settings;
using engine::Time;
using engine::WebRequest;

namespace {

constexpr float kMega = 1.f / (1 << 20);
constexpr int64_t kMostUnannounced = 16 << 20;     // bytes of a file beyond the size in the list, which may be rough
constexpr double kBetweenTips = 5;                 // seconds
constexpr double kLongestTrouble = 40;             // seconds without a whole file that could be written
constexpr const char* kAppVersion = "AppVersion";  // the app whose built-in bundles the download folder matches

void Run(engine::Task task) { CoroutineManager::Instance().StartTask(std::move(task)); }

float Now() { return static_cast<float>(Time::Level()); }

int64_t SizeOf(const AssetList& assets) {
  int64_t size = 0;
  for (const AssetData& asset : assets) size += asset.size;
  return size;
}

bool Contains(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }

}  // namespace

// Without a file the list stays empty as an optional, which makes every asset count as needed. A
// file that can't be read gives a list parsed from an empty text instead.
std::string UpdateManager::GetLocalAssetInfo(const std::string& path, std::optional<AssetList>& list) {
  list.reset();
  if (!std::filesystem::exists(path)) return "";
  const auto text = engine::ReadFile(path);
  if (!text) LogError("FileRead: {} can't be read", path);
  list = ParseAssetList(text.value_or(""));
  return text.value_or("");
}

// The callback runs once on either path; nullopt stands for a failed request, not for an empty
// list.
engine::Task UpdateManager::GetAssetInfo(std::string url, ListCallback callback) {
  const auto request = WebRequest::Get(url, {}, 10);
  co_await request;
  if (request->Failed()) {
    LogError("{}:{}", request->Error(), url);
    callback(std::nullopt);
  } else {
    callback(ParseAssetList(request->Body()));
  }
}

// The whole list is written again after each file, as lines of path#md5#size, so a run that is cut
// short still knows the files finished before.
void UpdateManager::SetAssetInfo(const AssetData& asset) {
  if (!local_asset_datas_) local_asset_datas_.emplace();
  const auto known = std::find_if(local_asset_datas_->begin(), local_asset_datas_->end(),
                                  [&](const AssetData& one) { return one.shortPath == asset.shortPath; });
  if (known == local_asset_datas_->end()) {
    local_asset_datas_->push_back(asset);
  } else {
    known->md5 = asset.md5;
  }
  std::string text;
  for (const AssetData& one : *local_asset_datas_) text += fmt::format("{}#{}#{}\n", one.shortPath, one.md5, one.size);
  WriteIntoTxt(text);
}

// It may lose its last lines when the power fails: then those files are fetched again.
void UpdateManager::WriteIntoTxt(const std::string& text) {
  // The text goes to a file beside the list and then takes its name, so the old list stays in
  // place until the new one is written out.
  const std::string path = GameConfigs::LocalAssetInfoPath(), fresh = path + ".new";
  PathUtils::CreateFolderByFilePath(path);
  std::ofstream file(fresh, std::ios::binary);
  file << text << '\n';
  file.close();
  // close flushes what is still buffered, so the stream is tested after it. The exception is
  // caught by Keep and by the unpacking loop, which treat it as a failed file.
  if (!file) throw std::runtime_error("the asset list can't be written");
  std::filesystem::rename(fresh, path);
}

void UpdateManager::writeFile(const std::string& path, const std::string& bytes) { engine::ReplaceFile(path, bytes); }

void UpdateManager::CheckAssets() {
  GetLocalAssetInfo(GameConfigs::LocalAssetInfoPath(), local_asset_datas_);
  Run(GetAssetInfo(GameConfigs::ServerAssetInfoPath(), [this](std::optional<AssetList> server) {
    Fire("Msg_CheckUpdateFinish");
    if (server) {
      CompareAtStart(*server);
    } else {
      Fire("Msg_DownloadFinish");
    }
  }));
}

const AssetData* UpdateManager::Recorded(const AssetData& asset) const {
  return local_asset_datas_ ? FindAssetData(*local_asset_datas_, asset.shortPath) : nullptr;
}

// A matching record is not enough: a file that was deleted from the folder is fetched again
// although the list still names it. A path that is a folder here is skipped.
bool UpdateManager::Needed(const AssetData& asset) const {
  const std::filesystem::path file = GameConfigs::LocalABRootPath() + asset.shortPath;
  if (std::filesystem::is_directory(file)) {
    engine::LogWarning("asset list: '{}' is a folder here", asset.shortPath);
    return false;
  }
  const AssetData* local = Recorded(asset);
  return !local || !local->Equal(asset) || !std::filesystem::exists(file);
}

void UpdateManager::CompareAtStart(const AssetList& server) {
  const int map = ToInt(GameConfigs::MapId);
  LogInfo("curMapId:{},{}", map, server.size());
  if (!local_asset_datas_) LogInfo("every asset is fetched anew");
  AssetList batch;  // the last of the list comes first
  for (const AssetData& asset : server) {
    const bool of_a_map = Contains(asset.shortPath, "level");
    // Bundles of other maps are left to CheckLevelAssets. The slash after the number keeps map 1
    // from matching level12/.
    if (of_a_map && !Contains(asset.shortPath, fmt::format("level{}/", map))) continue;
    if (!Needed(asset)) continue;
    if (Contains(asset.shortPath, "excel")) isExcelUpdate = true;
    // Inserting at the front turns the server's order a, b, c into c, b, a.
    batch.insert(batch.begin(), asset);
  }
  TakeBatch(std::move(batch));
  if (download_assets_.empty()) {
    Fire("Msg_DownloadFinish");
    return;
  }
  start_time_ = Now();
  LogInfo("download:{}", download_assets_.size());
  // Nothing is fetched yet: this only tells the size, and the download waits for StartDownload.
  Fire("Msg_ShowDownloadSize", {totalSizeInM});
}

void UpdateManager::TakeBatch(AssetList batch) {
  // The list and its size are set together, since progress is shown against totalSizeInM.
  download_assets_ = std::move(batch);
  totalSizeInM = static_cast<float>(SizeOf(download_assets_)) * kMega;
}

void UpdateManager::CheckLevelAssets(const std::string& mapId, std::function<void(float)> callback) {
  GetLocalAssetInfo(GameConfigs::LocalAssetInfoPath(), local_asset_datas_);
  const auto compare = [this, mapId, callback = std::move(callback)](std::optional<AssetList> server) {
    if (!server) {
      Fire("Msg_DownloadFinish");
      callback(-1);
      return;
    }
    LogInfo("curMapId:{}", mapId);
    AssetList batch;
    for (const AssetData& asset : *server) {
      if (!Contains(asset.shortPath, "level" + mapId + "/")) continue;
      if (Needed(asset)) batch.push_back(asset);
    }
    TakeBatch(std::move(batch));
    // An empty batch needs no StartDownload, so its end is told here, before the callback gets 0.
    if (download_assets_.empty()) Fire("Msg_DownloadFinish");
    callback(totalSizeInM);
  };
  Run(GetAssetInfo(GameConfigs::ServerAssetInfoPath(), compare));
}

// Needs a batch from one of the checks that is not empty, because the end is told by the
// coroutines of its files. The counters are reset before Download, which computes the next file
// from them.
void UpdateManager::StartDownload() {
  record_time_ = 0;
  downloading_num_ = downloaded_num_ = download_speed_ = 0;
  downloaded_size_ = 0;
  trouble_since_ = 0;
  start_time_ = Now();
  ++batch_;
  Download();
}

void UpdateManager::Download() {
  // Files are taken in order, so finished plus running ones give the next index. With 12 files, 3
  // done and 4 running, file 7 starts and the five slots are full.
  for (size_t next = downloaded_num_ + downloading_num_;
       next < download_assets_.size() && downloading_num_ < downloadTogetherNum; ++next) {
    ++downloading_num_;
    // The coroutine takes its own copies of the asset and the batch number, as both members may
    // change while it waits.
    Run(Download(download_assets_[next], batch_));
  }
}

// Keeps its slot until the file is there, whole and written.
engine::Task UpdateManager::Download(AssetData asset, int batch) {
  const std::string url = GameConfigs::OnlineABRootPath() + asset.shortPath;
  for (;;) {
    // The limit leaves room for a file larger than listed; the listed size is capped first, so a
    // huge entry can't raise it further.
    const auto request = WebRequest::Get(url, {{"Cache-Control", "no-cache"}, {"Accept", "*/*"}}, 0,
                                         std::min(asset.size, WebRequest::LongestBody) + kMostUnannounced);
    while (!request->Done()) {
      ReportProgress(request->Downloaded());
      co_await engine::NextFrame();
      // After each wait the batch may be another one. Going on would change counters that now
      // belong to that batch.
      if (batch != batch_) co_return;
    }
    if (Keep(asset, *request)) break;
    // The clock is shared by all slots and restarts with any file that is kept. With a first
    // failure at second 100, the first failed try after second 140 ends the update.
    if (trouble_since_ > 0 && Time::Real() - trouble_since_ > kLongestTrouble) co_return GiveUp();
    // The pause keeps a failing server from being asked again at once; the slot stays taken
    // meanwhile.
    co_await engine::RealSeconds(1);
    if (batch != batch_) co_return;
  }
  // Both counters change before Download is called, so their sum still points at the first file
  // not yet taken.
  ++downloaded_num_;
  --downloading_num_;
  if (downloaded_num_ == static_cast<int>(download_assets_.size())) {
    Fire("Msg_DownloadFinish", {isExcelUpdate});
  } else {
    Download();
  }
}

// As without an update server: what is there is whole, and the next start fetches the rest.
void UpdateManager::GiveUp() {
  LogError("the update ends early: {} of {} files came", downloaded_num_, download_assets_.size());
  // The other slots see the new number after their next wait and end, so they neither count files
  // nor tell the end a second time.
  ++batch_;
  Fire("Msg_DownloadFinish", {isExcelUpdate});
}

// The checks run in order and stop at the first error: the transfer, the status, then the content
// against the asset's mark.
bool UpdateManager::Keep(const AssetData& asset, const WebRequest& reply) {
  std::string error = reply.Error();
  if (error.empty() && reply.Status() != 200) error = fmt::format("status {}", reply.Status());
  if (error.empty() && !asset.Fits(reply.Body())) error = "the file does not match its mark";
  const char* tip = "DownloadFail";
  if (error.empty()) {
    try {
      // The file is written before it is recorded. If the write fails, the list keeps its old
      // entry and the file is not taken for the new one.
      writeFile(GameConfigs::LocalABRootPath() + "/" + asset.shortPath, reply.Body());
      SetAssetInfo(asset);
      downloaded_size_ += reply.Downloaded();
      trouble_since_ = 0;
      return true;
    } catch (const std::exception& failure) {
      error = failure.what();
      tip = "WriteFail";
    }
  }
  // Only the first failure of a row sets the clock; later ones must not push the end further away.
  if (trouble_since_ == 0) trouble_since_ = Time::Real();
  LogError("{}:{}", asset.shortPath, error);
  TellPlayer(tip);
  return false;
}

void UpdateManager::TellPlayer(const char* text) {
  // Several slots may fail at nearly the same time, so they share one tip: after one at second
  // 100, failures before second 105 stay silent. Zero means that none was shown yet.
  if (told_time_ > 0 && Time::Real() - told_time_ < kBetweenTips) return;
  told_time_ = Time::Real();
  Fire("Msg_Tips", {UIText(text)});
}

void UpdateManager::ReportProgress(int64_t current) {
  const float elapsed = Now() - start_time_;
  const int64_t size = downloaded_size_ + current;
  if (elapsed <= 0) {
    download_speed_ = 0;
  } else if (Now() - record_time_ >= 1) {
    record_time_ = Now();
    // An average since the start of the batch, renewed at most once a second: 3 MiB after 2
    // seconds are 3072 / 2 = 1536 KiB a second. The branch above keeps the division from a zero
    // time.
    download_speed_ = static_cast<int>(static_cast<float>(size) / 1024 / elapsed);
  }
  Fire("Msg_DownloadProgress",
       {UIText("DownloadTips"), static_cast<float>(size) * kMega, totalSizeInM, download_speed_});
}

void UpdateManager::UnpackAssets() {
  // Without a stored version there is nothing to compare, so the version is just recorded.
  if (Settings::Has(kAppVersion) && Settings::Text(kAppVersion) != engine::Engine::Version()) {
    Run(streamingAssetfolderCopyToDownloadFolder());
  } else {
    FinishUnpacking();
  }
}

void UpdateManager::FinishUnpacking() {
  // The version is stored after the copying, so an unpacking that was cut short starts over at the
  // next run.
  Settings::SetText(kAppVersion, engine::Engine::Version());
  Fire("msg_UnpackFinish");
}

engine::Task UpdateManager::streamingAssetfolderCopyToDownloadFolder() {
  LogInfo("初次运行,解压缩包数据到本地下载文件夹!");
  Fire("Msg_ShowUnpackTips");
  const std::string& built_in = GameConfigs::GameResExportPath();
  struct Copy {
    std::string from, to;
    std::vector<std::string> fields;
  };
  std::vector<Copy> copies;  // only what the download folder already holds
  for (const std::string& entry : PathUtils::GetCopyFilesPath()) {
    Copy copy;
    copy.fields = ToStrArray2(entry, '#');
    copy.from = copy.fields.at(0);
    copy.to = PathUtils::ReplaceFirst(copy.from, built_in, GameConfigs::LocalABRootPath());
    // A file that was not downloaded before is left out; it needs no refresh.
    if (std::filesystem::is_regular_file(copy.to)) copies.push_back(std::move(copy));
  }

  const bool chinese = LocalizationManager::Instance().LanguageName() == LocalizationManager::LANGUAGE_CHINESE;
  for (size_t i = 0; i < copies.size(); ++i) {
    const Copy& copy = copies[i];
    const auto request = WebRequest::Get(copy.from);
    co_await request;
    std::string error = request->Error();
    if (error.empty()) {
      try {
        writeFile(copy.to, request->Body());
        // Only an entry of three fields carries a mark to record; others are copied and leave the
        // list as it is.
        if (copy.fields.size() == 3) {
          SetAssetInfo({PathUtils::ReplaceFirst(copy.from, built_in, ""), copy.fields[1], 0});
        }
      } catch (const std::exception& failure) {
        error = failure.what();
      }
    }
    if (!error.empty()) {
      LogError("req error:{},{}", error, copy.from);
      // The error code overload does not throw, so a file that can't be removed doesn't stop the
      // remaining copies.
      std::error_code ignored;
      std::filesystem::remove(copy.to, ignored);  // the program's own is read then
    }
    Fire("Msg_DownloadProgress",
         {fmt::format("{}({}/{})", chinese ? "解压资源..." : "Unpacking Assets...", i + 1, copies.size())});
  }
  if (!copies.empty()) ExcelDataHelper::Instance().ReloadAsset();  // the first texts were read from the old tables
  FinishUnpacking();
}

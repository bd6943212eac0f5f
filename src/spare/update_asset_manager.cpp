/*
 * Brings the local bundles up to what the server's manifest lists. CheckAsset starts one coroutine
 * that, on the first launch, copies the packaged files to the download folder, then reads the
 * local manifest, fetches the online one and downloads each bundle whose hash differs. The online
 * manifest is stored locally only after all of that went well, so whole_ decides whether the next
 * start compares against the old or the new state. Progress goes out as messages all along.
 */
#include "spare/update_asset_manager.h"

#include <filesystem>

#include "engine/assets/settings.h"
#include "engine/assets/web.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "frame/assets/path_utils.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/updates/update_manager.h"
#include "spare/resources_path.h"

ENGINE_COMPONENT(UpdateAssetManager);

using engine::Bundle;
using engine::BundleManifest;
using engine::LogError;
using engine::LogInfo;
using engine::WebRequest;

namespace {

constexpr const char* kFirstLaunch = "IsFirstLaunch";

engine::Asset<BundleManifest> TakeManifest(const engine::Asset<Bundle>& bundle) {
  if (!bundle) return nullptr;
  const auto manifest = bundle->Load<BundleManifest>(ResourcesPath::PlatformKey);
  // Closed with false, unlike in IsBundle, because the manifest loaded from the bundle is still in
  // use after this.
  bundle->Close(false);
  return manifest;
}

bool Write(const std::string& path, const std::string& bytes) {
  return engine::Guard([&] { return path; }, [&] { UpdateManager::writeFile(path, bytes); });
}

// What makes no sense doesn't replace a file that does.
bool IsBundle(const std::string& name, const std::string& bytes) {
  const auto bundle = Bundle::OpenBytes(name, bytes);
  if (bundle) bundle->Close(true);
  return static_cast<bool>(bundle);
}

std::string UrlOf(const std::string& bundle) { return GameConfigs::OnlineABRootPath() + "/" + bundle; }

}  // namespace

void UpdateAssetManager::CheckAsset(std::function<void()> onComplete) {
  Fire("Msg_ShowLoadingContent", {"Checking Update..."});
  StartTask(progress(std::move(onComplete)));
}

engine::Task UpdateAssetManager::progress(std::function<void()> onComplete) {
  if (!engine::Settings::Has(kFirstLaunch)) {
    engine::Settings::SetText(kFirstLaunch, "false");
    co_await streamingAssetfolderCopyToDownloadFolder();
  }
  // Has to run before download(), which compares with cur_manifest_. If that stays null, every
  // bundle that the server lists is fetched, apart from names that are refused.
  ReadLocalManifest();

  const std::string& url = GameConfigs::OnlineManifestPath();
  LogInfo("获取资源服务器资源manifest :{}", url);
  Fire("Msg_ShowLoadingContent", {"Checking Update..."});
  const auto request = WebRequest::Get(url);
  co_await request;
  // An answer such as 404 can arrive without a failure of the transfer, so the status is tested as
  // well.
  if (request->Failed() || request->Status() != 200) {
    LogError("{}", request->Error());
  } else {
    LogInfo("获取资源服务器资源manifest :{}", url);
    online_manifest_ = TakeManifest(Bundle::OpenBytes(url, request->Body()));
    // With an unreadable manifest there are no names to fetch and whole_ comes back true, which is
    // why online_manifest_ is tested again before the body is written as the local manifest.
    co_await download();
    // A bundle that failed is still missing then, and is found so at the next start.
    if (online_manifest_ && whole_) Write(GameConfigs::LocalManifestPath(), request->Body());
  }
  if (onComplete) onComplete();
}

void UpdateAssetManager::ReadLocalManifest() {
  const std::string& path = GameConfigs::LocalManifestPath();
  if (std::filesystem::exists(path)) {
    cur_manifest_ = TakeManifest(Bundle::Open(path));
  } else {
    LogInfo("本地资源文件丢失:{}", path);
  }
}

std::vector<std::string> UpdateAssetManager::getDownloadFileName() const {
  std::vector<std::string> names;
  if (!online_manifest_) return names;
  // Goes by the server's list alone, so a local bundle that the server no longer names is neither
  // reported nor deleted.
  for (const std::string& name : online_manifest_->AllBundles()) {
    // The name becomes part of a local path in download(), and one that leads out of the folder
    // would write elsewhere.
    if (!PathUtils::StaysBelow(name)) {
      engine::LogWarning("manifest: '{}' lies outside the folder", name);
    } else if (!cur_manifest_ || cur_manifest_->Hash(name) != online_manifest_->Hash(name)) {
      names.push_back(name);
    }
  }
  return names;
}

engine::Task UpdateAssetManager::download() {
  const std::vector<std::string> names = getDownloadFileName();
  // Set before the early return, since having nothing to fetch counts as complete too.
  whole_ = true;
  if (names.empty()) {
    LogInfo("没有需要更新的资源");
    co_return;
  }
  co_await download(names);
}

// The names are taken by value because the coroutine goes on after the caller's expression has
// ended.
engine::Task UpdateAssetManager::download(std::vector<std::string> names) {
  const int files = static_cast<int>(names.size());
  LogInfo("files:{}", files);
  int64_t done = 0;  // whole MiB
  const double start = engine::Time::Level();
  for (int count = 0; count < files; ++count) {
    const auto request = WebRequest::Get(UrlOf(names[count]));
    // Polls once a frame instead of awaiting the request, so that progress can be told while it
    // runs.
    while (!request->Done()) {
      const int64_t size = request->Downloaded() >> 20;
      LogInfo("download size:{}", size);
      const double elapsed = engine::Time::Level() - start;
      // In KiB a second: 3 MiB of finished files and 2 MiB of this one after 4 s give 5 * 1024 / 4
      // = 1280. Parts of a MiB are cut off by the shifts, and no elapsed time gives 0 instead of a
      // division by zero.
      const int speed = elapsed <= 0 ? 0 : static_cast<int>(static_cast<double>((done + size) * 1024) / elapsed);
      Fire("Msg_DownloadProgress", {"Downloading...", count, files, speed});
      co_await engine::NextFrame();
    }
    const std::string path = GameConfigs::LocalABRootPath() + "/" + names[count];
    const bool arrived = !request->Failed() && request->Status() == 200;
    if (!arrived) LogError("{}:{}", names[count], request->Error());
    // The order matters: the body is tried as a bundle before it is written, so an error page
    // can't take the place of a good file.
    if (arrived && IsBundle(names[count], request->Body()) && Write(path, request->Body())) {
      done += request->Downloaded() >> 20;
      LogInfo("写入:{} 成功 -> {} | len =[{}]", UrlOf(names[count]), path, request->Body().size());
    } else {
      // One failure doesn't stop the others; it only keeps the new manifest from being stored.
      whole_ = false;
    }
    for (int twice = 0; twice < 2; ++twice) Fire("Msg_DownloadProgress", {"Downloading..."});
    co_await engine::EndOfFrame();
  }
}

engine::Task UpdateAssetManager::streamingAssetfolderCopyToDownloadFolder() {
  LogInfo("初次运行,解压缩包数据到本地下载文件夹!");
  Fire("Msg_ShowLoadingContent", {"Unpacknig Assets..."});
  LogInfo("存在:{}", GameConfigs::GameResExportPath());
  const std::vector<std::string> files = PathUtils::GetCopyFilesPath();
  for (size_t i = 0; i < files.size(); ++i) {
    // Cuts the entry at its first '#': "a/b#12" becomes "a/b". Without one, find gives npos and
    // substr keeps the whole text.
    const std::string from = files[i].substr(0, files[i].find('#'));
    const std::string to =
        PathUtils::ReplaceFirst(from, GameConfigs::GameResExportPath(), GameConfigs::LocalABRootPath());
    LogInfo("copy asset:{}", from);
    const auto request = WebRequest::Get(from);
    co_await request;
    // A file that can't be read is logged and passed over, and the count shown still moves on.
    if (request->Failed()) {
      LogError("req error:{}", request->Error());
    } else if (Write(to, request->Body())) {
      LogInfo("->解压缩文件{}到{}成功", from, to);
    }
    Fire("Msg_DownloadProgress", {fmt::format("Unpacking Assets...({}/{})", i + 1, files.size())});
  }
}

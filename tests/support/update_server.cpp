/*
 * Builds a folder of updates from the packed assets and starts a game server that offers it. An
 * asset is described in two places, the list with path, md5 and size and the manifest with its
 * md5, and Publish keeps both in step with the file. ChangeText goes through Publish, while Write
 * replaces a single file and leaves the descriptions alone.
 */
#include "tests/support/update_server.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "app/session.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/md5.h"
#include "frame/assets/asset_data.h"
#include "tests/support/fresh_folder.h"

namespace fs = std::filesystem;

namespace support {

namespace {

const std::string kList = "/AssetInfo.txt", kManifest = "/Android", kVersion = "/version.txt";
const std::string kTables = "/excel/excelasset";

std::string Line(const AssetData& asset) { return fmt::format("{}#{}#{}\n", asset.shortPath, asset.md5, asset.size); }

// The new list names just the assets that were copied. The manifest and the version are copied
// unchanged.
std::string CopyPacked(const UpdateServer::Wanted& wanted) {
  const std::string from = app::DataFolder() + "/streaming/Android";
  const std::string to = FreshFolder();
  std::string list;
  for (const AssetData& asset : ParseAssetList(engine::ReadFile(from + kList).value())) {
    if (wanted && !wanted(asset.shortPath)) continue;
    // copy_file creates no folders, so the parent has to exist first.
    fs::create_directories(fs::path(to + asset.shortPath).parent_path());
    fs::copy_file(from + asset.shortPath, to + asset.shortPath);
    list += Line(asset);
  }
  for (const std::string& beside : {kManifest, kVersion}) fs::copy_file(from + beside, to + beside);
  engine::ReplaceFile(to + kList, list);
  return to;
}

}  // namespace

// Keeps bytes 0 to 7, writes the 32 digits of the md5 into bytes 8 to 39, and takes that md5 from
// byte 40 on, so the mark does not depend on itself. A bundle shorter than 40 bytes makes substr
// throw.
std::string Marked(std::string bundle) {
  constexpr size_t kMark = 8, kDigits = 32;
  return bundle.replace(kMark, kDigits, engine::Md5(std::string_view(bundle).substr(kMark + kDigits)));
}

// folder_ is declared before server_ and so is filled before the server gets its path.
UpdateServer::UpdateServer(const Wanted& wanted, const std::string& map)
    : folder_(CopyPacked(wanted)),
      server_({.port = 0, .http_port = 0, .tables = {app::DataFolder() + "/tables"}, .updates = folder_, .map = map}) {
  server_.Start();
}

app::Options UpdateServer::Client(const std::string& data) const {
  return {.server = fmt::format("127.0.0.1:{}", server_.port()),
          .http = fmt::format("127.0.0.1:{}", server_.http_port()),
          .data = data};
}

std::string UpdateServer::Read(const std::string& path) const { return engine::ReadFile(folder_ + path).value(); }

void UpdateServer::Write(const std::string& path, const std::string& bytes) const {
  engine::ReplaceFile(folder_ + path, bytes);
}

void UpdateServer::Publish(const std::string& path, const std::string& bytes) const {
  std::string list, manifest = Read(kManifest);
  const std::string mark = engine::Md5(bytes);
  for (AssetData asset : ParseAssetList(Read(kList))) {
    if (asset.shortPath == path) {
      // The digits are exchanged in place: an md5 is always 32 long, so the manifest keeps its
      // size. The old md5 must be looked up before asset is overwritten.
      manifest.replace(manifest.find(asset.md5), mark.size(), mark);
      asset = {path, mark, static_cast<int64_t>(bytes.size())};
    }
    list += Line(asset);
  }
  Write(path, bytes);
  Write(kList, list);
  // The manifest's own bytes have changed, so it needs a new mark as well.
  Write(kManifest, Marked(manifest));
}

void UpdateServer::ChangeText(const std::string& from, const std::string& to) const {
  const auto bundle = engine::Bundle::OpenBytes(kTables, Read(kTables));
  std::string text = bundle->Load<engine::TextAsset>("ExcelAsset")->Text();
  bundle->Close(true);
  // Changes the first occurrence only. When the text is not there, find gives npos and replace
  // throws, so a test can't go on with unchanged tables.
  text.replace(text.find(from), from.size(), to);
  Publish(kTables, engine::Bundle::Write({{"text", "ExcelAsset", {{"ExcelAsset", text}}}}));
}

}  // namespace support

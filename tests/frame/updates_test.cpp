/*
 * Checks the plain parts of the updater that need no network or engine: reading and comparing
 * versions, parsing the list of assets, the text of the progress display, and paths. Input that
 * makes no sense must be refused or skipped, as a server may answer with a web page in place of a
 * list.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "frame/assets/asset_data.h"
#include "frame/assets/path_utils.h"
#include "frame/updates/download_progress.h"
#include "frame/updates/update_version_manager.h"

namespace {

using testing::ElementsAre;

TEST(Updates, VersionsDifferByEachOfTheirNumbers) {
  struct Case {
    const char *one, *other;
    bool same;
  };
  // A line end after the version is ignored. The count of numbers matters, so 1.0 differs from
  // 1.0.0, and parts compare as numbers, not as decimals, so 1.10 differs from 1.1.
  for (const Case& c : {Case{"1.0.3", "1.0.3\r\n", true},
                        {"1.0.3", "1.0.4", false},
                        {"1.0.3", "1.0.2", false},
                        {"1.0", "1.0.0", false},
                        {"1.10", "1.1", false}}) {
    SCOPED_TRACE(c.other);
    EXPECT_EQ(VersionValue::Parse(c.one).value() == VersionValue::Parse(c.other).value(), c.same);
  }
  // Two to four numbers are accepted. The last one has too many digits for 32 bits and is refused
  // rather than wrapped.
  for (const char* none : {"", "1", "1.a", "1..2", "1.-2", "1.2.3.4.5", "<html>", "1.99999999999"})
    EXPECT_FALSE(VersionValue::Parse(none)) << none;
}

TEST(Updates, ListsKeepWhatTheyUnderstand) {
  // A line needs a path, a sum and a size. Paths that climb by ".." are dropped with either kind
  // of slash, while "/g..h" passes because its dots are part of a name. "/l" and "/l/m" are
  // dropped because "/l/m/n", read before them, needs both as folders.
  const AssetList list = ParseAssetList(
      "\xef\xbb\xbf/a#1#20\r\n\n/b#2\n/c#3#4#5\n/../d#4#1\n/e\\..\\..\\f#4#1\n/g..h#5# 7 \n/i#6#many\n"
      "#7#8\n/j/#7#8\n/k##8\n/l/m/n#7#8\n/l#7#8\n/l/m#7#8\n"
      "<a href=\"#top\" style=\"color:#123\">\n/* #head #foot */\n");
  std::vector<std::string> read;
  for (const AssetData& asset : list) read.push_back(fmt::format("{} {} {}", asset.shortPath, asset.md5, asset.size));
  EXPECT_THAT(read, ElementsAre("/a 1 20", "/g..h 5 7", "/l/m/n 7 8"));
}

TEST(Updates, ProgressIsShownInMegabytes) {
  struct Case {
    const char *current, *total;
    int speed;
    const char* shown;
  };
  // The speed changes its unit at 1024, and 12 of 10 is shown as 10 of 10.
  for (const Case& c : {Case{"1.5", "10", 2048, "2.0M/s(1.50M / 10.00M)"},
                        {"1.5", "10", 1023, "1023kb/s(1.50M / 10.00M)"},
                        {"12", "10", 1024, "1.0M/s(10.00M / 10.00M)"}})
    EXPECT_EQ(DownloadProgress(c.current, c.total, c.speed).Text(), c.shown);
  EXPECT_EQ(DownloadProgress("12", "10", 0).Part(), 1);
}

TEST(Updates, PathsAreSeenFromTheirRoot) {
  EXPECT_EQ(PathUtils::GetAssetBundleNameWithPath("/data/Android/prefabs/tips", "/data/Android"), "prefabs/tips");
  EXPECT_EQ(PathUtils::GetAssetBundleNameWithPath("\\data\\Android\\prefabs\\tips", "/data/Android"), "prefabs/tips");
  EXPECT_EQ(PathUtils::ReplaceFirst("a/b/a", "a", "c"), "c/b/a");
  EXPECT_EQ(PathUtils::ReplaceFirst("a/b/a", "d", "c"), "a/b/a");
}

}  // namespace

/*
 * Exercises the asset manager with small text bundles written to disk. The tests ask for paths
 * below the download root, and where no file lies there the manager falls back on the bundle built
 * into the program. A loaded asset stays cached until it is unloaded or dropped for age, so a
 * newer file goes unnoticed until then. Asynchronous requests answer in a later frame unless the
 * bundle is cached already.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "tests/frame/frame_test.h"

namespace {

using engine::Bundle;
using engine::TextAsset;

// Two text bundles that both need a third, in the folder that came with the program and in the one for downloads.
class AssetManagerTest : public FrameTest {
 protected:
  AssetManagerTest() {
    // A line names a bundle, then a number, then the bundles it needs, so loading "one" or "two"
    // brings "shared" into the cache as well.
    const std::string needs = "texts/one 1 texts/shared\ntexts/two 1 texts/shared\ntexts/shared 1\n";
    engine::ReplaceFile(GameConfigs::GameResExportPathManifestPath(),
                        Bundle::Write({{"manifest", "Android", {{"Android", needs}}}}));
    // Fills the built-in folder alone; a test writes to the download folder itself when that copy
    // should win.
    for (const char* name : {"one", "two", "shared"}) Write(GameConfigs::GameResExportPath(), name, "built in");
    GameConfigs::LoadAssetMode = AssetLoadMode::AssetBundler;
    manager.InitMode(AssetLoadMode::AssetBundler, -120, 100);
  }
  static void Write(const std::string& root, const std::string& name, const std::string& text) {
    engine::ReplaceFile(root + "/texts/" + name, Bundle::Write({{"text", name, {{name, text}}}}));
  }
  static std::string PathOf(const std::string& name) { return GameConfigs::LocalABRootPath() + "/texts/" + name; }
  std::string Text(const std::string& name) {
    const auto asset = manager.LoadAsset<TextAsset>(PathOf(name));
    // Gives a failed load a text of its own, so that success and failure can be compared in the
    // same way.
    return asset ? asset->Text() : "nothing";
  }

  AssetManager& manager = AssetManager::Instance();
};

TEST_F(AssetManagerTest, KeepsWhatItLoadedOnce) {
  Write(GameConfigs::LocalABRootPath(), "one", "downloaded");
  const auto first = manager.LoadAsset<TextAsset>(PathOf("one"));
  EXPECT_EQ(first->Text(), "downloaded");
  EXPECT_EQ(Text("two"), "built in");  // not downloaded
  EXPECT_TRUE(manager.queryCache(PathOf("shared")));

  Write(GameConfigs::LocalABRootPath(), "one", "newer");
  // Compares the assets themselves, not their texts: the cache must return the same one although
  // the file has changed.
  EXPECT_EQ(manager.LoadAsset<TextAsset>(PathOf("one")), first);
  EXPECT_FALSE(manager.LoadAsset<Template>(PathOf("one")));
  manager.UnloadBundle(PathOf("one"));
  EXPECT_EQ(Text("one"), "newer");
}

TEST_F(AssetManagerTest, LoadsInLaterFramesAndTriesAgainAfterAFailure) {
  std::vector<std::string> got;
  const auto load = [&](const std::string& name) {
    manager.LoadBundleAsync<Bundle>(PathOf(name), [&](Asset<Bundle> bundle) {
      // Write stores a bundle and its single asset under the same name, so the bundle's name finds
      // the asset.
      got.push_back(bundle ? bundle->Load<TextAsset>(bundle->Name())->Text() : "nothing");
    });
  };
  load("one");
  load("late");
  EXPECT_THAT(got, testing::IsEmpty());
  Step(0.2f);
  EXPECT_THAT(got, testing::ElementsAre("built in", "nothing"));
  // The failure must not be remembered: the file appears only now, and the next request has to
  // find it.
  Write(GameConfigs::LocalABRootPath(), "late", "here");
  load("late");
  Step(0.2f);
  load("late");  // cached by now: in the same frame
  EXPECT_THAT(got, testing::ElementsAre("built in", "nothing", "here", "here"));
}

TEST_F(AssetManagerTest, DropsWhatNobodyAskedForWhenToldTo) {
  manager.InitMode(AssetLoadMode::AssetBundler, 10, 15);
  Text("one");
  Text("two");
  Step(12);
  Text("two");
  // By now "one" was last asked for 21 seconds ago and "two" 9 seconds ago. With the limits set
  // above, the first is dropped and the second kept.
  Step(9);
  EXPECT_FALSE(manager.queryCache(PathOf("one")));
  EXPECT_TRUE(manager.queryCache(PathOf("two")));
}

TEST_F(AssetManagerTest, YieldsNothingInAnUnknownMode) {
  manager.InitMode(static_cast<AssetLoadMode>(7), -120, 100);
  EXPECT_EQ(Text("one"), "nothing");
  bool called = false;
  manager.LoadAssetAsync<TextAsset>(PathOf("one"), [&](Asset<TextAsset>) { called = true; });
  Step(0.2f);
  // In an unknown mode the callback doesn't run at all, whereas a missing bundle in a known mode
  // calls it with an empty asset.
  EXPECT_FALSE(called);
}

}  // namespace

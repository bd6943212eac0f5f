/*
 * Writes bundles in memory and checks how they are opened, searched, closed and refused, then how
 * manifests and materials read their text. Bundle::Write turns a list of kind, name and files into
 * bytes, and OpenBytes reads them back under a path. Assets are then fetched from the bundle
 * itself or through FindAsset, which looks through what is open or still held. Broken input is
 * expected to give an empty result and a line in the log, not an exception.
 */
#include "engine/assets/bundle.h"

#include <gtest/gtest.h>

#include <vector>

#include "engine/drawing/material.h"
#include "engine/drawing/mesh.h"
#include "engine/drawing/sprite.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/scenes.h"

namespace engine {
namespace {

constexpr const char* kPicture = "<svg width='20' height='10'/>";

std::string SampleBundle() {
  return Bundle::Write({
      {"template", "Sofa", {{"templates/Sofa.xml", "<model name='sofa' mesh='sofa_mesh'/>"}}},
      {"mesh", "sofa_mesh", {{"m.xml", "<model><box at='0,1,0' size='2,2,4'/></model>"}}},
      {"atlas", "ui_goods", {{"sprites/ui_goods/Ok.svg", kPicture}}},
      {"scene", "Level9", {{"scenes/Level9.xml", "<scene><node name='Floor'/></scene>"}}},
      {"text", "Map9", {{"Map9", std::string("\xff\xfe\x41\x00\x2d\x4e\x3d\xd8\x00\xde", 10)}}},
  });
}

TEST(Bundle, HandsOutAssetsByNameAndKind) {
  const auto bundle = Bundle::OpenBytes("level9/items", SampleBundle());
  ASSERT_TRUE(bundle);
  // Names are matched without regard to case, and repeated loads hand out the same asset. Asking
  // for the wrong kind gives nothing.
  EXPECT_EQ(bundle->Load<Template>("SOFA")->Name(), "sofa");
  EXPECT_EQ(bundle->Load("sofa"), bundle->Load("Sofa"));
  EXPECT_FALSE(bundle->Load<Mesh>("sofa"));
  EXPECT_FALSE(bundle->Load("chair"));
  EXPECT_EQ(bundle->ScenePaths(), std::vector<std::string>{"Level9"});
  EXPECT_EQ(bundle->Load<TextAsset>("map9")->Text(), "A中😀");
  EXPECT_EQ(bundle->Load<SpriteAtlas>("ui_goods")->Get("Ok")->Width(), 20);
}

TEST(Bundle, ContentFindsWhatIsOpenAndWhatIsStillUsed) {
  auto bundle = Bundle::OpenBytes("things", SampleBundle());
  EXPECT_EQ(FindAsset<Mesh>("Sofa_Mesh")->GetBounds().Size(), Vec3(2, 2, 4));
  EXPECT_TRUE(FindAsset<SceneAsset>("level9"));
  const Asset<Sprite> kept = FindAsset<Sprite>("ui_goods/ok");
  // The sprite outlives its bundle because the test still holds it, and it is found by its bare
  // name too. Nobody holds the scene, so it goes with the bundle.
  bundle->Close();
  EXPECT_EQ(FindAsset<Sprite>("OK"), kept);
  EXPECT_FALSE(FindAsset<SceneAsset>("level9"));
}

TEST(Bundle, AnOpenBundleStandsForTheAssetNamedLikeIt) {
  // The last part of the path equals the atlas inside, so the handle can serve as either. The mesh
  // has another name and is not offered.
  const Asset<AnyAsset> cached = Bundle::OpenBytes("atlas/ui_goods", SampleBundle());
  EXPECT_TRUE(cached.As<SpriteAtlas>());
  EXPECT_TRUE(cached.As<Bundle>());
  EXPECT_FALSE(cached.As<Mesh>());
}

TEST(Bundle, BrokenFilesOpenAsNothingWithOneLine) {
  int lines = 0;
  SetLogSink([&](LogLevel, std::string_view) { ++lines; });
  const std::string whole = SampleBundle();
  // Cuts the bundle at each possible length, zero included. Each cut must be refused with exactly
  // one log line, so the lines add up to the size.
  for (size_t length = 0; length < whole.size(); ++length)
    EXPECT_FALSE(Bundle::OpenBytes("cut", std::string_view(whole).substr(0, length))) << length;
  EXPECT_EQ(lines, static_cast<int>(whole.size()));

  // Flips one bit in each byte in turn, so no byte of the format may go unchecked.
  for (size_t at = 0; at < whole.size(); ++at) {
    std::string damaged = whole;
    damaged[at] ^= 0x10;
    EXPECT_FALSE(Bundle::OpenBytes("damaged", damaged)) << at;
  }
  EXPECT_FALSE(Bundle::OpenBytes("long", whole + "x"));
  EXPECT_FALSE(Bundle::Open("/nowhere/at/all"));

  lines = 0;
  // The bundle itself is sound and opens; only its assets are wrong: an unclosed element, no
  // files, an unknown kind, a bad number and a manifest line without a hash. Each costs one line
  // when loaded.
  const auto odd =
      Bundle::OpenBytes("odd", Bundle::Write({{"template", "a", {{"a.xml", "<node>"}}},
                                              {"template", "b", {}},
                                              {"film", "c", {{"c", ""}}},
                                              {"mesh", "d", {{"d.xml", "<model><box size='1,x'/></model>"}}},
                                              {"manifest", "e", {{"e", "prefabs/only_a_name"}}}}));
  for (const char* name : {"a", "b", "c", "d", "e"}) EXPECT_FALSE(odd->Load(name)) << name;
  EXPECT_EQ(lines, 5);
  // The sink refers to a local counter and must be gone before the test returns.
  SetLogSink(nullptr);
}

// As an update server may send them: each would end the game, or hold it up, at every start.
TEST(Bundle, ModelsWithoutEndAreRefused) {
  const auto times = [](int number, std::string_view text) {
    std::string all;
    for (int i = 0; i < number; ++i) all += text;
    return all;
  };
  constexpr int kMany = 300'000;
  // Reading this with one nested call per level could exhaust the stack.
  const std::string deep = times(kMany, "<limb name='a'>") + times(kMany, "</limb>");
  // Here the elements are shallow but each is a mistake, so reporting them one by one would pile
  // up 300,000 messages.
  const std::string wrong = times(kMany, "<x/>\n");
  for (const std::string& inside : {deep, wrong}) {
    const auto bundle =
        Bundle::OpenBytes("models", Bundle::Write({{"mesh", "m", {{"m.xml", "<model>" + inside + "</model>"}}}}));
    EXPECT_FALSE(bundle->Load("m"));
  }
}

TEST(Bundle, AsyncLoadsAreOverInALaterFrame) {
  Engine::Start({});
  const auto open = Bundle::OpenAsync("/nowhere/at/all");
  // Even a failure known at once is reported only after a frame, so callers can rely on one order
  // of events.
  EXPECT_FALSE(open->Done());
  Engine::Frame(0.02f);
  EXPECT_TRUE(open->Done());
  EXPECT_FALSE(open->Result());

  // The only pointer to the bundle held here ends with this statement, yet the load must still
  // finish.
  const auto load = Bundle::OpenBytes("things", SampleBundle())->LoadAsync("sofa");
  EXPECT_FALSE(load->Result());
  Engine::Frame(0.02f);
  EXPECT_TRUE(load->Result().As<Template>());
}

TEST(BundleManifest, ListsWhatABundleNeedsTheDeepestFirst) {
  const BundleManifest manifest("Android",
                                "prefabs/page 11 prefabs/row atlas/ui\n"
                                "prefabs/row 22 atlas/cards\n"
                                "atlas/ui 33\n"
                                "atlas/cards 44 prefabs/page\n");
  using Names = std::vector<std::string>;
  // The page needs row and ui, and row needs cards, so cards comes first. Cards names the page
  // again; the circle must end there, and the page is not listed among its own needs.
  EXPECT_EQ(manifest.Dependencies("prefabs/page"), (Names{"atlas/cards", "prefabs/row", "atlas/ui"}));
  EXPECT_EQ(manifest.Dependencies("prefabs/other"), Names());
  EXPECT_EQ(manifest.Hash("prefabs/row"), "22");
  EXPECT_EQ(manifest.AllBundles().size(), 4u);
}

TEST(Material, CopiesAndReadsSettingsByTheirText) {
  const auto bundle = Bundle::OpenBytes(
      "materials/glass", Bundle::Write({{"atlas", "ui", {{"ui/dot.svg", kPicture}}},
                                        {"material",
                                         "glass",
                                         {{"glass.xml",
                                           "<material shader='UI/Gray' _Color='#ff000080' _Power='0.5' _Area='1,2' "
                                           "_MainTex='ui/dot' keywords='_EMISSION'/>"}}}}));
  const auto glass = bundle->Load<Material>("glass");
  EXPECT_EQ(glass->Shader(), "UI/Gray");
  EXPECT_EQ(glass->GetColor(), Color::Parse("#ff000080"));
  EXPECT_EQ(glass->GetFloat("_Power"), 0.5f);
  // Numbers missing from the text are filled with zeros.
  EXPECT_EQ(glass->GetVector("_Area"), Vec4(1, 2, 0, 0));
  EXPECT_EQ(glass->GetTexture(), FindAsset<Sprite>("dot"));
  EXPECT_TRUE(glass->HasKeyword("_EMISSION"));

  // Materials are shared, so changes belong on a copy; the original must stay red.
  const auto own = glass->Copy();
  own->SetColor({0, 1, 0, 1});
  EXPECT_EQ(glass->GetColor().r, 1);
}

}  // namespace
}  // namespace engine

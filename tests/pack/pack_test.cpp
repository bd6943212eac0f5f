/*
 * Packs a small content tree into bundles and checks what lands on disk, what the engine loads
 * from it and which mistakes are told. The fixture writes the tree into a fresh folder; a test
 * changes files with Write, packs with Run and reads the result through Path and Read or through
 * Bundle. A second Run works on the output of the first, which is what the tests on unchanged
 * files and on failed packing depend on.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "engine/assets/bundle.h"
#include "engine/assets/md5.h"
#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/fields.h"
#include "engine/json.h"
#include "engine/scenes.h"
#include "engine/sound/audio_clip.h"
#include "tests/support/fresh_folder.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

using engine::Bundle;
using engine::Md5;
namespace fs = std::filesystem;

class PackTest : public testing::Test {
 protected:
  PackTest() {
    Write("templates/Page.xml", "<panel name='Page'><image sprite='ok'/><use template='row' text='1'/></panel>");
    // Page passes a text but no mesh, so the default after the equals sign applies and Page comes
    // to need the sofa.
    Write("templates/parts/Row.xml", "<node name='Row'><model mesh='${mesh=sofa}'/><text text='${text}'/></node>");
    Write("templates/level2/items2.xml", "<node><model name='Seat' mesh='sofa'/></node>");
    Write("templates/Text_tips.xml", "<text text='tip'/>");
    Write("models/sofa.xml", "<model><box/></model>");
    Write("sprites/ui/ok.svg", "<svg width='4' height='4'/>");
    Write("materials/glass.xml", "<material/>");
    Write("scenes/Loading.xml", "<scene><image sprite='ui/ok'/></scene>");
    Write("scenes/Level2.xml", "<scene><node name='Floor'/></scene>");
    // Row 2 has one cell less than there are columns, and row 3 holds a backslash followed by n,
    // not a line break.
    Write("tables/Scene.tsv", "id\tname\tmore\n2\tCoast\n3\t海\\n边\tx\n");
    Write("audios/click.sound", "voice tap sine\ntap A5:0.05\n");
  }

  void Write(const std::string& path, const std::string& text) {
    fs::create_directories((folder_ / "content" / path).parent_path());
    // The temporary stream is closed at the end of the statement, so a following Run reads the
    // whole file.
    std::ofstream(folder_ / "content" / path) << text;
  }
  // With skip_bad the packer leaves out what has mistakes and packs the rest; otherwise one
  // mistake stops it.
  Report Run(bool skip_bad = false) { return Pack({folder_ / "content", folder_ / "data", skip_bad}); }
  std::string Path(const std::string& bundle) const { return folder_ / "data/streaming/Android" / bundle; }
  // A file that can't be opened reads as empty text, so comparing two missing files would pass.
  std::string Read(const std::string& path) const {
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
  }

  const fs::path folder_ = FreshFolder();
};

TEST_F(PackTest, EveryAssetHasItsBundleAndWhatItNeeds) {
  const Report report = Run();
  ASSERT_EQ(report.mistakes, "");
  const auto manifest = Bundle::Open(Path("Android"))->Load<engine::BundleManifest>("Android");
  using Names = std::vector<std::string>;
  EXPECT_EQ(manifest->Dependencies("prefabs/page"), (Names{"models/sofa", "atlas/ui"}));
  EXPECT_EQ(manifest->Dependencies("level2/items2"), Names{"models/sofa"});
  // Row is built into Page, which takes over its need for the sofa. It gets no bundle itself.
  EXPECT_FALSE(fs::exists(Path("prefabs/row")));

  // Rebuilds the list from the manifest: a line per bundle, in the manifest's order, with its MD5
  // mark and its size in bytes.
  std::string list;
  for (const std::string& bundle : manifest->AllBundles()) {
    const std::string bytes = Read(Path(bundle));
    EXPECT_EQ(manifest->Hash(bundle), Md5(bytes));
    list += "/" + bundle + "#" + Md5(bytes) + "#" + std::to_string(bytes.size()) + "\n";
  }
  EXPECT_EQ(Read(Path("AssetInfo.txt")), list);
  EXPECT_EQ(Read(Path("version.txt")), engine::Engine::Version());

  // The page refers to its mesh in another bundle. What it needs is opened first and held here
  // while the page is checked.
  std::vector<engine::Asset<Bundle>> open;
  for (const std::string& needed : manifest->Dependencies("prefabs/page")) open.push_back(Bundle::Open(Path(needed)));
  const auto page = Bundle::Open(Path("prefabs/page"))->Load<engine::Template>("page");
  EXPECT_TRUE(page->Root()->GetInChildren<engine::MeshRenderer>()->GetMesh());
  EXPECT_EQ(Bundle::Open(Path("level2/level2"))->ScenePaths(), Names{"Level2"});
  // The click is one note of 0.05 seconds; the limit lies just below that.
  EXPECT_GT(Bundle::Open(Path("audios/click"))->Load<engine::AudioClip>("click")->Length(), 0.04f);

  const std::string tables = Bundle::Open(Path("excel/excelasset"))->Load<engine::TextAsset>("ExcelAsset")->Text();
  EXPECT_EQ(Read(folder_ / "data/tables/Scene.tsv"), Read(folder_ / "content/tables/Scene.tsv"));
  // Parsing and dumping again makes spacing irrelevant. The short row is filled up with an empty
  // cell, and the backslash and n are passed on as they stand.
  EXPECT_EQ(engine::Json::parse(tables).dump(),
            R"([{"filename":"Scene","rows":[{"id":"2","keys":["id","name","more"],"values":["2","Coast",""]},)"
            R"({"id":"3","keys":["id","name","more"],"values":["3","海\\n边","x"]}]}])");
}

TEST_F(PackTest, BuiltInResourcesBringWhatTheyUse) {
  Run();
  engine::Folders folders;
  folders.data = folder_ / "data";
  engine::Engine::Start(folders);
  // Built-in resources hold the Loading scene, Text_tips and the atlas the scene draws from. The
  // sofa isn't used by them and stays in its bundle.
  EXPECT_TRUE(engine::BuiltIn<engine::SceneAsset>("loading"));
  EXPECT_TRUE(engine::BuiltIn<engine::Template>("Text_tips"));
  EXPECT_TRUE(engine::BuiltIn<engine::SpriteAtlas>("ui"));
  EXPECT_FALSE(engine::BuiltIn<engine::Mesh>("sofa"));
  const std::string unpack = engine::BuiltIn<engine::TextAsset>("UnpackAssets")->Text();
  // The built-in list is AssetInfo.txt followed by an entry for the manifest itself, which
  // AssetInfo.txt doesn't have.
  EXPECT_TRUE(unpack.starts_with(Read(Path("AssetInfo.txt")) + "/Android#"));
  EXPECT_TRUE(engine::FindAsset<engine::Sprite>("ok"));
}

TEST_F(PackTest, OnlyWhatChangedIsWrittenAgain) {
  Run();
  EXPECT_EQ(Run().written, 0);
  Write("models/sofa.xml", "<model><ball/></model>");
  EXPECT_EQ(Run().written, 4);  // the model, the manifest, both lists
  // The bundle of a removed file has to go too, or it would stay behind from the earlier run.
  fs::remove(folder_ / "content/materials/glass.xml");
  Run();
  EXPECT_FALSE(fs::exists(Path("materials/glass")));
}

TEST_F(PackTest, MistakesStopItAndAreAllNamed) {
  // A good run comes first, so that the end of the test can show that a failed one leaves its list
  // alone.
  Run();
  const std::string before = Read(Path("AssetInfo.txt"));
  Write("templates/Bad.xml", "<panel>\n<image sprite='gone'/>\n<Nothing/></panel>");
  // This one file causes two mistakes: it has no size, and its name makes 'ok' in the unchanged
  // Page.xml ambiguous between two atlases.
  Write("sprites/cards/ok.svg", "<svg/>");
  Write("models/table.xml", "<model>\n<bax/></model>");
  Write("models/chair.txt", "?");
  Write("sprites/ui/dot.svg", "<svg width='4' height='4'>\n<circle fil='#ff0000'/></svg>");
  Write("materials/fog.xml", "<material shader='Fog'/>");
  Write("tables/Scene.tsv", "id\tname\n1\ta\tb\n");
  Write("audios/bad.sound", "voice a sine\na H4\nb C4\n");
  const Report report = Run();
  EXPECT_FALSE(report.packed);
  // Searched one by one, so the order of the mistakes doesn't matter. For dot.svg just the place
  // is checked, not the wording.
  for (const char* line : {
           "content/templates/Bad.xml:2: sprite: no sprite is called 'gone'",
           "content/templates/Bad.xml:3: there is no component Nothing",
           "content/sprites/cards/ok.svg:1: needs <svg> with width and height, or a viewBox",
           "content/models/table.xml:2: a model has no <bax>",
           "content/materials/fog.xml:1: no shader is called 'Fog'",
           "content/sprites/ui/dot.svg:2: ",
           "content/models/chair.txt:1: no kind of content has this folder and file extension",
           "content/tables/Scene.tsv:2: 3 cells for 2 columns",
           "content/audios/bad.sound:2: 'H4' is no number",
           "content/audios/bad.sound:3: no voice is called 'b'",
           "content/templates/Page.xml:1: sprite: two atlases have a sprite 'ok': write 'cards/ok' or 'ui/ok'",
       })
    EXPECT_NE(report.mistakes.find(line), std::string::npos) << line << "\nis not in\n" << report.mistakes;
  EXPECT_EQ(Read(Path("AssetInfo.txt")), before);

  EXPECT_TRUE(Run(true).packed);
  EXPECT_TRUE(fs::exists(Path("models/sofa")));
  EXPECT_FALSE(fs::exists(Path("models/table")));
}

// A component that refers to a template without building it in. Its page attribute is what lets
// two templates need each other below.
struct Opens : engine::Component {
  void Fields(engine::Fields& f) override { f("page", page); }
  engine::Asset<engine::Template> page;
};
// Registers the type under its name, so that content can write <Opens>.
ENGINE_COMPONENT(Opens);

TEST_F(PackTest, TemplatesMayNotNeedEachOther) {
  Write("templates/One.xml", "<node><Opens page='Two'/></node>");
  Write("templates/Two.xml", "<node>\n<Opens page='one'/></node>");
  // The mistake is told once, at the reference that closes the circle: One opens Two, and Two
  // opens One again. Names match whatever their case.
  EXPECT_EQ(Run().mistakes, "content/templates/Two.xml:2: page: 'One' needs this one too, by way of 'Two'");
}

TEST(Md5, MatchesKnownMarks) {
  EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
  // At 80 characters this text is longer than one 64-byte block of MD5, so the state has to carry
  // over to a second.
  EXPECT_EQ(Md5("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
            "57edf4a22be3c955ac49da2e2107b67a");
}

}  // namespace
}  // namespace pack

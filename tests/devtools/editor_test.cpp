/*
 * Drives the layout editor with fed mouse and key input and compares its draft, its files and the
 * layout that the game plays. A test opens a map, brings a facility into the picture with LookAt,
 * changes it through Drag or Press and compares Record() with Played(), the untouched layout.
 * Dragging goes through screen points of the main camera, so what is dragged has to be in view
 * first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "devtools/editor/controlll_manager.h"
#include "devtools/editor/layout_edit_mode.h"
#include "devtools/editor/stage_files.h"
#include "devtools/regions/draw_mesh_main.h"
#include "engine/assets/files.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/ui.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "world/layout/data_manager.h"
#include "world/layout/file_system_manager.h"
#include "world/models/model_manager.h"

namespace {

namespace fs = std::filesystem;
using engine::Input;
using engine::Key;
using testing::HasSubstr;

// The layout editor under mouse and keys, with a project folder of its own.
class Editor : public testing::Test {
 protected:
  using Thing = LayoutDraft::Thing;

  void Open(const std::string& map) {
    // The old game has to be gone before the next is made; a plain assignment would build the new
    // one first and have both alive at once.
    game_.reset();
    app::Options options;
    options.edit = map;
    options.data = (folder_ / "data").string();
    game_ = std::make_unique<support::Game>(options);
    // Has to come before EnterMap, which loads the map from below this folder. It also takes back
    // another folder that a test has set.
    FileSystemManager::ProjectFolder = folder_.string() + "/";
    engine::Screen::SetSize(1600, 900);
    game_->EnterMap();
    game_->Step(0.1f);
  }
  static ControlllManager& editor() { return *ControlllManager::Instance; }
  static LayoutDraft& draft() { return editor().draft; }
  static std::string Played(const std::string& map) {
    return DataManager::Instance().Configuration<engine::TextAsset>("Map" + map)->Text();
  }
  // The draft is always written as map 2, so this fits tests of that map only. The newline matches
  // the end of Played().
  static std::string Record() { return engine::Json(draft().Record("2")).dump() + "\n"; }

  // The first facility of an area, in the middle of the picture.
  int LookAt(const std::string& area) {
    for (const Thing& thing : draft().Things()) {
      if (thing.waypoint || thing.area != area) continue;
      const Ref<Object> camera = Find("Main Camera");
      // Stepping back 100 units along its own view puts the facility in the middle, whatever the
      // angle of the camera.
      camera->SetPosition(editor().scene.ObjectOf(thing.id)->Position() - camera->Forward() * 100.f);
      game_->Step(0.1f);
      return thing.id;
    }
    ADD_FAILURE() << "nothing in " << area;
    return 0;
  }
  static Vec2 Screen(Vec3 place) {
    // Places in the draft differ from those in the world by the shift of the map, which has to be
    // taken off before projecting.
    return Vec2(engine::Camera::Main()->WorldToScreen(place - ModelManager::GetMapShiftPos()));
  }
  // Pressing, moving and releasing get a frame each, so the editor sees them one after the other.
  // With both places equal this is a click, which chooses a thing or puts down what is carried.
  void Drag(Vec3 from, Vec3 to) {
    Input::FeedMove(Screen(from));
    Input::FeedPointer(0, true, Screen(from));
    game_->Step(0.1f);
    Input::FeedMove(Screen(to));
    game_->Step(0.1f);
    Input::FeedPointer(0, false, Screen(to));
    game_->Step(0.1f);
  }
  void DragThing(int thing, Vec3 way) {
    // Half a unit above its foot the pointer meets the thing itself. Both ends are raised alike,
    // so the way stays the same.
    const Vec3 place = draft().Find(thing)->Place() + Vec3(0, 0.5f, 0);
    Drag(place, place + way);
  }
  void Press(Key key, Key with = Key::None) {
    // The modifier goes down before the key, and both are held for a frame; Key::None is left out.
    for (Key one : {with, key})
      if (one != Key::None) Input::FeedKey(one, true);
    game_->Step(0.05f);
    for (Key one : {with, key})
      if (one != Key::None) Input::FeedKey(one, false);
    game_->Step(0.05f);
  }

  fs::path folder_ = FreshFolder();
  std::unique_ptr<support::Game> game_;
};

}  // namespace

// The first save must give the text that the game plays. The second, made after loading the saved
// file, must repeat it byte for byte.
TEST_F(Editor, EveryMapIsSavedAsItCame) {
  for (const std::string map : {"1", "2", "3", "4", "5", "101"}) {
    SCOPED_TRACE(map);
    Open(map);
    editor().Save();
    const std::string file = stage_files::Shown("Map" + map), bytes = engine::ReadFile(file).value_or("");
    EXPECT_EQ(engine::TextAsset("", bytes).Text() + "\n", Played(map));
    Open(map);
    editor().Save();
    EXPECT_TRUE(engine::ReadFile(file) == bytes);
  }
}

TEST_F(Editor, ATableIsDraggedWithChairsAndDealerAndBack) {
  Open("2");
  const int table = LookAt("black_jack");
  const std::vector<int> company = draft().WithCompany({table});
  ASSERT_GT(company.size(), 3u);
  std::vector<Vec3> before;
  for (int id : company) before.push_back(draft().Find(id)->Place());

  DragThing(table, {3, 0, -1});
  // The way is measured through screen points, so places agree within 0.02 only.
  for (size_t i = 0; i < company.size(); ++i)
    EXPECT_LT(glm::distance(draft().Find(company[i])->Place(), before[i] + Vec3(3, 0, -1)), 0.02f);
  const std::string moved = Record();
  // A draft built anew from the record must give the same text and the same company, so the ties
  // between table, chairs and dealer survive saving.
  EXPECT_EQ(engine::Json(LayoutDraft(draft().Record("2")).Record("2")).dump() + "\n", moved);  // all are tied to it
  EXPECT_EQ(LayoutDraft(draft().Record("2")).WithCompany({table}).size(), company.size());

  Press(Key::Z, Key::LeftCtrl);
  EXPECT_EQ(Record(), Played("2"));
  Press(Key::Y, Key::LeftCtrl);
  EXPECT_EQ(Record(), moved);

  Press(Key::Z, Key::LeftCtrl);
  DragThing(table, {-1, 0, 0});
  const std::string other = Record();
  Press(Key::Y, Key::LeftCtrl);
  EXPECT_EQ(Record(), other) << "what was taken back is gone with the next step";
}

TEST_F(Editor, UndoEndsADrag) {
  Open("2");
  const int table = LookAt("black_jack");
  const Vec3 place = draft().Find(table)->Place() + Vec3(0, 0.5f, 0);
  const auto move = [&](Vec3 way) {
    Input::FeedMove(Screen(place + way));
    game_->Step(0.1f);
  };
  Input::FeedPointer(0, true, Screen(place));
  move({3, 0, 0});
  EXPECT_TRUE(draft().Changed());
  // The button is still down here: the move and the release that follow must not change anything.
  Press(Key::Z, Key::LeftCtrl);
  move({0, 0, 3});
  Input::FeedPointer(0, false, Screen(place));
  game_->Step(0.1f);
  EXPECT_EQ(Record(), Played("2"));
  EXPECT_FALSE(draft().Changed());
}

TEST_F(Editor, KeysTurnNudgeAndRemoveWhatIsChosenAndShiftCopiesIt) {
  Open("2");
  const int table = LookAt("black_jack");
  const size_t things = draft().Things().size(), company = draft().WithCompany({table}).size();
  // A drag over no distance chooses the table alone, without its company.
  DragThing(table, {0, 0, 0});
  ASSERT_THAT(editor().items->Chosen(), testing::ElementsAre(table));

  const Vec3 place = draft().Find(table)->Place();
  Press(Key::Right);
  EXPECT_NEAR(engine::ToEuler(draft().Find(table)->Turned()).y, 45, 0.1f);
  Press(Key::W);
  // W goes diagonally through the world, 0.05 along both x and z.
  EXPECT_LT(glm::distance(draft().Find(table)->Place(), place + Vec3(0.05f, 0, 0.05f)), 0.001f);

  // Shift has to be held during the whole drag. The originals stay, and the copies of the table
  // and its company are chosen afterwards, so Delete takes exactly those.
  Input::FeedKey(Key::LeftShift, true);
  DragThing(table, {3, 0, 0});
  Input::FeedKey(Key::LeftShift, false);
  EXPECT_EQ(draft().Things().size(), things + company);
  Press(Key::Delete);  // the copies
  EXPECT_EQ(draft().Things().size(), things);
  EXPECT_TRUE(draft().Find(table));
}

TEST_F(Editor, ANewTableBringsItsChairsAndWhatComesFromTheListBelongsToTheAreaBelow) {
  Open("2");
  const Vec3 place = draft().Find(LookAt("black_jack"))->Place() + Vec3(2, 0, -5);
  editor().items->CarryItem(2050306);
  // A click puts down the carried table and leaves it chosen, which is how its id is found.
  Drag(place, place);
  const Thing added = *draft().Find(editor().items->Chosen().at(0));
  EXPECT_EQ(added.area, "black_jack");
  EXPECT_EQ(added.entry.ModelLevel, 0);  // the player builds it
  // Carried as 2050306, but entered in the layout as 2050301.
  EXPECT_EQ(added.entry.ItemID, 2050301);
  EXPECT_GT(draft().WithCompany({added.id}).size(), 3u);

  editor().items->CarryWaypoint(NPCPointType::StaffPoint);
  Drag(place + Vec3(1, 0, 1), place + Vec3(1, 0, 1));
  // A waypoint put down beside the new table is tied to it by its id.
  EXPECT_EQ(draft().Find(editor().items->Chosen().at(0))->table, added.id);
}

TEST_F(Editor, AnAreaIsPaintedLargerAndTravelsInAFileOfItsOwn) {
  Open("2");
  LookAt("black_jack");
  game_->Tap("Btn_editmap");
  editor().areas->saveName = "black_jack";
  const size_t cells = draft().Area("black_jack")->AreaMeshData.size();
  Drag({149, 6.5f, 25}, {151, 6.5f, 28});
  // From x 149 to 151 and z 25 to 28, both ends counted, are 3 * 4 = 12 new cells.
  EXPECT_EQ(draft().Area("black_jack")->AreaMeshData.size(), cells + 12);
  game_->Tap("Btn_saveRegion");
  Press(Key::Z, Key::LeftCtrl);
  EXPECT_EQ(Record(), Played("2"));
  // A name without "Map" stands for the file of areas. Undo has emptied the draft of the painted
  // cells, so they can only come from there.
  editor().Load("2");
  EXPECT_EQ(draft().Area("black_jack")->AreaMeshData.size(), cells + 12);

  engine::Json drawn = stage_files::Read("2");
  // Values that painting doesn't touch must come through loading and saving unchanged.
  drawn["parentVec"] = "(1,0,2)";
  drawn["meshDataList"][0]["isRule"] = false;
  stage_files::Save("2", drawn);
  editor().Load("2");
  game_->Tap("Btn_saveRegion");
  EXPECT_EQ(stage_files::Read("2"), drawn);
  Press(Key::Z, Key::LeftCtrl);

  // The blanks around the name are cut off: the area is found as "terrace".
  editor().areas->newName = " terrace ";
  game_->Tap("Btn_addRegion");
  Drag({149, 6.5f, 30}, {151, 6.5f, 32});
  const auto here = std::ranges::count(draft().Things(), "terrace", &Thing::area);
  EXPECT_EQ(here, 6);  // waypoints to begin with
  EXPECT_EQ(draft().Areas().back().RegionName, "other");
  // Adding the area and painting it are separate steps, so it takes two to be rid of it.
  Press(Key::Z, Key::LeftCtrl);
  Press(Key::Z, Key::LeftCtrl);
  EXPECT_FALSE(draft().Area("terrace"));
  Drag({149, 6.5f, 30}, {151, 6.5f, 32});  // no area is chosen any more
  EXPECT_EQ(std::ranges::count(draft().Things(), "terrace", &Thing::area), 0);
}

TEST_F(Editor, WhatCannotBeSavedIsSaidAndNothingIsLost) {
  Open("2");
  const int table = LookAt("black_jack");
  editor().Save();
  const auto saved = engine::ReadFile(stage_files::Shown("Map2"));
  DragThing(table, {3, 0, 0});
  const std::string moved = Record();

  // A path out of the folder, no name at all and the name of another map are each refused.
  for (const char* name : {"../Map2", "", "Map3"}) {
    editor().inputMapName = name;
    editor().Save();
    EXPECT_THAT(editor().Status(), HasSubstr("保存失败")) << name;
  }
  EXPECT_FALSE(fs::exists(stage_files::Shown("Map3")));
  editor().inputMapName = "Map2";
  // No file can be made in /proc, so this time the writing itself fails.
  FileSystemManager::ProjectFolder = "/proc/";
  editor().Save();
  EXPECT_THAT(editor().Status(), HasSubstr("保存失败"));
  EXPECT_TRUE(draft().Changed());

  Open("2");  // it was closed like this
  // The unsaved change outlives the restart together with its undo step, while the file still
  // holds the earlier save.
  EXPECT_EQ(Record(), moved);
  EXPECT_TRUE(engine::ReadFile(stage_files::Shown("Map2")) == saved);
  Press(Key::Z, Key::LeftCtrl);
  EXPECT_EQ(Record(), Played("2"));
}

TEST_F(Editor, EachMapKeepsItsOwnChanges) {
  Open("2");
  DragThing(LookAt("black_jack"), {3, 0, 0});
  const std::string moved = Record();
  editor().Load("Map5");
  game_->Step(0.5f);
  EXPECT_EQ(engine::Json(draft().Record("5")).dump() + "\n", Played("5"));
  // Coming back from another map brings the unsaved changes along; loading the map that is already
  // open drops them.
  editor().Load("Map2");
  game_->Step(0.5f);
  EXPECT_EQ(Record(), moved);
  editor().Load("Map2");  // as the game plays it
  EXPECT_EQ(Record(), Played("2"));
}

TEST_F(Editor, ADamagedLayoutIsSetAsideAndUnknownModelsAreKept) {
  const std::string file = (folder_ / "Assets/Resources/Stage/Map2.json").string();
  // The text breaks off inside an object and can't be parsed, so the editor falls back on the
  // layout of the game.
  engine::ReplaceFile(file, "{\"SaveRegionInfo\":[{");
  Open("2");
  EXPECT_THAT(editor().Status(), HasSubstr("Map2.json"));
  EXPECT_EQ(Record(), Played("2"));
  editor().Save();
  EXPECT_EQ(engine::ReadFile(file + ".damaged"), "{\"SaveRegionInfo\":[{");

  MapInfo strange = draft().Record("2");
  // The entry is counted in the status, but must stay in the record as it is.
  strange.SaveRegionInfo[5].MapItemData.at(0).ModelType = 77777;
  stage_files::Save("Map2", strange);
  Open("2");
  EXPECT_THAT(editor().Status(), HasSubstr("1 个物品的模型未知"));
  EXPECT_EQ(Record(), engine::Json(strange).dump() + "\n");
}

/*
 * Loads a small set of tables from JSON and reads them through each layer above: ExcelDataHelper
 * with its raw rows, the Row and Rows wrappers, the language lookup and the pace of the current
 * map. The fixture loads the tables before each test, and tests that need other contents provide
 * new JSON and load again. What is logged is checked as well, since some misses are meant to be
 * quiet and others are reported.
 */
#include "engine/ui.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/load_game_language.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "guests/data_scene_manager.h"
#include "player/global_data_manater.h"
#include "tests/frame/frame_test.h"

namespace {

// The odd cells are deliberate. Row 202 has the column scene_id twice and no column open, scene 3
// has an empty time, and the welcome text holds a backslash and an n as two characters, not a line
// break.
constexpr const char* kTables = R"([
  {"filename": "SceneArea", "rows": [
    {"id": "101", "keys": ["area_id", "scene_id", "open"], "values": ["bar", "1", "[3,5,9]"]},
    {"id": "201", "keys": ["area_id", "scene_id", "open"], "values": ["bar", "2", "1"]},
    {"id": "202", "keys": ["area_id", "scene_id", "scene_id"], "values": ["spa", "2", "7"]}]},
  {"filename": "Scene", "rows": [
    {"id": "1", "keys": ["customer_time", "customer_num", "sponsors_time"], "values": ["4.5", "1_2", "90"]},
    {"id": "3", "keys": ["customer_time", "customer_num", "sponsors_time"], "values": ["", "2_3", "5"]}]},
  {"filename": "UILanguage", "rows": [
    {"id": "1", "keys": ["name", "Chinese", "English", "ico_Chinese"], "values": ["Welcome", "你好|\\n朋友", "Hello", "pic"]}]}])";

class Tables : public FrameTest {
 protected:
  // The reference below is bound before this body runs, so the tables can be loaded through it
  // here.
  Tables() {
    ProvideTables(kTables);
    tables.LoadExcelAsset();
  }
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  using Lines = std::vector<std::string>;
};

// Lets a missing row be compared as text, where reading the id through a null pointer would crash
// the test.
std::string Id(const RowData* row) { return row ? row->id : "none"; }

}  // namespace

TEST_F(Tables, RowsAreFoundByTheirCells) {
  EXPECT_EQ(Id(tables.GetRow("SceneArea", "201")), "201");
  EXPECT_EQ(Id(tables.GetRow("SceneArea", "area_id", "spa")), "202");
  EXPECT_EQ(tables.GetRowList("SceneArea", "area_id", "bar").size(), 2u);
  EXPECT_EQ(tables.GetRowList("SceneArea", {"area_id", "bar", "scene_id", "2"}).size(), 1u);

  // A cell in brackets matches by each of its elements, so "9" finds "[3,5,9]".
  EXPECT_EQ(Id(tables.GetRow("SceneArea", {"open", "9"})), "101");
  struct Case {
    ExcelDataHelper::KeyValue pairs;
    const char* id;
  };
  // All pairs must hold for the same row, and the first such row wins. A lone key without a value
  // restricts nothing and gives the first row, 101. Of a doubled column the first cell counts, so
  // scene_id "7" finds no row although row 202 contains it.
  for (const Case& c :
       {Case{{"area_id", "bar", "scene_id", "2"}, "201"}, Case{{"open", "5"}, "101"}, Case{{"open", "1"}, "201"},
        Case{{"area_id"}, "101"}, Case{{"area_id", "gym"}, "none"}, Case{{"scene_id", "7"}, "none"}}) {
    SCOPED_TRACE(testing::PrintToString(c.pairs));
    EXPECT_EQ(Id(tables.GetRow("SceneArea", c.pairs)), c.id);
  }
}

TEST_F(Tables, WhatIsMissingReadsAsNothing) {
  // Empties the log, so that the comparisons below see just the lines caused by this test.
  TakeLog();
  EXPECT_EQ(tables.GetValue(nullptr, "area_id"), "");
  EXPECT_EQ(Id(tables.GetRow("Nowhere", "1")), "none");
  // Asking for one row of an unknown table is quiet, whereas asking for a list of rows below is
  // logged.
  EXPECT_EQ(TakeLog(), Lines());

  EXPECT_TRUE(tables.GetRowList("Nowhere", "a", "b").empty());
  EXPECT_EQ(TakeLog(), Lines{"cound not found file:Nowhere"});
  EXPECT_EQ(tables.GetValue("SceneArea", "202", "open"), "");
  EXPECT_EQ(TakeLog(), Lines{"cound not found key:open in id:202"});
}

TEST_F(Tables, CellsReadAsWhatTheyAre) {
  // An id can be given as a number or as text.
  EXPECT_EQ(Row("SceneArea", 201).Text("area_id"), "bar");
  EXPECT_EQ(Row("SceneArea", "101").Int("scene_id"), 1);
  EXPECT_EQ(Row("SceneArea", "101").List("open"), (Lines{"3", "5", "9"}));
  EXPECT_EQ(Row("Scene", "1").List("customer_num", '_'), (Lines{"1", "2"}));
  EXPECT_EQ(Row("Scene", "1").Float("customer_time"), 4.5f);
  EXPECT_TRUE(Row("SceneArea", "201").Bool("open"));
  EXPECT_EQ(Row::With("SceneArea", {{"area_id", "bar"}, {"scene_id", "2"}}).Id(), "201");
  // Both values occur in the table, but in no row together, so the result is an empty Row that
  // converts to false.
  EXPECT_FALSE(Row::With("SceneArea", {{"area_id", "spa"}, {"scene_id", "1"}}));

  Lines ids;
  // Row 202 is included by its first scene_id, "2"; the second one, "7", plays no part.
  for (const Row& area : Rows("SceneArea", "scene_id", 2)) ids.push_back(area.Id());
  EXPECT_EQ(ids, (Lines{"201", "202"}));
  EXPECT_EQ(Rows("SceneArea").size(), 3u);

  TakeLog();
  // A row that doesn't exist may be asked for any column and answers with nothing, without a line
  // in the log.
  EXPECT_FALSE(Row("SceneArea", "9"));
  EXPECT_EQ(Row("SceneArea", "9").Int("price"), 0);
  EXPECT_TRUE(Rows("SceneArea", "scene_id", "9").empty());
  EXPECT_EQ(TakeLog(), Lines());
  EXPECT_EQ(Row("SceneArea", "101").Text("prize"), "");
  EXPECT_EQ(TakeLog().size(), 1u) << "a column that the table lacks is a mistake";

  // Row 9 was looked up in vain above, so finding it now shows that a miss isn't remembered across
  // a reload.
  ProvideTables(R"([{"filename": "SceneArea", "rows": [{"id": "9", "keys": ["price"], "values": ["5"]}]}])");
  tables.LoadExcelAsset();
  EXPECT_EQ(Row("SceneArea", "9").Int("price"), 5) << "after the tables were read anew";
}

TEST_F(Tables, ARowKeepsWhatPagesAddUntilTheTablesAreReadAnew) {
  // The row is handed out by pointer and changed in place, which is why the lookup by id below
  // sees the added column.
  RowData* row = tables.GetRow("SceneArea", "101");
  row->Add("price", "12");
  EXPECT_EQ(tables.GetValue("SceneArea", "101", "price"), "12");

  const std::string path = GameConfigs::GetExcelPath("ExcelAsset");
  // The old tables are gone even though there is nothing to replace them with.
  tables.ReloadAsset();  // nothing on disk
  EXPECT_EQ(tables.GetTable("SceneArea"), nullptr);
  EXPECT_EQ(log.back(), "table is null  ==== fileName = SceneArea");
  ProvideTables(R"([{"filename": "SceneArea", "rows": []}])");
  tables.LoadExcelAsset();
  EXPECT_EQ(Id(tables.GetRow("SceneArea", "101")), "none");
  EXPECT_EQ(row->id, "101");  // old rows stay readable
}

TEST_F(Tables, TextsComeInTheLanguageOfTheBuild) {
  // The text comes from the Chinese column, with its backslash and n still two characters; turning
  // them into a line break is left to the element that shows it.
  EXPECT_EQ(UIText("Welcome"), "你好|\\n朋友");
  EXPECT_EQ(UIText("Unknown"), "");
  // The prefix is put before the language, so "ico_" reads the column ico_Chinese.
  EXPECT_EQ(LocalizationManager::Instance().GetExcelValue("UILanguage", "name", "Welcome", "ico_"), "pic");
}

TEST_F(Tables, ThePaceOfTheCurrentMap) {
  struct Case {
    const char* map;
    float time;
    const char* number;
  };
  // Map 3 has an empty time and map 9 has no row; both read as 0.
  for (const Case& c : {Case{"1", 4.5f, "1_2"}, Case{"3", 0, "2_3"}, Case{"9", 0, ""}}) {
    SCOPED_TRACE(c.map);
    GlobalDataManater::Instance().m_mapId = c.map;
    EXPECT_EQ(DataSceneManager::GetCustomerTime(), c.time);
    EXPECT_EQ(DataSceneManager::GetCustomerNum(), c.number);
    // The same 90 is expected for all three maps, although the row of map 3 says 5: this value
    // comes from row 1.
    EXPECT_EQ(DataSceneManager::GetSponsorsTime(), 90);
  }
}

TEST_F(Tables, AnElementShowsTheTextOfItsName) {
  const Ref<Object> element = engine::NewObject("Welcome");
  const Ref<engine::Text> text = element->Add<engine::Text>();
  // The element is inactive while its fields are filled in, so the component first becomes active
  // with them already set.
  element->SetActive(false);
  const Ref<LoadGameLanguage> language = element->Add<LoadGameLanguage>();
  // The fields are set through the class description, from text as in a template. The path "."
  // makes useText refer to the element itself.
  for (const engine::FieldInfo& field : engine::ClassOf<LoadGameLanguage>().Fields(*language)) {
    if (field.name == "useText") field.kind->parse(field.In(*language), ".", *element);
    if (field.name == "isLineFeed") field.kind->parse(field.In(*language), "true", *element);
  }
  element->SetActive(true);
  EXPECT_EQ(text->GetText(), "你好|\n朋友");
  // The argument takes the place of the "|". This path leaves the backslash and n as they are,
  // unlike the text shown on activation.
  language->Replace("7");
  EXPECT_EQ(text->GetText(), "你好7\\n朋友");
}

/*
 * Compiles map plans into layouts, scenes and models, and checks that plans, tables and code
 * agree. The real content must pass without mistakes; most other tests change one passage of it
 * and expect a mistake that names the cause. Changed does this for a plan in a fresh folder, while
 * the table test does it on a copy in memory, so the real content stays as it is. The last test
 * puts a layout from the editor beside the content and checks that it is preferred to the plan's
 * own.
 */
#include "tools/plan/plan.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "tests/support/content_folder.h"
#include "tests/support/fresh_folder.h"
#include "tools/plan/read_columns.h"
#include "world/map_rules.h"

namespace plan {
namespace {

namespace fs = std::filesystem;
using nlohmann::json;
using testing::Contains;
using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;

const fs::path kContent = support::ContentFolder();

// Read once and shared by the tests, hence const. Whoever changes a table takes a copy first.
const Tables& RealTables() {
  static const Tables tables = ReadTables(kContent);
  return tables;
}

// A real plan with one passage changed.
Result Changed(const std::string& map, const std::string& passage, const std::string& by) {
  const fs::path folder = FreshFolder();
  // The compiler is given a plan in another folder, so the sets go along beside it.
  fs::copy_file(kContent / "maps/sets.txt", folder / "sets.txt");
  std::string text = ReadFile(kContent / "maps" / (map + ".plan"));
  // The first match is the one replaced, so a passage must be long enough to hit the right place.
  // When the content has changed and it no longer occurs, the test fails here but still compiles
  // the unchanged plan.
  const size_t at = text.find(passage);
  EXPECT_NE(at, text.npos) << passage;
  if (at != text.npos) text.replace(at, passage.size(), by);
  std::ofstream(folder / (map + ".plan")) << text;
  return Compile(folder / (map + ".plan"), RealTables());
}

// Returns a copy, so the parsed layout needn't live on. An unknown name fails the test and gives
// null, while a missing file throws.
json Region(const Result& result, const std::string& map, const std::string& name) {
  const json layout = json::parse(result.files.at("maps/" + map + ".json"));
  for (const json& region : layout.at("SaveRegionInfo"))
    if (region.at("RegionName") == name) return region;
  ADD_FAILURE() << "no region " << name;
  return {};
}

TEST(Plan, TheGamesOwnContentHasNoMistakes) {
  const Result all = CompileAll(kContent);
  EXPECT_THAT(all.mistakes, IsEmpty());
  for (const char* map : {"1", "2", "3", "4", "5", "101"}) {
    EXPECT_TRUE(all.files.contains(std::string("scenes/Level") + map + ".xml")) << map;
    const json layout = json::parse(all.files.at(std::string("maps/Map") + map + ".json"));
    // The region called other must come last in the list.
    EXPECT_EQ(layout.at("SaveRegionInfo").back().at("RegionName"), "other") << map;
  }
}

TEST(Plan, LayoutHoldsWhatTheGameReads) {
  const Result map = Compile(kContent / "maps/Map2.plan", RealTables());
  const json hall = Region(map, "Map2", "black_jack");
  const json &table = hall["MapItemData"][0], &cell = hall["AreaMeshData"][0];

  // The area begins at 12,-19; the map is shifted by 112.1,39.4.
  EXPECT_EQ(cell, json({{"x", 125}, {"y", 6}, {"z", 21}, {"name", ""}}));
  // One cell for each square metre of an area of 24 by 15.
  EXPECT_EQ(hall["AreaMeshData"].size(), 24u * 15);
  // The table stands at 5,10.5 within the area: 12 + 5 + 112.1 = 129.1 and -19 + 10.5 + 39.4 =
  // 30.9.
  EXPECT_EQ(table["StartPosition"], "129.10,6.50,30.90");
  EXPECT_EQ(table["ModelKeyID"], 20501);
  EXPECT_EQ(table["ItemID"], 2050101);
  EXPECT_TRUE(table["RelationID"].is_null());

  // Seats and dealers name their table in RelationID, while the table itself has null there. Three
  // seats and one dealer must point to this one.
  int seats = 0, dealers = 0;
  for (const json& item : hall["MapItemData"]) seats += item["RelationID"] == "129630";
  for (const json& point : hall["MovePointData"])
    dealers += point["RelationID"] == "129630" && point["ModelType"] == 900005;
  EXPECT_EQ(seats, 3);
  EXPECT_EQ(dealers, 1);

  EXPECT_FALSE(hall["Look"]);
  EXPECT_TRUE(Region(map, "Map2", "roulette")["Look"]);
  EXPECT_THAT(map.facilities, Contains("20500\tblack_jack : model_card_table\t205\t0\t2050101"));
  EXPECT_THAT(map.facilities, Contains("20200\tship_area : model_parking_booth\t202\t0\t2020103"));
}

TEST(Plan, PricesFitOnTheirBoards) {
  // Prices keep three digits, and rounding comes before the choice of the letter: 999400 is still
  // 999K, but 999600 would round to 1000K and so becomes 1M.
  for (const auto& [price, text] :
       {std::pair{950., "950"}, {39600., "39.6K"}, {999400., "999K"}, {999600., "1M"}, {1.89e6, "1.89M"}})
    EXPECT_EQ(map_rules::ShortPrice(price), text);
}

TEST(Plan, MistakesNameTheirLine) {
  struct Case {
    const char *name, *map, *passage, *by, *mistake;
  };
  // Each case swaps one passage of a real plan. In "over a gap", for example, the ground of 110
  // metres from -48 becomes one piece from -48 to 12 and another from 14, so nothing lies between
  // 12 and 14.
  for (const Case& c : {
           Case{"walled in", "Map2", "10x10 door=s color", "10x10 color",
                "no way leads to the Staff point of service_table"},
           Case{"over a gap", "Map1", "ground -48,-230 110x32", "ground 14,-230 48x32 h=6.3\nground -48,-230 60x32",
                "there is no floor at"},
           Case{"beside the rock", "Map2", "path 4,-47", "path 4,-70", "no floor under the Move point of other"},
           Case{"inside a table", "Map2", "point LineUp 3.8,3", "point LineUp 5,10.5", "card_table stands in the way"},
           Case{"askew into the bay", "Map3", "bays lane=7", "bays lane=-7", "vehicles turn askew"},
           Case{"unknown word", "Map2", "prop fountain", "porp fountain", "unknown word \"porp\""},
           Case{"unknown option", "Map2", "prop fountain -8,28 colors", "prop fountain -8,28 colour",
                "unknown option \"colour\""},
           Case{"unknown model", "Map2", "prop fountain", "prop fontain", "no model \"fontain\""},
           Case{"unknown area", "Map2", "area bbq", "area bbk", "has no area \"bbk\""},
           Case{"other furniture than the tables say", "Map2", "item neon_sign 2,13.6", "item statue 2,13.6",
                "facility 20504 is a"},
           Case{"seat without a table", "Map2", "item neon_sign 2,13.6", "item neon_sign 2,13.6\n  seat stool 3,13",
                "a seat needs a table"},
           Case{"numbered waypoint", "Map2", "path 7.6,12.2", "path 10,4 14,4 7.6,12.2",
                "waypoint number 5 of black_jack"},
           Case{"nowhere to queue", "Map2", "  point LineUp 12,5.6\n", "", "chip_room needs 1 LineUp points"},
           Case{"furniture in the garden", "Map2", "item neon_sign 2,13.6", "item neon_sign 2,33.6",
                "neon_sign stands outside of black_jack"},
           Case{"above its trigger", "Map5", "area bar 36,-21 18x13", "area bar 36,-21 18x13 h=2.5",
                "the floor of bar is at 2.5"},
           Case{"two tables in one place", "Map2", "cards 5,10.5 x3 step=5.4,0", "cards 5,10.5 x3 step=0,0",
                "too near to be told apart"},
           Case{"plants without end", "Map2", "88x27 every=5", "88x27 every=0", "every=0 is less than a metre"},
       }) {
    SCOPED_TRACE(c.name);
    // One change may cause further mistakes, so it is enough that the expected one is among them.
    EXPECT_THAT(Changed(c.map, c.passage, c.by).mistakes, Contains(HasSubstr(c.mistake)));
  }
  std::string strangers = "item neon_sign 2,13.6";
  for (int i = 0; i < 9; ++i) strangers += "\n  chips 3,3";
  // Nine chips on one spot may not bring up mistakes about anything but chip_counter. Each would
  // also accept an empty list.
  EXPECT_THAT(Changed("Map2", "item neon_sign 2,13.6", strangers).mistakes, Each(HasSubstr("chip_counter")));
  const Result one = Changed("Map2", "prop fountain", "porp fountain");
  // A single misspelt word must give a single mistake, not a row of them, and its path reads as in
  // the project although the plan lies in a temporary folder.
  ASSERT_EQ(one.mistakes.size(), 1u);
  EXPECT_THAT(one.mistakes[0], testing::MatchesRegex("content/maps/Map2\\.plan:[0-9]+: .*"));
}

TEST(Plan, TablesAreCheckedAgainstEachOther) {
  struct Case {
    const char *name, *table, *passage, *by, *mistake;
  };
  // Tabs and line breaks in a passage tie it to a cell: "\n1002\t8\t" is the row that begins with
  // 1002. Its 8 becomes 7, which another row already has. Taking away or renumbering a row shows
  // up where something else refers to it, as with price 4009.
  for (const Case& c : {
           Case{"model", "SceneAreaFacilityLevel", "\t1007\t", "\t9\t", "model_id \"9\" is not in table Model"},
           Case{"gap between levels", "SceneAreaFacilityLevel", "\t20101\t2\t", "\t20101\t9\t",
                "level 3 without the one below"},
           Case{"renamed column", "Cost", "numValue", "number", "Cost.tsv:1: no column numValue"},
           Case{"renamed text", "TaskData", "name_English", "title_English", "no column name_English"},
           Case{"slot", "Model", "\n1002\t8\t", "\n1002\t7\t", "index \"7\" is taken"},
           Case{"cells", "Cost", "102\t100", "102\t100\t1\t1", "cells for 3 columns"},
           Case{"task", "TaskData", "\n1\t2\t1\t", "\n1\t2\t2\t", "is not in table SceneArea"},
           Case{"goal", "TaskData", "\n1\t2\t1\t1\t2\t", "\n1\t2\t1\t1\t99\t",
                "targetLevel 99 is above the last level"},
           Case{"gift", "Mail", "\nwelcome\t5\t", "\nwelcome\t99\t", "reward \"99\" is not in table EmailReward"},
           Case{"pipes", "PipeLevel", "\n2\t", "\n99\t", "level \"2\" is not in table PipeLevel"},
           Case{"pay that never comes", "SceneArea", "06_00|18_00", "06_00;18_00",
                "payTime \"06_00;18_00\" is not like"},
           Case{"letter in a number", "SceneAreaFacilityLevel", "\t420\t", "\t42o\t", "price \"42o\" is no number"},
           Case{"picture", "RechargeGoogle", "icon_diamond_06", "icon_dimaond_06", "is no sprite"},
           Case{"second of a name", "NPCInfos", "nan_custom_02\t", "nan_custom_01\t", "name \"nan_custom_01\" twice"},
           Case{"text of a page", "UILanguage", "\tMailTitle\t", "\tMaleTitle\t",
                "UIMail.xml:1: \"MailTitle\" is not in table UILanguage"},
           Case{"text that the code names", "UILanguage", "\tCheckUpdateTips\t", "\tCheckTips\t",
                "\"CheckUpdateTips\" is not in table UILanguage"},
           Case{"price", "Cost", "\n4009\t", "\n5009\t", "\"4009\" is not in table Cost"},
           Case{"figure", "NPCInfos", "nan_custom_02\t", "nan_custom_2\t", "no template \"nan_custom_2\""},
           Case{"kind of guest", "NPCInfos", "vipGambler", "vipGambeler",
                "kind \"vipGambeler\" is none of none, normal"},
           Case{"kind of character", "NPCInfos", "\tcustom\t", "\tcustum\t", "type \"custum\" is none of custom"},
           Case{"type of a step", "Tutorial", "\tspeak\t", "\tspeek\t", "type \"speek\" is none of speak"},
           Case{"parking place", "ParkingSpot", "\n2020104", "\n2020114", "no place for its vehicle"},
           Case{"guests of a map", "NPCParameter", "\toriginal\t2\t", "\toriginl\t2\t",
                "no original guests of this map"},
           Case{"no hall to begin with", "SceneArea", "\n205\t2\tblack_jack\t0\t0", "\n205\t2\tblack_jack\t0\t1",
                "no hall to play in comes with this map"},
           Case{"lesson without end", "Tutorial", "\n2\tspeak\t3\t", "\n2\tspeak\t1\t", "comes back to this step"},
           Case{"lesson that nobody finishes", "Tutorial", "\thire\t", "\tlook\t", "upgrades 3 times instead of 4"},
           Case{"one language", "Tutorial", "Look, our very first guest! Let's go along and see what guests do here.",
                "", "dialogText_Chinese or dialogText_English has no text"},
           Case{"next step", "Tutorial", "speak\t3\t", "speak\t33\t", "nextId \"33\" is not in table Tutorial"},
           Case{"text", "SceneArea", "\tbbq\t", "\tbbx\t", "area_id \"bbx\" is not in table Launguage"},
       }) {
    SCOPED_TRACE(c.name);
    // A copy for each case, so that no change is carried into the next case or another test.
    Tables tables = RealTables();
    const fs::path file = kContent / "tables" / (std::string(c.table) + ".tsv");
    std::string text = ReadFile(file);
    const size_t at = text.find(c.passage);
    // ASSERT ends the whole test, so a passage that no longer occurs also keeps the later cases
    // from running.
    ASSERT_NE(at, text.npos);
    text.replace(at, std::string(c.passage).size(), c.by);
    // The table is rebuilt from the changed text; the file is passed along without being written.
    tables.all[c.table] = Table(text, file);
    EXPECT_THAT(CheckTables(tables), Contains(HasSubstr(c.mistake)));
  }
}

TEST(Plan, ColumnsThatTheCodeReadsAreListed) {
  const fs::path project = FreshFolder();
  fs::create_directories(project / "src");
  std::ofstream(project / "src/a.h") << "Row(\"Scene\", id).Int(\"car_tme\");\n"
                                        "  static constexpr const char* File_Name = \"Scene\";\n"
                                        "    static constexpr const char* bus = \"bus_tme\";\n";
  EXPECT_THAT(UnlistedReads(project),
              testing::ElementsAre(HasSubstr("a.h:1: reads column car_tme"), HasSubstr("a.h:3: reads column bus_tme")));
}

// Beside a content folder, as the layout editor leaves it.
struct EditedMap {
  // The link makes the real content appear in a fresh folder, so the editor's folder can stand
  // beside it without anything being written into the project.
  EditedMap() {
    fs::create_directory_symlink(kContent, folder / "content");
    fs::create_directories(file.parent_path());
    tables.content = folder / "content";
  }
  // The file is overwritten, so a second call replaces the layout of the first.
  Result Play(const std::string& layout) {
    std::ofstream(file) << layout;
    return Compile(tables.content / "maps/Map2.plan", tables);
  }
  // The folder has to be declared before file, which is built from it.
  const fs::path folder = FreshFolder(), file = folder / "Assets/Resources/Stage/Map2.json";
  Tables tables = RealTables();
};

TEST(Plan, AnEditedLayoutIsPlayedAndTheSceneryFollows) {
  EditedMap map;
  const Result plan = Compile(kContent / "maps/Map2.plan", RealTables());
  const std::string& planned = plan.files.at("maps/Map2.json");
  // A layout equal to the planned one counts as unedited and brings no note.
  EXPECT_THAT(map.Play(planned).notes, IsEmpty());

  // Keeps the keys in their written order, so the text stays close to what the compiler wrote.
  auto layout = nlohmann::ordered_json::parse(planned);
  for (auto& region : layout.at("SaveRegionInfo")) {
    if (region.at("RegionName") != "black_jack") continue;
    region.at("AreaMeshData").push_back({{"x", 154}, {"y", 6}, {"z", 30}, {"name", ""}});  // six metres wider
    // Taking off the map's shift gives the place in the scene: 148.1 - 112.1 = 36 and 30.9 - 39.4
    // = -8.5.
    region.at("MapItemData").at(0).at("StartPosition") = "148.1,6.5,30.9";                 // 36 -8.5 in the scene
    region.at("MovePointData").at(0).at("StartPosition") = "148.1,6.5,30.9";
  }
  const std::string edited = layout.dump() + "\n";
  const Result played = map.Play(edited);
  // The edited text is passed on unchanged, byte for byte.
  EXPECT_EQ(played.files.at("maps/Map2.json"), edited);
  EXPECT_THAT(played.notes, Contains(HasSubstr("Map2.json is played")));
  EXPECT_THAT(played.notes, Contains(HasSubstr("Map2.json: black_jack employs 3")));    // a dealer was left
  EXPECT_THAT(played.notes, Contains(HasSubstr("point of black_jack at 148.1,30.9")));  // as the editor shows it
  EXPECT_THAT(played.notes, testing::Not(Contains(HasSubstr("line 0"))));
  EXPECT_THAT(played.mistakes, IsEmpty());
  EXPECT_THAT(played.files.at("models/map2.xml"), HasSubstr("at=\"36,6.59"));
  // The hall began at 12 with a width of 24. The added cell makes it 30, so its middle moves from
  // 24 to 12 + 15 = 27.
  EXPECT_THAT(played.files.at("scenes/Level2.xml"), HasSubstr("name=\"DG_black_jack\" pos=\"27,"));

  // Cut off after 5000 bytes, the layout is no complete JSON. That gives a note, and the plan's
  // own layout is used instead.
  const Result damaged = map.Play(edited.substr(0, 5000));
  EXPECT_THAT(damaged.notes, testing::ElementsAre(HasSubstr("can't be read")));
  EXPECT_EQ(damaged.files.at("maps/Map2.json"), planned);
}

}  // namespace
}  // namespace plan

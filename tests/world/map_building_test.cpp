/*
 * Builds small maps from hand-made layouts and table rows and checks what comes out: records in
 * DataManager, objects under EquipParent, colliders, waypoints and the message that a map is
 * ready. Rows, map id and layout have to be set before Open, which turns them into tables and text
 * and starts a ModelManager. Tests that open a scene for each case reset the layout first and
 * destroy the objects afterwards. Places in the layout become scene places by subtracting the
 * map's shift.
 */
#include <gmock/gmock.h>

#include "frame/buses/msg_dispatcher.h"
#include "tests/world/map_test.h"
#include "world/layout/layout_text.h"
#include "world/points/parking_spots.h"

using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class MapBuilding : public MapTest {
 protected:
  MapBuilding() {
    // Item 1202 has rows for levels 1 and 3 but none for 2. Model 3 has index 900, while level row
    // 120203 names it as model_id=3, so it is found by its row id.
    rows = {
        "SceneArea 12 scene_id=5 area_id=bar showInUI=1 height=0.7",
        "SceneArea 13 scene_id=5 area_id=hidden showInUI=0",
        "Model 1 index=1 model=plant01 type=2",
        "Model 2 index=2 model=table01 type=4",
        "Model 3 index=900 model=table02 type=4",
        "Model 4 index=4 model=chair01 type=5",
        "Model 5 index=5 model=chair02 type=5",
        "Model 6 index=6 model=KVX_K_dashafa01 type=1",
        "Model 7 index=7 model=KV3_G_gangqing01 type=1",
        "Model 8 index=8 model=KV4_CT_yizi01 type=5",
        "Model 9 index=9 model=KV4_G_chayizhuo01 type=4",
        "Model 10 index=10 model=KV6_G_lizhutai type=2",
        "Model 11 index=11 model=KV6_G_lizhutai01 type=2",
        "SceneAreaFacilityLevel 120101 item_id=120101 list_id=1201 lv=1 model_id=1 icon_sort=1",
        "SceneAreaFacilityLevel 120201 item_id=120201 list_id=1202 lv=1 model_id=2 icon_sort=3",
        "SceneAreaFacilityLevel 120203 item_id=120203 list_id=1202 lv=3 model_id=3 icon_sort=3",
        "SceneAreaFacilityLevel 120301 item_id=120301 list_id=1203 lv=1 model_id=4 icon_sort=0",
        "SceneAreaFacilityLevel 120303 item_id=120303 list_id=1203 lv=3 model_id=5 icon_sort=0",
        "SceneAreaFacilityLevel 120401 item_id=120401 list_id=1204 lv=1 model_id=9 table_dec=1",
        "SceneAreaFacilityLevel 120501 item_id=120501 list_id=1205 lv=1 model_id=1 price_type=2",
    };
  }
};

struct Hearer : MsgListener {
  Hearer() {
    On("Msg_LoadingMapFinish", [this](const Values& args) { maps.push_back(args.at(0).ToText()); });
  }
  std::vector<std::string> maps;
};

}  // namespace

TEST_F(MapBuilding, ALayoutBecomesRecordsAndObjects) {
  RegionSaveInfo& bar = Region("bar");
  // The second item has no ItemID; its key 1202 leads to the first level, 120201. At level 0 it
  // gets a record but no object, and its icon_sort of 3 puts it ahead of the plant with 1.
  bar.MapItemData = {Entry(1, 120101, 1, "12,0,22", "bar"), Entry(2, 0, 0, "14,0,22", "bar")};
  bar.MapItemData[1].ModelKeyID = 1202;
  // 900006 gives a waypoint of kind 6, and the | sign separates its two places: in x, 1 - 65.2 =
  // -64.2 and 2 - 65.2 = -63.2.
  bar.MovePointData = {Entry(900006, 0, 0, "1,0,2|2,5,2", "bar"), Entry(900005, 0, 0, "3,0,2", "bar")};
  bar.MovePointData[1].RelationID = "1402";  // of a table that isn't built
  // Neither this region, with showInUI=0, nor "other", without a SceneArea row, gets an object,
  // though "other" still has empty lists.
  Region("hidden");
  Region("viproom_1", true).MapItemData = {Entry(1, 120101, 1, "30,0,22", "viproom_1")};
  Region("other");
  Hearer hearer;
  Open();
  // Open has already run one step of 0.05 s; the message takes a later one.
  EXPECT_THAT(hearer.maps, IsEmpty());
  Step(0.05f);
  EXPECT_THAT(hearer.maps, ElementsAre("Map5"));

  const MapDetails& map = DataManager::Instance().MapDetails;
  ASSERT_EQ(map.MapItemDetails.at("bar").size(), 2u);
  EXPECT_EQ(map.MapItemDetails.at("bar")[0]->ItemID, 120201) << "not built yet: its first level, sorted to the front";
  EXPECT_EQ(map.MapItemDetails.at("bar")[0]->ModelLevel, 0);
  EXPECT_THAT(map.MapItemDetails.at("other"), IsEmpty());
  EXPECT_THAT(Waypoints("other"), IsEmpty());
  EXPECT_THAT(Waypoints("bar"), ElementsAre("6 -64.20,0.00,-77.70 -63.20,5.00,-77.70"));
  ASSERT_EQ(map.LockRegionInfo.size(), 1u);
  EXPECT_EQ(map.LockRegionInfo[0]->RegionName, "viproom_1");

  EXPECT_THAT(Placed(), ElementsAre("bar", "plant01(Clone)"));
  EXPECT_THAT(Placed(true), ElementsAre("bar", "plant01(Clone)", "viproom_1", "plant01(Clone)"));
  EXPECT_EQ(Item("plant01")->object()->Position(), Vec3(12, 0, 22) - Vec3(65.2f, 0, 79.7f));
  EXPECT_EQ(Item("plant01")->object()->Tag(), "Model");
}

TEST_F(MapBuilding, ABrokenLayoutIsLoggedAndNeverReady) {
  struct Case {
    const char* name;
    std::function<void()> spoil;
  };
  for (const Case& c : {
           // The last case sets m_mapId to 3 while the text is stored as Map5, so no text is
           // found. It has to stay last, because m_mapId isn't set back between cases.
           Case{"two regions of a name", [] { Region("bar"); }},
           Case{"a place that is none",
                [] { layout().SaveRegionInfo[0].MapItemData = {Entry(1, 1, 1, "1,x,2", "bar")}; }},
           Case{"no text", [this] { player.m_mapId = "3"; }},
       }) {
    SCOPED_TRACE(c.name);
    layout() = {};
    Region("bar");
    c.spoil();
    TakeLog();
    Hearer hearer;
    UseTables(rows);
    UseTemplates(rows);
    Configure<engine::TextAsset>("Map5", std::make_shared<engine::TextAsset>("Map5", engine::Json(layout()).dump()));
    const Ref<Object> all = engine::NewObject("AllItem");
    engine::NewObject("EquipParent", all);
    scene = engine::NewObject("ModelManager")->Add<ModelManager>();
    // Twice the time in which a good map reports itself ready, so silence here means that loading
    // failed.
    Step(0.2f);
    EXPECT_THAT(hearer.maps, IsEmpty());
    EXPECT_THAT(TakeLog(), testing::Contains(testing::StartsWith("load map " + player.m_mapId + " error: ")));
    engine::Destroy(all);
    engine::Destroy(scene->object());
  }
}

// SortMapItem puts higher ranks first, but equal ranks follow no single rule. Ranks 1, 1, 2 come
// out as items 2, 1, 0, with the equal pair turned round, while 1, 1, 2, 2, 3 gives 4, 2, 3, 0, 1
// with each pair in its old order. Saved levels are matched to items by position, so a plain
// stable sort would hand some of them to other items.
TEST_F(MapBuilding, EqualItemsKeepTheOrderThatSavedIdsRelyOn) {
  struct Case {
    std::vector<int> ranks, order;
  };
  for (const Case& c :
       {Case{{1, 1}, {0, 1}}, Case{{1, 2}, {1, 0}}, Case{{1, 1, 2}, {2, 1, 0}}, Case{{1, 1, 1}, {0, 1, 2}},
        Case{{2, 1, 1}, {0, 1, 2}}, Case{{1, 1, 2, 2, 3}, {4, 2, 3, 0, 1}}}) {
    Lines tables;
    std::vector<DataManager::Item> items;
    for (size_t i = 0; i < c.ranks.size(); ++i) {
      tables.push_back(fmt::format("SceneAreaFacilityLevel {} icon_sort={}", i, c.ranks[i]));
      items.push_back(std::make_shared<ItemDetails>());
      items.back()->ItemID = static_cast<int>(i);
    }
    UseTables(tables);
    DataManager::SortMapItem(items);
    std::vector<int> order;
    for (const auto& item : items) order.push_back(item->ItemID);
    EXPECT_EQ(order, c.order);
  }
}

TEST_F(MapBuilding, RegionsGetATriggerBox) {
  struct Case {
    const char *map, *region;
    std::vector<AreaMeshData> cells;
    Vec3 size, place;  // in the layout
  };
  rows.insert(rows.end(), {"SceneArea 92 scene_id=5 area_id=nroom_3 height=4.43",
                           "SceneArea 93 scene_id=3 area_id=racecourse height=0.7",
                           "SceneArea 94 scene_id=2 area_id=ship_area height=-20"});
  // A box reaches from the lowest to the highest cell plus one: x cells 1 to 3 give size 3 and
  // centre 2. Its height comes from the SceneArea row, not from the cell's y of 9. The racecourse
  // differs in x, with 8 where cells 5 to 9 would give 5.
  for (const Case& c : {
           Case{"5", "bar", {{10, 0, 20, ""}}, {1, 1, 1}, {10, 0.7f, 20}},
           Case{"5", "nroom_3", {{3, 0, 4, ""}, {1, 0, 4, ""}, {2, 9, 4, ""}}, {3, 1, 1}, {2, 4.43f, 4}},
           Case{"3", "racecourse", {{5, 0, 0, ""}, {9, 0, 3, ""}}, {8, 1, 4}, {7, 0.7f, 1.5f}},
           Case{"2", "ship_area", {{5, 0, 0, ""}}, {1, 1, 1}, {5, -20, 0}},
       }) {
    SCOPED_TRACE(c.region);
    layout() = {};
    player.m_mapId = c.map;
    Region(c.region).AreaMeshData = c.cells;
    Open();
    const Ref<Object> region = scene->EquipParent()->Find(c.region);
    EXPECT_EQ(region->Get<engine::BoxCollider>()->Size(), c.size);
    EXPECT_TRUE(region->Get<engine::BoxCollider>()->Trigger());
    EXPECT_EQ(scene->GetRegionCentreByName(c.region), c.place - ModelManager::GetMapShiftPos());
    EXPECT_EQ(scene->GetRegionColliderByName(c.region), region);
    engine::Destroy(scene->AllModel);
    engine::Destroy(scene->object());
  }
}

TEST_F(MapBuilding, WhatPeopleBumpInto) {
  struct Case {
    const char* name;
    const char* map;
    int model, item;
    std::string collider;
  };
  // Each template has two parts with a mesh, hence "mesh mesh". Item 120401 has table_dec=1 and
  // gets a box of the template's 3 x 1 x 1 on map 5, but 2 x 3 x 1 on map 1.
  for (const Case& c : {
           Case{"every part", "5", 1, 120101, "mesh mesh"},
           Case{"paid with diamonds", "5", 1, 120501, ""},
           Case{"item that lets through", "5", 1, 2070301, ""},
           Case{"chair", "5", 4, 120301, ""},
           Case{"column", "5", 10, 1, ""},
           Case{"another column", "5", 11, 1, "mesh mesh"},
           Case{"table with a box", "5", 9, 120401, "3x1x1"},
           Case{"in the first resort", "1", 9, 120401, "2x3x1 Model"},
           Case{"tea table there", "1", 9, 1, "2x4x1 Model"},
           Case{"tea table", "5", 9, 1, ""},
           Case{"sofa", "5", 6, 1, ""},
       }) {
    SCOPED_TRACE(c.name);
    layout() = {};
    player.m_mapId = c.map;
    Region("bar").MapItemData = {Entry(c.model, c.item, 1, "12,0,22", "bar")};
    Open();
    const Ref<Object> item = scene->EquipParent()->Child(scene->EquipParent()->ChildCount() - 1);
    std::string found;
    for (Ref<engine::Collider> collider : item->GetAllInChildren<engine::Collider>()) {
      const auto* box = dynamic_cast<engine::BoxCollider*>(collider.Get());
      found += found.empty() ? "" : " ";
      found += box ? fmt::format("{}x{}x{}", box->Size().x, box->Size().y, box->Size().z) : "mesh";
    }
    // Adding the layer to the text also makes the cases without it fail if their item lands on
    // that layer.
    if (item->Layer() == engine::LayerNumber("Model")) found += " Model";
    EXPECT_EQ(found, c.collider);
    engine::Destroy(scene->AllModel);
    engine::Destroy(scene->object());
  }
}

TEST_F(MapBuilding, FurnitureBringsItsWaypoints) {
  player.m_mapId = "1";
  RegionSaveInfo& bar = Region("bar");
  // With the shift of map 1, the first sofa gives 100 - 77.9 = 22.1 and 400 - 335.3 = 64.7. The
  // second stands 0.05 further on and adds no waypoint. Item 5080501 gets its point 2 further in
  // z: 340 + 2 - 335.3 = 6.7.
  bar.MapItemData = {Entry(6, 1, 1, "100,0,400", "bar"), Entry(6, 1, 1, "100,0,400.05", "bar"),
                     Entry(7, 1, 1, "80,0,340", "bar"), Entry(1, 5080501, 1, "90,0,340", "bar")};
  Open();
  EXPECT_THAT(Waypoints("bar"), ElementsAre("9 22.10,0.00,64.70", "15 2.10,0.00,4.70", "15 12.10,0.00,6.70"));
  const auto& piano = DataManager::Instance().MapDetails.MovePointDetails.at("bar")[1];
  EXPECT_NEAR(engine::ToEuler(piano->StartRotation).y, 270, 0.01);
}

TEST_F(MapBuilding, TablesBringTheirChairs) {
  RegionSaveInfo& bar = Region("bar", true);
  const std::string key = "142-7";
  // The key joins the whole parts of x, y and z, cut towards zero: 14, 2 and -7, not -8.
  EXPECT_EQ(layout_text::RelationKey({14.9f, 2.3f, -7.9f}), key);
  // The chair saved at level 1 takes level 3 from its table and becomes chair02. The third entry's
  // key matches no table, so that chair is left out.
  bar.MapItemData = {Entry(3, 120203, 3, "14.9,2.3,-7.9", "bar"), Entry(4, 120301, 1, "15,0,-7", "bar"),
                     Entry(4, 120301, 1, "50,0,50", "bar"), Entry(8, 120601, 3, "16,0,-7", "bar")};
  bar.MapItemData[1].RelationID = bar.MapItemData[3].RelationID = key;
  bar.MapItemData[2].RelationID = "505050";
  bar.MovePointData = {Entry(900005, 0, 0, "14,0,-9", "bar")};
  bar.MovePointData[0].RelationID = key;
  Open();
  EXPECT_THAT(Placed(), IsEmpty());
  EXPECT_THAT(Placed(true), ElementsAre("bar", "table02(Clone)", "chair02(Clone)", "KV4_CT_yizi01(Clone)"))
      << "the chair has the table's level";
  EXPECT_THAT(Waypoints("bar"), ElementsAre("4 -50.20,0.00,-86.70", "4 -49.20,0.00,-86.70", "5 -51.20,0.00,-88.70"));
  EXPECT_EQ(DataManager::Instance().MapDetails.MovePointDetails.at("bar")[2]->RelationID, key);
}

TEST_F(MapBuilding, CarParksHaveAPlaceForEachLevelBeyondTheFirst) {
  rows.insert(
      rows.end(),
      {"ParkingSpot 4020102 x=18.85 y=-2.86 z=58.98 rot=-90", "ParkingSpot 4020103 x=18.85 y=-2.86 z=62.13 rot=-90",
       "ParkingSpot 4020104 x=18.85 y=-2.86 z=65.3 rot=-90", "ParkingSpot 5020102 x=55.85 y=0 z=18.09 rot=180"});
  player.m_mapId = "4";
  // Level 3 opens the spots of levels 2 and 3 but not that of level 4. In z, 58.98 + 117.7 =
  // 176.68, since this map's shift is negative.
  Region("parking_area").MapItemData = {Entry(1, 4020103, 3, "10,0,10", "parking_area")};
  Open();
  EXPECT_THAT(ParkingSpots(4020101), IsEmpty());
  // Level 5 has no spot row, and the result is empty rather than the three spots below it.
  EXPECT_THAT(ParkingSpots(4020105), IsEmpty());
  EXPECT_EQ(ParkingSpots(5020102).size(), 1U);
  EXPECT_THAT(Waypoints("parking_area"), ElementsAre("4 2.25,-2.86,176.68", "4 2.25,-2.86,179.83"));
  EXPECT_EQ(Item("plant01")->object()->Layer(), engine::LayerNumber("Outdoor"));
  const Ref<Object> smoke = scene->EquipParent()->Find("Yanwu");
  ASSERT_TRUE(smoke);
  EXPECT_NEAR(smoke->Position().z, 179.83f, 0.01f);
  Step(2.1f);
  EXPECT_FALSE(smoke->Active());
}

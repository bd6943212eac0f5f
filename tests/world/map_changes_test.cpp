/*
 * Changes a map and lets time pass in it: saved levels are applied, a region is unlocked, items
 * are upgraded or previewed, and cable cars, a dragon and markers do their work. Tests reach the
 * lamp and the desk through Record for their data and Item for their scene object. An upgrade
 * keeps the record but replaces the object, so references to the old model turn null. Time moves
 * by Step, so a check depends on the sum of the steps before it.
 */
#include <gmock/gmock.h>

#include "tests/world/map_test.h"
#include "world/scene_helper.h"

using engine::Animator;
using engine::Vec3;
using testing::ElementsAre;

namespace {

class MapChanges : public MapTest {
 protected:
  MapChanges() {
    rows = {"Model 1 index=1 model=lamp01 type=2",
            "Model 2 index=2 model=lamp02 type=2",
            "Model 3 index=3 model=KV4_HXC_lanche01 type=2",
            "Model 4 index=4 model=desk01 type=2",
            "SceneArea 12 scene_id=5 area_id=bar roof=bar_roof",
            "SceneArea 13 scene_id=4 area_id=ski_resort"};
    for (int level = 1; level <= 4; ++level) {
      // Levels 1 and 2 of item 1201 use lamp01, levels 3 and 4 lamp02, so an upgrade may keep the
      // model's name. Its icon_sort of 9 against 8 makes the lamp Record(0) and the desk
      // Record(1).
      rows.push_back(
          fmt::format("SceneAreaFacilityLevel 12010{0} item_id=12010{0} list_id=1201 lv={0} model_id={1} "
                      "icon_sort=9",
                      level, level < 3 ? 1 : 2));
      rows.push_back(
          fmt::format("SceneAreaFacilityLevel 12020{0} item_id=12020{0} list_id=1202 lv={0} model_id=4 "
                      "icon_sort=8",
                      level));
    }
  }
  const DataManager::Item& Record(int index) const {
    return DataManager::Instance().MapDetails.MapItemDetails.at("bar").at(index);
  }
  static std::vector<ItemInfo> TwoItems() {
    return {Entry(1, 120101, 1, "12,0,22", "bar"), Entry(4, 120201, 0, "14,0,22", "bar")};
  }
};

}  // namespace

TEST_F(MapChanges, SavedLevelsAreThereWhenTheMapIsReady) {
  Region("bar").MapItemData = TwoItems();
  // A saved id is the region's id with the item's position in two digits: "1200" is the lamp and
  // "1201" the desk, whatever their ItemIDs are. "1250" points past the two items and is passed
  // over.
  Own("12", "bar", {{"1200", 4}, {"1201", 2}, {"1250", 3}});
  Open();
  Step(0.05f);
  EXPECT_EQ(Record(0)->ItemID, 120104);
  EXPECT_EQ(Record(0)->ModelKeyID, 1201);
  EXPECT_EQ(Record(1)->ModelLevel, 2);
  EXPECT_THAT(Placed(), ElementsAre("bar", "lamp02(Clone)", "desk01(Clone)"));
  EXPECT_EQ(Item("lamp02")->object()->Position(), Vec3(12, 0, 22) - ModelManager::GetMapShiftPos());

  Own("12", "bar", {{"1200", 1}});
  DataManager::Instance().CheckRegionDateByServer("bar");
  EXPECT_EQ(Record(0)->ModelLevel, 4) << "a level never falls";
}

TEST_F(MapChanges, ARegionOpensWhenItIsBuilt) {
  Region("viproom_1", true);
  Region("bar", true).MapItemData = TwoItems();
  const auto region = Own("12", "bar", {{"1200", 3}});
  region->SurplusBuildTime = 20;
  Open();
  // The nesting repeats the roofs path of the Scene 5 row, and bar_roof is the roof named in the
  // SceneArea row.
  const Ref<Object> roof = engine::NewObject("KV5_G_wuding", engine::NewObject("KV5_G_dizuo", scene->AllModel));
  const Ref<Object> cover = engine::NewObject("bar_roof", roof),
                    board = engine::NewObject("Jingpai_bar", scene->EquipParent());
  // "barber" begins with "bar" but is another region, so its sign must stay hidden.
  for (const char* site : {"bar|CanBuild", "bar|Building", "barber|Building"})
    engine::NewObject(site, roof)->SetActive(false);
  const auto sites = [&] {
    Lines shown;
    for (Ref<Object> part : roof->Descendants(false)) shown.push_back(part->Name());
    return shown;
  };

  DataManager& data = DataManager::Instance();
  EXPECT_FALSE(data.UnlockRegion("bar"));
  EXPECT_THAT(sites(), ElementsAre("bar_roof", "bar|Building"));
  EXPECT_EQ(scene->GetRegionColliderByName("bar"), cover);
  // The player's data holds this same object, so the change reaches UnlockRegion. The call then
  // succeeds once; a repeat returns false because the region is already open.
  region->SurplusBuildTime = 0;
  EXPECT_TRUE(data.UnlockRegion("bar"));
  EXPECT_FALSE(data.UnlockRegion("bar"));
  EXPECT_THAT(sites(), testing::IsEmpty());
  EXPECT_FALSE(board->Active());
  EXPECT_EQ(data.MapDetails.LockRegionInfo.size(), 1u);
  EXPECT_EQ(data.MapDetails.UnlockRegionInfo.back()->RegionName, "bar");
  EXPECT_TRUE(Item("lamp02")->object()->ActiveInScene());
  EXPECT_EQ(scene->GetRegionColliderByName("bar"), scene->EquipParent()->Find("bar"));
}

TEST_F(MapChanges, AnUpgradeSwapsTheModelWithABounceAndSmoke) {
  Region("bar").MapItemData = TwoItems();
  Open();
  Step(0.05f);
  DataManager& data = DataManager::Instance();
  // The third argument counts the levels to climb: 1 + 2 = 3 gives 120103. The second decides
  // whether the record takes the new level; with false, as in the preview test, it stays.
  EXPECT_EQ(data.GetModelUpgradeID(Record(0), true, 2, false), "120103");
  EXPECT_EQ(Record(0)->ItemID, 120103);
  EXPECT_FALSE(Item("lamp01"));
  const Ref<Model> lamp = Item("lamp02");
  const Ref<engine::Collider> collider = lamp->Get<engine::Collider>();
  // Taken before the first step, because the bounce moves this part under an object of its own.
  const Ref<Object> top = lamp->object()->Child(0);

  Step(0.2f);
  EXPECT_FALSE(collider->Enabled());
  EXPECT_EQ(lamp->object()->Parent()->Name(), "Tandong");
  EXPECT_EQ(top->Parent()->Name(), "Tandong") << "each part bounces by itself";
  const Ref<Object> smoke = scene->EquipParent()->Find("Yanwu");
  EXPECT_TRUE(smoke->Active());
  // 1.3 s have now passed, more than the 1 s of the bounce, so the parts are back in place while
  // the smoke still runs.
  Step(1.1f);
  EXPECT_TRUE(collider->Enabled());
  EXPECT_EQ(lamp->object()->Parent(), scene->EquipParent());
  EXPECT_EQ(top->Parent(), lamp->object());
  for (const Ref<Object>& part : {lamp->object(), top})
    EXPECT_LT(glm::distance(part->Scale(), Vec3(1)), 0.001f) << part->Name();
  EXPECT_TRUE(smoke->Active());
  // Level 4 uses lamp02 as well, yet the old object is destroyed and a new one takes its name.
  data.GetModelUpgradeID(Record(0), true, 1, true);
  EXPECT_FALSE(lamp);
  EXPECT_FALSE(smoke->Active()) << "goes with its item";
  Step(2);
  EXPECT_THAT(Placed(), ElementsAre("bar", "lamp02(Clone)")) << "nothing of the effect stays";
}

TEST_F(MapChanges, APreviewIsGoneWithTheNextHighlight) {
  Region("bar").MapItemData = TwoItems();
  Open();
  Step(0.05f);
  EXPECT_EQ(DataManager::Instance().GetModelUpgradeID(Record(1), false, 1, false), "120201");
  EXPECT_EQ(Record(1)->ModelLevel, 0);
  EXPECT_TRUE(Item("desk01"));
  // Level 1 + 9 = 10 has no row, but the call still clears the desk's preview.
  EXPECT_EQ(DataManager::Instance().GetModelUpgradeID(Record(0), false, 9, false), "")
      << "no such level: shown as it is";
  EXPECT_FALSE(Item("desk01"));
  EXPECT_TRUE(Item("lamp01"));
  SceneHelper::Instance().DisableHightLight();
  EXPECT_TRUE(Item("lamp01"));
}

TEST_F(MapChanges, CableCarsSetOffOneAfterTheOtherAndTellWhenToGetIn) {
  player.m_mapId = "4";
  for (int level : {1, 2})
    rows.push_back(fmt::format(
        "SceneAreaFacilityLevel 13010{0} item_id=13010{0} list_id=1301 lv={0} model_id=3 icon_sort=1", level));
  // Region adds a new region on each call, and two of one name stop a map from loading, so the
  // cars after the first go into the existing one.
  for (int i = 0; i < 6; ++i)
    (i == 0 ? Region("ski_resort") : layout().SaveRegionInfo[0])
        .MapItemData.push_back(Entry(3, 130101, 1, std::to_string(i) + ",0,0", "ski_resort"));
  struct Guests : MsgListener {
    Guests() {
      On("Msg_CanEnterOrLeaveVehicle", [this](const Values& args) {
        heard.push_back(fmt::format("{} {}", args.at(0).As<int>(), args.at(1).As<int>()));
      });
    }
    Lines heard;
  } guests;
  Open();
  std::vector<Ref<Animator>> cars = scene->EquipParent()->GetAllInChildren<Animator>();
  const auto running = [&cars] {
    std::string text;
    for (Ref<Animator> car : cars) text += car->Enabled() ? '1' : '0';
    return text;
  };
  Step(0.1f);
  // One digit for each car in child order: the last two run at once, and the others join them
  // later.
  EXPECT_EQ(running(), "000011");
  Step(6);
  EXPECT_EQ(running(), "100011");
  Step(15);
  EXPECT_EQ(running(), "111111");
  EXPECT_THAT(guests.heard, testing::IsEmpty());

  // Each round sends 0 when guests can get in and then 1, both with the item key 1301.
  cars[1]->Play("ani_lanche");
  Step(1.7f);
  EXPECT_THAT(guests.heard, ElementsAre("0 1301", "1 1301", "0 1301", "1 1301"));

  guests.heard.clear();
  Step(0.5f);  // in its third round, guests are in
  ASSERT_THAT(guests.heard, ElementsAre("0 1301"));
  const DataManager::Item record = DataManager::Instance().MapDetails.MapItemDetails.at("ski_resort")[1];
  // The upgrade falls between a 0 and its 1. The 1 still has to arrive, or guests would stay in a
  // car that is gone.
  DataManager::Instance().GetModelUpgradeID(record, true, 1, true);
  Step(0.6f);
  EXPECT_THAT(guests.heard, ElementsAre("0 1301", "1 1301")) << "nobody gets in on the way";
}

TEST_F(MapChanges, TheDragonRoarsNowAndThen) {
  rows.push_back("Model 5 index=5 model=KV6_GW_long type=2");
  // The entry's own model 5 is built, although level row 120101 names model 1.
  Region("bar").MapItemData = {Entry(5, 120101, 1, "12,0,22", "bar")};
  Open();
  const Ref<Object> dragon = Item("KV6_GW_long")->object();
  const Ref<Object> fire = engine::NewObject("BXWP_fire", dragon);
  struct Moment {
    float after;
    const char* state;
    bool fire;
  };
  // The times add up to 1, 8.5, 12.5, 20.5 and 21.5 s. The fire is still on from its creation at
  // first; after the first roar it is off, and it comes on again some time into the second.
  for (const Moment& m : {Moment{1, "idle", true}, Moment{7.5f, "roar", true}, Moment{4, "idle", false},
                          Moment{8, "roar", false}, Moment{1, "roar", true}}) {
    Step(m.after);
    EXPECT_EQ(dragon->Get<Animator>()->StateName(), m.state);
    EXPECT_EQ(fire->Active(), m.fire);
  }
}

TEST_F(MapChanges, OneMarkerARegion) {
  Region("bar");
  Configure("tips",
            engine::ReadTemplate(
                "<node name=\"tips\"><node name=\"Face\"/><node name=\"Game2\" active=\"false\"/></node>", "tips.xml"));
  for (const char* name : {"ui_shijian", "ui_pinqing", "ui_youxi"})
    Configure<engine::Material>(name, std::make_shared<engine::Material>(name));
  Open();
  const Ref<Object> bar = scene->EquipParent()->Find("bar");
  scene->CreatTips("bar", TipsType::Build, true);
  // No second marker is added while one stands, and the later call with false removes it although
  // it names Hire, not Build.
  scene->CreatTips("bar", TipsType::Hire, true);
  ASSERT_EQ(bar->ChildCount(), 1);
  EXPECT_EQ(bar->Child(0)->LocalPosition(), Vec3(-5, 2, -5));
  EXPECT_EQ(bar->Find("Tips/Face")->Get<engine::MeshRenderer>()->Materials()[0]->Name(), "ui_shijian");
  scene->CreatTips("bar", TipsType::Hire, false);
  EXPECT_EQ(bar->ChildCount(), 0);

  // Here the first part is renamed to region and last argument, "bar|2", and the "2" switches on
  // Game2.
  const Ref<Object> offer = scene->CreatTips({3, 1, 3}, TipsType::SmallGame, "bar", "2");
  EXPECT_EQ(offer->Child(0)->Name(), "bar|2");
  EXPECT_EQ(offer->Child(0)->Layer(), 21);
  EXPECT_TRUE(offer->Child(1)->Active());
  EXPECT_FALSE(scene->CreatTips({}, TipsType::Null, "bar", "1"));
}

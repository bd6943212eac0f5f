/*
 * Puts cards into the player's record and watches the people that CardDirector lets walk on the
 * map for them, keyed by card id. Each test then steps the game and reads a person's place, motion
 * number or aura. Cards that are there before the map is entered are picked up with it; those
 * added or changed afterwards are announced with Msg_UpdateCardData.
 */
#include <gmock/gmock.h>

#include "cards/people/card_director.h"
#include "cards/people/gain_card_base.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/json.h"
#include "engine/motion/animator.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "player/card_collection.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "tests/world/real_map.h"
#include "ui/page_frame.h"
#include "world/points/point_record.h"

using testing::IsSupersetOf;
using namespace Define::CardKey;

namespace {

class People : public testing::Test {
 protected:
  // Adds the cards at level and star 1 before entering, so that they are known when the map
  // starts. The short step at the end gives the director time to place them.
  void Enter(const std::string& map, std::initializer_list<int> cards) {
    auto& owned = Player().Cards->CardLvData;
    for (int card : cards) owned.push_back({{"i", std::to_string(card)}, {"l", 1}, {"s", 1}});
    // Only when the test has not set up maps itself, as the one about missing rooms does.
    if (Player().m_mapDataDic.empty()) game.Own(map, true);
    ASSERT_TRUE(game.Enter(map));
    support::NobodyComes();
    RealMap::Step(0.3f);
  }
  // Looks the director up at each call, since going to another map can bring another one.
  static const std::map<std::string, Ref<GainCardBase>>& Here() {
    return engine::Find("NPCManager")->Get<CardDirector>()->Cards();
  }
  static std::string Area(const GainCardBase& person) { return person.Place()->Get<PointRecord>()->regionName; }
  // The number that the animator was last given, compared with the names of motions such as pose
  // or toStation.
  static int Motion(const GainCardBase& person) {
    return person.object()->Get<engine::Animator>()->Integer(ActionBase::Anim_Param);
  }
  static bool Has(const GainCardBase& person, const char* aura) {
    return static_cast<bool>(person.object()->Find(std::string(aura) + "(Clone)"));
  }

  RealMap game;
};

}  // namespace

TEST_F(People, EachWalksARoundOfItsOwn) {
  Enter("4", {1, 2, 3, 4, 5, 6, 7, 8, 9});
  ASSERT_EQ(Here().size(), 9U);
  std::map<std::string, std::set<std::string>> areas;
  std::map<std::string, std::set<int>> motions;
  for (int second = 0; second < 800; ++second) {
    RealMap::Step(1, 0.1f);
    // Begun anew each round, because a place may be taken by somebody else later. insert reports
    // false when two people hold the same one.
    std::set<const Object*> places;
    for (const auto& [card, person] : Here()) {
      EXPECT_TRUE(places.insert(person->Place().Get()).second) << card << " shares its place";
      // The area is noted only while the person is not walking, so the way between two places does
      // not count.
      if (Motion(*person) != stationToWalk) areas[card].insert(Area(*person));
      motions[card].insert(Motion(*person));
    }
  }
  EXPECT_THAT(areas["1"], IsSupersetOf({"guest_room", "service_table"}));
  EXPECT_GT(areas["2"].size(), 1U) << "private rooms";
  // ElementsAre allows no other area and expects the set's alphabetical order, whereas
  // IsSupersetOf above lets further areas pass.
  EXPECT_THAT(areas["3"], testing::ElementsAre("manager_area"));
  EXPECT_THAT(areas["4"], testing::ElementsAre("sponsor_car"));
  EXPECT_THAT(areas["5"], testing::ElementsAre("chip_room", "parking_area"));
  EXPECT_THAT(areas["6"], testing::ElementsAre("roulette", "texas_poker"));
  EXPECT_THAT(areas["7"], testing::ElementsAre("bar", "restaurant"));
  EXPECT_GT(areas["8"].size(), 1U) << "the office, and where guests relax";
  EXPECT_THAT(areas["9"], testing::ElementsAre("roulette", "texas_poker"));
  // Entry i belongs to card i + 1. The empty first set asks nothing of card 1, as any set contains
  // it.
  const std::vector<std::set<int>> gestures = {{},
                                               {gongzhubao},
                                               {dance, paiqian, drinkwater},
                                               {pose, feiwen},
                                               {guibuwu, kanshoubiao},
                                               {chouyan, daochukan},
                                               {wanyaozhixie, zhixie},
                                               {houkongfan, sheji},
                                               {duojiao, zhizhidiandian}};
  for (size_t i = 0; i < gestures.size(); ++i)
    EXPECT_THAT(motions[std::to_string(i + 1)], IsSupersetOf(gestures[i])) << i + 1;
}

TEST_F(People, TheAuraIsThatOfTheStar) {
  Enter("2", {3});
  const Ref<GainCardBase> emir = Here().at("3");
  EXPECT_TRUE(Has(*emir, "EFF_puton"));
  auto& owned = Player().Cards->CardLvData;
  // Changes the record first and fires the message after, for the message is what makes the
  // director look.
  owned[0]["s"] = 2;
  owned.push_back({{"i", "4"}, {"l", 1}, {"s", 3}});
  Fire("Msg_UpdateCardData", {"{}"});
  RealMap::Step(0.3f);
  // The same person stays and just changes the aura: star 1 has EFF_puton, star 2 EFF_xique and
  // star 3 EFF_chuanqi.
  EXPECT_EQ(Here().at("3"), emir);
  EXPECT_FALSE(Has(*emir, "EFF_puton"));
  EXPECT_TRUE(Has(*emir, "EFF_xique"));
  EXPECT_TRUE(Has(*Here().at("4"), "EFF_chuanqi"));
}

TEST_F(People, WhoFindsNoRoomWaitsForIt) {
  game.Own("3", true);
  game.Own("4", true);
  // Takes the bar out of map 3 before it is entered, which leaves card 7 without a place there.
  std::erase_if(Player().GetMapData("3")->RegionDatas, [](const auto& region) { return region->RegionName == "bar"; });
  Enter("3", {1, 4, 7});
  EXPECT_EQ(Here().size(), 1U) << "no guest room on this map, and no bar yet";
  const Ref<Object> place = Here().at("4")->Place();
  // The second entry is card 4, as the cards were added in the order 1, 4, 7.
  Player().Cards->CardLvData.erase(Player().Cards->CardLvData.begin() + 1);
  ASSERT_TRUE(game.ChangeTo("4"));
  RealMap::Step(0.3f);
  EXPECT_EQ(Here().size(), 2U) << "both are there";
  // The reference turns false once its object is gone, so the place went with the old map.
  EXPECT_FALSE(place);

  const PointManager::Points places = PointManager::GetAllMovePointTran("sponsor_car", NPCPointType::CardPoint);
  // Marks all card places at the car as taken, so that card 4 finds none when it comes back.
  for (const Ref<Object>& taken : places) taken->Get<PointRecord>()->useing = true;
  Player().Cards->CardLvData.push_back({{"i", "4"}, {"l", 1}, {"s", 1}});
  Fire("Msg_UpdateCardData", {"{}"});
  RealMap::Step(6);
  EXPECT_FALSE(Here().contains("4"));
  // Frees one place without firing the message again: the person has to turn up by a new attempt
  // within the next steps.
  PointManager::ResetMovePointTran(places.at(0));
  RealMap::Step(6);
  EXPECT_TRUE(Here().contains("4"));
}

TEST_F(People, LunessaSaysFarewellToLuxuryGuests) {
  Enter("3", {4, 7});
  const Ref<GainCardBase> lunessa = Here().at("4");
  // Twice, since a second farewell must work while the first is barely over.
  for (int guest = 0; guest < 2; ++guest) {
    Fire("Msg_LuxuryLeave");
    RealMap::Step(0.5f);
    EXPECT_EQ(Motion(*lunessa), wuqunzi);
    EXPECT_NE(Motion(*Here().at("7")), wuqunzi);
  }
  // Half a step has passed since the last guest left, so she turns back to her station by 3 and
  // poses there by 8.
  RealMap::Step(2.5f);
  EXPECT_EQ(Motion(*lunessa), toStation);
  RealMap::Step(5);
  EXPECT_EQ(Motion(*lunessa), pose);
}

TEST(FreeDiamond, IsTakenWithATapOnceADay) {
  support::Game game;
  game.EnterMap();
  Player().Cards->CardLvData.push_back({{"i", "3"}, {"l", 1}, {"s", 1}});
  Fire("Msg_UpdateCardData", {"{}"});
  game.Step(1);
  const Ref<Object> emir = engine::Find("NPCManager")->Get<CardDirector>()->Cards().at("3")->object();
  const Ref<Object> diamond = emir->Find("KV1_G_zuanshi");
  ASSERT_TRUE(diamond->Active());
  game.Sent();
  const int before = Player().m_diamondNum;
  // Moves the camera near the diamond, so that its position gives a point on the screen to tap.
  engine::Camera::Main()->object()->SetPosition(diamond->Position() + Vec3(-118, 100, -118));
  // Two presses and two releases, yet below just one request may have been sent and the diamond is
  // gone.
  for (const bool down : {true, false, true, false}) {  // a double click
    engine::Input::FeedPointer(0, down, Vec2(engine::Camera::Main()->WorldToScreen(diamond->Position())));
    game.Step(0.04f);
  }
  ASSERT_TRUE(game.Await([&] { return Player().m_diamondNum > before; }));
  game.Step(1);
  EXPECT_FALSE(diamond->Active());
  EXPECT_THAT(game.Sent(), testing::ElementsAre("7039  "));
  EXPECT_EQ(PageFrame::OpenCode(), 0) << "the office behind it stays closed";
  // Setting the day's count back to zero is enough to make the diamond appear again.
  Player().Today->FreeDiamondTimes = 0;  // midnight
  game.Step(1);
  EXPECT_TRUE(diamond->Active());
}

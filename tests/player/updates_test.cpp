/*
 * Sends single server lines to a player who is already logged in and checks the change in the
 * records, the messages on the bus and the hints kept in the settings. The fixture logs in on map
 * 2 and throws away the messages of the login, so a test hears only its own. Things that end
 * later, such as a building, are reached by moving now and calling UpdateTime, while delays of the
 * engine's own time need Step.
 */
#include <gmock/gmock.h>

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "facilities/area.h"
#include "frame/buses/delegete_manager.h"
#include "frame/tables/cs_extensions.h"
#include "player/achieve_group_data.h"
#include "player/activity_data.h"
#include "player/card_collection.h"
#include "player/kinds/employee_type.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "player/region_data.h"
#include "tests/player/player_test.h"
#include "world/layout/data_manager.h"

using engine::Settings;
using testing::ElementsAre;

namespace {

class Updates : public PlayerTest {
 protected:
  Updates() {
    Handle(LoginLine());
    Heard();
  }
  std::shared_ptr<MapData> map() { return player.GetCurMapData(); }
  // total is the new balance and not the gain; answered goes out in decimal, 0 for no request.
  void Diamonds(int answered, int total) {
    Handle("a010|" + std::to_string(answered) + "|0|zuan|" + std::to_string(total));
  }
};

}  // namespace

// The server's total is split into a shown part and a part held back. 130 as the answer to 7029
// shows 100 and holds 30; a following total of 110 shows 80, since the 30 are still held. Clearing
// brings both together.
TEST_F(Updates, RewardsWaitUntilTheyAreShown) {
  Diamonds(0x7029, 130);
  EXPECT_EQ(player.m_diamondNum, 100);
  EXPECT_EQ(player.TempDiamond, 30);
  Diamonds(0x7022, 110);
  EXPECT_EQ(player.m_diamondNum, 80);
  player.ClearTempDiamond();
  EXPECT_EQ(player.m_diamondNum, 110);

  Handle("a100|0|3");  // holds the next gain back, whatever it answers
  // A loss does not use up the hold: 110 to 90 is shown at once, and the gain to 120 is the one
  // held back.
  Diamonds(0, 90);
  Diamonds(0, 120);
  EXPECT_EQ(player.m_diamondNum, 90);
  Diamonds(0, 150);
  EXPECT_EQ(player.m_diamondNum, 120);
  EXPECT_EQ(player.TempDiamond, 30);

  Handle("a020|" + std::to_string(0x702c) + "|2|5600.5|5|120.5|2|20|7");
  EXPECT_EQ(map()->CashNum, 5000);
  // 5600.5 less the 5000 shown; the prosperity in the next line is 120.5 less 100.
  EXPECT_EQ(map()->TempCash, 600.5f);
  EXPECT_EQ(map()->ProsperityAddNum, 20.5f);
  map()->ClearTempCash();
  EXPECT_EQ(map()->CashNum, 5600.5f);
}

// The one message belongs to the line for map 9, which is complete but meets no record. The other
// two name the right map but have too few fields, and are dropped without a word.
TEST_F(Updates, MapValuesReachTheirMapOnly) {
  const auto before = map()->CashNum;
  Handle("a020|0|9|1|1|1|1|1|1");
  Handle("a020|0|2|1|1|1|1|1");
  Handle("a020|0|2|1");
  EXPECT_EQ(map()->CashNum, before);
  EXPECT_THAT(Heard(), ElementsAre("Msg_updateMapValue(0000)"));
}

TEST_F(Updates, OneTimeHints) {
  // The hint waits for the first fall of the balance, so a gain leaves it unset.
  Diamonds(0, 120);
  EXPECT_FALSE(Settings::Has("FirstUseDiamond"));
  Diamonds(0, 110);
  EXPECT_TRUE(Settings::Has("FirstUseDiamond"));

  Heard();
  // Beside a limit of 20, 17 is still quiet and 18 brings the hint.
  Handle("a020|0|2|1|17|1|1|20|0");
  EXPECT_THAT(Heard("Oxygen"), ElementsAre());
  Handle("a020|0|2|1|18|1|1|20|0");
  EXPECT_THAT(Heard("Oxygen"), ElementsAre("Msg_TutorialStartOxygen()"));
  Settings::SetInt("UpgradeOxygen", 1);  // learnt
  Handle("a020|0|2|1|19|1|1|20|0");
  EXPECT_THAT(Heard("Oxygen"), ElementsAre());
}

TEST_F(Updates, ANewMapIsEnteredWhenTheServerSaysSo) {
  Handle("a021|0|" + MapJson("3", RegionJson("203", 500000010)));
  EXPECT_TRUE(player.GetMapData("3")->IsNewUnlock);
  EXPECT_EQ(player.m_mapId, "2");
  // Nothing, a path, a number with a tail, a negative one, and 77, which is a number but has no
  // row in Scene.
  for (const char* wrong : {"", "../../etc", "2x", "-1", "77"}) Handle(std::string("a010|0|0|scene|") + wrong);
  EXPECT_EQ(player.m_mapId, "2");
  EXPECT_THAT(Heard("changeScene"), ElementsAre());

  // A region that is finished while another map is open counts on arrival, once.
  now += 10;
  player.UpdateTime();
  // Region 203 was finished at this moment, but map 3 is not the open one; its gambler_num=5 is
  // added on arrival.
  EXPECT_EQ(player.GetMapData("3")->CurrentCapacity, 0);
  Handle("a010|0|0|scene|3");
  EXPECT_THAT(Heard("changeScene"), ElementsAre("Msg_changeScene(3)"));
  EXPECT_EQ(player.PrevMapId, "2");
  EXPECT_EQ(map()->CurrentCapacity, 5);

  engine::Json activity = engine::Json::parse(MapJson("101"));
  for (const char* key : {"p", "s", "sr"}) activity.erase(key);
  // More than 32 bits can hold, as is the 5000000000 further down, so the total has to be kept in
  // a wider type.
  activity.update({{"a", 6}, {"ut", 1}, {"ot", 2}, {"te", 3'000'000'000}, {"br", {1, 2}}});
  Handle("a060|0|" + activity.dump());
  EXPECT_EQ(player.m_mapId, "101");
  EXPECT_EQ(player.Activity->ActivityId, 6);
  EXPECT_EQ(player.Activity->ActivityTotalIncome, 3'000'000'000);
  // Maps 2 and 3; the activity map is entered but not counted.
  EXPECT_EQ(player.CurMapNum(), 2);
  // Marks the record to see that a second a060 for the same map keeps it.
  map()->IsShowOffline = true;
  Handle("a060|0|" + activity.dump());
  EXPECT_TRUE(map()->IsShowOffline);
  Handle("a061|0|101|77|1|9|8|5000000000");
  EXPECT_EQ(map()->CashNum, 77);
  EXPECT_EQ(player.Activity->ActivityTotalIncome, 5'000'000'000);
}

TEST_F(Updates, ARecordStaysWhileSomebodyReadsIt) {
  Handle("a010|0|0|scene|4");  // a map of which the player has no record
  // A bare reference that keeps nothing alive: a021 has to refill this very record, as a replaced
  // one would leave the reference hanging. The second round also shows that regions are exchanged
  // and not added up.
  const MapData& map = *player.GetCurMapData();
  EXPECT_EQ(map.RegionDatas.size(), 0u);
  EXPECT_EQ(player.CurMapNum(), 1);
  for (const int finish : {0, 500000010}) {
    Handle("a021|0|" + MapJson("4", RegionJson("203", finish)));
    ASSERT_EQ(map.RegionDatas.size(), 1u);
    EXPECT_EQ(map.RegionDatas[0]->Built(), finish == 0);
  }
  EXPECT_EQ(player.CurMapNum(), 2);
}

TEST_F(Updates, ARegionIsBuiltThenCountedOnce) {
  const auto region = [this](int finish) {
    // RegionJson gives "204":{...} and a022 wants only what follows the colon.
    std::string json = RegionJson("204", finish);
    Handle("a022|0|" + json.substr(json.find(':') + 1));
  };
  region(500000010);
  EXPECT_THAT(Heard("unlockRegion"), ElementsAre("Msg_unlockRegionSuccess(service_table,10)"));
  EXPECT_EQ(map()->CurrentCapacity, 20);
  // Half a second short of the end nothing may be told yet; the other half brings all the messages
  // at once.
  now += 9.5;
  player.UpdateTime();
  EXPECT_THAT(Heard(), ElementsAre());
  now += 0.5;
  player.UpdateTime();
  EXPECT_THAT(Heard(), ElementsAre("Msg_UpdateCurrentCapacity(17,False)", "Msg_UpdateTotalRoomNum(1)",
                                   "Msg_unlockRegionSuccess(service_table,0)", "Msg_UpdateAIPoint(service_table)",
                                   "Msg_UpdateTaskProgress(0,1)", "Msg_UpdateTaskProgress(204,1)"));
  // Region 202 was counted at the login, so the same record again must add neither capacity nor a
  // room.
  std::string again = RegionJson("202");
  Handle("a022|0|" + again.substr(again.find(':') + 1));
  EXPECT_EQ(map()->CurrentCapacity, 20);
  EXPECT_EQ(map()->CurrentRoomNum, 1);

  Heard();
  // A region without its other fields is refused just like text that is no JSON.
  Handle("a022|0|{\"i\":\"201\"}");
  Handle("a022|0|nonsense");
  EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(Updates, ARegionEarnsOnceItIsBuilt) {
  map()->RegionDatas.clear();
  map()->UpdateIncomeAndPay();
  const std::string region = RegionJson("201", 500000010);
  Handle("a022|0|" + region.substr(region.find(':') + 1));
  EXPECT_EQ(map()->TotalIncome, 0);
  now += 10;
  player.UpdateTime();
  // The profit of item 2010101, which the region has at level 1.
  EXPECT_EQ(map()->TotalIncome, 100);
}

TEST_F(Updates, UpgradesAreToldAtOnceAndToTheGuestsLater) {
  // Facility 20100 at level 2 is item 2010102 in the level table.
  Handle(R"(a023|0|201|{"i":"20100","l":2})");
  EXPECT_EQ(player.GetRegion("bar")->ItemDatas.front().ItemId, "2010102");
  EXPECT_THAT(Heard(), ElementsAre("Msg_upgradeSuccess(bar,...)", "Msg_UpdateTaskProgress(2010102,2)"));
  Handle(R"(a023|0|203|{"i":"20300","l":3})");
  Handle(R"(a023|0|201|{"i":"20100","l":1})");
  Heard();
  // The guests' message is still due after 1.3 s and has gone out by 1.5 s. The two upgrades of
  // the bar are told as one, after parking_area.
  Step(1.3f);
  EXPECT_THAT(Heard(), ElementsAre());
  Step(0.2f);
  EXPECT_THAT(Heard(), ElementsAre("Msg_UpdateAIPoint(parking_area)", "Msg_UpdateAIPoint(bar)"));
}

TEST_F(Updates, DismissedStaffLeaveOneByOne) {
  std::vector<std::string> left;
  struct Listener {
    std::vector<std::string>& left;
    void Hear(EventData& data) {
      left.push_back(CSExtensions::EnumToString(data.value1.As<EmployeeType>()) + data.value2.ToText() +
                     data.value3.As<std::string>());
    }
  } listener{left};
  DelegeteManager::AddEventListener("on_dismissal", {&listener, &Listener::Hear});

  Step(5);
  Handle("a024|0|0|201|0|3|2");
  EXPECT_THAT(Heard(), ElementsAre("Msg_employSuccess(bar,3,2)"));
  Handle("a024|0|1|201|0|1|2");
  // From three by day to one: two leave, each with an event of its own. A third field of 1 marks a
  // dismissal, 0 a plain change.
  EXPECT_THAT(left, ElementsAre("bartender0bar", "bartender0bar"));
  EXPECT_THAT(Heard(), ElementsAre("Msg_employSuccess(bar,1,2)", R"(Msg_autoDismissal({"201":2}))"));
  Handle("a024|0|1|201|0|0|0");  // within a minute: only counted
  EXPECT_EQ(left.size(), 2u);
  // The bar is down to none; the two are those of region 202.
  EXPECT_EQ(map()->TotalEmployNum(), 2);
  // The minute is kept for each area apart, so the bar's does not hold this one back.
  Handle("a024|0|1|202|0|0|1");  // all areas pay at the same moment
  EXPECT_EQ(left.size(), 3u);
  ChangeScene("Level3");  // its time starts anew, and so does the minute
  Handle("a024|0|0|201|0|5|0");
  Handle("a024|0|1|201|0|4|0");
  EXPECT_EQ(left.size(), 4u);
  Handle("a024|0|1|201|0|-2000000000|0");
  // The listener lives on this test's stack and must not stay registered after it.
  DelegeteManager::RemoveAllEventListener();
}

TEST_F(Updates, OfflineReport) {
  map()->EmployeePay = 720;
  // 7385 s are 2 h 3 min 5 s. Three regions are announced, but the last has only its id and is
  // left out of the list.
  Handle("a028|0|2|7385|3000000000|3|202|0|0|1|201|0|1|0|203");
  EXPECT_TRUE(map()->IsShowOffline);
  EXPECT_EQ(map()->OfflineTimeHour * 10000 + map()->OfflineTimeMinute * 100 + map()->OfflineTimeSecond, 20305);
  // A game day lasts 720 s, since a second is two game minutes, so 720 a day is 1 for each second.
  EXPECT_EQ(map()->OfflinePay, 7385);
  EXPECT_EQ(map()->OfflineCashNum, 3e9f);
  EXPECT_EQ(map()->OfflineUnemployDatas, (std::vector<std::pair<std::string, int>>{{"202", 1}, {"201", 1}}));
  EXPECT_EQ(player.GetRegion("bar")->m_dayEmployeeNum, 0);
  // Set again so that the second report starts from the same pay, whatever the first one changed.
  map()->EmployeePay = 720;
  Handle("a028|0|2|7200|5|1|202|0|0|0|36000");  // of ten hours two are paid
  EXPECT_EQ(map()->OfflineTimeHour, 10);
  EXPECT_EQ(map()->OfflinePaidSeconds, 7200);
  EXPECT_EQ(map()->OfflinePay, 7200);
}

// Each list from the server replaces the one before. With 21 finished the group moves on to 22,
// with both there is none left; the 5 is in no table and does no harm. An empty list takes it all
// back.
TEST_F(Updates, AchievementsMoveOn) {
  Handle(R"(a056|0|0|{"V":{"7":3}})");
  EXPECT_THAT(Heard(), ElementsAre("Msg_UpdateAchieveData()"));
  Handle("a055|0|[211,212]");
  EXPECT_EQ(map()->CurAchieveGroup().FinishedNum, 2);
  Handle("a054|0|[21]");
  EXPECT_EQ(map()->CurAchieveGroup().GroupId, 22);
  Handle("a054|0|[21,22,5]");
  EXPECT_TRUE(map()->CurAchieveGroup().IsFinished);
  EXPECT_TRUE(Settings::Has("LikeAchieveDone"));
  Handle("a054|0|[]");
  EXPECT_THAT(player.FinishAchieveGroups, ElementsAre());
  Handle("a050|0|[4,7]");
  EXPECT_THAT(map()->FinishedStarRewards, ElementsAre(4, 7));
}

TEST_F(Updates, MailStandsInOrder) {
  const auto mail = [](const char* id, int reward, int state) {
    return engine::Json{{"i", id}, {"r", reward}, {"title", ""}, {"content", ""}, {"s", state}, {"t", 1}};
  };
  const auto order = [this] {
    std::string ids;
    for (const auto& one : player.Mail->MailList) ids += one->Id;
    return ids;
  };
  // A reward in state 1 or 2 comes first, then mail without a reward in state 1, then the rest. In
  // the first two groups the later one leads: E before A, F before C.
  player.Mail->InitMailData(
      {mail("A", 5, 1), mail("B", 0, 2), mail("C", 0, 1), mail("D", 5, 3), mail("E", 5, 2), mail("F", 0, 1)});
  EXPECT_EQ(order(), "EAFCBD");
  // With state 3 the reward of A no longer counts, and it drops to the head of the last group.
  Handle("a080|0|" + mail("A", 5, 3).dump());
  EXPECT_EQ(order(), "EFCABD");
  Handle("a082|" + mail("G", 0, 1).dump());
  EXPECT_EQ(order(), "EGFCABD");
  Heard();
  Handle("a082|{\"i\":\"A\"}");
  Handle("a080|0|7");
  EXPECT_EQ(order(), "EGFCABD");
  EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(Updates, CardsChangePricesAndEarnings) {
  player.Cards->CardValueDatas.clear();
  // Negative results are cut off at 0, even without a card.
  EXPECT_EQ(player.Cards->GetCardValue("201", -5, {CardEffect::Income}), 0);
  // Effects with param=1 add or take off an amount, those with param=2 work in ten-thousandths:
  // 2000 takes a fifth off a building price. A later value replaces the earlier one, so effect 1
  // stands at 50 and not 57.
  Handle("a03c|0|9|2000");
  Handle("a03c|0|1|7");
  Handle("a03c|0|1|50");
  Handle("a03c|0|3|1000");
  Handle("a03c|0|2|500");
  Handle("a03c|0|4|5");
  EXPECT_FLOAT_EQ(player.Cards->GetCardValue("201", 1000, {CardEffect::BuildPrice}), 800);
  // Amounts go before shares: (100 + 50) * 1.1 = 165. The other order would give 160.
  EXPECT_FLOAT_EQ(player.Cards->GetCardValue("201", 100, {CardEffect::Income, CardEffect::AreaIncome}), 165);
  // 300 - 500 is cut off at 0. The effect is limited to map 2, so the price asked for map 3 in the
  // next line stays as it is.
  EXPECT_EQ(player.Cards->GetCardValue("201", 300, {CardEffect::UpgradePrice}), 0);
  EXPECT_EQ(player.Cards->GetCardValue("201", 300, "3", {CardEffect::UpgradePrice}), 300);
  // The area limit of effect 4 lets region 201 in and keeps 202 out.
  EXPECT_EQ(player.Cards->GetCardValue("201", 10, {CardEffect{4}}), 15);
  EXPECT_EQ(player.Cards->GetCardValue("202", 10, {CardEffect{4}}), 10);
}

TEST_F(Updates, NewCardsJoinTheOthers) {
  Handle(R"(a039|0|{"11":9,"12":"2"})");
  EXPECT_EQ(player.Cards->CrutCardData, (std::map<std::string, int>{{"11", 9}, {"12", 2}}));
  Handle("a038|0|11|4");
  // a038 carries the new total, which is neither added to the 3 of the login nor to the 9 above.
  EXPECT_EQ(player.Cards->CardData.at("11"), 4);
  EXPECT_EQ(player.Cards->CardData.at("12"), 2);
}

TEST_F(Updates, RecordsWithoutABottomAreNone) {
  for (const char* line : {"a014|0|0|", "a021|0|", "a06c|0|1|", "a082|"})
    for (const char* open : {"[", "{\"i\":"}) {
      std::string deep;
      // 200000 levels would exhaust the stack of a reader that calls itself for each one. The test
      // is passed by coming through all lines with the maps unchanged.
      for (int i = 0; i < 200000; ++i) deep += open;
      for (int i = 0; i < 200000; ++i) deep += *open == '[' ? "]" : "}";
      Handle(line + deep);
    }
  EXPECT_EQ(player.CurMapNum(), 1);
}

TEST_F(Updates, OxygenOfWhatStandsInARegion) {
  const auto item = [](int id, int level) {
    const auto details = std::make_shared<ItemDetails>();
    details->ItemID = id;
    details->ModelLevel = level;
    return details;
  };
  // An empty bar needs the consume=2 of its SceneArea row.
  EXPECT_EQ(AreaOf("bar").oxygen, 2);
  DataManager::Instance().MapDetails.MapItemDetails["bar"] = {item(2010101, 1), item(2010102, 2), item(2010102, 0)};
  // 2 for the area, 3 and 5 for the items; the item at level 0 adds nothing.
  EXPECT_EQ(AreaOf("bar").oxygen, 10);
}

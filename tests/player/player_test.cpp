/*
 * Builds a small game world for the player tests: tables, window templates, a scene, the link
 * object, a clock moved by hand and a recorder on the message bus. A test makes a line with
 * LoginLine, MapJson or RegionJson and gives it to Handle, which passes it to the link as if it
 * had arrived. What the link then sends over the bus is kept as text in the recorder and what it
 * logs goes to the log; Heard and TakeLog hand these out and empty them.
 */
#include "tests/player/player_test.h"

#include "engine/assets/template_reader.h"
#include "engine/json.h"
#include "frame/buses/msg_dispatcher.h"
#include "net/local_clock.h"

namespace {

// The recorder hears only the names listed here. A message that is missing from the list never
// shows up in Heard(), so a test that expects silence would not notice it.
constexpr const char* kMessages[] = {"Msg_AdDoneCallback",
                                     "Msg_AddGuestsByClick",
                                     "Msg_Connection",
                                     "Msg_FinishAchieveGroup",
                                     "Msg_GetActivityShopData",
                                     "Msg_Login",
                                     "Msg_Reconnect",
                                     "Msg_RotaryTable",
                                     "Msg_ServerData",
                                     "Msg_ServerReturn",
                                     "Msg_SmallGame",
                                     "Msg_StaffShift",
                                     "Msg_TaskRewardError",
                                     "Msg_Tips",
                                     "Msg_TutorialBuildTwice",
                                     "Msg_TutorialStartCard",
                                     "Msg_TutorialStartOxygen",
                                     "Msg_TutorialStartServer",
                                     "Msg_UpdateAIPoint",
                                     "Msg_UpdateAchieveData",
                                     "Msg_UpdateBuffer",
                                     "Msg_UpdateCard",
                                     "Msg_UpdateCardData",
                                     "Msg_UpdateMail",
                                     "Msg_UpdatePlayerHead",
                                     "Msg_UpdateTaskProgress",
                                     "Msg_UpdateTotalRoomNum",
                                     "Msg_autoDismissal",
                                     "Msg_changeScene",
                                     "Msg_employSuccess",
                                     "Msg_immediaIncomeSuccess",
                                     "Msg_incomeOrPaySuccess",
                                     "Msg_sponsorIncomeSuccess",
                                     "Msg_unlockRegionSuccess",
                                     "Msg_updateCardTatolData",
                                     "Msg_updateMapValue",
                                     "Msg_updateSingleCardData",
                                     "Msg_upgradeGoldIncome",
                                     "Msg_upgradeSuccess",
                                     "Msg_UpdateCurrentCapacity",
                                     "Msg_SmallGame_RepairPipesGame_Hint",
                                     "Msg_FinishSubAchieveReward"};

// Table name, row id, then field=value pairs. The tests count on these numbers: the two regions of
// the login have gambler_num=10 each, hence a capacity of 20, and list_id with lv turns facility
// 20100 at level 2 into item 2010102.
constexpr const char* kTables[] = {
    "Scene 1 time_limit=60",
    "Scene 2 time_limit=60",
    "Scene 3 time_limit=60",
    "Scene 4 time_limit=60",
    "Scene 101 time_limit=60",
    "SceneArea 201 area_id=bar scene_id=2 earn_type=1 earnTime=12_00 payTime=08_00|20_00 customer_num=4 offlineType=1 "
    "gambler_num=10 showType=3 consume=2 staff_type=bartender staff_expense_cd=240",
    "SceneArea 202 area_id=nroom_1 scene_id=2 gambler_num=10 showType=2 offlineType=7 earn_type=3 earnTime=12_00 "
    "payTime=08_00|20_00 staff_type=dealer",
    "SceneArea 203 area_id=parking_area scene_id=2 gambler_num=5 showType=1",
    "SceneArea 204 area_id=service_table scene_id=2",
    "SceneArea 205 area_id=guest_room_1 scene_id=2",
    "SceneAreaFacility 20100 itemId=2010101",
    "SceneAreaFacility 20300 itemId=2030101",
    "SceneAreaFacilityLevel 2010101 item_id=2010101 list_id=20101 lv=1 profit_type=1 profit=100 consume=3",
    "SceneAreaFacilityLevel 2010102 item_id=2010102 list_id=20101 lv=2 profit_type=1 profit=250 consume=5",
    "SceneAreaFacilityLevel 2030103 item_id=2030103 list_id=20301 lv=3",
    "SceneAreaFacilityLevel 2030101 item_id=2030101 list_id=20301 lv=1",
    "SceneAreaStaffSpecies 5 settlement_price=2.5",
    "GeneralManager 1 value=80",
    "GeneralManager 2 value=6",
    "ActivityPromo 1 Duration=3600",
    "AchievementGroup 21 scene_id=2 task_list=211#212 reward=1_500#3_10",
    "AchievementGroup 22 scene_id=2 task_list=213",
    "Achievement 211 target_type=7 target_value=3 reward_type=1 reward_value=100",
    "Achievement 212 target_type=8 target_value=1",
    "SceneEffect 1 type=1 param=1",
    "SceneEffect 2 type=2 param=1 scene_limit_param=2",
    "SceneEffect 3 type=3 param=2",
    "SceneEffect 4 type=4 area_limit_type=1 area_limit_param=1#5",
    "SceneEffect 9 type=9 param=2",
    "TaskData 1 map_id=2",
    "TaskData 2 map_id=2",
    "TaskData 3 map_id=1",
    "CardBox 3 zuan=100",
    "UILanguage ConnectFail name=ConnectFail Chinese=连接失败",
    "UILanguage NOT_ENOUGH_CASH name=NOT_ENOUGH_CASH Chinese=现金不足",
    "UILanguage loginErrorText name=loginErrorText Chinese=再试一次？"};

// LinkTest::Press finds a button by these names, as in "MessageBox(Clone)/Button_ok".
constexpr const char* kMessageBox = R"(<panel name="MessageBox"><MessageBox/><text name="Text_msg"/>
  <text name="Text_title"/><button name="Button_ok"><text name="Text"/></button>
  <button name="Button_cancle"><text name="Text"/></button></panel>)";

// Replaces every '|', also one inside a text or JSON field, so no field of a test line can contain
// that sign.
std::string Cut(std::string line) {
  std::ranges::replace(line, '|', '\r');
  return line;
}

}  // namespace

PlayerTest::PlayerTest() {
  // The lock is needed because the link tests run socket threads beside the test's own, and lines
  // may be logged from there.
  engine::SetLogSink([this](engine::LogLevel, std::string_view text) {
    std::lock_guard hold(log_lock_);
    log.emplace_back(text);
  });
  UseTables({std::begin(kTables), std::end(kTables)});
  Provide(GameConfigs::GetUIPath("LoadingWindow"),
          engine::ReadTemplate(R"(<panel name="LoadingWindow"/>)", "LoadingWindow").Shared());
  Provide(GameConfigs::GetUIPath("MessageBox"), engine::ReadTemplate(kMessageBox, "MessageBox").Shared());
  ChangeScene("Level2");
  engine::NewObject("Canvas");
  link = engine::NewObject("SocketManager")->Add<SocketManager>();
  // Read anew at each call, so "now += 10" in a test is ten seconds for the game without any
  // waiting.
  LocalClock::Follow([this] { return now; });
  for (const char* message : kMessages) MsgDispatcher::GetInstance().Subscribe(message, &recorder_);
}

// Both functions hold a pointer to this fixture and have to go before its members do.
PlayerTest::~PlayerTest() {
  LocalClock::Follow({});
  engine::SetLogSink({});
}

// No socket lies in between, so a test can look at the player and at Heard() right after the call.
void PlayerTest::Handle(const std::string& line) {
  engine::Guard([&] { return line; }, [&] { link->HandleMsg(Cut(line)); });
}

// The times fit the login at 500000000: t lies 100 s before it and the buff under B ends 30 s
// after it. regions goes between the braces of A as it is, so several need commas between them.
std::string PlayerTest::MapJson(const std::string& id, const std::string& regions) {
  return R"({"i":")" + id +
         R"(","g":5000,"o":4,"mo":20,"p":"100","s":1,"sr":[1],"gb":0,"t":499999900,"B":{"1":500000030},"tf":[1],"A":{)" +
         regions + "}}";
}

// Gives a member with its key, "201":{...}, and not an object of its own; a test that needs the
// bare object cuts after the first colon. finish_time 0 means already built. The region has one
// facility at level 1, named after it: 201 gets 20100.
std::string PlayerTest::RegionJson(const std::string& id, int finish_time, int day, int night) {
  const engine::Json region = {{"i", id},           {"s", 5},
                               {"dc", day},         {"nc", std::to_string(night)},
                               {"bt", finish_time}, {"F", {{id + "00", {{"i", id + "00"}, {"l", 1}}}}}};
  return '"' + id + "\":" + region.dump();
}

std::string PlayerTest::LoginLine(const std::vector<std::pair<int, std::string>>& changes) {
  Lines fields = {"a002",
                  "500000000",
                  "0",
                  "499999281",
                  "guid",
                  "account-17",
                  "Player",
                  "1001",
                  "2",
                  "100",
                  "50",
                  R"({"0":"4","3":"99"})",
                  "[" + MapJson("2", RegionJson("201") + "," + RegionJson("202")) + "]",
                  R"({"t":500000000,"V":{"25":2,"24":"1","32005":2,"33101":1,"31999":9}})",
                  R"({"G":[],"R":[211],"A":{"2":{"V":{"7":2}}}})",
                  "0",
                  R"({"a":{"T":"43","h":[2,3]}})",
                  R"({"11":3})",
                  R"([{"i":"1","l":2,"s":1},"none",7])",
                  "[]",
                  R"({"9":2000})",
                  R"([{"i":1,"r":0,"title":"t","content":"c","s":1,"t":5}])"};
  // Numbers start at 0 with the command itself, so 9 is the diamonds and 12 the maps. at() throws
  // on a number past the last field, 21.
  for (const auto& [field, text] : changes) fields.at(field) = text;
  std::string line;
  // The separator is left out while the line is still empty, so field 0 must have some text or the
  // fields would shift.
  for (const std::string& field : fields) line += (line.empty() ? "" : "|") + field;
  return line;
}

bool PlayerTest::Recorder::OnMsgHandler(const std::string& name, const Values& args) {
  std::string line = name + "(";
  for (size_t i = 0; i < args.size(); ++i) {
    if (i > 0) line += ",";
    // Some arguments are objects without a text form. They are written as "...", which keeps the
    // count of arguments visible.
    try {
      line += args[i].ToText();
    } catch (const engine::WrongValue&) {
      line += "...";
    }
  }
  heard.push_back(line + ")");
  return false;
}

PlayerTest::Lines PlayerTest::Heard(const std::string& part_of_name) {
  // Takes everything out before filtering: messages that do not match are lost to the next call
  // too.
  Lines all = std::exchange(recorder_.heard, {});
  std::erase_if(all, [&](const std::string& line) {
    // The part is looked for in the whole text, arguments included, so "Msg_ServerReturn(9998)"
    // can be asked for. With no part only the ServerReturn lines are dropped, since each handled
    // line ends with one.
    return part_of_name.empty() ? line.starts_with("Msg_ServerReturn") : line.find(part_of_name) == line.npos;
  });
  return all;
}

PlayerTest::Lines PlayerTest::TakeLog() {
  std::lock_guard hold(log_lock_);
  return std::exchange(log, {});
}

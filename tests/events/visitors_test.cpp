/*
 * Tests visitors who bring offers: a bus, a vip, a sponsor and crowds show a bubble on the map,
 * and a tap opens a dialog to accept, pay or decline. The first tests let the game's own traffic
 * bring them and so wait for minutes of game time. The Offers fixture keeps others away, brings
 * visitors by events and scripts the server. There the commands sent and the messages heard show
 * that an offer is settled once, whether by double clicks, a refusal or a change of map.
 */
#include <gmock/gmock.h>

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/ui.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "guests/director/vehicle_director.h"
#include "guests/vehicles/car_base.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/kinds/npc_infos.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/manager_type.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/camera_controller.h"
#include "world/parameters.h"

using support::Game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

// All the offers use this one page, so its being open doesn't tell whose offer it is.
constexpr const char* kOffer = "promptDialogBox";

// Looked up at every call, so the result turns empty once the bubble is gone, and the waits below
// rely on that.
Ref<Object> Bubble(const std::string& kind) { return Find("EventManager")->Find("Bubbles/" + kind); }

// The first vehicle of the group, or empty. Entries without a car are passed over.
Ref<CarBase> Vehicle(VehicleKind::Group group) {
  for (const auto& [id, car] : Find("NPCManager")->Get<VehicleDirector>()->Vehicles())
    if (car && car->Kind().group == group) return car;
  return nullptr;
}

// A finger on the map, where the camera has gone.
void TapScene(Game& game, const Ref<Object>& target) {
  // The camera must have arrived before the point on the screen is worked out, or the finger would
  // land where the target was seen before.
  CameraController::Instance->SetTargetPos(target->Position(), 0, {}, true);
  game.Step(1.5f);
  // Aims 0.8 above the position, at the body and not at the ground beneath it.
  const Vec2 at = Vec2(engine::Camera::Main()->WorldToScreen(target->Position() + Vec3(0, 0.8f, 0)));
  engine::Input::FeedPointer(0, true, at);
  // Down and up at the same point within 0.04 s, which makes it a tap and neither a drag nor a
  // hold.
  game.Step(0.04f);
  engine::Input::FeedPointer(0, false, at);
  game.Step(1);
}

int Guests(const char* behaviour) { return static_cast<int>(Find("NPCParent")->GetAllInChildren(behaviour).size()); }

class EachMap : public testing::TestWithParam<const char*> {};
// The parameter serves as the name of the test, which works because gtest takes letters and digits
// and these are digits only.
INSTANTIATE_TEST_SUITE_P(, EachMap, testing::Values("1", "2", "3", "4", "5", "101"),
                         [](const auto& info) { return std::string(info.param); });

// With the real server and the map's own traffic.
TEST_P(EachMap, HasItsVisitors) {
  app::Options options;
  options.map = GetParam();
  Game game(options);
  game.EnterMap();

  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Bubble("Bus")); }, 200));
  game.Step(1);
  game.Tap("Bubbles/Bus");
  game.Step(1);
  game.Tap("rightButton");
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Vehicle(VehicleKind::Group::bus)); }, 5));

  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Bubble("Vip")); }, 200));
  // The vip sits in his car until he is let in, so there is no such guest yet.
  EXPECT_EQ(Guests("CustomVIPAction"), 0);
  // Noted before the offer is accepted, to see that the guest who gets out is the one who was
  // announced.
  const std::string promised = Vehicle(VehicleKind::Group::vip)->passenger;
  // A tap on the visitor himself has to open the offer, as one on the bubble does. The sponsor is
  // tried the same way.
  TapScene(game, Vehicle(VehicleKind::Group::vip)->object());
  game.Tap("rightButton");
  ASSERT_TRUE(game.Await([] { return Guests("CustomVIPAction") == 1; }, 5));
  const auto vip = Find("NPCParent")->GetAllInChildren("CustomVIPAction").front();
  EXPECT_EQ(vip->object()->Get<ActionBase>()->GetInfos()->name, promised);
  EXPECT_TRUE(game.Await([] { return ShownMoney(Money::Diamonds) == 105; }, 5));

  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Bubble("Sponsor")); }, 200));
  TapScene(game, Find("NPCParent")->GetAllInChildren("CustomLuxuryAction").front()->object());
  const double cash = ShownMoney(Money::Cash);
  game.Sent();
  game.Tap("rightButton");
  EXPECT_TRUE(game.Await([] { return !Page::IsOpen(kOffer); }, 5));
  game.Step(3);
  // Only a lower bound, since other guests may pay in the meantime.
  EXPECT_GE(ShownMoney(Money::Cash), cash + 200);
  EXPECT_TRUE(game.Await([] { return !Vehicle(VehicleKind::Group::luxury); }, 60));
}

TEST(Vips, ComeOnlyAsOftenAsTheyAreLetInADay) {
  Game game;
  game.EnterMap();
  // At this count none may come for 400 seconds. Set back to 0, one comes within ten, so nothing
  // but the count held him back.
  Player().Today->getDancingGirlCount = 3;
  EXPECT_FALSE(game.Await([] { return static_cast<bool>(Vehicle(VehicleKind::Group::vip)); }, 400));
  Player().Today->getDancingGirlCount = 0;
  EXPECT_TRUE(game.Await([] { return static_cast<bool>(Vehicle(VehicleKind::Group::vip)); }, 10));
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Bubble("Vip")); }, 60));
  game.Step(1);
  game.Tap("Bubbles/Vip");
  game.Step(320);  // while the player thinks it over he stays
  game.Tap("rightButton");
  EXPECT_TRUE(game.Await([] { return Guests("CustomVIPAction") == 1; }, 5));

  // Nobody answers the next one.
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Bubble("Vip")); }, 600));
  // An offer that nobody opens ends by itself, in contrast to the one above that stayed open for
  // 320 seconds.
  EXPECT_TRUE(game.Await([] { return !Bubble("Vip"); }, 400));
  EXPECT_FALSE(Page::IsOpen(kOffer));
}

TEST(Crowds, GoWhenTheyAreAsked) {
  Game game;
  game.EnterMap();
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(Bubble("Crowd")); }, 300));
  game.Step(1);
  game.Tap("Bubbles/Crowd");
  game.Step(1);
  const int before = Parameters::CURRENT_LINGER_NUM;
  EXPECT_GT(before, 0);
  game.Tap("rightButton");
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen(kOffer));
  // Half is rounded down: of 9 who linger, at most 3 may be left.
  EXPECT_LT(Parameters::CURRENT_LINGER_NUM, before / 2);
}

// One visitor at a time, and a server that does as the test says.
class Offers : public testing::Test, private MsgListener {
 protected:
  Offers() : game({}, Game::Scripted) {
    game.EnterMap();
    support::NobodyComes();
    // The command first asks with 0 how much the sponsor gives and gets 400. With 1 it takes the
    // money and gets the new sum, 5400. A refusal must not change the sum.
    game.script().On("702b", [this](const auto& request) -> server::ScriptedServer::Lines {
      if (request.at(1) == "0") return {"a02b|$echo|400"};
      if (refuses) return {"a000|NO_SPONSOR_WAITS", "aaaa|$echo"};
      return {"a020|$echo|2|5400|0|0|0|20|0"};
    });
    On("Msg_BusinessmanLeave", [this](const Values&) { ++left; });
    On("Msg_Tips", [this](const Values&) { ++told; });
    game.Step(1);
    cash = ShownMoney(Money::Cash);
  }
  void SponsorComes() {
    // Brings a sponsor without traffic: a bare object takes the place of the guest.
    DelegeteManager::DispatchEvent("luxuryGambler", 0, engine::NewObject("sponsor"));
    game.Step(1);
    game.Tap("Bubbles/Sponsor");
    game.Step(1);
    // Drops what was sent so far, so the tests see only the commands that follow the opened offer.
    game.Sent();
  }
  bool Closed() {
    return game.Await([] { return !Page::IsOpen(kOffer); });
  }

  Game game;
  std::atomic<bool> refuses = false;
  double cash = 0;
  int left = 0;  // sponsors
  int told = 0;  // why something was refused
};

TEST_F(Offers, AreAnsweredOnce) {
  SponsorComes();
  EXPECT_EQ(game.Text("offer"), "+400");
  game.Tap("rightButton");
  ASSERT_TRUE(Closed());
  // Both the order and the number matter: the offer is answered first, then the money is taken,
  // and nothing else is sent.
  EXPECT_THAT(game.Sent(), ElementsAre("7052 0 0", "702b 1"));
  game.Step(3);
  EXPECT_EQ(ShownMoney(Money::Cash), cash + 400);
  EXPECT_EQ(left, 1);

  SponsorComes();
  game.Tap("closeBtn");
  ASSERT_TRUE(Closed());
  // A no isn't told to the server, but the sponsor leaves all the same.
  EXPECT_THAT(game.Sent(), ElementsAre());
  EXPECT_EQ(left, 2);

  SponsorComes();
  Page::Close(kOffer);  // by a lesson
  ASSERT_TRUE(Closed());
  // Closing the page from elsewhere counts as a no; otherwise the sponsor would stand there for
  // good.
  EXPECT_EQ(left, 3);

  refuses = true;
  UiDataManager::Instance().playerSaveData.eventFirstFree.fill(true);
  SponsorComes();
  game.Tap("rightButton");
  EXPECT_TRUE(game.Await([this] { return told == 1; }, 5));
  ASSERT_TRUE(Closed());
  game.Step(3);
  // No money after the refusal: the 400 are those of the first sponsor. He leaves in this case
  // too.
  EXPECT_EQ(ShownMoney(Money::Cash), cash + 400);
  EXPECT_EQ(left, 4);
}

TEST_F(Offers, ArePaidForOnce) {
  UiDataManager::Instance().playerSaveData.eventFirstFree.fill(false);
  game.script().On("7052", {"a010|$echo|0|zuan|80", "a052|$echo|0"});
  SponsorComes();
  const auto for_diamonds = [] { return Widgets(Find(kOffer)).Named("consumeButton")->Active(); };
  EXPECT_TRUE(for_diamonds());
  // A reference to the entry itself, so the lines below switch it while the page is open, and the
  // button has to follow within 0.1 s.
  bool& needs_no_films = Player().m_dicManagerData[ManagerType::adType];
  needs_no_films = true;
  game.Step(0.1f);
  EXPECT_FALSE(for_diamonds());
  needs_no_films = false;
  game.Step(0.1f);
  // Answers are held back, so all three clicks come before the first is settled.
  game.script().Pause();
  game.Tap("consumeButton");
  Widgets(Find(kOffer)).Named("consumeButton")->GetInChildren<engine::Button>()->Click();
  Widgets(Find(kOffer)).Named("closeBtn")->GetInChildren<engine::Button>()->Click();
  game.script().Resume();
  ASSERT_TRUE(Closed());
  // One payment and one reward: the second click and the closing found the offer already answered.
  EXPECT_THAT(game.Sent(), ElementsAre("7052 1 0", "702b 1"));
}

TEST_F(Offers, WaitForEachOtherAndGoWithTheirVisitor) {
  const Ref<Object> car = engine::NewObject("car"), other = engine::NewObject("car");
  // Two vips wait with bubbles of their own while the sponsor is dealt with.
  DelegeteManager::DispatchEvent("vip_car", car);
  DelegeteManager::DispatchEvent("vip_car", other);
  SponsorComes();
  Fire("Msg_FindToGetEvent", {true});  // another offer is open
  game.Tap("closeBtn");
  ASSERT_TRUE(Closed());
  game.Step(1);
  // The message must not have opened a second offer, so both cars still wait after the sponsor has
  // gone.
  EXPECT_EQ(Find("Bubbles")->ChildCount(), 2);
  // With its visitor the bubble goes too, and the one of the other car stays.
  Destroy(car);
  game.Step(1);
  EXPECT_EQ(Find("Bubbles")->ChildCount(), 1);
  // Only now is no other offer open, so the same message opens the one that is left, with 5 from
  // this answer.
  game.script().On("7090", {"a02f|$echo|1|5|0"});
  Fire("Msg_FindToGetEvent", {true});
  game.Step(1);
  EXPECT_TRUE(Page::IsOpen(kOffer));
  EXPECT_EQ(game.Text("offer"), "+5");
}

TEST_F(Offers, EndWithTheirMapWithoutLosingTheReward) {
  game.script().On("702d", {"a010|$echo|0|scene|3"});
  SponsorComes();
  // Holds the reward back until the player has accepted, so that it and the change of map arrive
  // close together.
  game.script().Pause();
  game.Tap("rightButton");
  game.script().Resume();
  game.script().Send(
      R"(a021|0|{"i":"3","g":700,"o":0,"mo":20,"p":0,"s":0,"sr":[],"gb":0,"t":0,"B":{},"tf":["31"],"A":{}})");
  ASSERT_TRUE(game.Await([] { return Player().m_mapId == "3" && Find("greenBackSumText"); }));
  game.Step(3);
  EXPECT_FALSE(Page::IsOpen(kOffer));
  // The 400 belong to map 2, where the sponsor was, although map 3 is on the screen by now. That
  // one shows the 700 it came with.
  EXPECT_EQ(Player().GetMapData("2")->CashNum, cash + 400);
  EXPECT_EQ(ShownMoney(Money::Cash), 700);
}

TEST_F(Offers, CrowdsStayAwayForAWhileAfterANo) {
  const auto crowd = [this] {
    // Set again at each call, because guests come and go. A quarter of the places is enough to
    // bring the crowd's bubble.
    Parameters::CURRENT_LINGER_NUM = Parameters::RECEPTION_NUM / 4;
    return game.Await([] { return static_cast<bool>(Bubble("Crowd")); }, 25);
  };
  ASSERT_TRUE(crowd());
  game.Step(1);
  game.Tap("Bubbles/Crowd");
  game.Step(1);
  game.Tap("closeBtn");
  // None within 25 seconds of the no, but one within the next 25, so the pause ends somewhere
  // between.
  EXPECT_FALSE(crowd());  // he has just said no
  ASSERT_TRUE(crowd());
  game.Step(1);
  // Without people lingering there is nothing left to ask, and the bubble must go without an
  // answer.
  Parameters::CURRENT_LINGER_NUM = 0;  // they went by themselves
  EXPECT_TRUE(game.Await([] { return !Bubble("Crowd"); }, 3));
}

}  // namespace

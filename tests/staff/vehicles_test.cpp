/*
 * Sends vehicles onto emptied maps and checks what they leave in the shared state: the lists of
 * both directors, the points in use and Parameters::STOP_CAR_NUM. A test calls Enter first, which
 * loads the map and starts the counting of stops, then Send to bring a vehicle in, then Await or
 * RealMap::Step, as the tests themselves have to let game time pass. A VIP is answered over the
 * message bus, and guests are sent home over the event bus.
 */
#include <gmock/gmock.h>

#include "engine/motion/animator.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/cs_extensions.h"
#include "guests/director/guest_director.h"
#include "guests/director/vehicle_director.h"
#include "guests/vehicles/car_base.h"
#include "guests/visits/custom_base.h"
#include "tests/world/real_map.h"
#include "tutorial/tutorial_manager.h"
#include "world/models/road_bar_action.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"

namespace {

// A packed map on which only those vehicles come that the test sends.
class Vehicles : public testing::Test {
 protected:
  void Enter(const std::string& map) {
    game_.Own(map, true);
    TutorialManager::IsTutorial = true;  // a lesson keeps everybody away
    ASSERT_TRUE(game_.Enter(map));
    TutorialManager::IsTutorial = false;
    manager_ = engine::Find("NPCManager");
    // Walks a copy, so that the loop stays valid even if DriveAway changes the director's map.
    for (const auto& [id, boat] : std::map(Present())) boat->DriveAway();
    ASSERT_TRUE(Await([&] { return Present().empty(); }));
    // The count outlives a test, as it is static. It is cleared, and the listeners are added, only
    // once the map is empty, so the vehicles that were just driven away don't count.
    stops_ = 0;
    DelegeteManager::AddEventListener("vip_car", &CountStop);
    DelegeteManager::AddEventListener("car", &CountStop);
  }
  template <class Test>
  static bool Await(Test test, float seconds = 90) {
    // Looks before it steps, so a test that already holds costs no time. What is left of the
    // seconds tells the outcome: a test that would hold only after the very last step still gives
    // false.
    for (; seconds > 0 && !test(); seconds -= 0.1f) RealMap::Step(0.1f, 0.05f);
    return seconds > 0;
  }

  Ref<CarBase> Send(CarType type) { return manager_->Get<VehicleDirector>()->DriveIn(type); }
  const std::map<int, Ref<CarBase>>& Present() const { return manager_->Get<VehicleDirector>()->Vehicles(); }
  const std::map<int, Ref<CustomBase>>& Guests() const { return manager_->Get<GuestDirector>()->Guests(); }
  long Passengers() const {  // not the vampires, who come by themselves
    return std::ranges::count_if(
        Guests(), [](const auto& guest) { return guest.second->GetCustomType() != CustomType::vampire; });
  }
  void SendGuestsHome() {
    // The copy keeps the loop valid if a listener takes a guest out of the director's map.
    for (const auto& [id, guest] : std::map(Guests())) DelegeteManager::DispatchEvent("custom", id);
  }
  static int PlacesTaken(const std::string& area) {
    int taken = 0;
    for (const Ref<Object>& place : PointManager::GetAllMovePointTran(area, NPCPointType::GuestPoint))
      taken += place->Get<PointRecord>()->useing ? 1 : 0;
    return taken;
  }

  // Static, since CountStop is handed over as a plain function and has no fixture to reach.
  inline static int stops_ = 0;  // vehicles that reached theirs

 private:
  static void CountStop(EventData& data) {
    // The type is read only when the first value is a number. Such an event with CarType::none
    // isn't counted; every other one under the two names is.
    const bool gone = data.value1.IsNumber() && data.value2.As<CarType>() == CarType::none;
    if (!gone) ++stops_;
  }

  RealMap game_;
  Ref<Object> manager_;
};

// The kinds are sent one after another on the same map, so a later one also meets whatever an
// earlier one left behind.
struct Traffic {
  const char* map;
  std::vector<CarType> kinds;
};
// GoogleTest finds this by the type of its argument and prints the map's name in place of the raw
// bytes.
void PrintTo(const Traffic& traffic, std::ostream* to) { *to << traffic.map; }
class EveryVehicle : public Vehicles, public testing::WithParamInterface<Traffic> {};

}  // namespace

TEST_P(EveryVehicle, BringsGuestsAndLeavesNothingBehind) {
  Enter(GetParam().map);
  for (CarType type : GetParam().kinds) {
    SCOPED_TRACE(CSExtensions::EnumToString(type));
    // The kind before has already counted a stop, and the wait below is for exactly 1.
    stops_ = 0;
    const Ref<CarBase> vehicle = Send(type);
    ASSERT_TRUE(vehicle);
    EXPECT_TRUE(Await([] { return stops_ == 1; })) << "it never came to its stop";
    if (vehicle->Kind().group == VehicleKind::Group::vip) {
      // 20 seconds without an answer must not bring the passenger out; only the message with 1
      // does.
      RealMap::Step(20, 0.1f);
      EXPECT_EQ(Passengers(), 0) << "the player decides";
      MsgDispatcher::GetInstance().Fire("Msg_GameRandomEvent", {CarType::vip_car, 1});
    }
    EXPECT_TRUE(Await([&] { return Passengers() > 0; }, 10));
    if (vehicle->Kind().group == VehicleKind::Group::vip) {
      // The same answer again must change nothing, so exactly one passenger is expected, not just
      // some.
      MsgDispatcher::GetInstance().Fire("Msg_GameRandomEvent", {CarType::vip_car, 1});
      RealMap::Step(2);
      EXPECT_EQ(Passengers(), 1) << "let in twice";
    }
    RealMap::Step(2);
    // One vehicle is on the map here, so the shared number is 1 for a kind that counts and 0 for
    // one that doesn't.
    EXPECT_EQ(Parameters::STOP_CAR_NUM, vehicle->Kind().counted ? 1 : 0);
    SendGuestsHome();
    EXPECT_TRUE(Await([&] { return Present().empty(); })) << "it never left";
    EXPECT_FALSE(vehicle->ActiveInScene());
    EXPECT_EQ(PlacesTaken(vehicle->Kind().stop), 0);
    EXPECT_EQ(Parameters::STOP_CAR_NUM, 0);
    SendGuestsHome();
    // Equal references mean the very same object: a vehicle that left is kept and sent again, and
    // must be in a state to drive.
    EXPECT_EQ(Send(type), vehicle) << "used again";
    vehicle->DriveAway();
    EXPECT_TRUE(Await([&] { return Present().empty(); }));
  }
}

// The last argument names a case by its map, so the one for map 101 ends in "/101".
INSTANTIATE_TEST_SUITE_P(
    Map, EveryVehicle,
    testing::Values(
        Traffic{"1", {CarType::normal_car, CarType::vip_car, CarType::luxury_car, CarType::bus_car}},
        Traffic{"2", {CarType::boat, CarType::vip_helicopter, CarType::luxury_helicopter, CarType::loose_pulley}},
        Traffic{"3", {CarType::normal_car, CarType::vip_car, CarType::luxury_car, CarType::bus_car}},
        Traffic{"4", {CarType::normal_car, CarType::vip_car, CarType::luxury_car, CarType::bus_car}},
        Traffic{"5", {CarType::small_spaceship, CarType::big_spaceship, CarType::ufo_02, CarType::ufo_01}},
        Traffic{"101",
                {CarType::normal_carriage, CarType::vip_carriage, CarType::luxury_cemetery, CarType::bus_carriage}}),
    [](const auto& traffic) { return std::string(traffic.param.map); });

// More cars than places, close behind each other.
TEST_F(Vehicles, StandInLineAtTheGate) {
  Enter("3");
  // The places come in the order of the vehicles' ids, as the director's map is sorted by them;
  // neighbours in the result are cars with neighbouring ids among those that wait.
  const auto waiting = [&] {
    std::vector<Vec3> places;
    for (const auto& [id, car] : Present())
      if (car->GetState() == ActionBase::State::queued) places.push_back(car->object()->Position());
    return places;
  };
  size_t longest = 0;
  // 200 frames of 0.05 seconds are 10 seconds. A car is sent in frames 0, 20, 40 and so on up to
  // 180, so ten cars come, one a second.
  for (int frame = 0; frame < 200; ++frame, RealMap::Step(0.05f, 0.05f)) {
    if (frame % 20 == 0) Send(CarType::normal_car);
    const std::vector<Vec3> line = waiting();
    longest = std::max(longest, line.size());
    // Starts at 1 to have a car before it, so a line of none or one checks nothing.
    for (size_t i = 1; i < line.size(); ++i) EXPECT_GT(glm::distance(line[i - 1], line[i]), 4) << "into each other";
  }
  EXPECT_GT(longest, 2U);
  EXPECT_TRUE(Await([&] { return waiting().empty(); }));
  // Those who have just left the line need time to reach their places before the three counts
  // below can agree.
  RealMap::Step(20, 0.05f);
  EXPECT_EQ(stops_, static_cast<int>(Present().size())) << "who stayed has a place";
  EXPECT_EQ(PlacesTaken("parking_area"), stops_);
  EXPECT_EQ(Parameters::STOP_CAR_NUM, stops_);
  // No frame runs between the message and the check, so the places must be given back while the
  // message is handled.
  MsgDispatcher::GetInstance().Fire("Msg_TutorialFinish");
  EXPECT_EQ(PlacesTaken("parking_area"), 0);
}

// The line is full, and moves up: nobody in it takes it for too long.
TEST_F(Vehicles, AreNotTurnedAwayAfterTheyHaveWaited) {
  Enter("3");
  std::set<int> waited;
  // As many cars as there are places, 12 frames or 0.6 seconds apart, which is close enough for a
  // line to form though each car can have a place.
  for (size_t left = PointManager::GetAllMovePointTran("parking_area", NPCPointType::GuestPoint).size(); left > 0;
       --left) {
    Send(CarType::normal_car);
    for (int frame = 0; frame < 12; ++frame, RealMap::Step(0.05f, 0.05f))
      for (const auto& [id, car] : Present())
        if (car->GetState() == ActionBase::State::queued) waited.insert(id);
  }
  EXPECT_GT(waited.size(), 2U);
  RealMap::Step(20, 0.05f);
  // contains comes first, as at throws for an id that has gone.
  for (int id : waited) EXPECT_TRUE(Present().contains(id) && !Present().at(id)->Leaving()) << id;
}

// Its own one is sent away: the next one, which may be the same, isn't its business.
TEST_F(Vehicles, LeaveTheirGuestToGoHomeOnFoot) {
  Enter("3");
  const Ref<CarBase> car = Send(CarType::normal_car);
  ASSERT_TRUE(Await([&] { return Passengers() > 0; }));
  const Ref<CustomBase> guest = Guests().begin()->second;
  car->DriveAway();
  ASSERT_TRUE(Await([&] { return Present().empty(); }));
  // The premise of the test: the guest's old car is on the map again, for a new drive. With
  // another object the last check would prove nothing.
  ASSERT_EQ(Send(CarType::normal_car), car);
  guest->Leave();
  // Read right after Leave, without a frame between: the way out is chosen at once.
  EXPECT_EQ(guest->GetEndPoint()->Get<PointRecord>()->regionName, "leave_area");
  EXPECT_TRUE(Await([&] { return !Guests().contains(guest->GetId()); }));
  EXPECT_FALSE(car->Leaving());
}

TEST_F(Vehicles, AVipWhomNobodyWantsLeaves) {
  Enter("3");
  Send(CarType::vip_car);
  ASSERT_TRUE(Await([] { return stops_ == 1; }));
  // With 0 the player declines, with 1 he lets the VIP in.
  MsgDispatcher::GetInstance().Fire("Msg_GameRandomEvent", {CarType::vip_car, 0});
  EXPECT_TRUE(Await([&] { return Present().empty(); }, 60));
  // This one gets no answer at all and has to give up by itself within 400 seconds.
  Send(CarType::vip_car);
  EXPECT_TRUE(Await([&] { return Present().empty(); }, 400)) << "nor for ever without an answer";
  EXPECT_EQ(Passengers(), 0);
  EXPECT_EQ(PlacesTaken("vipcar_area"), 0);
}

TEST_F(Vehicles, FindTheBarrierOpenWhereTheyDontStop) {
  Enter("1");
  const auto barrier = engine::Find("RoadBar")->Get<engine::Animator>();
  RealMap::Step(2);
  const Ref<CarBase> sponsor = Send(CarType::luxury_car);
  // Measured on the ground only, x and z, so the height of the barrier's pivot doesn't matter.
  const auto passes = [&] {
    const Vec3 way = sponsor->object()->Position() - barrier->object()->Position();
    return glm::length(Vec2(way.x, way.z)) < 4;
  };
  EXPECT_EQ(barrier->Integer("play"), RoadBarAction::down);
  // Await returns without another frame, so the bar is read at the moment the car comes within 4
  // of it.
  ASSERT_TRUE(Await(passes));
  EXPECT_EQ(barrier->Integer("play"), RoadBarAction::up);
}

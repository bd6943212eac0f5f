/*
 * Turns the lessons' messages into guests and tells the lessons when one has come. Three messages
 * are served: a guide at the place where the lesson was left, a passenger stepping out of a
 * vehicle, and a guest that asks for service. New guests are made by GuestDirector, so they also
 * stand in its list and leave through it.
 */
#include <algorithm>

#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/cs_extensions.h"
#include "guests/director/guest_director.h"
#include "guests/director/vehicle_director.h"
#include "guests/vehicles/car_base.h"
#include "guests/visits/custom_guide_action.h"
#include "player/save_point.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

using Area = DataAreaManager::RegionId;

// Lets in the guests that the lessons are about.
class LessonGuests : public DirectorPart {
 public:
  void OnCreate() override {
    On("Msg_TutorialFirstCustom", [this](const Values& args) {
      if (!args.at(1).ToText().empty()) SendGuide(args.at(0).As<CustomType>(), args.at(2).As<SavePoint>());
    });
    On("Msg_TutorialFirstCarCustom", [this](const Values&) { LetOut(); });
    On("Msg_TutorialShowServerIcon", [this](const Values&) { AskForService(); });
  }

 private:
  GuestDirector& Guests() const { return *Get<GuestDirector>(); }
  static void TellOfBirth(Ref<CustomBase> guest) {
    if (guest) Fire("Msg_TutorialFirstCustomBorn", {guest->object()});
  }

  // Where the lesson was left.
  void SendGuide(CustomType kind, SavePoint step) {
    struct Start {
      SavePoint step;
      const char *region, *point;
    };
    static constexpr Start kStarts[] = {{SavePoint::None, Area::other, "other10"},
                                        {SavePoint::EmployDealer, Area::black_jack, "black_jack50"},
                                        {SavePoint::FirstBuy, Area::black_jack, "black_jack50"},
                                        {SavePoint::EmployChef, Area::stairs, "stairs220"}};
    const auto* const start = std::ranges::find(kStarts, step, &Start::step);
    // A step that isn't in the table is logged and sends nobody, so a new place to resume from
    // needs a row above.
    if (start == std::end(kStarts)) return LogWarning("save point error:{}", CSExtensions::EnumToString(step));
    const Ref<CustomBase> guest =
        Guests().Entrance(kind, PointManager::GetMovePointByName(start->region, start->point));
    if (!guest) return;
    // Other kinds come without this part. The step is set before the birth is told, so whoever
    // hears of it finds the step in place.
    if (const Ref<CustomGuideAction> guide = guest->Get<CustomGuideAction>()) guide->SetSavePoint(step);
    TellOfBirth(guest);
  }

  // Of the vehicle that came last.
  void LetOut() {
    const auto& vehicles = Get<VehicleDirector>()->Vehicles();
    if (vehicles.empty()) return;
    const Ref<Object> stop = vehicles.rbegin()->second->GetEndPoint();
    TellOfBirth(Guests().Entrance(CustomType::normalGambler,
                                  PointManager::GetNearPointByPointType(stop, NPCPointType::GetOffPoint)));
  }

  void AskForService() {
    // Takes the lowest id that fits, since the map is ordered by id, and stops there: one message
    // makes one guest ask.
    for (const auto& [id, guest] : Guests().Guests())
      if (guest && guest->GetCustomType() != CustomType::companionGambler && guest->GetBeginRound())
        return guest->OnReceiveTriggerService();
    LogInfo("NPCManager-->OnReceiveShowServiceIcon not object");
  }
};
ENGINE_COMPONENT(LessonGuests);

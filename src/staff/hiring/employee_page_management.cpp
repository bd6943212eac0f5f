/*
 * Shows the figures that TeamOf() gives for an area or a kind and sends the request to hire or
 * dismiss. Refill() keeps them in team_, which the buttons read both for their state and for the
 * area to name in the request. A granted request changes no figures here; they are read anew when
 * a message such as "Msg_employSuccess" arrives.
 */
#include <fmt/format.h>

#include "facilities/money.h"
#include "frame/first_time.h"
#include "frame/lessons.h"
#include "frame/reports.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "staff/hiring/team.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/data_area_manager.h"

namespace {

// "12" and "4" give "12 +4", with the added part in the given colour.
std::string WithMore(const std::string& now, const std::string& more, const char* color) {
  return fmt::format("{} <color={}>+{}</color>", now, color, more);
}

}  // namespace

// Hires and dismisses the staff of an area, or of all areas of a kind, and tells before what that costs and brings.
// Given: the area or the kind.
class EmployeePageManagement final : public Page {
 public:
  void OnStart() override {
    // Reads team_ at the tap, so after a refill the request names the area that is next in turn.
    Click("employButton", [this] { Change("0", team_.hireAt); });
    Click("relieveButton", [this] { Change("1", team_.dismissAt); });
    // Needs an area with a free table, no request under way and cash for both of the pair.
    EnableWhile("employButton",
                [this] { return team_.hireAt && !Asking() && Purse::Cash() >= static_cast<float>(team_.price); });
    EnableWhile("relieveButton", [this] { return team_.dismissAt && !Asking(); });
    On("Msg_employSuccess", [this](const Values&) { Refill(); });
    On("Msg_unlockRegionSuccess", [this](const Values&) { Refill(); });
    On("Msg_upgradeSuccess", [this](const Values&) { Later(0, [this] { Refill(); }); });  // there may be a new table
    Refill();
  }

 private:
  static bool Asking() { return Awaiting(SocketMessage::Net_employ); }

  void Refill() {
    team_ = TeamOf(Given<std::string>(0));
    Picture("staffIco", team_.staffIcon);
    Text("employeeName", team_.staffName);
    Text("allSumText", fmt::format("{}/{}", team_.day + team_.night, 2 * team_.places));
    ShowShift("DayStaff", team_.day);
    ShowShift("NightStaff", team_.night);
    const std::string guests = std::to_string(team_.guests), wages = CashText(team_.wages, true);
    // What one more hire would bring is added just while there is an area to hire for.
    Text("receptionSumText", team_.hireAt ? WithMore(guests, std::to_string(team_.guestsMore), "#089F7F") : guests);
    Text("dailyWageText",
         (team_.hireAt ? WithMore(wages, CashText(team_.wagesMore, true), "#fc4716") : wages) + UIText("singleDay"));
    Text("employPriceText", Sum(team_.price));
    // The price covers two people, so half of it is the sum for one: a price of 1000 shows 500.
    Text("singleSalaryText", Sum(team_.price / 2) + UIText("everyone"));
    // The day shift stands for both, because people are hired in pairs, one for each shift.
    const bool full = team_.day >= team_.places;
    Show("employButton", !full);
    Show("fullIco", full);
    Show("tablesText", !full && !team_.hireAt);
  }

  // A figure for each place: in colour when somebody is hired, in grey while it waits, dark while it lacks a table.
  void ShowShift(const char* strip, int hired) {
    std::vector<int> places(team_.places);
    for (int i = 0; i < team_.places; ++i) places[i] = i;
    List(strip, "EmployeePlace", places, [&](const Widgets& place, int number) {
      place.Picture("ico", team_.staffIcon);
      place.Enable("ico", number < hired);
      // With 5 places, 3 tables and 2 hired, figures 0 and 1 are in colour, 2 is grey, 3 and 4
      // stay dark.
      place.Show("ico", number < std::max(hired, team_.limit));
    });
  }

  void Change(const char* what, int area) {
    // Area 0 means that TeamOf() found none for this change.
    if (!area || Asking()) return;
    const bool hire = *what == '0';
    Send({SocketMessage::Net_employ, what, std::to_string(area)}, this, [this, hire, area](bool granted) {
      if (granted) Changed(hire, area);
    });
  }

  // Runs after a granted request. A dismissal has no further effect here; a hire moves the lessons
  // on, and one at the chip counter also deals with the first-time steps.
  void Changed(bool hire, int area) const {
    if (!hire) return;
    Lessons::Tell("Msg_TutorialClickEmployBtn");
    if (DataAreaManager::GetAreaIdValueById(std::to_string(area)) != DataAreaManager::RegionId::chip_room) return;
    if (FirstTime("FirstCasherHire")) TrackEvent("ftue_end");
    UiDataManager::Instance().FirstTime(&PlayerSaveData::isFirstChipRoomHint);
  }

  Team team_;
};
ENGINE_COMPONENT(EmployeePageManagement);

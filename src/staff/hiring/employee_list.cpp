/*
 * Shows a row for each kind of area that has staff places, with at most one kind marked as open.
 * Taps, hires and newly unlocked regions rebuild the rows from TeamOf(). The open kind is kept by
 * name, not by position, so its panel can be put below the right row again.
 */
#include <fmt/format.h>

#include <algorithm>

#include "facilities/area.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "staff/hiring/team.h"
#include "ui/page.h"

// Who works in which kind of area of the map. A tap opens the kind's hiring panel below its row.
class EmployeeList final : public Page {
 public:
  void OnStart() override {
    On("Msg_employSuccess", [this](const Values&) { Refill(); });
    On("Msg_unlockRegionSuccess", [this](const Values&) { Refill(); });
    Refill();
  }

 private:
  struct Kind {
    std::string name, title;
    Team team;
  };

  void Refill() {
    std::vector<Kind> kinds;
    for (const AreaKind& kind : AreaKinds())
      if (Team team = TeamOf(kind.name); team.places > 0) kinds.push_back({kind.name, kind.Title(), std::move(team)});
    List("StaffRows", "employeeinformationitem", kinds, [this](const Widgets& row, const Kind& kind) {
      const Team& team = kind.team;
      row.Picture("ico", team.areaIcon);
      row.Text("titleText", kind.title);
      row.Text("staffText", team.staffName);
      // A place is filled twice, by day and by night: 3 places with 2 hired for each shift read
      // "4/6".
      row.Text("sumText", fmt::format("{}/{}", team.day + team.night, 2 * team.places));
      row.Text("receptionSumText", std::to_string(team.guests));
      row.Text("dailyWageText", CashText(team.wages, true) + UIText("singleDay"));
      row.Show("newIco", team.hireAt != 0);
      row.Show("selectBox", kind.name == open_);
      // `kinds` is gone by the time of a tap, so the callback keeps its own copy of the name.
      row.Click("", [this, name = kind.name, item = row.Named("")] { Open(name, item); });
    });
    if (!panel_) return;
    const auto open = std::ranges::find(kinds, open_, &Kind::name);
    // A row at index 2 puts the panel at sibling index 3, directly after it.
    panel_->SetSiblingIndex(static_cast<int>(open - kinds.begin()) + 1);  // there may be new rows before it
  }

  void Open(const std::string& kind, Ref<Object> row) {
    if (panel_) Destroy(panel_);
    // A second tap on the open kind clears the name, and Open() then ends without a new panel.
    open_ = open_ == kind ? "" : kind;
    Refill();
    if (open_.empty()) return;
    panel_ = Put("employeePageManagement", row->Parent(), {kind});
    panel_->SetSiblingIndex(row->SiblingIndex() + 1);
    Later(0, [row] { Widgets(row).BringUp(); });  // with the panel below it
  }

  std::string open_;  // kind whose panel is open
  Ref<Object> panel_;
};
ENGINE_COMPONENT(EmployeeList);

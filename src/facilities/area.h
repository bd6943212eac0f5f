#pragma once

#include <string>
#include <vector>

#include "rules/day_income.h"

// What pages say of one area of the current map: its rows in the tables, and how it stands now.
struct AreaEmployeeAttribute {
  std::string areaName;                           // "bar_1"
  std::string areaNameText, areaDescribe;         // in the player's language
  std::string areaIcon, areaBuildIco;             // pictures
  std::string areaFunctionIco, functionDescribe;  // what it brings, may be empty
  std::string staffName, staff_icon, staff_type;  // the last is a member of EmployeeType
  int id = 0;                                     // row of table "SceneArea"
  int areaType = 0, statisticsShowType = 0, listLevel = 0;
  int employPrice = 0, settlementPrice = 0, staffExpenseCd = 0;
  int haveDayShiftSum = 0, haveNightShiftSum = 0;     // staff
  int needDayShiftMaxSum = 0, needNightShiftSum = 0;  // places for staff
  bool staffCheck = false;                            // each built table needs its own
  int staffLimit = 0;                                 // of a shift that would have work now
  int customerNum = 0;                                // guests that one member of the staff serves
  int handleTime = 0;                                 // seconds
  int oxygen = 0;                                     // of the area and of what stands in it
  float buildPrice = 0;                               // after the player's cards
  int buildTotalTime = 0;                             // seconds, with what cards and manager save
  float curEarnings = 0;                              // of what stands in it, after the player's cards
  double buildtimeRemaining = 1;                      // seconds; 0 or less when it is finished
  bool isBuilding = false;                            // says more than its name: see Owned()

  bool Owned() const { return isBuilding; }  // finished or not
  bool BeingBuilt() const { return Owned() && buildtimeRemaining > 0; }
  bool Finished() const { return Owned() && buildtimeRemaining <= 0; }
  // Of one member of the staff.
  int DailyWage() const { return staffExpenseCd > 0 ? settlementPrice * (kGameDay / staffExpenseCd) : 0; }
  bool LacksStaff() const;  // worth a marker: nobody is there, or not all tables are staffed
};

AreaEmployeeAttribute AreaOf(const std::string& name);

// Areas of one kind ("bar_1", "bar_2"), which the lists show as one.
struct AreaKind {
  std::string name;                // "bar", or the area's own name when it is the only one
  std::vector<std::string> areas;  // in the order in which they are built
  int built = 0;                   // or being built
  std::string Next() const { return areas[built < static_cast<int>(areas.size()) ? built : areas.size() - 1]; }
  bool Complete() const { return built == static_cast<int>(areas.size()); }
  std::string Title() const;  // "VIP room" for "VIP room 1" and its like
};
std::vector<AreaKind> AreaKinds();  // as the lists show them: what can still be built first, by column "show_level"

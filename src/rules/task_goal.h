#pragma once

#include <algorithm>

#include "rules/table.h"

// How far a task of table "TaskData" is. The client shows it and the server pays by it: each counts all that is on the
// player's map.
class TaskGoal {
 public:
  enum Type { ReachLevel = 1, Build = 2 };  // column "type"

  // A task is about a facility, any of whose rows in "SceneAreaFacilityLevel" it names, or about a whole area: then
  // `facility` is an empty row.
  template <class Row>
  TaskGoal(const Row& task, const Row& facility)
      : type_(task.Int("type")),
        target_(task.Int(type_ == ReachLevel ? "targetLevel" : "targetNum")),
        wanted_(task.Int("associat_id")),
        family_(facility.Int("list_id")),
        any_of_family_(task.Int("built_type") == 1) {}

  void CountArea(int area, bool finished) {
    if (type_ == Build && family_ == 0 && area == wanted_ && finished) ++progress_;
  }

  // At its present level, in an area that may still be being built.
  template <class Row>
  void CountFacility(const Row& level, bool finished) {
    if (family_ == 0 || level.Int("list_id") != family_) return;
    if (type_ == ReachLevel) progress_ = std::max(progress_, level.Int("lv"));
    if (type_ == Build && finished && (any_of_family_ || rules::ToInt(level.Id()) >= wanted_)) ++progress_;
  }

  int Progress() const { return progress_; }
  int Target() const { return target_; }
  bool Reached() const { return (type_ == ReachLevel || type_ == Build) && progress_ >= target_; }

 private:
  int type_, target_;
  int wanted_, family_;
  bool any_of_family_;  // else only from the level on that the task names
  int progress_ = 0;
};

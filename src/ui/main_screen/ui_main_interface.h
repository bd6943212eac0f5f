#pragma once

#include <functional>
#include <string>

#include "ui/page.h"

// The main screen of a map: what the player has, how the resort does, and the buttons that open the pages.
class UiMainInterface : public Page {
 public:
  void SetRedDotActive(bool isActive, int type);          // 0 on the button of tasks, 1 on that of the resort
  void TaskHintBox(bool isActive, int hintType);          // a bubble over the tasks: 0 a new one, 1 one still open
  void SetAdButtonIcoIsGray(bool isGray);                 // true: the bus may be called; false: it is grey
  static std::string DayEarningsText(float val);          // "1,190/day", green or red
  static std::string AMTime(int hour, int minute);        // "07:05  PM"
  static std::string Share(int used, int all, bool low);  // "12/40"; orange when low

  void OnStart() override;

 private:
  void Listen();
  void ShowMoney();
  void ShowResort();
  void ShowBuff();       // double income after an ad: the time left, as 02:05 or from an hour on as 01:02
  void ShowPromotion();  // what the shop's offer adds at present, and how long
  void WireButtons();
  void Press(const std::string& name, std::function<void()> call);  // nothing while a panel is open
  void FoldFunctions();

  bool unfolded_ = false;
  bool task_hint_ = false, new_function_ = false;  // bubbles that are due
};

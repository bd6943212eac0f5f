/*
 * Fills a page about the current activity: its description, map picture, summed rewards and a
 * countdown. Texts and rewards are taken once on opening, while countdown and button ask for the
 * activity anew, so both follow when it passes from announced to open.
 */
#include <algorithm>

#include "events/activity.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/short_text.h"
#include "ui/maps/update_map_manager.h"
#include "ui/page.h"

namespace {

// All that can be won, a line for each kind.
std::vector<Award> Rewards(const Activity& activity) {
  std::vector<Award> all;
  for (const Milestone& milestone : activity.Milestones()) {
    const Award one = milestone.Reward();
    if (one.number < 1) continue;
    // Awards count as the same kind when their pictures match: 10 and 20 of one picture become one
    // line of 30.
    const auto same = std::ranges::find(all, one.picture, &Award::picture);
    if (same == all.end())
      all.push_back(one);
    else
      same->number += one.number;
  }
  return all;
}

}  // namespace

// Tells of the limited-time activity before it opens, and leads to its map while it is open.
class UILimitActivityEntrance final : public Page {
 public:
  void OnStart() override {
    const Activity activity = Activity::Now();
    Text("activityIntroduce", activity.row.Text(InLanguage("desc_")));
    Picture("scene", Row("Scene", activity.row.Text("open_scene")).Text("map_icon"));
    List("content", "UIGetItemGrid", Rewards(activity), [](const Widgets& cell, const Award& award) {
      cell.Picture("itemImg", award.picture);
      cell.Text("itemNumTxt", std::to_string(award.number));
    });
    LiveText("countdown", [] {
      const Activity now = Activity::Now();
      const int minutes = now.seconds / 60;
      // 1440 minutes make a day: 100,000 seconds are 1666 minutes, so 1 day, 3 hours and 46
      // minutes. Minutes show at least 1, on a full hour too.
      return FillIn(UIText(now.stage == Activity::Stage::Announced ? "ActivityOpensIn" : "ActivityClosesIn"),
                    {std::to_string(minutes / 1440), std::to_string(minutes / 60 % 24),
                     std::to_string(std::max(1, minutes % 60))});
    });
    Click("closeBtn", [this] { Close(); });
    Click("GotoActivitySceneBtn", [this, map = activity.row.Text("open_scene")] {
      Close();
      UpdateMapManager::Instance().ChangeScene(map);
    });
    EnableWhile("GotoActivitySceneBtn", [] { return Activity::Now().stage == Activity::Stage::Open; });
  }
};
ENGINE_COMPONENT(UILimitActivityEntrance);

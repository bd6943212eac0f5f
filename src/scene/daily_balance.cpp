#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_listener.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "ui/page.h"

using engine::Tween;

namespace {

constexpr int kIncome = 1;              // other kinds are expenses
constexpr std::size_t kMostLines = 40;  // more than a map has areas
constexpr float kGap = 10;
constexpr float kSlide = 0.3f, kStay = 2.5f, kFade = 0.5f;  // seconds

std::string LineText(const std::string& region, float amount, bool income) {
  const bool gold = region.empty() || region == "-1";  // of the roulette
  const std::string number = FormatNumber(gold ? "#,0" : "0,0.0#", std::abs(amount));
  if (gold) {
    return fmt::format("<color=#FDEB28>{} {}{}{}</color>", UIText("rouletteResults"), income ? "+" : "-", number,
                       UIText("goldText"));
  }
  const std::string area = Row("SceneArea", region).Text("area_id");
  return fmt::format("<color={}>{} {}{}</color>", income ? "#5EFF44" : "#FE5252",
                     LocalizationManager::Instance().GetExcelValue("Launguage", "name", area), income ? "+" : "-",
                     number);
}

}  // namespace

// What areas earn at fixed times and what their staff costs: lines one below the other, each gone after some seconds. A
// new one takes the first free place.
class DailyBalance final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_incomeOrPaySuccess", [this](const Values& args) {
      Add(args.at(0).ToText(), args.at(1).As<float>(), args.at(2).As<int>() == kIncome);
    });
  }

 private:
  void Add(const std::string& region, float amount, bool income) {
    if (amount == 0) return;  // staff that works for nothing
    const std::string& map = Row("SceneArea", region).Text("scene_id");
    if (!map.empty() && map != Player().m_mapId) return;  // it comes late
    const auto free = std::ranges::find_if(lines_, [](const Ref<Object>& shown) { return !shown; });
    if (free == lines_.end() && lines_.size() == kMostLines) return;
    const Ref<Object> line = Page::Put("everydayFinancialBalance", object());
    if (!line) return;
    Widgets(line).Text("", LineText(region, amount, income));
    // All areas pay at once: a sound for each would cut whatever else plays.
    if (std::exchange(sounded_[income], Time::Real()) != Time::Real())
      AudioMannager::Instance().PlaySound(income ? "cash_register_2" : "pay_salary_sound");

    const auto slot = static_cast<float>(free - lines_.begin());
    if (free == lines_.end())
      lines_.push_back(line);
    else
      *free = line;

    const float height = line->Get<engine::Rect>()->Size().y + kGap;
    Tween::MoveAnchored(line, {0, -height * slot}, kSlide);
    Tween::Fade(line->GetOrAdd<engine::FadeGroup>(), 0.3f, kFade).Delay(kSlide + kStay);
    Destroy(line, kSlide + kStay + kFade);
  }

  std::vector<Ref<Object>> lines_;  // by place; those that are gone are free
  double sounded_[2] = {-1, -1};    // real time of the last sound: expense, income
};
ENGINE_COMPONENT(DailyBalance);

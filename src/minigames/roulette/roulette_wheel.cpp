#include "minigames/roulette/roulette_wheel.h"

#include "engine/motion/animator.h"
#include "engine/ui.h"
#include "rules/roulette_table.h"
#include "ui/page.h"

ENGINE_COMPONENT(RouletteWheel);

namespace {

constexpr float kPocket = 360 / 38.f;  // degrees
constexpr float kFirstPocket = 8;
constexpr Vec2 kRest{-214, -107};  // where the ball lies in a pocket, before its holder is turned
constexpr float kNumbers = 301;    // radius of the ring with the numbers
constexpr float kStep = 0.1f;      // degrees in a fixed step

}  // namespace

float RouletteWheel::TurnOf(int number) {
  return kFirstPocket + kPocket * static_cast<float>(roulette::PocketOf(number));
}

void RouletteWheel::OnCreate() {
  face_ = Child("TurnTableFG");
  holder_ = face_->Find("Ball");
  const float rest = glm::degrees(std::atan2(kRest.y, kRest.x));
  for (const int number : roulette::kPockets) {
    const float angle = rest + TurnOf(number);
    const Ref<Object> text = Page::Put("roulettePocket", face_->Find("Numbers"));
    const float radians = glm::radians(angle);
    text->Get<engine::Rect>()->SetAnchoredPosition(kNumbers * Vec2(std::cos(radians), std::sin(radians)));
    text->SetLocalEuler({0, 0, angle - 90});  // its feet towards the middle
    text->Get<engine::Text>()->SetText(roulette::NumberText(number));
  }
}

void RouletteWheel::OnFixedStep() { face_->Turn({0, 0, kStep}); }

void RouletteWheel::Throw(int number) {
  holder_->SetLocalEuler({0, 0, TurnOf(number)});
  holder_->SetActive(false);  // the ball's roll begins anew with it
  holder_->SetActive(true);
}

/*
 * Turns tip messages into a plate of text that is made on first need and then used again. Show()
 * starts the rise and the fade-in, whose end leads to FadeOut(), which hides the plate until the
 * next tip. The animations ignore the game's time scale.
 */
#include "ui/text_tips.h"

#include "engine/assets/bundle.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"

ENGINE_COMPONENT(TextTips);

using engine::FadeGroup;
using engine::Tween;

namespace {

constexpr int kOrder = 200;  // above the pages
constexpr float kRise = 100, kFade = 0.5f, kStay = 1;

Ref<Object> MakePlate() {
  const auto original = engine::BuiltIn<Template>("Text_tips");
  const Ref<Object> parent = Find("Canvas");
  if (!original || !parent) return nullptr;
  const Ref<Object> plate = Instantiate(original->Root(), parent);
  const Ref<engine::Canvas> canvas = plate->GetOrAdd<engine::Canvas>();
  canvas->SetOverrideSorting(true);
  canvas->SetOrder(kOrder);
  return plate;
}

}  // namespace

void TextTips::OnStart() {
  engine::KeepAcrossScenes(object());
  On("Msg_Tips", [this](const Values& args) {
    if (!args.empty()) Show(args[0].ToText());
  });
}

void TextTips::Show(const std::string& tip) {
  if (tip.empty()) return;
  // This component outlives a scene but the plate doesn't, so it may have to be made anew.
  if (!plate_) plate_ = MakePlate();
  if (!plate_) return;
  const Ref<FadeGroup> fade = plate_->Get<FadeGroup>();
  // Stops the earlier fade, which would otherwise hide the new tip.
  engine::KillTweens(fade);
  plate_->GetInChildren<engine::Text>(true)->SetText(tip);
  plate_->SetActive(true);
  Tween::MoveLocalY(plate_, kRise, kFade).Unscaled();
  Tween::Fade(fade, 1, kFade).Unscaled().OnDone([this] { FadeOut(); });
}

void TextTips::FadeOut() {
  Tween::Fade(plate_->Get<FadeGroup>(), 0, kFade).Delay(kStay).Unscaled().OnDone([this] {
    // Takes back the rise, so that the next tip starts from below again.
    plate_->SetLocalPosition(plate_->LocalPosition() - Vec3(0, kRise, 0));
    plate_->SetActive(false);
  });
}

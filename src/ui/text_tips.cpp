#include "ui/text_tips.h"

#include "engine/assets/bundle.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"

ENGINE_COMPONENT(TextTips);

using engine::Text;
using engine::Tween;

namespace {

constexpr int kOrder = 200;  // above the pages
constexpr float kRise = 100, kFade = 0.5f, kStay = 1;

Ref<Object> MakeText() {
  const auto original = engine::BuiltIn<Template>("Text_tips");
  const Ref<Object> parent = Find("Canvas");
  if (!original || !parent) return nullptr;
  const Ref<Object> text = Instantiate(original->Root(), parent);
  const Ref<engine::Canvas> canvas = text->GetOrAdd<engine::Canvas>();
  canvas->SetOverrideSorting(true);
  canvas->SetOrder(kOrder);
  return text;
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
  if (!debug_text_) debug_text_ = MakeText();
  if (!debug_text_) return;
  const Ref<Text> text = debug_text_->Get<Text>();
  engine::KillTweens(text);
  text->SetText(tip);
  debug_text_->SetActive(true);
  Tween::MoveLocalY(debug_text_, kRise, kFade).Unscaled();
  Tween::Fade(text, 1, kFade).Unscaled().OnDone([this] { FadeOut(); });
}

void TextTips::FadeOut() {
  Tween::Fade(debug_text_->Get<Text>(), 0, kFade).Delay(kStay).Unscaled().OnDone([this] {
    debug_text_->SetLocalPosition(debug_text_->LocalPosition() - Vec3(0, kRise, 0));
    debug_text_->SetActive(false);
  });
}

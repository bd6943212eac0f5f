/*
 * Keeps one speech box in the overlay, slides it in and out and lets it say a line. Open and Close
 * turn to Slide when the box isn't yet as wanted, so calling either twice does nothing more. Say
 * waits out the slide, has Type reveal the text through RevealText, then waits for a tap.
 * Lessons::GuideSpeaks follows open_ and is taken back when the box is destroyed. All of it runs
 * on real time, so a changed game speed doesn't touch it.
 */
#include "tutorial/speech.h"

#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "engine/utf8.h"
#include "frame/lessons.h"
#include "ui/overlay.h"
#include "ui/portrait.h"

ENGINE_COMPONENT(Speech);

using engine::Tween;

namespace {

constexpr float kCharactersASecond = 50;
constexpr float kSlide = 0.5f;    // seconds
constexpr int kFirstMotion = 10;  // of those in animations/guide.xml
constexpr Vec2 kOut{0, -300};
constexpr std::string_view kEnd = "</color>";

}  // namespace

// A coloured stretch counts as one character: for "ab<color=red>cd</color>e" and 3 the visible
// part ends behind "</color>", and the "e" gets the transparent colour. A '<' with no closing tag
// after it counts like a letter.
std::string RevealText(const std::string& text, size_t characters) {
  size_t at = 0;
  for (; characters > 0 && at < text.size(); --characters) {
    const size_t end = text[at] == '<' ? text.find(kEnd, at) : text.npos;
    if (end == text.npos)
      engine::NextCharacter(text, at);
    else
      at = end + kEnd.size();
  }
  // Tags in the hidden rest go, since a colour of their own would make their words visible inside
  // the transparent one.
  std::string rest = text.substr(at);
  for (size_t tag = rest.find('<'); tag != rest.npos; tag = rest.find('<', tag)) {
    const size_t end = rest.find('>', tag);
    if (end == rest.npos) break;
    rest.erase(tag, end + 1 - tag);
  }
  // With nothing left to hide the text comes back unchanged, which is how Type knows that it is
  // done.
  return rest.empty() ? text : text.substr(0, at) + "<color=#00000000>" + rest + std::string(kEnd);
}

Ref<Speech> Speech::Open(float height) {
  const Ref<Speech> speech = InOverlay<Speech>();
  if (speech && !speech->open_) speech->Slide(true, height);
  return speech;
}

void Speech::Close() {
  if (const Ref<Speech> speech = InOverlay<Speech>(); speech && speech->open_) speech->Slide(false);
}

void Speech::OnCreate() {
  const Ref<Object> arrow = Child("Dialog/Image");
  Tween::MoveLocalY(arrow, arrow->LocalPosition().y + 10, 0.5f).Loops(-1, engine::Loop::YoYo).Unscaled();
  Child("Around")->GetOrAdd<engine::PointerEvents>()->OnClick([this](const engine::PointerEvent&) { tapped_ = true; });
}

void Speech::OnDestroy() { Lessons::GuideSpeaks = false; }

void Speech::Slide(bool in, float height) {
  open_ = Lessons::GuideSpeaks = in;
  arrives_ = Time::Real() + kSlide;
  object()->SetActive(true);
  const Ref<Object> panel = Child("Dialog");
  const Ref<engine::FadeGroup> fade = Get<engine::FadeGroup>();
  // A slide the other way may still be running and would pull at the same panel.
  engine::KillTweens(panel);
  engine::KillTweens(fade);
  Tween::MoveAnchored(panel, in ? Vec2(0, height) : kOut, kSlide).Unscaled();
  // Reads open_ at the end of the slide: in keeps the object active, out switches it off.
  Tween::Fade(fade, in ? 1 : 0, kSlide).Unscaled().OnDone([this] { object()->SetActive(open_); });
}

void Speech::Move(int how) {
  // Motion 1 becomes 11, while 0 and below show motion 0.
  ShowPortrait(Child("Dialog/Icon"), "KV1_nv_tunvlang_skin", how > 0 ? kFirstMotion + how : 0);
}

Task Speech::Say(std::string name, std::string text) {
  Child("Dialog/Image")->SetActive(false);
  Child("Dialog/Text")->Get<engine::Text>()->SetText("");
  while (Time::Real() < arrives_) co_await NextFrame();
  Child("Dialog/Text_name")->Get<engine::Text>()->SetText(name);
  co_await Type(std::move(text));
  Child("Dialog/Image")->SetActive(true);
  // Forgets taps made during the slide or the typing; the one that counts comes after the arrow
  // shows.
  tapped_ = false;
  co_await Until([this] { return tapped_; });
}

Task Speech::Type(std::string text) const {
  const Ref<engine::Text> words = Child("Dialog/Text")->Get<engine::Text>();
  const double start = Time::Real();
  for (size_t characters = 0; characters < text.size();) {  // of which there are no more than bytes
    // Counted from the time passed, not by frames: after half a second 25 characters are due,
    // however many frames there were.
    characters = static_cast<size_t>((Time::Real() - start) * kCharactersASecond);
    words->SetText(RevealText(text, characters));
    if (words->GetText() == text) break;
    co_await NextFrame();
  }
}

/*
 * Sizes open pages to the screen, slides them in and out, and answers which of them are open.
 * Opened enters a frame into one shared list, in order of opening, and the static queries read
 * that list. From then on OnFrame refits the panel and watches for presses outside it. Close marks
 * the frame first and destroys the page at once or after the slide, so a closing page is still
 * listed for a while.
 */
#include "ui/page_frame.h"

#include <algorithm>
#include <ranges>

#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/lessons.h"
#include "frame/sound/audio_mannager.h"

ENGINE_COMPONENT(PageFrame);

namespace {

constexpr float kSlideSeconds = 0.3f;
constexpr const char* kCross = "close";  // the sprite of every button that closes a page
constexpr float kLargest = 1.5f;         // times the size that a page is made in
constexpr float kRibbon = 75;            // units that hang out above a window …
constexpr float kBeside = 20;            // … and of its cross beside it
constexpr float kSheetShare = 0.82f;     // of the screen's height: the player's money stays in sight …
constexpr float kAreaShare = 0.62f;      // … and the area that the page is about

// Those in the scene, in the order in which they were opened.
std::vector<Ref<PageFrame>>& Open() {
  static std::vector<Ref<PageFrame>> frames;
  // Nobody has to sign off: frames whose page was destroyed drop out at the next look. A frame
  // that is sliding out is still alive and is therefore still counted.
  std::erase_if(frames, [](const Ref<PageFrame>& frame) { return !frame; });
  return frames;
}

bool IsCross(const Ref<engine::Button>& button) {
  const Ref<engine::Image> image = button->Get<engine::Image>();
  return image && image->Sprite() && image->Sprite()->Name() == kCross;
}

}  // namespace

void PageFrame::Fields(engine::Fields& f) {
  f("code", code);
  f("alone", alone);
  f("again", again);
  f("outside", outside);
  f("notice", notice);
  f("hides", hides);
  f("panel", panel);
  f("from", from);
  f("beyond", beyond);
  f("sound", sound);
}

void PageFrame::Opened(const std::string& name) {
  name_ = name;
  opened_ = Time::Real();
  Open().push_back(this);
  Fit();
  if (sound == "menu") AudioMannager::Instance().PlaySound("menu_open");
  // Without a panel or an offset the page simply stands in its place.
  if (!panel || from == Vec2(0)) return;
  const Ref<engine::Rect> rect = panel->Get<engine::Rect>();
  const Vec2 place = rect->AnchoredPosition();
  // The template's position is the goal. The panel is moved away from it by the offset and travels
  // back, so the offset must be added after the place was read.
  rect->SetAnchoredPosition(place + from);
  engine::Tween::MoveAnchored(panel, place, kSlideSeconds).Unscaled();
}

// Pages are made for upright screens. A wide one has room to spare, so that there a short page can be larger.
void PageFrame::Fit() {
  const Ref<engine::Rect> rect = panel ? panel->Get<engine::Rect>() : nullptr;
  // Only a panel that is anchored to a single point, halfway across its parent, is scaled. One
  // that stretches with its parent is left as it is.
  if (!rect || rect->AnchorMin() != rect->AnchorMax() || rect->AnchorMin().x != 0.5f) return;
  const Vec2 screen = engine::Canvas::SizeFor(engine::Canvas::kReference);
  // OnFrame calls this in each frame, so the work is done again only when the screen's size in
  // units has changed.
  if (screen == fitted_) return;
  fitted_ = screen;
  // Anchored to the lower edge it is a sheet, otherwise a window that needs its margin both above
  // and below.
  const bool sheet = rect->AnchorMin().y == 0;
  const float height = rect->Size().y;
  // On a screen 1000 units high, a sheet of 500 with nothing beyond it gets 820 / 500 = 1.64,
  // which the clamp below cuts to 1.5. A window of 700 gets 1000 / (700 + 150), about 1.18.
  const float room = sheet ? screen.y * (OfArea() ? kAreaShare : kSheetShare) / (height + beyond)
                           : screen.y / (height + 2 * std::max(kRibbon, beyond));
  const float scale = screen.x > engine::Canvas::kReference ? std::clamp(room, 1.0f, kLargest) : 1;
  // The width has the last word and may push the scale below 1: a panel 1200 wide on a screen of
  // 1000 gets 1000 / 1240, about 0.81.
  panel->SetLocalScale(Vec3(std::min(scale, screen.x / (rect->Size().x + 2 * kBeside))));
}

void PageFrame::Shorten(float units) {
  const Ref<engine::Rect> rect = panel->Get<engine::Rect>();
  // The template's height is remembered at the first call, so that calls don't add up: from 800,
  // Shorten(100) and then Shorten(50) leave 750.
  if (height_ == 0) height_ = rect->Size().y;
  rect->SetHeight(height_ - units);
  // The screen is still the same, so Fit would return early if the remembered size were not
  // cleared.
  fitted_ = {};
  Fit();
}

// A press on the dimmed background of a window closes it. Beside other pages a press hits the scene: see SceneTaps.
void PageFrame::OnFrame() {
  Fit();
  // Presses during the first 0.3 seconds are ignored, so the tap that opened the page can't close
  // it as well.
  if (!outside || !engine::Input::PointerDown() || Opening()) return;
  const auto hit = engine::Pointer::HitAll(engine::Input::PointerPosition());
  // The root itself must be the foremost hit. A press on the panel, or on something lying over
  // this page, has another object in front and does nothing here.
  if (!hit.empty() && hit.front() == object()) Close();
}

bool PageFrame::Opening() const { return Time::Real() < opened_ + kSlideSeconds; }

void PageFrame::Close() {
  // Further calls end here, so the message, the sound and the slide happen once however often a
  // cross is tapped.
  if (std::exchange(closing_, true)) return;
  if (Lessons::IsTutorial && code != 0) {
    Fire(OfArea() ? "Msg_TutorialCloseRegionUI" : "Msg_TutorialCloseBuildUI");
  }
  if (sound == "menu") AudioMannager::Instance().PlaySound("menu_close");
  if (panel && from != Vec2(0) && object()->ActiveInScene())
    StartTask(SlideOut());
  else
    Destroy(object());
}

Task PageFrame::SlideOut() {
  const auto fade = object()->GetOrAdd<engine::FadeGroup>();
  const Vec2 place = panel->Get<engine::Rect>()->AnchoredPosition();
  engine::Tween::MoveAnchored(panel, place + from, kSlideSeconds).Unscaled();
  engine::Tween::Fade(fade, 0, kSlideSeconds).Unscaled();
  // Waits as long as both tweens last, in real time like them, so a page also goes away while game
  // time is stopped.
  co_await RealSeconds(kSlideSeconds);
  Destroy(object());
}

Ref<PageFrame> PageFrame::Find(std::string_view name) {
  for (const Ref<PageFrame>& frame : Open())
    if (frame->Name() == name) return frame;
  return nullptr;
}

int PageFrame::Count(std::string_view name) {
  return static_cast<int>(
      std::ranges::count_if(Open(), [&](const Ref<PageFrame>& frame) { return frame->Name() == name; }));
}

bool PageFrame::Any() {
  return std::ranges::any_of(Open(), [](const Ref<PageFrame>& frame) { return !frame->notice; });
}

// Differs from OpenCode while a panel closes. With code 1 open below a closing code 3, this
// returns the frame with 1, while OpenCode still says 3.
Ref<PageFrame> PageFrame::Top() {
  for (const Ref<PageFrame>& frame : Open() | std::views::reverse)
    if (frame->code != 0 && !frame->Closing()) return frame;
  return nullptr;
}

int PageFrame::OpenCode() {
  for (const Ref<PageFrame>& frame : Open() | std::views::reverse)
    if (frame->code != 0) return frame->code;
  return 0;
}

bool PageFrame::Hides(std::string_view part) {
  return std::ranges::any_of(Open(),
                             [&](const Ref<PageFrame>& frame) { return std::ranges::count(frame->hides, part) > 0; });
}

Ref<Object> PageFrame::Cross() const {
  const std::vector<Ref<engine::Button>> buttons = object()->GetAllInChildren<engine::Button>();
  const auto cross = std::ranges::find_if(buttons, IsCross);
  return cross == buttons.end() ? nullptr : (*cross)->object();
}

void PageFrame::PressCross() {
  for (const Ref<engine::Button>& button : engine::FindAll<engine::Button>()) {
    if (!IsCross(button)) continue;
    const Ref<engine::Rect> rect = button->Get<engine::Rect>();
    const auto hit = engine::Pointer::HitAll(engine::Canvas::LocalToScreen(rect->Area().Center(), rect));
    // A cross under another page has something else in front and is passed over. The loop ends
    // with the first click, as that may destroy the objects it walks through.
    if (!hit.empty() && hit.front() == button->object()) return button->Click();
  }
}

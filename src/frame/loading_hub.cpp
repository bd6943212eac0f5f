/*
 * Draws a ring of eight dots copied from one image. OnEnable restarts the wait, OnFrame counts
 * first to the delay and then to the time limit, and TurnRing passes the brightness round. The
 * time is unscaled, so the ring turns even while the time scale is 0.
 */
#include "frame/loading_hub.h"

#include <cmath>
#include <numbers>

#include "engine/clock.h"
#include "engine/ui/image.h"
#include "engine/world.h"

using engine::Image;
using engine::Object;
using engine::Ref;

ENGINE_COMPONENT(LoadingHub);

namespace {

constexpr float kDelay = 0.8f;  // unscaled seconds without dots: quick answers cause no flicker
constexpr int kDots = 8;
constexpr float kRadius = 50;
constexpr int kDimmest = 3;  // tenths of full brightness

}  // namespace

void LoadingHub::OnCreate() {
  const Ref<Object> original = Child("Image");
  for (int k = 0; k < kDots; ++k) {
    const float angle = k * std::numbers::pi_v<float> / 4;  // clockwise from the top
    const Ref<Object> dot = engine::Instantiate(original, original->Parent());
    // Sine goes to x and cosine to y: k = 2 is a quarter turn and puts the dot at (50, 0).
    dot->SetLocalPosition({kRadius * std::sin(angle), kRadius * std::cos(angle), 0});
    dot->SetLocalEuler({0, 0, -45.0f * k});
    dot->SetActive(false);
    loading_images_.push_back(dot->Get<Image>());
    // Alpha runs from 1.0 down to 0.3 at the last dot, which matches kDimmest.
    loading_images_.back()->SetColor({1, 1, 1, 1 - 0.1f * k});
  }
  original->SetActive(false);
}

void LoadingHub::OnEnable() {
  show_time_cnt_ = show_delay_cnt_ = 0;
  ShowDots(false);
}

void LoadingHub::OnFrame() {
  const float delta = engine::Time::UnscaledDelta();
  if (!show_image_) {
    show_delay_cnt_ += delta;
    if (show_delay_cnt_ < kDelay) return;
    ShowDots(true);
  }
  show_time_cnt_ += delta;
  if (show_time_cnt_ >= ShowMaxTime) return object()->SetActive(false);
  rot_time_cnt_ += delta;
  if (rot_time_cnt_ < RotSpeed) return;
  rot_time_cnt_ = 0;
  TurnRing();
}

void LoadingHub::ShowDots(bool show) {
  show_image_ = show;
  for (Ref<Image> dot : loading_images_) dot->object()->SetActive(show);
}

void LoadingHub::TurnRing() {
  for (Ref<Image> dot : loading_images_) {
    // Rounding to whole tenths keeps float errors from adding up. 0.9 becomes 1.0, and 1.0 would
    // be 11 tenths and wraps to 0.3, so the brightest place moves one dot clockwise.
    const int tenths = static_cast<int>(std::lround(dot->Color().a * 10)) + 1;
    dot->SetAlpha((tenths > 10 ? kDimmest : tenths) / 10.0f);
  }
}

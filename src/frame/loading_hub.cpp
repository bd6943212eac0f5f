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
    dot->SetLocalPosition({kRadius * std::sin(angle), kRadius * std::cos(angle), 0});
    dot->SetLocalEuler({0, 0, -45.0f * k});
    dot->SetActive(false);
    _loadingImages.push_back(dot->Get<Image>());
    _loadingImages.back()->SetColor({1, 1, 1, 1 - 0.1f * k});
  }
  original->SetActive(false);
}

void LoadingHub::OnEnable() {
  m_showTimeCnt = m_showDelayCnt = 0;
  ShowDots(false);
}

void LoadingHub::OnFrame() {
  const float delta = engine::Time::UnscaledDelta();
  if (!m_showImage) {
    m_showDelayCnt += delta;
    if (m_showDelayCnt < kDelay) return;
    ShowDots(true);
  }
  m_showTimeCnt += delta;
  if (m_showTimeCnt >= ShowMaxTime) return object()->SetActive(false);
  m_rotTimeCnt += delta;
  if (m_rotTimeCnt < RotSpeed) return;
  m_rotTimeCnt = 0;
  TurnRing();
}

void LoadingHub::ShowDots(bool show) {
  m_showImage = show;
  for (Ref<Image> dot : _loadingImages) dot->object()->SetActive(show);
}

void LoadingHub::TurnRing() {
  for (Ref<Image> dot : _loadingImages) {
    const int tenths = static_cast<int>(std::lround(dot->Color().a * 10)) + 1;
    dot->SetAlpha((tenths > 10 ? kDimmest : tenths) / 10.0f);
  }
}

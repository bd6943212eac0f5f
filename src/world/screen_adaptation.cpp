/*
 * Sets the canvas reference anew in each frame, so a resized window takes effect at once.
 */
#include "world/screen_adaptation.h"

#include "engine/ui/canvas.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(ScreenAdaptation);

void ScreenAdaptation::OnCreate() { OnFrame(); }

void ScreenAdaptation::OnFrame() {
  Get<engine::Canvas>()->SetReference(SceneHelper::IsPad() ? 1440 : engine::Canvas::kReference);
}

#include "world/screen_adaptation.h"

#include "engine/ui/canvas.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(ScreenAdaptation);

void ScreenAdaptation::OnCreate() {
  if (SceneHelper::IsPad()) Get<engine::Canvas>()->SetReference(1440);
}

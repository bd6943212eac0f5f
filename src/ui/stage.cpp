/*
 * Shows a separate 3D scene on a widget by letting the scene's camera draw into a texture. In()
 * makes the scene and ties it to the widget, Put() and Named() work on its objects, and OnFrame()
 * fits the texture to the widget's size. Under() goes the other way, from a screen point to a ray
 * into the scene.
 */
#include "ui/stage.h"

#include <algorithm>

#include "engine/ui.h"
#include "frame/copy.h"

ENGINE_COMPONENT(Stage);

using engine::RawImage;
namespace {

constexpr Vec3 kBelowTheMap{0, -300, 0};  // where its bodies meet nothing
constexpr float kFine = 2;                // pixels drawn for one that is shown, so that edges are smooth
constexpr float kLargest = 2048;

}  // namespace

Ref<Stage> Stage::In(Ref<Object> widget, const std::string& scene) {
  if (!widget) return nullptr;
  const Ref<Object> made = Copy(scene);
  if (!made) return nullptr;
  made->SetName(scene);
  made->SetLayer("Stage");
  made->SetPosition(kBelowTheMap);
  const auto stage = widget->GetOrAdd<Stage>();
  // A widget keeps a single Stage, so a second call first removes the scene it held.
  Destroy(stage->scene_);
  stage->scene_ = made;
  stage->camera_ = made->GetInChildren<engine::Camera>();
  if (!widget->Get<RawImage>()) widget->Add<RawImage>()->SetTakesTaps(false);
  // Gives the widget its texture at once instead of a frame later.
  stage->OnFrame();
  return stage;
}

Ref<Object> Stage::Named(std::string_view name) const {
  for (const Ref<Object>& part : scene_->Descendants())
    if (part->Name() == name) return part;
  LogWarning("the stage {} has no '{}'", scene_->Name(), name);
  return nullptr;
}

Ref<Object> Stage::Put(const std::string& name, std::string_view parent, Vec3 at) const {
  const Ref<Object> made = Copy(name, parent.empty() ? scene_ : Named(parent));
  if (!made) return nullptr;
  made->SetName(name);
  made->SetLocalPosition(at);
  return made;
}

engine::Ray Stage::Under(Vec2 screen) const {
  const Ref<engine::Rect> rect = Get<engine::Rect>();
  const engine::Area area = rect->Area();
  // The point becomes a share of the widget's area, then a pixel of the texture: the middle is 0.5
  // of each side, whatever the resolution.
  const Vec2 share = (engine::Canvas::ScreenToLocal(screen, rect) - area.min) / area.Size();
  return camera_->ScreenRay(share * Vec2(camera_->PixelWidth(), camera_->PixelHeight()));
}

// The camera draws as many pixels as the widget covers.
void Stage::OnFrame() {
  const Ref<engine::Canvas> canvas = object()->GetInParents<engine::Canvas>();
  if (!camera_ || !canvas) return;
  const Vec2 wanted = Get<engine::Rect>()->Size() * canvas->Scale() * kFine;
  // Both sides shrink by the same factor, so the proportions stay: 3000 by 1200 becomes 2048 by
  // 819. At least one pixel remains for a widget without a size.
  const Vec2 size = glm::max(glm::round(wanted * std::min(1.f, kLargest / std::max(wanted.x, wanted.y))), Vec2(1));
  const auto target = camera_->Target();
  // A new texture is made only when the size has changed.
  if (target && Vec2(target->Width(), target->Height()) == size) return;
  camera_->SetTarget(std::make_shared<engine::RenderTexture>(static_cast<int>(size.x), static_cast<int>(size.y)));
  Get<RawImage>()->SetTexture(camera_->Target());
}

// The scene isn't a child of the widget, so it has to be removed here.
void Stage::OnDestroy() { Destroy(scene_); }

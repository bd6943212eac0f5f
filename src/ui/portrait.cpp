/*
 * Shows one character at a time on a widget, through a small stage with its own camera. The first
 * call makes the stage; a new character replaces the old figure and is framed by its bounds, while
 * the same character keeps figure and framing and only gets another motion.
 */
#include "ui/portrait.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/mesh_renderer.h"
#include "engine/motion/animator.h"
#include "engine/ui.h"
#include "frame/define.h"
#include "ui/stage.h"

namespace {

constexpr float kPerson = 1.5f;     // metres to the top of the head
constexpr float kRoom = 0.16f;      // share of the picture around the figure
constexpr float kTurned = 18;       // degrees, so that it doesn't stare
constexpr float kPersonsWidth = 1;  // metres, with arms that move

// Bounds relative to the figure's position. They start at the size of a person, so that small or
// missing meshes still leave something to frame.
engine::Bounds Around(const Ref<Object>& figure) {
  engine::Bounds around{{-kPersonsWidth / 2, 0, 0}, {kPersonsWidth / 2, kPerson, 0}};
  const Vec3 at = figure->Position();
  for (const auto& part : figure->GetAllInChildren<engine::MeshRenderer>()) {
    const engine::Bounds bounds = part->WorldBounds();
    around.Add({bounds.min - at, bounds.max - at});
  }
  return around;
}

// Puts the whole figure into the picture; of a person in a low one only the upper half.
void Frame(const Ref<Stage>& stage, const Ref<Object>& figure) {
  const Vec2 size = stage->Get<engine::Rect>()->Size();
  const engine::Bounds around = Around(figure);
  float low = around.min.y, wide = around.Size().x;
  const bool person = wide < around.Size().y;
  if (person && size.x > 0.85f * size.y) low = std::lerp(low, around.max.y, 0.45f);
  const float aspect = size.x / std::max(size.y, 1.f);
  // The height must also make room for the width. In a square widget a figure 1.5 high and 1 wide
  // is cut at 0.675; the width of 1 exceeds the remaining 0.825, so 1.16 is shown.
  const float height = std::max(around.max.y - low, wide / aspect) * (1 + kRoom);
  const Ref<Object> eye = stage->Named("Eye");
  // Half the height over the tangent of half the viewing angle gives the distance at which that
  // height fills the picture.
  const float far = height / 2 / std::tan(glm::radians(eye->Get<engine::Camera>()->FieldOfView()) / 2);
  const Vec3 middle(0, (low + around.max.y) / 2, 0);
  eye->SetLocalPosition(middle + Vec3(0, 0.12f, 1) * far);
  eye->LookAt(stage->Scene()->ToWorld(middle));
}

}  // namespace

void ShowPortrait(Ref<Object> widget, const std::string& character, int motion) {
  if (!widget) return;
  Ref<Stage> stage = widget->Get<Stage>();
  if (!stage) stage = Stage::In(widget, "PortraitStage");
  if (!stage) return;
  const Ref<Object> place = stage->Named("Figure");
  // Put() names the copy after its template, so this finds the character that is already there.
  Ref<Object> figure = place->Find(character);
  if (!figure) {
    place->DestroyChildren();
    figure = stage->Put(character, "Figure");
    if (!figure) return;
    figure->SetLocalEuler({0, kTurned, 0});
    Frame(stage, figure);
  }
  const auto animator = figure->GetInChildren<engine::Animator>();
  if (!animator) return;
  // Keeps the figure moving while game time is slowed or stopped.
  animator->SetUnscaled(true);
  animator->SetInteger("play", motion ? motion : Define::AnimatKey::toStation);
}

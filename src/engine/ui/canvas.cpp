/*
 * Converts between the units of a canvas and the pixels of the screen. The outermost canvas alone
 * decides size and scale, so those inside ask it through Outermost(). Enabled canvases stand in
 * one list, which FollowScreen() goes through when the screen's size has changed.
 */
#include "engine/ui/canvas.h"

#include "engine/drawing/rendering.h"

namespace engine {

ENGINE_COMPONENT(Canvas);

namespace {

std::vector<Canvas*> live;
Vec2 followed{0};  // the screen's size at the last look

// Begins with the object itself; whoever wants the canvas further out passes the parent.
const Canvas* CanvasAround(Ref<Object> object) {
  for (Object* at = object.Get(); at; at = at->Parent().Get())
    if (const Rect* rect = Rect::Of(at); rect && rect->On().canvas) return rect->On().canvas;
  return nullptr;
}

Vec2 ScreenPixels() { return {Screen::Width(), Screen::Height()}; }

}  // namespace

void Canvas::Fields(engine::Fields& f) {
  f("order", order_);
  f("overrideSorting", override_sorting_);
  f("takesTaps", takes_taps_);
  f("reference", reference_);
}

void Canvas::OnCreate() {
  RectPart::OnCreate();
  OwnRect()->SizeChanged();
}

void Canvas::OnEnable() { live.push_back(this); }
void Canvas::OnDisable() { std::erase(live, this); }

const std::vector<Canvas*>& Canvas::Live() { return live; }

Vec2 Canvas::SizeFor(float reference) {
  const Vec2 screen = ScreenPixels();
  // Wide enough that the height is at least kLowest. With a reference of 1080, a screen of 1080 by
  // 2400 gives 1080 by 2400 units, and one of 1920 by 1080 gives about 3413 by 1920.
  const float width = std::max(reference, kLowest * screen.x / screen.y);
  return {width, width * screen.y / screen.x};
}

void Canvas::SetReference(float width) {
  if (reference_ == width) return;
  reference_ = width;
  if (Rect* rect = OwnRect()) rect->SizeChanged();
}

const Canvas& Canvas::Outermost() const {
  const Canvas* outermost = this;
  while (const Canvas* around = CanvasAround(outermost->object()->Parent())) outermost = around;
  return *outermost;
}

// Holds for both axes, since SizeFor() keeps the screen's shape.
float Canvas::Scale() const { return Screen::Width() / Size().x; }

Placing Canvas::PlacingOnScreen() const {
  const Vec2 origin(object()->Position());
  const float scale = Scale();
  // Puts the canvas's own position in the middle of the screen, wherever it lies in the world.
  return {ScreenPixels() * 0.5f - origin * scale, {scale, 0}, {0, scale}};
}

namespace {

Placing PlacingAround(const Rect& rect) {
  const Canvas* canvas = CanvasAround(rect.object());
  if (canvas) return canvas->Outermost().PlacingOnScreen();
  // Outside any canvas, units count as in one of the default reference around the world's origin.
  const float scale = Screen::Width() / Canvas::SizeFor(Canvas::kReference).x;
  return {ScreenPixels() * 0.5f, {scale, 0}, {0, scale}};
}

}  // namespace

Vec2 Canvas::ScreenToLocal(Vec2 screen, Ref<Rect> rect) {
  const Vec2 point = PlacingAround(*rect).In(screen);
  // With the rectangle's own depth, so that the point lies in its plane.
  return Vec2(rect->object()->ToLocal({point, rect->object()->Position().z}));
}

Vec2 Canvas::LocalToScreen(Vec2 local, Ref<Rect> rect) {
  return PlacingAround(*rect).Out(Vec2(rect->object()->ToWorld({local, 0})));
}

void Canvas::FollowScreen() {
  if (followed == ScreenPixels()) return;
  followed = ScreenPixels();
  // Goes through a copy, since code that answers to the new size may enable or disable canvases.
  for (const Canvas* canvas : std::vector<Canvas*>(live))
    if (&canvas->Outermost() == canvas) canvas->OwnRect()->SizeChanged();
}

}  // namespace engine

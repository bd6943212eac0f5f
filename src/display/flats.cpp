/*
 * Turns the live sprites, texts and particle effects of the scene into coloured quads for one
 * view. Gather collects what the view shows, sorts it by falling depth and hands each item to the
 * Add for its kind. That Add asks the shared stock for a picture or letter at a resolution that
 * fits its size on the screen. The quads wait in `quads_` for Draw, so Gather has to come first.
 */
#include "display/flats.h"

#include <algorithm>
#include <cmath>

#include "engine/utf8.h"

namespace display {

using engine::Object;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kPixelsPerMetre = 100;  // of a drawing that stands in the scene
constexpr float kLetter = 1 / 1.2f;     // share of a line's height
constexpr float kWide = 3;              // metres that are surely seen around its place

// The sideways axis of something flat, as the viewer has it: nothing is mirrored from behind.
Vec3 RightOf(const Object& object, const View& view) {
  const Vec3 right = object.Rotation() * Vec3(object.Scale().x, 0, 0);
  // A negative x scale is undone here too, since only the direction relative to the viewer's right
  // counts.
  return glm::dot(right, view.right) < 0 ? -right : right;
}

}  // namespace

template <class T>
void Flats::Collect(const View& view, const T* Item::*kind) {
  for (const T* one : T::Live()) {
    const Object& object = *one->object();
    if (!view.Shows(object) || !view.Sees(object.Position(), kWide)) continue;
    // The new item starts with null pointers, and `kind` fills exactly one of them, by which
    // Gather later picks the Add.
    Item& item = items_.emplace_back();
    item.depth = view.Depth(object.Position());
    item.*kind = one;
  }
}

void Flats::Gather(const View& view) {
  items_.clear();
  Collect(view, &Item::sprite);
  Collect(view, &Item::text);
  Collect(view, &Item::effect);
  // Nearer things have to be painted over farther ones; the order of equal depths is left open.
  std::sort(items_.begin(), items_.end(), [](const Item& a, const Item& b) { return a.depth > b.depth; });
  for (const Item& item : items_) {
    if (item.sprite) Add(*item.sprite, view);
    if (item.text) Add(*item.text, view);
    if (item.effect) Add(*item.effect, view);
  }
}

void Flats::Add(const engine::SpriteRenderer& sprite, const View& view) {
  const engine::Asset<engine::Sprite> picture = sprite.GetSprite();
  if (!picture) return;
  const Object& object = *sprite.object();
  // A picture 200 pixels wide spans 2 metres at scale 1.
  const Vec3 right = RightOf(object, view) * (static_cast<float>(picture->Width()) / kPixelsPerMetre);
  const Vec3 up = object.Up() * (object.Scale().y * static_cast<float>(picture->Height()) / kPixelsPerMetre);
  const float pixels = glm::length(right) * view.PixelsPerMetre(view.Depth(object.Position()));
  // The scale asked for is screen pixels per picture pixel: 64 on the screen for a width of 128
  // ask for 0.5.
  const Spot& spot = stock_.pictures.Find(picture, StepFor(pixels / static_cast<float>(picture->Width()), 1));
  quads_.Add(spot, object.Position() - (right + up) * 0.5f, right, up, sprite.GetColor());
}

// One line, its middle at the object's place.
void Flats::Add(const engine::TextMesh& text, const View& view) {
  const Object& object = *text.object();
  const std::string& words = text.Text();
  const float height = text.Size() * kLetter;
  const float pixels = height * std::abs(object.Scale().y) * view.PixelsPerMetre(view.Depth(object.Position()));
  // Letters are made at a whole size from 8 to 256 pixels. `right` and `up` below are the metres
  // of one such pixel, so the text keeps its height whatever size is chosen.
  const int size = std::clamp(static_cast<int>(std::lround(StepFor(pixels, 32))), 8, 256);
  const Vec3 right = RightOf(object, view) * (height / static_cast<float>(size));
  const Vec3 up = object.Up() * (object.Scale().y * height / static_cast<float>(size));
  // The letters are gone through twice: the sum of their advances must be known before the pen can
  // start half a line to the left.
  float width = 0;
  for (size_t at = 0; at < words.size();)
    width += stock_.letters.Find(engine::NextCharacter(words, at), size, true).advance;
  // The pen runs along the baseline, which lies 0.37 of the letter size below the object's place:
  // 37 pixels at size 100.
  Vec3 pen = object.Position() - right * (width / 2) - up * (0.37f * static_cast<float>(size));
  for (size_t at = 0; at < words.size();) {
    const Letter& letter = stock_.letters.Find(engine::NextCharacter(words, at), size, true);
    const Vec2 span = letter.high - letter.low;
    quads_.Add(letter.spot, pen + right * letter.low.x + up * letter.low.y, right * span.x, up * span.y,
               text.GetColor());
    pen += right * letter.advance;
  }
}

void Flats::Add(const engine::ParticleSystem& effect, const View& view) {
  const engine::Asset<engine::Sprite>& sprite = effect.GetLook().sprite;
  for (const Particle& particle : stock_.particles.Find(effect)) {
    if (particle.size <= 0) continue;
    const float pixels = particle.size * view.PixelsPerMetre(view.Depth(particle.at));
    const Spot& spot = sprite ? stock_.pictures.Find(sprite, StepFor(pixels / static_cast<float>(sprite->Width()), 1))
                              : stock_.atlas.Dot();
    const float cos = std::cos(particle.turn) * particle.size, sin = std::sin(particle.turn) * particle.size;
    // The sides are the view's own axes turned by `turn`, so a particle faces the viewer however
    // its object is rotated.
    const Vec3 right = view.right * cos + view.up * sin, up = view.up * cos - view.right * sin;
    const Vec3 nearer = particle.at - view.forward * particle.size;  // the ground must not cut it
    quads_.Add(spot, nearer - (right + up) * 0.5f, right, up, particle.color);
  }
}

}  // namespace display

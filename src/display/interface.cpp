/*
 * Turns the engine's list of widgets into quads in screen pixels and draws them without a depth
 * test. For each widget, Gather sets the shared state through Begin, then calls the Add for its
 * kind, which splits it into parts. AddPart cuts a part in the widget's own units when only a
 * share of it is shown; AddPiece moves it to the screen and cuts it by clip area and hole.
 * Particles are placed on the screen directly. All these steps read the state of the current
 * widget, so no Add may run before Begin.
 */
#include "display/interface.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/rendering.h"
#include "engine/utf8.h"

namespace display {

using engine::Area;
using engine::Color;
using engine::Vec2;
using engine::Vec3;

namespace {

// Eight ways of length 1 or nearly so, which gives the rim an even width all round.
constexpr Vec2 kAround[] = {{1, 0},  {0.7f, 0.7f},   {0, 1},  {-0.7f, 0.7f},
                            {-1, 0}, {-0.7f, -0.7f}, {0, -1}, {0.7f, -0.7f}};

// The rectangle of a picture whose ends stay round while it shows a part of itself.
Area Shrunk(Area area, const engine::Image& image) {
  // For an area from 0 to 200 and an amount of 0.25, Left gives 0 to 50 and Right 150 to 200. A
  // clockwise fill cannot be told by a rectangle and leaves the area whole.
  const Vec2 size = area.Size() * image.FillAmount();
  switch (image.FillFrom()) {
    case engine::FillFrom::Left:
      area.max.x = area.min.x + size.x;
      break;
    case engine::FillFrom::Right:
      area.min.x = area.max.x - size.x;
      break;
    case engine::FillFrom::Bottom:
      area.max.y = area.min.y + size.y;
      break;
    case engine::FillFrom::Top:
      area.min.y = area.max.y - size.y;
      break;
    case engine::FillFrom::Clock:
      break;
  }
  return area;
}

uint32_t LookOf(const engine::Asset<engine::Material>& material) {
  if (!material) return kPlain;
  if (material->Shader() == "UI/Gray") return kGrey;
  return material->Shader() == "PJ Particles/PJAdditive" ? kShines : kPlain;
}

}  // namespace

void Interface::Gather() {
  for (const engine::DrawItem& item : engine::DrawList()) {
    if (!item.draws) continue;
    Begin(item);
    // A widget scaled to nothing shows nothing, and its `unit_` of 0 would be a divisor in the
    // text code.
    if (unit_ <= 0) continue;
    if (item.particles) {
      Add(*item.particles);
    } else if (const auto* text = dynamic_cast<const engine::Text*>(item.graphic)) {
      Add(text->Layout());
    } else if (const auto* image = dynamic_cast<const engine::Image*>(item.graphic)) {
      // The rim is added first, so that the picture covers its middle.
      if (item.outline) AddRim(*image, *item.outline);
      Add(*image, image->Color());
    } else if (const auto* raw = dynamic_cast<const engine::RawImage*>(item.graphic)) {
      Add(*raw);
    }
  }
}

int Interface::Draw() {
  glDisable(GL_DEPTH_TEST);
  glEnable(GL_BLEND);
  // The source factor GL_ONE means that colours arrive already multiplied by their alpha.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  return quads_.Draw(glm::ortho(0.f, static_cast<float>(engine::Screen::Width()), 0.f,
                                static_cast<float>(engine::Screen::Height()), -1.f, 1.f));
}

void Interface::Begin(const engine::DrawItem& item) {
  item_ = &item;
  unit_ = glm::length(item.place.right);
  const float scale = std::abs(item.object->Scale().x);
  // `unit_` contains the object's scale, and dividing by it gives the size at rest: 3 pixels at a
  // scale of 1.5 make 2. Both numbers go to StepFor wherever a resolution is chosen.
  rest_ = scale > 0 ? unit_ / scale : 0;
  look_ = item.graphic ? LookOf(item.graphic->Material()) : kPlain;
  fill_ = nullptr;
}

Color Interface::Tinted(Color color) const {
  const Color& tint = item_->tint;
  return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}

// Its shape in the rim's colour, moved a little to every side.
void Interface::AddRim(const engine::Image& image, const engine::Outline& outline) {
  // The rim runs through the same Add as the picture, so slicing and partial filling hold for it
  // too. The old look is put back because the picture itself follows.
  const uint32_t look = std::exchange(look_, kShape);
  for (Vec2 way : kAround) {
    shift_ = way * outline.Width() * unit_;
    Add(image, outline.Color());
  }
  shift_ = Vec2(0);
  look_ = look;
}

void Interface::Add(const engine::Image& image, Color color) {
  Area area = item_->area;
  const engine::Sprite* sprite = image.Sprite().Get();
  const bool sliced = image.Sliced() && sprite && sprite->Border() != engine::Vec4(0);
  if (image.FillAmount() < 1) {
    // A sliced picture becomes narrower and keeps its ends; any other one keeps its area, and
    // AddPart cuts it, so that the visible part is not squeezed.
    if (sliced) {
      area = Shrunk(area, image);
    } else {
      fill_ = &image;
    }
  }
  if (area.Size().x <= 0 || area.Size().y <= 0 || image.FillAmount() <= 0) return;
  if (!sprite) return AddPart(stock_.atlas.White(), area, color);
  if (sliced) return AddSliced(*sprite, stock_.pictures.Find(image.Sprite(), StepFor(unit_, rest_)), area, color);
  // A picture of 100 by 100 on an area of 300 by 100 has stretches of 3 and 1, which makes the
  // scale 2.
  const Vec2 stretch = area.Size() / Vec2(sprite->Width(), sprite->Height());
  // One that is stretched far along one side gets no finer for it.
  const float scale = std::min(std::max(stretch.x, stretch.y), 2 * std::min(stretch.x, stretch.y));
  AddPart(stock_.pictures.Find(image.Sprite(), StepFor(scale * unit_, scale * rest_)), area, color);
}

void Interface::Add(const engine::RawImage& image) {
  const engine::Asset<engine::Texture>& texture = image.Texture();
  if (!texture) return AddPart(stock_.atlas.White(), item_->area, image.Color());
  const float scale = item_->area.Size().x / static_cast<float>(texture->Width());
  AddPart(texture->Svg().empty() ? stock_.targets.Find(texture)
                                 : stock_.pictures.Find(texture, StepFor(scale * unit_, scale * rest_)),
          item_->area, image.Color());
}

// Nine parts, of which the corners keep their size; all of them shrink when there is no room.
void Interface::AddSliced(const engine::Sprite& sprite, const Spot& spot, const Area& area, Color color) {
  const engine::Vec4 border = sprite.Border();  // left, bottom, right, top
  const Vec2 size = area.Size(), whole(sprite.Width(), sprite.Height());
  const Vec2 low(border.x, border.y), high(border.z, border.w);
  // The tiny lower bound avoids a division by 0 where there is no border. Borders of 30 and 30 on
  // a side of 40 fit at 2/3, so each takes 20.
  const Vec2 fit = glm::min(size / glm::max(low + high, Vec2(1e-6f)), Vec2(1));
  const float shrink = std::min(fit.x, fit.y);
  // Four lines per axis, in the widget here and in the picture below; part `x` lies between lines
  // `x` and `x + 1`.
  const Vec2 places[] = {area.min, area.min + low * shrink, area.max - high * shrink, area.max};
  const Vec2 ends[] = {Vec2(0), low, whole - high, whole};
  // The stretched parts begin in the middle of a pixel, lest the rim's colours run into them.
  const Vec2 inwards = glm::min(Vec2(0.5f / StepFor(unit_, rest_)), (ends[2] - ends[1]) * 0.5f);
  const Vec2 span = (spot.high - spot.low) / whole;
  for (int x = 0; x < 3; ++x) {
    for (int y = 0; y < 3; ++y) {
      const Area part{{places[x].x, places[y].y}, {places[x + 1].x, places[y + 1].y}};
      if (part.Size().x <= 0 || part.Size().y <= 0) continue;
      const Vec2 in(x == 1 ? inwards.x : 0, y == 1 ? inwards.y : 0);
      const Vec2 from = Vec2(ends[x].x, ends[y].y) + in, to = Vec2(ends[x + 1].x, ends[y + 1].y) - in;
      // Widget units grow upwards but the spot grows downwards, so the upper end of the part gives
      // the low y of the spot.
      AddPart({spot.texture, spot.layer, spot.low + span * Vec2(from.x, whole.y - to.y),
               spot.low + span * Vec2(to.x, whole.y - from.y)},
              part, color);
    }
  }
}

void Interface::AddPart(const Spot& spot, const Area& area, Color color) {
  const Vec2 size = area.Size();
  const auto corners = Quads::Corners(spot, Vec3(area.min, 0), {size.x, 0, 0}, {0, size.y, 0}, Tinted(color), look_);
  piece_.assign(corners.begin(), corners.end());
  if (!fill_) return AddPiece(spot.texture);
  if (fill_->FillFrom() != engine::FillFrom::Clock) {
    CutOutside(piece_, Shrunk(item_->area, *fill_));
    return AddPiece(spot.texture);
  }
  // From 12 to the hand; beyond half past, all of the right side and what is shown of the left one.
  const Vec2 center = item_->area.Center();
  // At a quarter the angle is 90 degrees and `back` is (0, 1): of the right half, the part above
  // the center stays.
  const float angle = fill_->FillAmount() * glm::two_pi<float>();
  const Vec2 back(-std::cos(angle), std::sin(angle));  // from the hand to what is shown
  // More than half a disc is not convex and cannot be one piece, so it is made of two. At three
  // quarters `back` is (0, -1), which leaves the lower part of the left half.
  const bool beyond_half = fill_->FillAmount() > 0.5f;
  Cut(piece_, center, {1, 0});
  if (!beyond_half) Cut(piece_, center, back);
  AddPiece(spot.texture);
  if (!beyond_half) return;
  piece_.assign(corners.begin(), corners.end());
  Cut(piece_, center, {-1, 0});
  Cut(piece_, center, back);
  AddPiece(spot.texture);
}

// From the widget's units to the screen, without what its clip area hides.
void Interface::AddPiece(GLuint texture) {
  // Clip area and hole are given in screen pixels, so the corners must be moved before they are
  // cut.
  for (Quads::Corner& corner : piece_) corner.at = Vec3(item_->place.Out(Vec2(corner.at)) + shift_, 0);
  CutOutside(piece_, item_->clip);
  const Area& hole = item_->hole;
  // An empty hole hides nothing, and the piece stays whole.
  if (hole.min.x >= hole.max.x || hole.min.y >= hole.max.y) return quads_.Add(texture, piece_);
  constexpr float kFar = 1e6f;
  // What surrounds a hole is not convex, so it is covered by four rectangles: left and right at
  // full height, then below and above between them. They do not overlap, so nothing translucent is
  // blended twice.
  for (const Area& beside :
       {Area{{-kFar, -kFar}, {hole.min.x, kFar}}, Area{{hole.max.x, -kFar}, {kFar, kFar}},
        Area{{hole.min.x, -kFar}, {hole.max.x, hole.min.y}}, Area{{hole.min.x, hole.max.y}, {hole.max.x, kFar}}}) {
    part_ = piece_;
    CutOutside(part_, beside);
    quads_.Add(texture, part_);
  }
}

void Interface::Add(const engine::TextLayout& text) {
  if (item_->outline) {
    // The rim is in pixels of the unscaled letters and at least 1: a width of 0.2 at 2 pixels per
    // unit rounds to 0 and becomes 1.
    const int rim = std::max(1, static_cast<int>(std::lround(item_->outline->Width() * rest_)));
    // The rims of all runs go in before any letters, lest the rim of one run cover the letters of
    // its neighbour.
    for (const engine::TextRun& run : text.runs) {
      Color color = item_->outline->Color();
      color.a *= run.color.a;  // it fades with its letters
      Add(run, color, rim);
    }
  }
  for (const engine::TextRun& run : text.runs) Add(run, run.color, 0);
}

void Interface::Add(const engine::TextRun& run, Color color, int rim) {
  const int size = std::max(1, static_cast<int>(std::lround(StepFor(run.size * unit_, run.size * rest_))));
  float width = 0;
  for (size_t at = 0; at < run.text.size();)
    width += stock_.letters.Find(engine::NextCharacter(run.text, at), size, run.bold).advance;
  // An empty run, or one whose letters have no advance, would make the division below fail.
  if (width <= 0) return;

  // Letters that are not turned or scaled lie exactly on the pixels.
  const engine::Placing& place = item_->place;
  const bool exact = unit_ == rest_ && place.right.y == 0 && place.up.y > 0;
  // The layout's width rules: when the advances sum to 102 pixels and the run is 50 units wide,
  // each pixel moves the pen by about 0.49 units.
  const float stretch = run.width / width;  // from pixels of letters to units, between the letters
  const float zoom = exact ? 1 / unit_ : run.size / static_cast<float>(size);
  float pen = run.at.x;
  for (size_t at = 0; at < run.text.size();) {
    const Letter& letter = stock_.letters.Find(engine::NextCharacter(run.text, at), size, run.bold, rim);
    if (letter.spot.texture) {
      const Vec2 begin(pen, run.at.y);
      // A letter that would begin at 10.3 is shifted by -0.3. The pen keeps its fraction, so the
      // rounding does not add up along the line.
      if (exact) shift_ = glm::round(place.Out(begin)) - place.Out(begin);
      AddPart(letter.spot, {begin + letter.low * zoom, begin + letter.high * zoom}, color);
    }
    pen += letter.advance * stretch;
  }
  // Begin does not reset the shift, so it must not be left for the next widget.
  shift_ = Vec2(0);
}

void Interface::Add(const engine::ParticleSystem& effect) {
  const engine::ParticleSystem::Look& look = effect.GetLook();
  look_ = LookOf(effect.GetMaterial());
  const Vec2 origin = item_->place.origin, center(item_->object->Position());
  // Particles lie around the object's position in the scene; their distance from it is scaled and
  // put at the widget's origin. With a `rest_` of 2, one that is 3 to the right lands 6 pixels to
  // the right.
  const auto on_screen = [&](Vec2 place) { return origin + (place - center) * rest_; };
  Area shown = item_->clip;
  if (look_ == kShines) {
    // The limits are in the same coordinates as the particles, low corner in x and y, high corner
    // in z and w, and have to be brought to the screen before they meet the clip area.
    const engine::Vec4 area = effect.GetMaterial()->GetVector("_Area");
    shown = shown.Common({on_screen({area.x, area.y}), on_screen({area.z, area.w})});
  }
  for (const Particle& particle : stock_.particles.Find(effect)) {
    const float size = particle.size * rest_;
    if (size <= 0) continue;
    const Spot& spot =
        look.sprite ? stock_.pictures.Find(look.sprite, StepFor(size / static_cast<float>(look.sprite->Width()), rest_))
                    : stock_.atlas.Dot();
    // `up` is `right` turned by a quarter, so the quad stays square at every angle.
    const Vec2 right = Vec2(std::cos(particle.turn), std::sin(particle.turn)) * size, up(-right.y, right.x);
    const Vec2 low = on_screen(Vec2(particle.at)) - (right + up) * 0.5f;
    const auto corners = Quads::Corners(spot, Vec3(low, 0), Vec3(right, 0), Vec3(up, 0), Tinted(particle.color), look_);
    piece_.assign(corners.begin(), corners.end());
    CutOutside(piece_, shown);
    quads_.Add(spot.texture, piece_);
  }
}

}  // namespace display

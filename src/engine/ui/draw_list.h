#pragma once

#include <vector>

#include "engine/ui/area.h"
#include "engine/ui/placing.h"

namespace engine {

class Graphic;
class Outline;
class ParticleSystem;

struct DrawItem {
  Object* object = nullptr;
  // One of these, or none for a bare area that takes taps.
  const Graphic* graphic = nullptr;  // an Image, RawImage or Text
  const ParticleSystem* particles = nullptr;
  const Outline* outline = nullptr;  // of the graphic, if it has one
  Placing place;                     // of the widget's own units, seen from its pivot, in pixels with y up
  Area area;                         // the widget's rectangle, in its own units
  Color tint;                        // multiplies the widget's own colours; holds the alpha of all groups around it
  Area clip;                         // pixels outside are not drawn
  Area hole;                         // nor are those inside this one, which take no taps either; usually empty
  int order = 0;
  bool draws = false;
  bool takes_taps = false;
};

// Every visible widget from back to front, as the scene stands now. The pointer goes by the same list, so what is seen
// is what is tapped. Good until the scene changes or the next call.
const std::vector<DrawItem>& DrawList();

}  // namespace engine

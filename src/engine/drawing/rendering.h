#pragma once

// What there is to see, without drawing it: the display reads this state.
#include "engine/drawing/camera.h"           // IWYU pragma: export
#include "engine/drawing/light.h"            // IWYU pragma: export
#include "engine/drawing/mesh_renderer.h"    // IWYU pragma: export
#include "engine/drawing/particle_system.h"  // IWYU pragma: export
#include "engine/drawing/screen.h"           // IWYU pragma: export
#include "engine/drawing/sprite_renderer.h"  // IWYU pragma: export
#include "engine/drawing/text_mesh.h"        // IWYU pragma: export

#pragma once

// What there is to see, without drawing it: the display reads this state.
#include "engine/camera.h"           // IWYU pragma: export
#include "engine/graphics.h"         // IWYU pragma: export
#include "engine/light.h"            // IWYU pragma: export
#include "engine/mesh_renderer.h"    // IWYU pragma: export
#include "engine/particle_system.h"  // IWYU pragma: export
#include "engine/screen.h"           // IWYU pragma: export
#include "engine/sprite_renderer.h"  // IWYU pragma: export
#include "engine/text_mesh.h"        // IWYU pragma: export

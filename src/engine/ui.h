#pragma once

// The interface: rectangles in a canvas with pictures, texts and controls on them.
#include "engine/ui/button.h"          // IWYU pragma: export
#include "engine/ui/canvas.h"          // IWYU pragma: export
#include "engine/ui/dropdown.h"        // IWYU pragma: export
#include "engine/ui/fade_group.h"      // IWYU pragma: export
#include "engine/ui/image.h"           // IWYU pragma: export
#include "engine/ui/input_field.h"     // IWYU pragma: export
#include "engine/ui/layout_group.h"    // IWYU pragma: export
#include "engine/ui/mask.h"            // IWYU pragma: export
#include "engine/ui/pointer.h"         // IWYU pragma: export
#include "engine/ui/pointer_events.h"  // IWYU pragma: export
#include "engine/ui/rect.h"            // IWYU pragma: export
#include "engine/ui/scroll_view.h"     // IWYU pragma: export
#include "engine/ui/slider.h"          // IWYU pragma: export
#include "engine/ui/text.h"            // IWYU pragma: export
#include "engine/ui/toggle.h"          // IWYU pragma: export

#pragma once

#include "engine/assets/content_text.h"

namespace pack {

// Pictures and materials are read leniently: what the game doesn't know simply isn't drawn. Here it is a mistake.
void CheckPicture(const engine::ContentFile& svg, engine::Mistakes& mistakes);
void CheckMaterial(const engine::ContentFile& material, engine::Mistakes& mistakes);

}  // namespace pack

#pragma once

#include "engine/assets/bundle.h"

namespace engine {

// From text to asset, one for each kind; mistakes throw ContentError.
Asset<AnyAsset> ReadMesh(const PackedAsset& packed);
Asset<AnyAsset> ReadMaterial(const PackedAsset& packed);

}  // namespace engine

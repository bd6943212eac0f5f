#pragma once

#include "frame/tables/enum_names.h"

namespace Pellmora::Asset {

// Where assets come from: loose files, downloaded bundles, or the bundles that came with the program.
GAME_ENUM(AssetLoadMode, Editor, AssetBundler, LocalAssetBundler)

}  // namespace Pellmora::Asset

using Pellmora::Asset::AssetLoadMode;

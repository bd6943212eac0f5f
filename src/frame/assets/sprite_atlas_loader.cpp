/*
 * Answers requests for sprite atlases by turning the atlas name into a path and loading it through
 * AssetManager, whose cache then serves repeated requests.
 */
#include "frame/assets/sprite_atlas_loader.h"

#include "engine/drawing/sprite.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

ENGINE_COMPONENT(SpriteAtlasLoader);

namespace {

class AtlasSource : public engine::AssetSource {
 public:
  Asset<AnyAsset> Offer(std::string_view name, const std::type_info& kind) override {
    // Null declines a request for any other kind of asset.
    if (kind != typeid(engine::SpriteAtlas)) return nullptr;
    LogInfo("图集名：{}", name);
    const auto atlas = Pellmora::Asset::AssetManager::Instance().LoadAsset<engine::SpriteAtlas>(
        GameConfigs::GetSpriteAtlasPath(std::string(name)));
    LogInfo("ffffffffffffffffffffffffffffff");
    return atlas;
  }
};

}  // namespace

void SpriteAtlasLoader::OnCreate() {
  // The source is owned by this component, so the object must outlive scene changes for atlases to
  // be found later.
  engine::KeepAcrossScenes(object());
  source_ = std::make_unique<AtlasSource>();
}

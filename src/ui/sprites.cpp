/*
 * Looks up interface pictures by name across a fixed list of atlases, and loads the grey material
 * for disabled widgets. The order of the list decides which picture wins when two atlases share a
 * name.
 */
#include "ui/sprites.h"

#include "engine/log.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

using Pellmora::Asset::AssetManager;

engine::Asset<engine::Sprite> FindSprite(const std::string& name) {
  if (name.empty()) return nullptr;
  for (const char* atlas : {"ui_goods", "ui_goods3", "ui_activate", "ui_card", "ui_common", "ui_main", "ui_roulette"}) {
    const auto pictures =
        AssetManager::Instance().LoadAsset<engine::SpriteAtlas>(GameConfigs::GetSpriteAtlasPath(atlas));
    // An atlas that can't be loaded is passed over; only a name found nowhere is logged.
    if (auto sprite = pictures ? pictures->Get(name) : nullptr) return sprite;
  }
  engine::LogMissing("no picture '" + name + "'");
  return nullptr;
}

engine::Asset<engine::Material> GreyLook() {
  return AssetManager::Instance().LoadAsset<engine::Material>(GameConfigs::GetMaterialPath("ui-gray"));
}

/*
 * Turns a name into its path with GetUIPath and leaves loading and copying to AssetManager.
 */
#include "frame/copy.h"

#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

using Pellmora::Asset::AssetManager;

Ref<Object> Copy(const std::string& name, Ref<Object> parent) {
  return AssetManager::Instance().CreateObj(GameConfigs::GetUIPath(name), parent);
}

Ref<Object> Original(const std::string& name) {
  const auto original = AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath(name));
  // The root belongs to the shared template, so a change to it shows in later copies.
  return original ? original->Root() : nullptr;
}

#include "ui/play_effect.h"

#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"

using Pellmora::Asset::AssetManager;

Ref<Object> PlayEffect(const std::string& name, Ref<Object> widget, float seconds) {
  const auto original = AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath(name));
  if (!widget) widget = Find("Canvas");
  if (!original || !widget) return nullptr;
  const Ref<Object> made = Instantiate(original->Root(), widget);
  Destroy(made, seconds);
  return made;
}

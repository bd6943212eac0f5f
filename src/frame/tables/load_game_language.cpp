#include "frame/tables/load_game_language.h"

#include "engine/assets/asset.h"
#include "engine/fields.h"
#include "engine/ui.h"
#include "frame/tables/localization_manager.h"

ENGINE_COMPONENT(LoadGameLanguage);

namespace {

std::string ReplaceAll(std::string text, std::string_view what, std::string_view by) {
  for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size()))
    text.replace(at, what.size(), by);
  return text;
}

}  // namespace

void LoadGameLanguage::Fields(engine::Fields& f) {
  f("curType", curType);
  f("useText", useText);
  f("useImage", useImage);
  f("loadLanguageName", loadLanguageName);
  f("isLineFeed", isLineFeed);
}

void LoadGameLanguage::OnCreate() {
  if (loadLanguageName.empty()) loadLanguageName = object()->Name();
  curType == LoadLanguage::Ico ? LoadIco() : LoadText();
}

void LoadGameLanguage::LoadIco() {
  const LocalizationManager& texts = LocalizationManager::Instance();
  if (texts.LanguageName() == LocalizationManager::LANGUAGE_CHINESE) return;  // as the page was built
  useImage->SetSprite(
      engine::FindAsset<engine::Sprite>(texts.GetExcelValue("UILanguage", "name", loadLanguageName, "ico_")));
  useImage->SetNativeSize();
}

void LoadGameLanguage::LoadText() {
  if (!loadStr.empty()) return;
  RegainGetting();
  if (isLineFeed) useText->SetText(ReplaceAll(loadStr, "\\n", "\n"));
}

void LoadGameLanguage::RegainGetting() {
  if (!loadStr.empty()) return;
  loadStr = UIText(loadLanguageName);
  useText->SetText(loadStr);
}

void LoadGameLanguage::SetChangeLanguage(const std::string& name) { useText->SetText(UIText(name)); }

void LoadGameLanguage::Replace(const std::string& s) { useText->SetText(ReplaceAll(loadStr, "|", s)); }

/*
 * Chooses texts by language, in two separate ways. Table values take their column from
 * LanguageName, which depends on ADVersion alone. Built-in text files take their suffix from the
 * device's language, which DeviceLanguage finds in the environment and GetLanguageAB turns into a
 * name. UIText is the short way to the table "UILanguage".
 */
#include "frame/localization_manager.h"

#include <cstdlib>

#include "engine/asset.h"
#include "engine/bundle.h"
#include "frame/excel_data_helper.h"
#include "frame/game_configs.h"

namespace {

struct DeviceName {
  std::string_view locale;  // how the environment's language begins
  SystemLanguage language;
};
// The first prefix that fits wins, so the two longer Chinese entries must stand before "zh":
// "zh_TW.UTF-8" gives traditional, while "zh_CN.UTF-8" falls through to simplified.
constexpr DeviceName kDeviceNames[] = {
    {"zh_TW", SystemLanguage::ChineseTraditional},
    {"zh_HK", SystemLanguage::ChineseTraditional},
    {"zh", SystemLanguage::ChineseSimplified},
    {"en", SystemLanguage::English},
    {"fr", SystemLanguage::French},
    {"de", SystemLanguage::German},
    {"it", SystemLanguage::Italian},
    {"ja", SystemLanguage::Japanese},
    {"ko", SystemLanguage::Korean},
    {"ru", SystemLanguage::Russian},
    {"es", SystemLanguage::Spanish},
};

}  // namespace

std::string LocalizationManager::LanguageName() const {
  return GameConfigs::ADVersion ? LANGUAGE_CHINESE : LANGUAGE_ENGLISH;
}

std::string LocalizationManager::GetExcelValue(const std::string& file, const std::string& key,
                                               const std::string& value) const {
  return GetExcelValue(file, key, value, "");
}

std::string LocalizationManager::GetExcelValue(const std::string& file, const std::string& key,
                                               const std::string& value, const std::string& targetKey) const {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  // The column is targetKey with the language name straight after it, so one row can hold several
  // translated texts.
  return tables.GetValue(tables.GetRow(file, key, value), targetKey + LanguageName());
}

std::string LocalizationManager::GetLanguageAB(SystemLanguage systemLanguage) {
  switch (systemLanguage) {
    case SystemLanguage::Chinese:
    case SystemLanguage::ChineseSimplified:
    case SystemLanguage::ChineseTraditional:
      return LANGUAGE_CHINESE;
    case SystemLanguage::French:
      return LANGUAGE_FRENCH;
    case SystemLanguage::German:
      return LANGUAGE_GERMAN;
    case SystemLanguage::Italian:
      return LANGUAGE_ITALY;
    case SystemLanguage::Japanese:
      return LANGUAGE_JAPANESE;
    case SystemLanguage::Korean:
      return LANGUAGE_KOREA;
    case SystemLanguage::Russian:
      return LANGUAGE_RUSSIA;
    case SystemLanguage::Spanish:
      return LANGUAGE_SPANISH;
    // Unknown ends here too, so a device whose locale is not in the table gets English.
    default:
      return LANGUAGE_ENGLISH;
  }
}

SystemLanguage LocalizationManager::DeviceLanguage() {
  const char* locale = nullptr;
  // The first variable that is set and not empty counts: with LC_ALL empty, LC_MESSAGES unset and
  // LANG "de_DE.UTF-8", the result is German.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (!locale || !*locale) locale = std::getenv(name);
  for (const DeviceName& known : kDeviceNames)
    if (locale && std::string_view(locale).starts_with(known.locale)) return known.language;
  return SystemLanguage::Unknown;
}

std::string LocalizationManager::ReadText(const std::string& file) const {
  const std::string name = "Localization/" + file;
  // A file without a translation for this language falls back to the one without a suffix.
  if (const auto text = engine::BuiltIn<engine::TextAsset>(name + "_" + GetLanguageAB(DeviceLanguage())))
    return text->Text();
  return engine::BuiltIn<engine::TextAsset>(name)->Text();
}

std::string UIText(const std::string& name) {
  return LocalizationManager::Instance().GetExcelValue("UILanguage", "name", name);
}

/*
 * Makes two separate choices of language. Table texts take the column named by LanguageName, which
 * depends only on the build's ADVersion flag. Text files take a suffix from the device's language,
 * found by matching the environment's locale against kLanguages.
 */
#include "frame/tables/localization_manager.h"

#include <algorithm>
#include <cstdlib>

#include "engine/assets/asset.h"
#include "engine/assets/bundle.h"
#include "frame/game_configs.h"
#include "frame/tables/excel_data_helper.h"

namespace {

using Localization = LocalizationManager;

struct Language {
  SystemLanguage language;
  const char* suffix;       // of localised files
  std::string_view locale;  // how the environment's language begins
};
// Order matters, as DeviceLanguage takes the first prefix that fits: "zh_TW" and "zh_HK" must
// stand before "zh", which would match them too. The plain Chinese row is not reached that way,
// because the row before it has the same prefix; it serves GetLanguageAB, which searches by enum
// value.
constexpr Language kLanguages[] = {
    {SystemLanguage::ChineseTraditional, Localization::LANGUAGE_CHINESE, "zh_TW"},
    {SystemLanguage::ChineseTraditional, Localization::LANGUAGE_CHINESE, "zh_HK"},
    {SystemLanguage::ChineseSimplified, Localization::LANGUAGE_CHINESE, "zh"},
    {SystemLanguage::Chinese, Localization::LANGUAGE_CHINESE, "zh"},
    {SystemLanguage::English, Localization::LANGUAGE_ENGLISH, "en"},
    {SystemLanguage::French, Localization::LANGUAGE_FRENCH, "fr"},
    {SystemLanguage::German, Localization::LANGUAGE_GERMAN, "de"},
    {SystemLanguage::Italian, Localization::LANGUAGE_ITALY, "it"},
    {SystemLanguage::Japanese, Localization::LANGUAGE_JAPANESE, "ja"},
    {SystemLanguage::Korean, Localization::LANGUAGE_KOREA, "ko"},
    {SystemLanguage::Russian, Localization::LANGUAGE_RUSSIA, "ru"},
    {SystemLanguage::Spanish, Localization::LANGUAGE_SPANISH, "es"},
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
  // The column name is the prefix followed by the language name, so "ico_" selects the picture
  // column. When no row matches, GetValue accepts the null and gives the empty text.
  return tables.GetValue(tables.GetRow(file, key, value), targetKey + LanguageName());
}

std::string LocalizationManager::GetLanguageAB(SystemLanguage systemLanguage) {
  // The first entry with the value is enough, since entries that share a language share a suffix.
  // A language not listed, Unknown among them, falls back to English.
  const auto* known = std::ranges::find(kLanguages, systemLanguage, &Language::language);
  return known == std::end(kLanguages) ? LANGUAGE_ENGLISH : known->suffix;
}

SystemLanguage LocalizationManager::DeviceLanguage() {
  const char* locale = nullptr;
  // This is the POSIX order of precedence. A variable that is set but empty counts as unset, so
  // the next one is read.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (!locale || !*locale) locale = std::getenv(name);
  // Only the beginning is compared, so "de_DE.UTF-8" is German. "C" fits no entry and gives
  // Unknown.
  for (const Language& known : kLanguages)
    if (locale && std::string_view(locale).starts_with(known.locale)) return known.language;
  return SystemLanguage::Unknown;
}

std::string LocalizationManager::ReadText(const std::string& file) const {
  const std::string name = "Localization/" + file;
  // With an unknown device language the suffix is the English one, so the English file is tried
  // before the one without a suffix.
  if (const auto text = engine::BuiltIn<engine::TextAsset>(name + "_" + GetLanguageAB(DeviceLanguage())))
    return text->Text();
  // The last resort: a file without a suffix must be built in for each text that may lack a
  // localised one.
  return engine::BuiltIn<engine::TextAsset>(name)->Text();
}

std::string UIText(const std::string& name) {
  return LocalizationManager::Instance().GetExcelValue("UILanguage", "name", name);
}

std::string InLanguage(const std::string& column) { return column + LocalizationManager::Instance().LanguageName(); }

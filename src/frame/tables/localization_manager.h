#pragma once

#include <string>

#include "frame/singleton.h"
#include "frame/tables/enum_names.h"

// Languages that a device may be set to.
GAME_ENUM(SystemLanguage, English, Chinese, ChineseSimplified, ChineseTraditional, French, German, Italian, Japanese,
          Korean, Russian, Spanish, Unknown)

// Which language column the texts of the tables are read from. It is fixed per build:
//   LocalizationManager::Instance().GetExcelValue("UILanguage", "name", "ConnectFail")
class LocalizationManager : public Singleton<LocalizationManager> {
 public:
  static constexpr const char* LANGUAGE_ENGLISH = "English";
  static constexpr const char* LANGUAGE_CHINESE = "Chinese";
  static constexpr const char* LANGUAGE_JAPANESE = "JP";
  static constexpr const char* LANGUAGE_FRENCH = "FR";
  static constexpr const char* LANGUAGE_GERMAN = "GE";
  static constexpr const char* LANGUAGE_ITALY = "IT";
  static constexpr const char* LANGUAGE_KOREA = "KR";
  static constexpr const char* LANGUAGE_RUSSIA = "RU";
  static constexpr const char* LANGUAGE_SPANISH = "SP";
  static constexpr const char* KEY_CODE = "KEY";
  static constexpr const char* FILE_PATH = "LTLocalization/localization";

  std::string LanguageName() const;
  // The cell in the language's column of the row whose cell under `key` is `value`.
  std::string GetExcelValue(const std::string& file, const std::string& key, const std::string& value) const;
  // The same from column `targetKey` + language, such as "ico_" + "Chinese".
  std::string GetExcelValue(const std::string& file, const std::string& key, const std::string& value,
                            const std::string& targetKey) const;

  static std::string GetLanguageAB(SystemLanguage systemLanguage);
  static SystemLanguage DeviceLanguage();
  // A built-in text in the device's language; throws MissingObject when there is none at all.
  std::string ReadText(const std::string& file) const;
};

// A text of table "UILanguage".
std::string UIText(const std::string& name);
// The column of that kind in the language: "name_" is "name_English".
std::string InLanguage(const std::string& column);

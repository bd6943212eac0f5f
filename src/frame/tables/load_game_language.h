#pragma once

#include <string>

#include "engine/component.h"
#include "frame/tables/enum_names.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

GAME_ENUM(LoadLanguage, Text, Ico)

// Fills one text or picture of a page in the build's language when it is created.
class LoadGameLanguage : public engine::Component {
 public:
  void OnCreate() override;
  void Fields(engine::Fields& f) override;

  void SetChangeLanguage(const std::string& name);  // shows another text; the loaded one is kept
  void Replace(const std::string& s);               // shows the loaded text with `s` in the place of "|"
  void RegainGetting();                             // loads the text now when that has not happened
  const std::string& LoadStr() const { return loadStr; }

 private:
  void LoadIco();
  void LoadText();
  void Show(const std::string& text);

  LoadLanguage curType = LoadLanguage::Text;
  engine::Ref<engine::Text> useText;
  engine::Ref<engine::Image> useImage;
  std::string loadLanguageName;  // empty: the object's name
  bool isLineFeed = false;       // "\n" in the table breaks the line
  std::string loadStr;
};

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

  void Replace(const std::string& s);  // shows the loaded text with `s` in the place of "|"
  void RegainGetting();                // loads the text now when that has not happened

 private:
  void LoadIco();
  void LoadText();

  LoadLanguage cur_type_ = LoadLanguage::Text;
  engine::Ref<engine::Text> use_text_;
  engine::Ref<engine::Image> use_image_;
  std::string load_language_name_;  // empty: the object's name
  bool is_line_feed_ = false;       // "\n" in the table breaks the line
  std::string load_str_;
};

/*
 * Sets one text or sprite when the component is created, looking it up by name in the UILanguage
 * table. The loaded text stays in load_str_, which both prevents a second lookup and serves as the
 * pattern for Replace.
 */
#include "frame/tables/load_game_language.h"

#include "engine/assets/asset.h"
#include "engine/fields.h"
#include "engine/ui.h"
#include "frame/tables/localization_manager.h"

ENGINE_COMPONENT(LoadGameLanguage);

namespace {

std::string ReplaceAll(std::string text, std::string_view what, std::string_view by) {
  // The search goes on behind the inserted text, so a replacement that itself contains `what` is
  // not replaced again.
  for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size()))
    text.replace(at, what.size(), by);
  return text;
}

}  // namespace

void LoadGameLanguage::Fields(engine::Fields& f) {
  f("curType", cur_type_);
  f("useText", use_text_);
  f("useImage", use_image_);
  f("loadLanguageName", load_language_name_);
  f("isLineFeed", is_line_feed_);
}

void LoadGameLanguage::OnCreate() {
  if (load_language_name_.empty()) load_language_name_ = object()->Name();
  cur_type_ == LoadLanguage::Ico ? LoadIco() : LoadText();
}

void LoadGameLanguage::LoadIco() {
  const LocalizationManager& texts = LocalizationManager::Instance();
  if (texts.LanguageName() == LocalizationManager::LANGUAGE_CHINESE) return;  // as the page was built
  use_image_->SetSprite(
      engine::FindAsset<engine::Sprite>(texts.GetExcelValue("UILanguage", "name", load_language_name_, "ico_")));
  use_image_->SetNativeSize();
}

void LoadGameLanguage::LoadText() {
  if (!load_str_.empty()) return;
  RegainGetting();
  // The text searched for is two characters, a backslash and an n; they become one real line
  // break.
  if (is_line_feed_) use_text_->SetText(ReplaceAll(load_str_, "\\n", "\n"));
}

void LoadGameLanguage::RegainGetting() {
  // A lookup that gave the empty text is not remembered as done, so the next call tries again.
  if (!load_str_.empty()) return;
  load_str_ = UIText(load_language_name_);
  use_text_->SetText(load_str_);
}

// Starts from the loaded pattern each time, so with "Lv |" calls with "3" and then "4" show "Lv
// 4". The text must have been loaded before.
void LoadGameLanguage::Replace(const std::string& s) { use_text_->SetText(ReplaceAll(load_str_, "|", s)); }

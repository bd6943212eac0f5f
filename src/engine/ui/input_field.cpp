/*
 * Edits one line of UTF-8 text and shows it through a label, with a child object as the caret.
 * Edits meet in Replace, which filters and cuts what comes in, moves the caret, redraws through
 * Show and then tells the handlers. Being selected creates the caret and marks the text; from then
 * on OnKeys turns the keys into calls of Replace, Move and Mark. cursor_ counts bytes, and Before
 * and Behind step it by whole characters.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <utility>

#include "engine/ui/image.h"
#include "engine/utf8.h"
#include "engine/world.h"

namespace engine {

ENGINE_COMPONENT(InputField);

namespace {

constexpr float kMarked = 0.35f;  // how much a mark covers

bool Continues(char byte) { return (byte & 0xc0) == 0x80; }  // inside a character

// In "aé", which takes 3 bytes, 3 steps over the follow-up byte at 2 and stops at 1, where the é
// begins. 0 stays 0.
size_t Before(const std::string& text, size_t at) {
  while (at > 0 && Continues(text[--at])) {
  }
  return at;
}

size_t Behind(const std::string& text, size_t at) {
  if (at < text.size()) NextCharacter(text, at);
  return at;
}

std::string OneLine(std::string_view text) {
  std::string line(text);
  // Drops line breaks, tabs and other control bytes. As signed values, the bytes of characters
  // beyond ASCII could count as below a space and be lost, too.
  std::erase_if(line, [](unsigned char byte) { return byte < ' ' || byte == 0x7f; });
  return line;
}

}  // namespace

void InputField::Fields(engine::Fields& f) {
  f("text", text_);
  f("limit", limit_);
  f("label", label_);
  f("hint", hint_);
  f("interactable", interactable_);
}

void InputField::OnCreate() {
  PointerTarget::OnCreate();
  if (Ref<Object> child = object()->Find("Text"); !label_ && child) label_ = child->Get<Text>();
  if (!hint_) hint_ = object()->Find("Placeholder");
  if (label_) label_->SetTags(false);
  Show();
}

void InputField::OnDisable() {
  PointerTarget::OnDisable();
  Destroy(caret_);
}

void InputField::SetText(std::string text) { Replace(0, text_.size(), text); }

// Of what comes in, as much as the limit allows.
void InputField::Replace(size_t from, size_t to, std::string_view with) {
  std::string text = text_.substr(0, from) + text_.substr(to);
  std::string fresh = OneLine(with);
  if (limit_ > 0) {
    // With a limit of 5 and 4 characters that stay, "xyz" is cut to "x". The room is below 0 when
    // the text from the fields was already longer than the limit.
    const int room = limit_ - static_cast<int>(CountCharacters(text));
    fresh.resize(FirstCharacters(fresh, static_cast<size_t>(std::max(room, 0))).size());
  }
  text.insert(from, fresh);
  cursor_ = from + fresh.size();
  marked_ = false;
  const bool changed = text != text_;
  text_ = std::move(text);
  Show();
  // Comes last, so that a handler finds text, caret and label in agreement.
  if (changed) changes_.Run(*this, "OnChange", text_);
}

void InputField::OnSelected(bool selected) {
  Destroy(caret_);
  if (!selected || !label_) return;
  caret_ = NewObject("Caret", label_->object());
  caret_->Add<Image>()->SetTakesTaps(false);
  // The press that selects the field also ends in a click, which would take the mark away again;
  // OnPointerClick uses up this flag instead.
  just_chosen_ = true;
  Mark(true);
}

void InputField::OnPointerClick(const PointerEvent&) {
  if (!std::exchange(just_chosen_, false)) Mark(false);
}

void InputField::Mark(bool all) {
  marked_ = all && !text_.empty();
  cursor_ = text_.size();
  Show();
}

void InputField::Move(size_t to) {
  marked_ = false;
  cursor_ = to;
  Show();
}

void InputField::OnKeys() {
  if (Input::Ctrl() && Input::KeyDown(Key::A)) Mark(true);
  const bool erases = Input::KeyTyped(Key::Backspace) || Input::KeyTyped(Key::Delete);
  // On a marked text, typing and erasing are one step: what was typed replaces everything, and if
  // nothing was, the text ends up empty.
  if (marked_ && (erases || !Input::Typed().empty())) {
    Replace(0, text_.size(), Input::Typed());
  } else {
    if (!Input::Typed().empty()) Replace(cursor_, cursor_, Input::Typed());
    if (Input::KeyTyped(Key::Backspace)) Replace(Before(text_, cursor_), cursor_, "");
    if (Input::KeyTyped(Key::Delete)) Replace(cursor_, Behind(text_, cursor_), "");
  }
  // Mark leaves the caret at the end, so from a marked text Left goes to the start while Right
  // stays at the end.
  if (Input::KeyTyped(Key::Left)) Move(marked_ ? 0 : Before(text_, cursor_));
  if (Input::KeyTyped(Key::Right)) Move(Behind(text_, cursor_));
  if (Input::KeyTyped(Key::Home)) Move(0);
  if (Input::KeyTyped(Key::End)) Move(text_.size());
}

void InputField::Show() {
  if (hint_) hint_->SetActive(text_.empty());
  if (!label_) return;
  label_->SetText(text_);
  if (!caret_) return;
  const float size = label_->FontSize();
  const Vec2 start = label_->Layout().start;
  const Ref<Rect> rect = caret_->Get<Rect>();
  // While marked, cursor_ is at the end, so this is the width of the whole text and the caret is
  // stretched into the mark. Otherwise a font size of 24 gives a caret 2 wide and 24 high.
  const float behind = TextWidth(std::string_view(text_).substr(0, cursor_), size);
  Color color = label_->Color();
  if (marked_) color.a *= kMarked;
  caret_->Get<Image>()->SetColor(color);
  rect->SetSize({marked_ ? behind : size / 12, size});
  caret_->SetLocalPosition({start.x + (marked_ ? behind / 2 : behind), start.y - size * 0.6f, 0});
}

}  // namespace engine

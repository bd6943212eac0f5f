/*
 * Keeps a list of texts and an index into it, writes the chosen text into a label and, when
 * clicked, builds a pop-up of button rows below itself. list_ is both that pop-up and the mark of
 * being open. The rows are made from options_ at the moment of opening, so the methods that alter
 * the options close the list first. A picked row goes through SetValue, which updates the label
 * before it calls the handlers.
 */
#include "engine/ui/dropdown.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/world.h"

namespace engine {

ENGINE_COMPONENT(Dropdown);

namespace {
constexpr int kOrder = 10000;  // above every page
constexpr int kMostRows = 8;   // seen at once
constexpr Color kBack{0.96f, 0.96f, 0.96f, 1}, kChosen{0.8f, 0.88f, 1, 1}, kInk{0.15f, 0.15f, 0.15f, 1};
}  // namespace

void Dropdown::Fields(engine::Fields& f) {
  f("options", options_);
  f("value", value_);
  f("label", label_);
  f("interactable", interactable_);
}

void Dropdown::OnCreate() {
  PointerTarget::OnCreate();
  if (!label_) label_ = object()->GetInChildren<Text>(true);
  Show();
}

void Dropdown::OnDisable() {
  PointerTarget::OnDisable();
  CloseList();
}

void Dropdown::ClearOptions() {
  CloseList();
  options_.clear();
  value_ = 0;
  Show();
}

// After ClearOptions value_ is 0, so the first text added shows at once, without a call to the
// handlers.
void Dropdown::AddOptions(const std::vector<std::string>& options) {
  CloseList();
  options_.insert(options_.end(), options.begin(), options.end());
  Show();
}

void Dropdown::SetValue(int index) {
  // With no options the upper end is max(0, -1) = 0, which keeps the range valid; with 3 options
  // an index of 7 becomes 2.
  index = std::clamp(index, 0, std::max(0, static_cast<int>(options_.size()) - 1));
  if (value_ == index) return;
  value_ = index;
  Show();
  changes_.Run(*this, "OnChange", index);
}

void Dropdown::Show() {
  if (!label_) return;
  // An index from the fields is not clamped, so one beyond the options blanks the label instead of
  // reading past the end.
  const bool known = value_ >= 0 && value_ < static_cast<int>(options_.size());
  label_->SetText(known ? options_[value_] : "");
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (list_) {
    CloseList();
  } else if (interactable_ && !options_.empty()) {
    OpenList();
  }
}

// A press outside of the open list.
void Dropdown::OnSelected(bool selected) {
  if (selected) return;
  // Pointer::Select stores the new selection before it tells the old one, so this walk starts at
  // what was just pressed. Something inside the list must not close it, or the row would be
  // destroyed before its click arrives.
  for (Ref<Object> at = Pointer::SelectedObject(); at; at = at->Parent())
    if (at == list_) return;
  CloseList();
}

void Dropdown::CloseList() { Destroy(list_); }

void Dropdown::OpenList() {
  const Vec2 row = Get<Rect>()->Size();
  const int rows = static_cast<int>(options_.size());
  list_ = NewObject("Options", object());
  list_->Add<Image>()->SetColor(kBack);
  const Ref<Canvas> canvas = list_->Add<Canvas>();
  canvas->SetOverrideSorting(true);
  canvas->SetOrder(kOrder);
  const Ref<Rect> rect = list_->Get<Rect>();
  rect->SetAnchors({0.5f, 0});
  rect->SetPivot({0.5f, 1});
  // With rows 40 high, 12 options give a list of 8 * 40 = 320; the others are reached by
  // scrolling.
  rect->SetSize({row.x, row.y * std::min(rows, kMostRows)});

  const Ref<Object> content = NewObject("Content", list_);
  content->Add<Rect>()->SetWidth(row.x);
  content->Add<LayoutGroup>();
  for (int i = 0; i < rows; ++i) AddRow(content, i, row);
  list_->Add<ScrollView>();
}

void Dropdown::AddRow(Ref<Object> content, int index, Vec2 size) {
  const Ref<Object> row = NewObject(options_[index], content);
  row->Add<Image>()->SetColor(index == value_ ? kChosen : kBack);
  row->Get<Rect>()->SetSize(size);
  row->Add<Button>()->OnClick([this, index] {
    CloseList();
    SetValue(index);
  });
  const Ref<Text> text = NewObject("Text", row)->Add<Text>();
  text->SetText(options_[index]);
  text->SetColor(kInk);
  if (label_) text->SetFontSize(label_->FontSize());
}

}  // namespace engine

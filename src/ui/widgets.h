#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/names.h"

// Fills and wires the widgets below one object by their names: a page's, or those of one row of a list.
//   row.Text("ItemNum", "x3");
//   row.Click("Button_buy", [id] { Send({SocketMessage::Net_buyCardBox, id}); });
// A name is that of the nearest widget below ("ItemNum"), a path from there ("Panel/ItemNum"), or empty for the object
// itself. What is missing is logged once and left out.
class Widgets {
 public:
  using Call = std::function<void()>;
  using Test = std::function<bool()>;

  Widgets() = default;
  explicit Widgets(Ref<Object> root) : root_(root) {}
  Ref<Object> Named(std::string_view name) const;

  void Text(std::string_view name, const std::string& text) const;
  void Picture(std::string_view name, const std::string& sprite) const;  // the template's stays when there is none
  void Picture(std::string_view name, const Asset<engine::Sprite>& sprite) const;
  void Fill(std::string_view name, float share) const;  // of a picture or a slider, 0 to 1
  void Tint(std::string_view name, engine::Color color) const;
  void Show(std::string_view name, bool shown = true) const;
  void Enable(std::string_view name, bool enabled) const;  // off: grey, and taps do nothing
  void Click(std::string_view name, Call call) const;      // in place of an earlier one; with the sound of a click

  // Kept up to date, frame by frame, as long as the widget's page or row is in sight.
  void ShowWhile(std::string_view name, Test test) const;
  void EnableWhile(std::string_view name, Test test) const;
  void LiveText(std::string_view name, std::function<std::string()> text) const;
  void LiveFill(std::string_view name, std::function<float()> share) const;

  // A row for each item, made from the template `row` and filled by fill(const Widgets& row, const Item& item). Rows
  // are used again when the list is filled anew; those that are left over are hidden.
  template <class Items, class FillRow>
  void List(std::string_view parent, const std::string& row, const Items& items, FillRow fill) const {
    const Ref<Object> list = Named(parent);
    if (!list) return;
    size_t used = 0;
    for (const auto& item : items)
      if (const Ref<Object> made = TakeRow(list, row, used++)) fill(Widgets(made), item);
    HideRows(list, row, used);
  }

  void BringUp() const;  // scrolls the list around this row until it is on top, once all rows have their places

  // Shows one of the pages and marks its button: a button's children "On" and "Off" are its two looks.
  void Tabs(const std::vector<std::string>& buttons, const std::vector<std::string>& pages, int chosen,
            std::function<void(int)> then = {}) const;

 protected:
  void SetRoot(Ref<Object> root) { root_ = root; }

 private:
  template <class T>
  Ref<T> Part(std::string_view name) const;  // the widget's own, or the first one below it
  void Live(std::string_view name, const char* what, Call update) const;
  void ShowTab(const std::vector<std::string>& buttons, const std::vector<std::string>& pages, int chosen) const;
  static Ref<Object> TakeRow(Ref<Object> list, const std::string& row, size_t index);
  static void HideRows(Ref<Object> list, const std::string& row, size_t from);

  Ref<Object> root_;
};

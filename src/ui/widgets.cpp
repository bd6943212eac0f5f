/*
 * Finds widgets by name below a root object and sets their text, picture, state and clicks. Most
 * setters go through Named() or Part(), which log what is missing and return nothing, so the
 * setter then does nothing. The live variants store a function in a LiveWidgets component on the
 * root, which runs it each frame. Rows of a list are taken by position among children of the same
 * name, so filling a list again reuses them.
 */
#include "ui/widgets.h"

#include <algorithm>
#include <cmath>

#include "engine/ui.h"
#include "frame/copy.h"
#include "frame/sound/audio_mannager.h"
#include "ui/page_frame.h"
#include "ui/sprites.h"

namespace {

// Runs what keeps the widgets of one page or row up to date.
class LiveWidgets final : public Component {
 public:
  void OnFrame() override {
    for (size_t i = 0; i < updates_.size(); ++i) {
      // The copied pointer keeps the function alive even if it replaces itself, and the index
      // stays valid when the vector grows.
      const auto update = updates_[i].update;  // it may add another one
      (*update)();
    }
  }
  // A known key gets its function replaced, so a reused row doesn't collect updates from earlier
  // fillings.
  void Set(std::string key, Widgets::Call update) {
    auto shared = std::make_shared<Widgets::Call>(std::move(update));
    const auto known = std::ranges::find(updates_, key, &Update::key);
    if (known != updates_.end())
      known->update = std::move(shared);
    else
      updates_.push_back({std::move(key), std::move(shared)});
  }

 private:
  struct Update {
    std::string key;
    std::shared_ptr<Widgets::Call> update;  // one, as it may remember what it did last
  };
  std::vector<Update> updates_;
};

// Searches level by level, so a direct child wins over a deeper widget of the same name.
Ref<Object> Nearest(const Ref<Object>& root, std::string_view name) {
  std::vector<Ref<Object>> open{root};
  for (size_t at = 0; at < open.size(); ++at) {
    const Object& object = *open[at];
    for (int i = 0; i < object.ChildCount(); ++i) {
      const Ref<Object> child = object.Child(i);
      if (child->Name() == name) return child;
      open.push_back(child);
    }
  }
  return nullptr;
}

}  // namespace

Ref<Object> Widgets::Named(std::string_view name) const {
  if (!root_ || name.empty()) return root_;
  // "Panel/ItemNum" is split at 5: the nearest "Panel" is searched for, then "ItemNum" is looked
  // up from there. Without a slash the whole name is the first part.
  const size_t first = std::min(name.find('/'), name.size());
  Ref<Object> found = Nearest(root_, name.substr(0, first));
  if (found && first < name.size()) found = found->Find(name.substr(first + 1));
  if (!found) engine::LogMissing(root_->Path() + " has no widget '" + std::string(name) + "'");
  return found;
}

template <class T>
Ref<T> Widgets::Part(std::string_view name) const {
  const Ref<Object> object = Named(name);
  if (!object) return nullptr;
  const Ref<T> part = object->GetInChildren<T>(true);
  if (!part) engine::LogMissing(object->Path() + " has no " + engine::ClassNameOf(typeid(T)));
  return part;
}

void Widgets::Text(std::string_view name, const std::string& text) const {
  if (const auto part = Part<engine::Text>(name)) part->SetText(text);
}

void Widgets::Picture(std::string_view name, const std::string& sprite) const { Picture(name, FindSprite(sprite)); }

void Widgets::Picture(std::string_view name, const Asset<engine::Sprite>& sprite) const {
  if (!sprite) return;
  if (const auto part = Part<engine::Image>(name)) part->SetSprite(sprite);
}

void Widgets::Fill(std::string_view name, float share) const {
  // A share such as 0 / 0 isn't finite and counts as empty.
  share = std::isfinite(share) ? std::clamp(share, 0.0f, 1.0f) : 0;
  const Ref<Object> object = Named(name);
  if (!object) return;
  // A slider takes precedence over an image, and its value is scaled: 0.25 of a maximum of 4 sets
  // 1.
  if (const auto slider = object->GetInChildren<engine::Slider>(true))
    slider->SetValue(share * slider->Max());
  else if (const auto image = Part<engine::Image>(name))
    image->SetFillAmount(share);
}

void Widgets::Tint(std::string_view name, engine::Color color) const {
  if (const auto part = Part<engine::Graphic>(name)) part->SetColor(color);
}

void Widgets::Show(std::string_view name, bool shown) const {
  // Touches the object only on a change, as ShowWhile() calls this every frame.
  if (const Ref<Object> object = Named(name); object && object->Active() != shown) object->SetActive(shown);
}

void Widgets::Enable(std::string_view name, bool enabled) const {
  const Ref<Object> object = Named(name);
  if (!object) return;
  // No material means the normal look, so enabling takes the grey away from the images below too.
  const Asset<engine::Material> look = enabled ? nullptr : GreyLook();
  if (const auto button = object->GetInChildren<engine::Button>(true)) button->SetInteractable(enabled);
  for (const Ref<engine::Image>& image : object->GetAllInChildren<engine::Image>(true)) image->SetMaterial(look);
}

void Widgets::Click(std::string_view name, Call call) const {
  const auto button = Part<engine::Button>(name);
  if (!button) return;
  // Rows are filled repeatedly; without this a tap would also run the calls of earlier fillings.
  button->ClearClicks();
  button->OnClick([button, call = std::move(call)] {
    const Ref<PageFrame> page = button->object()->GetInParents<PageFrame>();
    if (page && page->Closing()) return;  // what it offered is over
    AudioMannager::Instance().ButtonClick();
    call();
  });
}

void Widgets::Live(std::string_view name, const char* what, Call update) const {
  if (!Named(name)) return;
  // Runs once right away, so the widget is correct before the next frame. What the function
  // remembers from this run moves along with it.
  update();
  root_->GetOrAdd<LiveWidgets>()->Set(std::string(name) + what, std::move(update));
}

void Widgets::ShowWhile(std::string_view name, Test test) const {
  // The update sits on the root and not on the widget, so a hidden child can still be shown again.
  Live(name, " shown", [widget = Named(name), test = std::move(test)] { Widgets(widget).Show("", test()); });
}

void Widgets::EnableWhile(std::string_view name, Test test) const {
  // -1 equals neither false nor true, so the first run applies the state; after that only a change
  // does.
  Live(name, " enabled", [widget = Named(name), test = std::move(test), was = -1]() mutable {
    if (const int now = test(); std::exchange(was, now) != now) Widgets(widget).Enable("", now);
  });
}

void Widgets::LiveText(std::string_view name, std::function<std::string()> text) const {
  const auto part = Part<engine::Text>(name);
  if (part) Live(name, " text", [part, text = std::move(text)] { part->SetText(text()); });
}

void Widgets::LiveFill(std::string_view name, std::function<float()> share) const {
  Live(name, " fill", [widget = Named(name), share = std::move(share)] { Widgets(widget).Fill("", share()); });
}

void Widgets::BringUp() const {
  const auto list = root_->GetInParents<engine::ScrollView>();
  const Ref<engine::Rect> rows = list->Content(), view = rows->object()->Parent()->Get<engine::Rect>();
  // How far this row lies below the first one. With 540 above it, rows of 1800 and a view of 800,
  // 1000 are hidden and the position becomes 1 - 0.54 = 0.46, where 1 is the top. Rows near the
  // end stop at 0.
  const float above = root_->Parent()->Child(0)->LocalPosition().y - root_->LocalPosition().y;
  const float hidden = rows->Size().y - view->Size().y;
  if (hidden > 0) list->SetVerticalPosition(1 - std::min(1.0f, above / hidden));
}

void Widgets::ShowTab(const std::vector<std::string>& buttons, const std::vector<std::string>& pages,
                      int chosen) const {
  for (int i = 0; i < static_cast<int>(buttons.size()); ++i) {
    const Widgets button(Named(buttons[i]));
    button.Show("On", i == chosen);
    button.Show("Off", i != chosen);
  }
  for (int i = 0; i < static_cast<int>(pages.size()); ++i) Show(pages[i], i == chosen);
}

void Widgets::Tabs(const std::vector<std::string>& buttons, const std::vector<std::string>& pages, int chosen,
                   std::function<void(int)> then) const {
  for (int i = 0; i < static_cast<int>(buttons.size()); ++i) {
    // Captures a copy with the same root, because this object may be a temporary one.
    Click(buttons[i], [self = Widgets(root_), buttons, pages, i, then] {
      self.ShowTab(buttons, pages, i);
      if (then) then(i);
    });
  }
  ShowTab(buttons, pages, chosen);
  // The first choice is reported too, not only later taps.
  if (then) then(chosen);
}

Ref<Object> Widgets::TakeRow(Ref<Object> list, const std::string& row, size_t index) {
  for (const Ref<Object>& child : list->Children()) {
    // The index counts down only at children of this name, so others in the list don't shift the
    // rows.
    if (child->Name() != row || index-- > 0) continue;
    child->SetActive(true);
    return child;
  }
  const Ref<Object> made = Copy(row);
  if (!made) return nullptr;
  // The name is what lets the next filling find this row.
  made->SetName(row);
  made->SetParent(list, Keep::Local);
  return made;
}

void Widgets::HideRows(Ref<Object> list, const std::string& row, size_t from) {
  for (const Ref<Object>& child : list->Children())
    if (child->Name() == row && (from == 0 || from-- == 0)) child->SetActive(false);
}

/*
 * Creates pages from their templates and closes them by name. Open checks the rules in the
 * template's PageFrame before anything is copied, lets Put make the copy and hand over the values,
 * and then registers the frame through Opened. A piece made by Put alone is not registered, so
 * IsOpen and Close by name don't find it.
 */
#include "ui/page.h"

#include "frame/assets/asset_manager.h"
#include "frame/copy.h"
#include "frame/game_configs.h"
#include "ui/page_frame.h"

using Pellmora::Asset::AssetManager;

constexpr int kMostAlike = 10;  // whatever a server asks for

Ref<Object> Page::Open(const std::string& name, Values given) {
  if (!Exists(name)) return nullptr;
  const Ref<Object> original = Original(name);
  const Ref<Object> layer = Find("FunctionInterface");
  if (!original || !layer) return nullptr;
  if (const Ref<PageFrame> frame = original->Get<PageFrame>()) {
    // Top passes over panels that are closing, so such a page can open while the last one still
    // slides out.
    if (frame->alone && PageFrame::Top()) return nullptr;
    if (PageFrame::Count(name) >= (frame->again ? kMostAlike : 1)) return nullptr;
  }
  const Ref<Object> opened = Put(name, layer, std::move(given));
  if (const Ref<PageFrame> frame = opened->Get<PageFrame>()) frame->Opened(name);
  return opened;
}

Ref<Object> Page::Put(const std::string& name, Ref<Object> parent, Values given) {
  const Ref<Object> made = parent ? Copy(name, parent) : nullptr;
  if (!made) return nullptr;
  made->SetName(name);
  // The values arrive after the copy is made, so OnCreate must not ask for them.
  if (const Ref<Page> page = made->Get<Page>()) page->given_ = std::move(given);
  return made;
}

bool Page::Exists(const std::string& name) { return AssetManager::Instance().Exists(GameConfigs::GetUIPath(name)); }

bool Page::IsOpen(const std::string& name) { return static_cast<bool>(PageFrame::Find(name)); }

void Page::Close(const std::string& name) {
  if (const Ref<PageFrame> frame = PageFrame::Find(name)) frame->Close();
}

void Page::Close() {
  if (const Ref<PageFrame> frame = object()->Get<PageFrame>())
    frame->Close();
  else
    Destroy(object());
}

#include "ui/page.h"

#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "ui/page_frame.h"

using Pellmora::Asset::AssetManager;

Ref<Object> Page::Open(const std::string& name, Values given) {
  const auto original = AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath(name));
  const Ref<Object> layer = Find("FunctionInterface");
  if (!original || !layer) return nullptr;
  if (const Ref<PageFrame> frame = original->Root()->Get<PageFrame>()) {
    if (frame->alone && PageFrame::OpenCode() != 0) return nullptr;
    if (!frame->again && IsOpen(name)) return nullptr;
  }
  const Ref<Object> opened = Instantiate(original->Root(), layer);
  opened->SetName(name);
  if (const Ref<Page> page = opened->Get<Page>()) page->given_ = std::move(given);
  if (const Ref<PageFrame> frame = opened->Get<PageFrame>()) frame->Opened(name);
  return opened;
}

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

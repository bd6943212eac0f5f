/*
 * Makes the panel under the canvas at the first Show and reuses it; without a canvas, the next
 * Show tries again.
 */
#include "frame/loading_hub_window.h"

#include "engine/world.h"
#include "frame/copy.h"

void LoadingHubWindow::Show() {
  if (panel_)
    panel_->SetActive(true);
  else
    CreatePanel();
}

void LoadingHubWindow::Hide() {
  if (panel_) panel_->SetActive(false);
}

void LoadingHubWindow::CreatePanel() {
  if (const Ref<Object> canvas = Find("Canvas")) panel_ = Copy("LoadingWindow", canvas);
}

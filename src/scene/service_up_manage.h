#pragma once

#include "engine/names.h"

// The controller of a map scene, which pages and characters reach through `instance`.
class ServiceUpManage : public Component {
 public:
  static Ref<ServiceUpManage> instance;  // empty outside a map scene

  // Open pages; each is empty once the page is gone.
  Ref<Component> shopPlanePage, CardViewPlanePage;

  bool IsOpenShopOrCardPage() const { return shopPlanePage || CardViewPlanePage; }
  void RedDotIco_Get(bool isClose);  // red dots of the settings button and page, from the player's mail
  void RefreshActivityRankData();    // redraws the list of the open activity rank page
  void RefreshActivityMyRankData();  // redraws the player's own rank there

  void OnStart() override;
};

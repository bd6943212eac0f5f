#pragma once

#include "engine/names.h"

class UiMainInterface;

// The controller of a map scene, which pages and characters reach through `instance`.
class ServiceUpManage : public Component {
 public:
  static Ref<ServiceUpManage> instance;  // empty outside a map scene

  Ref<UiMainInterface> uiMainInterface;

  // Open pages; each is empty once the page is gone.
  Ref<Component> shopPlanePage, CardViewPlanePage;

  bool IsOpenShopOrCardPage() const { return shopPlanePage || CardViewPlanePage; }
  void RedDotIco_Get(bool isClose);  // red dots of the settings button and page, from the player's mail
  void RefreshActivityRankData();    // redraws the list of the open activity rank page
  void RefreshActivityMyRankData();  // redraws the player's own rank there

  // A reward flight has landed on the counter of cash (0), diamonds (1) or gold (2): the held-back gain shows.
  void EffectMoveEndDataRestore(int iType, float originalVal, float targetVal);

  void OnStart() override;
};

#pragma once

#include <string>

#include "engine/drawing/sprite.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"

class LoginSystemInterface;
class ObjectPoolManager;
class UiMainInterface;

// The controller of a map scene, which pages and characters reach through `instance`.
class ServiceUpManage : public Component, public MsgListener {
 public:
  static Ref<ServiceUpManage> instance;  // empty outside a map scene

  std::string useLanguage;  // column of the localised texts
  bool isKeyDown = false;   // taps on the resort are taken: once it stands, and not in the first lessons
  int curActivity = 0;      // id of the current limited-time activity
  ObjectPoolManager* objectPoolManager = nullptr;
  Ref<UiMainInterface> uiMainInterface;
  Asset<engine::SpriteAtlas> curSpAtlas, activityAtlas, KapaiSpAtlas;  // pictures of the interface, activity and cards

  // Open pages; each is empty once the page is gone.
  Ref<Component> shopPlanePage, CardViewPlanePage, selectMapProperty;

  bool IsOpenShopOrCardPage() const { return shopPlanePage || CardViewPlanePage; }
  bool IsOpenMapPage() const { return static_cast<bool>(selectMapProperty); }

  std::string GetLanguageContent(const std::string& uiName);
  Asset<engine::Sprite> GetLanguageSprite(const std::string& uiName);

  Ref<LoginSystemInterface> LoginSystemInterfaceInit(Ref<Object> parent);
  void ShowDownloadWindow();  // the small window that follows a map's download
  void HideDownloadWindow();
  void SetDownloadWindowOrder(int order);

  void SetAudioValue();              // silences what the player has switched off
  void RedDotIco_Get(bool isClose);  // red dots of the settings button and page, from the player's mail
  void RefreshActivityRankData();    // redraws the list of the open activity rank page
  void RefreshActivityMyRankData();  // redraws the player's own rank there

  // A reward flight has landed on the counter of cash (0), diamonds (1) or gold (2): the held-back gain shows.
  void EffectMoveEndDataRestore(int iType, float originalVal, float targetVal);

  void OnCreate() override;
  void OnStart() override;

 private:
  void InitPools();
  void UiMainInterfaceInit();
};

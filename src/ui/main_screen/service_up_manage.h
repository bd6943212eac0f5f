#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"

class UiMainInterface;

// The front of a map scene, which pages and characters reach through `instance`. What it is made of stands beside it as
// components of its own, see templates/ui/ServiceUpManage.xml.
class ServiceUpManage : public Component, public MsgListener {
 public:
  static Ref<ServiceUpManage> instance;  // empty outside a map scene

  bool isKeyDown = false;  // taps are taken: once the map stands, and not in the first lessons
  int curActivity = 0;     // id of the current limited-time activity
  Ref<UiMainInterface> uiMainInterface;

  static bool IsOpenShopOrCardPage();
  static bool IsOpenMapPage();

  void ShowDownloadWindow();  // the small window that follows a map's download
  void HideDownloadWindow();
  void SetDownloadWindowOrder(int order);

  static void SetAudioValue();  // silences what the player has switched off

  // A reward flight has landed on the counter of cash (0), diamonds (1) or gold (2): the held-back gain shows.
  void EffectMoveEndDataRestore(int iType, float originalVal, float targetVal);

  void OnCreate() override;
  void OnStart() override;

 private:
  static void InitPools();
  void UiMainInterfaceInit();
};

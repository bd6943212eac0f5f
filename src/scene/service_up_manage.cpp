#include "scene/service_up_manage.h"

#include "frame/audio_mannager.h"
#include "frame/game_configs.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "ui/ui_main_interface.h"

ENGINE_COMPONENT(ServiceUpManage);

Ref<ServiceUpManage> ServiceUpManage::instance;

void ServiceUpManage::OnStart() { instance = this; }

void ServiceUpManage::RedDotIco_Get(bool /*isClose*/) {
  if (GameConfigs::ADVersion) return;
}

void ServiceUpManage::RefreshActivityRankData() {}
void ServiceUpManage::RefreshActivityMyRankData() {}

void ServiceUpManage::EffectMoveEndDataRestore(int iType, float /*originalVal*/, float /*targetVal*/) {
  static constexpr const char* kSounds[] = {"getMoneySound", "getDiamondSound", "getGoldSound"};
  if (iType < 0 || iType > 2) return;
  GlobalDataManater& player = GlobalDataManater::Instance();
  if (iType == 0) player.GetCurMapData()->ClearTempCash();
  if (iType == 1) player.ClearTempDiamond();
  AudioMannager::Instance().PlaySound(kSounds[iType]);
}

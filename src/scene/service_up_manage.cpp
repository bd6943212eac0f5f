#include "scene/service_up_manage.h"

#include "frame/game_configs.h"

ENGINE_COMPONENT(ServiceUpManage);

Ref<ServiceUpManage> ServiceUpManage::instance;

void ServiceUpManage::OnStart() { instance = this; }

void ServiceUpManage::RedDotIco_Get(bool /*isClose*/) {
  if (GameConfigs::ADVersion) return;
}

void ServiceUpManage::RefreshActivityRankData() {}
void ServiceUpManage::RefreshActivityMyRankData() {}

/*
 * Keeps the waypoints and paths of a map current and equips characters to use them. Paths are
 * built when the map has loaded and again after each settled Msg_UpdateAIPoint; InitNPC then hands
 * the path ids, the entry point and the smoke effect to a character. OnDestroy disposes of the
 * shared point and area data.
 */
#include "guests/npc_manager.h"

#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/sound/audio_load.h"
#include "guests/data_area_manager.h"
#include "world/characters/action_base.h"
#include "world/characters/ai_prefab_load.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/region_reception.h"

ENGINE_COMPONENT(NPCManager);

void NPCManager::OnCreate() {
  DataAreaManager::GetAllPokerAreaName();
  DataAreaManager::GetAllMachineAreaName();
  DataAreaManager::GetAllServiceAreaName();
  DataAreaManager::GetAllVIPAreaName();
  On("Msg_UpdateAIPoint", [this](const Values&) {
    // Each message restarts the short wait, so a burst leads to one rebuild: messages at 0 and
    // 0.05 seconds build the paths at about 0.15.
    StopTask(onReceiveBuildFun);
    onReceiveBuildFun = StartTask(OnReceiveBuild());
  });
  On("Msg_LoadingMapFinish", [this](const Values&) {
    BuildPaths();
    // These counters are shared by the whole program, and CarBase only adds to or subtracts from
    // STOP_CAR_NUM, so each map must start from zero.
    Parameters::STOP_CAR_NUM = 0;
    Parameters::CURRENT_LINGER_NUM = 0;
    Parameters::BUNNYGIRL_RELAX_NUM = 0;
    Parameters::CURRENT_RECEPTION_NUM = 0;
    Parameters::EMPLOY_BUNNYGIRL = false;
    Parameters::EMPLOY_BUNNYGIRL_FULL = false;
  });
  smokePrefab = AIPrefabLoad::otherPref[Define::OtherPrefabKey::appear];
  AudioLoad::Init();
}

void NPCManager::InitNPC(NPCType npcType, ActionBase& npcAction, int id, Ref<Object> bornPoint) const {
  npcAction.SetNPCType(npcType);
  npcAction.SetId(id);
  npcAction.SetStartPoint(bornPoint);
  npcAction.SetBornPoint(bornPoint);
  npcAction.SetPathIdList(findPath.GetPathIdList());
  npcAction.SetSmokePrefab(smokePrefab);
}

void NPCManager::BuildPaths() {
  findPath.InitPath(PointManager::AddMovePathPoints());
  PointManager::InitPlayRegionInfo(DataAreaManager::GetAllPlayGameAreaName());
}

Task NPCManager::OnReceiveBuild() {
  findingPath = true;
  co_await Seconds(0.1f);
  BuildPaths();
  findingPath = false;
}

void NPCManager::OnDestroy() {
  PointManager::OnDispose();
  DataAreaManager::OnDispose();
  RegionReception::OnDispose();
  StopListening();
  findPath.OnDispose();
  DelegeteManager::RemoveAllEventListener();
}

/*
 * Starts the engine on the packed game data so that a test can open a whole map and let people
 * walk in it. Constructor and destructor bracket one run of the engine. A test first calls Own to
 * write areas into the player's data, then Enter or ChangeTo to load a scene. Both drive frames
 * until the message of the finished map sets ready_. After that Place puts a character at a
 * waypoint and Step lets game time pass.
 */
#pragma once

#include <string>

#include "app/session.h"
#include "engine/assets/bundle.h"
#include "engine/engine.h"
#include "engine/names.h"
#include "engine/scenes.h"
#include "frame/assets/asset_manager.h"
#include "frame/buses/msg_listener.h"
#include "frame/game_configs.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "tests/support/fresh_folder.h"
#include "world/characters/ai_prefab_load.h"
#include "world/characters/npc_manager.h"
#include "world/layout/data_manager.h"
#include "world/points/point_manager.h"

// The packed maps, without a game server: the player owns whatever `Own` gives him.
class RealMap : public MsgListener {
 public:
  RealMap() {
    engine::SetLogLevel(engine::LogLevel::Error);
    const std::string data = app::DataFolder();
    engine::Engine::Start({data + "/streaming", folder_, data, folder_});
    GameConfigs::LoadAssetMode = AssetLoadMode::LocalAssetBundler;
    AssetManager::Instance().InitMode(AssetLoadMode::LocalAssetBundler, -1, 0);
    DataManager::Instance().InitConfiguration();
    AIPrefabLoad::Init();
    // Only raises a flag; WaitForMap looks at it between frames.
    On("Msg_LoadingMapFinish", [this](const Values&) { ready_ = true; });
  }
  ~RealMap() override {
    engine::Engine::Stop();
    // The lists are static and outlive this object. Emptied here, they hand the next game no
    // characters from an engine that has stopped.
    AIPrefabLoad::npcPrefabList.clear();
    AIPrefabLoad::npcInfoList.clear();
    AIPrefabLoad::otherPref.clear();
  }

  // Every area of the map, finished, with its facilities at their first level or at their last.
  void Own(const std::string& map, bool best) {
    const auto data = std::make_shared<MapData>();
    data->MapId = map;
    auto& maps = GlobalDataManater::Instance().m_mapDataDic;
    // An older entry for the same map goes first, so a second call with another `best` replaces
    // the areas instead of leaving two entries for one map.
    std::erase_if(maps, [&](const auto& owned) { return owned->MapId == map; });
    maps.push_back(data);
    ExcelDataHelper& tables = ExcelDataHelper::Instance();
    for (const RowData* area : tables.GetRowList("SceneArea", "scene_id", map)) {
      const auto region = std::make_shared<RegionData>();
      region->RegionId = tables.GetValue(area, "id");
      region->RegionName = tables.GetValue(area, "area_id");
      // A facility's row is the area's id times 100 plus its index: area 12 has 1200, 1201 and so
      // on. The first missing row ends the area, so the numbers must have no gap, and the limit of
      // 100 keeps area 12 out of 1300, which belongs to area 13.
      for (int item = 0; item < 100; ++item) {
        const RowData* first = tables.GetRow("SceneAreaFacility", std::to_string(ToInt(region->RegionId) * 100 + item));
        if (!first) break;
        // The level table is searched by the facility's itemId, while the region keeps the
        // facility's own row id.
        const std::string level = tables.GetValue("SceneAreaFacilityLevel", tables.GetValue(first, "itemId"), "lv_max");
        region->ItemDatas.emplace_back(first->id, best ? ToInt(level) : 1);
      }
      data->RegionDatas.push_back(region);
    }
  }

  // True once its scene is built.
  bool Enter(const std::string& map) {
    GlobalDataManater::Instance().m_mapId = map;
    // Lowered before the load: an older map's message must not count for this one, and a message
    // sent during the load must not be wiped out.
    ready_ = false;
    const auto bundle = AssetManager::Instance().LoadBundle<engine::Bundle>(GameConfigs::GetScenePath("Level" + map));
    if (!bundle) return false;
    engine::Scenes::Load(bundle->ScenePaths().at(0));
    return WaitForMap();
  }
  // By way of the scene between two maps.
  bool ChangeTo(const std::string& map) {
    GlobalDataManater& player = GlobalDataManater::Instance();
    // Saved before m_mapId is overwritten, or the map being left would be lost.
    player.PrevMapId = player.m_mapId;
    player.m_mapId = map;
    ready_ = false;
    engine::Scenes::Load("ChangeScene");
    return WaitForMap();
  }

  // Somebody who stands at a waypoint and can walk.
  template <class Character>
  static Ref<Character> Place(Ref<Object> point) {
    // Call this only with a map open, because the NPCManager is looked up by name in the scene.
    const Ref<Object> object = engine::NewObject("custom");
    object->SetLayer("Water");
    object->SetPosition(PointManager::FloorUnder(point));
    const Ref<Character> character = object->Add<Character>();
    character->Init();
    engine::Find("NPCManager")->Get<NPCManager>()->InitNPC(NPCType::custom, *character, 1, point);
    return character;
  }

  // Stops when no more than half a frame is left, so float rounding neither adds nor drops one: 1
  // second at 1/30 gives 30 frames, and 0.04 gives one.
  static void Step(float seconds, float frame = 1 / 30.f) {
    for (float left = seconds; left > frame / 2; left -= frame) engine::Engine::Frame(frame);
  }

 private:
  using AssetManager = Pellmora::Asset::AssetManager;

  // Gives up after 300 frames, ten seconds of game time, and then returns false.
  bool WaitForMap() {
    for (int frame = 0; frame < 300 && !ready_; ++frame) engine::Engine::Frame(1 / 30.f);
    return ready_;
  }

  // Initialised before the constructor's body, which hands it to the engine twice.
  std::string folder_ = FreshFolder();
  bool ready_ = false;
};

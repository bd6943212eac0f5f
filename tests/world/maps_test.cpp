#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "engine/bundle.h"
#include "engine/engine.h"
#include "engine/scenes.h"
#include "frame/asset_manager.h"
#include "frame/excel_data_helper.h"
#include "frame/extension_string.h"
#include "frame/game_configs.h"
#include "frame/msg_listener.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "scene/region_data.h"
#include "world/data_manager.h"
#include "world/facility_rows.h"
#include "world/model_manager.h"

namespace {

using Pellmora::Asset::AssetManager;

// Every map as it is packed, in its own scene.
class Maps : public testing::TestWithParam<const char*> {
 protected:
  Maps() {
    std::filesystem::create_directories(folder_);
    const std::string data = RESORT_DATA;
    engine::SetLogSink([this](engine::LogLevel level, std::string_view text) {
      if (level != engine::LogLevel::Info || text.starts_with("Creat Model Error")) complaints.emplace_back(text);
    });
    engine::Engine::Start({data + "/streaming", folder_, data, folder_ + "/temporary"});
    GameConfigs::LoadAssetMode = AssetLoadMode::LocalAssetBundler;
    AssetManager::Instance().InitMode(AssetLoadMode::LocalAssetBundler, -1, 0);
    player.m_mapId = GetParam();
    player.m_mapDataDic = {std::make_shared<MapData>()};
    player.m_mapDataDic[0]->MapId = player.m_mapId;
    DataManager::Instance().InitConfiguration();
  }
  ~Maps() override {
    engine::SetLogSink({});
    engine::Engine::Stop();
    std::filesystem::remove_all(folder_);
  }

  // All areas finished and every facility at its highest level.
  void OwnEverything() {
    ExcelDataHelper& tables = ExcelDataHelper::Instance();
    for (const RowData* area : tables.GetRowList("SceneArea", "scene_id", player.m_mapId)) {
      const auto region = std::make_shared<RegionData>();
      region->RegionId = area->id;
      region->RegionName = tables.GetValue(area, "area_id");
      for (const RowData* facility : tables.GetRowList("SceneAreaFacility", "regionId", area->id)) {
        const RowData* level = FacilityRows::Instance().Level(ToInt(tables.GetValue(facility, "itemId")));
        ItemData& item = region->ItemDatas.emplace_back();
        item.Id = facility->id;
        item.Level = FacilityRows::Number(level, "lv_max");
      }
      player.m_mapDataDic[0]->RegionDatas.push_back(region);
    }
  }

  bool Open() {
    struct Hearer : MsgListener {
      Hearer() {
        On("Msg_LoadingMapFinish", [this](const Values&) { ready = true; });
      }
      bool ready = false;
    } map;
    const std::string name = "Level" + player.m_mapId;
    const auto bundle = AssetManager::Instance().LoadBundle<engine::Bundle>(GameConfigs::GetScenePath(name));
    if (!bundle) return false;
    engine::Scenes::Load(bundle->ScenePaths().at(0));
    for (int frame = 0; frame < 30 && !map.ready; ++frame) engine::Engine::Frame(1.f / 30);
    engine::Engine::Frame(1.f / 30);
    return map.ready;
  }

  GlobalDataManater& player = GlobalDataManater::Instance();
  std::vector<std::string> complaints;

 private:
  std::string folder_ = testing::TempDir() + "maps_" + std::to_string(::getpid());
};

}  // namespace

TEST_P(Maps, OpensAsANewPlayerFindsIt) {
  EXPECT_TRUE(Open());
  EXPECT_THAT(complaints, testing::IsEmpty());
  EXPECT_FALSE(DataManager::Instance().MapDetails.UnlockRegionInfo.empty());
}

TEST_P(Maps, OpensWithEverythingBuiltAndUpgraded) {
  OwnEverything();
  EXPECT_TRUE(Open());
  EXPECT_THAT(complaints, testing::IsEmpty());
  const MapDetails& map = DataManager::Instance().MapDetails;
  EXPECT_TRUE(map.LockRegionInfo.empty());
  int items = 0;
  for (const auto& [region, list] : map.MapItemDetails) {
    for (const DataManager::Item& item : list) {
      ++items;
      EXPECT_EQ(item->ModelLevel, FacilityRows::Number(FacilityRows::Instance().Level(item->ItemID), "lv_max"))
          << region << " " << item->ItemID;
    }
  }
  EXPECT_GT(items, 50);
}

INSTANTIATE_TEST_SUITE_P(All, Maps, testing::Values("1", "2", "3", "4", "5", "101"));

/*
 * Sets up a map without packed assets: Open turns the rows and the layout into tables, templates
 * and JSON text, stored under the names the world code looks up, and then starts a ModelManager on
 * empty parent objects. The helpers below it read the result back from EquipParent and from
 * DataManager's records. Fill the rows, the layout and the player's map and levels before Open.
 * The layout, the player and the configured assets live outside the fixture, so its constructor
 * sets their starting values.
 */
#pragma once

#include <memory>

#include "engine/assets/template_reader.h"
#include "engine/drawing/mesh.h"
#include "engine/drawing/rendering.h"
#include "engine/json.h"
#include "engine/motion/animation.h"
#include "engine/motion/animator.h"
#include "engine/physics/collider.h"
#include "frame/buses/msg_listener.h"
#include "frame/tables/excel_data_helper.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "tests/frame/frame_test.h"
#include "world/layout/data_manager.h"
#include "world/models/model.h"
#include "world/models/model_manager.h"

// A small map: its layout stands in `layout`, its tables in `rows`; every row of "Model" has a template.
class MapTest : public FrameTest {
 protected:
  using Lines = std::vector<std::string>;

  MapTest() {
    GameConfigs::ADVersion = false;
    player.m_mapId = "5";
    // The layout is one static object for all tests, so regions of an earlier test have to be
    // cleared.
    layout() = {};
    const char* yanwu = "<node name=\"Yanwu\"/>";
    const auto tandong = engine::ReadTemplate("<node name=\"tandong\"><Animator/></node>", "tandong.xml");
    // A bounce of 1 s that grows from 0.3 to full size; the upgrade test times its steps by it.
    tandong->Root()->Get<engine::Animator>()->SetController(engine::ReadAnimation(
        R"(<animation><state name="bounce" length="1" loops="false"><scale keys="0: 0.3; 1: 1"/></state></animation>)",
        "tandong.xml"));
    Configure("yanwu", engine::ReadTemplate(yanwu, "yanwu.xml"));
    Configure("tandong", tandong);
  }

  template <class T>
  static void Configure(const std::string& name, Asset<T> asset) {
    // A name configured again gets the new asset, which lets one test open several maps in a row.
    DataManager::Instance().ConfigurationPrefabs[name] = asset;
  }

  // Each template is a box of 3 × 1 × 1 m with a part on top.
  static void UseTemplates(const Lines& rows) {
    const auto mesh =
        std::make_shared<engine::Mesh>("box", std::vector<engine::Shape>{{.at = {0, 0.5f, 0}, .size = {3, 1, 1}}});
    const Ref<Object> container = engine::NewTemplateObject("itemperfabs0");
    for (const std::string& line : rows) {
      const size_t at = line.find("model=");
      if (!line.starts_with("Model ") || at == line.npos) continue;
      // Cuts out the text between "model=" and the next space. If no space follows, find returns
      // npos and substr stops at the end of the line.
      const Ref<Object> item = engine::NewTemplateObject(line.substr(at + 6, line.find(' ', at) - at - 6), container);
      item->Add<engine::MeshRenderer>()->SetMesh(mesh);
      item->Add<engine::Animator>();
      engine::NewTemplateObject("Top", item)->Add<engine::MeshRenderer>()->SetMesh(mesh);
    }
    Configure<Template>("itemperfabs0", std::make_shared<Template>(container));
  }

  // Adds a region without looking for one of the same name. Finish with the reference before the
  // next call, since adding a region can move the others.
  static RegionSaveInfo& Region(const std::string& name, bool locked = false) {
    RegionSaveInfo& region = layout().SaveRegionInfo.emplace_back();
    region.RegionName = name;
    region.Look = locked;
    region.AreaMeshData = {{10, 0, 20, ""}};
    return region;
  }
  // Integer division drops the two digits of the level: 120203 becomes key 1202. Waypoints use the
  // same form, with 900000 plus their kind as the model. The rotation is the identity quaternion.
  static ItemInfo Entry(int model, int id, int level, const std::string& place, const std::string& region) {
    return {.ModelType = model,
            .ItemID = id,
            .ModelKeyID = id / 100,
            .ModelLevel = level,
            .StartPosition = place,
            .StartRotation = "0,0,0,1",
            .StartScale = "1,1,1",
            .RelationID = "",
            .RegionName = region};
  }
  static MapInfo& layout() {
    static MapInfo info;
    return info;
  }

  // The scene of the current map, without its scenery.
  void Open() {
    // A copy, so that opening again doesn't add the Scene rows twice.
    Lines tables = rows;
    for (const char* map : {"Scene 1 shift_x=77.9 shift_z=335.3", "Scene 4 shift_x=16.6 shift_z=-117.7",
                            "Scene 5 shift_x=65.2 shift_z=79.7 roofs=KV5_G_dizuo/KV5_G_wuding"})
      tables.push_back(map);
    UseTables(tables);
    UseTemplates(rows);
    // The layout is frozen into text here; later changes to it don't reach the open map.
    Configure<engine::TextAsset>("Map" + player.m_mapId, std::make_shared<engine::TextAsset>(
                                                             "Map" + player.m_mapId, engine::Json(layout()).dump()));
    const Ref<Object> all = engine::NewObject("AllItem");
    engine::NewObject("EquipParent", all);
    scene = engine::NewObject("ModelManager")->Add<ModelManager>();
    Step(0.05f);
  }
  std::shared_ptr<RegionData> Own(const std::string& id, const std::string& name,
                                  const std::vector<std::pair<std::string, int>>& levels) {
    // The first call ties the player's data to the current m_mapId, so choose the map before it.
    // Later calls add regions to the same map.
    if (player.m_mapDataDic.empty()) {
      player.m_mapDataDic.push_back(std::make_shared<MapData>());
      player.m_mapDataDic[0]->MapId = player.m_mapId;
    }
    const auto region = std::make_shared<RegionData>();
    region->RegionId = id;
    region->RegionName = name;
    for (const auto& [item, level] : levels) {
      ItemData& data = region->ItemDatas.emplace_back();
      data.Id = item;
      data.Level = level;
    }
    player.m_mapDataDic[0]->RegionDatas.push_back(region);
    return region;
  }

  // Names of the children of "EquipParent" that are shown, or all.
  Lines Placed(bool hidden = false) const {
    Lines names;
    for (Ref<Object> child : scene->EquipParent()->Children())
      if (hidden || child->Active()) names.push_back(child->Name());
    return names;
  }
  Ref<Model> Item(const std::string& name) const {
    // Built objects carry their template's name with "(Clone)" added.
    const Ref<Object> found = scene->EquipParent()->Find(name + "(Clone)");
    return found ? found->Get<Model>() : nullptr;
  }
  // "kind x,y,z" of a region's waypoints.
  static Lines Waypoints(const std::string& region) {
    Lines points;
    for (const auto& point : DataManager::Instance().MapDetails.MovePointDetails.at(region)) {
      std::string text = std::to_string(point->ModelType);
      for (engine::Vec3 at : point->StartPosition) text += fmt::format(" {:.2f},{:.2f},{:.2f}", at.x, at.y, at.z);
      points.push_back(text);
    }
    return points;
  }

  // Initialised before the constructor's body, which already uses it, although it is declared down
  // here.
  GlobalDataManater& player = GlobalDataManater::Instance();
  Ref<ModelManager> scene;
  Lines rows;
};

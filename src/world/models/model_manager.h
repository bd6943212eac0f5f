#pragma once

#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "player/kinds/work_type.h"
#include "world/layout/item_details.h"
#include "world/layout/item_info.h"
#include "world/layout/region_build_type.h"
#include "world/layout/region_save_info.h"
#include "world/models/tips_type.h"

class Model;

// Builds a map from its layout, and shows what changes in it: levels of facilities, finished regions, build sites,
// markers. "Msg_LoadingMapFinish" tells that a map is ready.
class ModelManager : public Component, public MsgListener {
 public:
  inline static Ref<ModelManager> Instance;  // of the current map

  void OnCreate() override;
  void OnStart() override;

  Ref<Object> AllModel;             // "AllItem"
  std::vector<Ref<Object>> Models;  // item templates by column "index" of table "Model"
  int AddCableCarCount = 0;

  // --- building the map
  void InitItemManager();
  void SortItems();
  void CreatRegion(const RegionSaveInfo& regionSaveInfo, bool isLock);
  // Empty when the model has no template. `init`: without effects; `addMovePoint`: with its waypoints.
  Ref<Object> CreatItem(const ItemInfo& itemInfo, bool init, const std::string& regionName, bool isLock,
                        bool addMovePoint);
  // Places for the vehicles that a car park or a landing of that level takes; `itemID` 0: the item's own.
  void CreatParkingPoint(const ItemInfo& itemInfo, int itemID, bool itemEff, Ref<Object> item);
  static Vec3 GetMapShiftPos();  // layout place minus this is the scene place
  void LoadingMapFinish(const std::string& mapName);
  void DayNightChange(WorkType workType);
  Task Recycle(Ref<Object> go, float time);  // back to its pool after so many seconds
  Ref<Object> TakeSmoke();                   // out of its pool, below EquipParent; may be empty
  Ref<Object> EquipParent() const { return equip_; }

  // --- regions
  void ShowRegionColliderAndItem(const std::string& regionName);
  void ChangeRegionBuildType(const std::string& regionName, RegionBuildType regionBuildType);
  Ref<Object> GetRegionColliderByName(const std::string& regionName);  // its roof while that is shown, else its trigger
  Vec3 GetRegionCentreByName(const std::string& regionName);

  // --- facilities
  void UpgradeItem(const ItemInfo& itemInfo, const ItemDetails& itemDetails, bool upgrade, bool init);
  std::vector<Ref<Object>> GetHighLightModelList(Ref<Object> subject);  // with its chairs
  static int GetSceneAreaFacilityID(Ref<Object> modelTransform, const std::string& regionName);
  static int GetSceneAreaFacilityID(const std::string& relationID, int regionId);
  static Vec3 GetModelPosition(int sceneAreaFacilityID);
  Ref<Object> GetModelBySceneAreaFacilityID(int sceneAreaFacilityID);

  // --- markers
  void CreatTips(const std::string& regionName, TipsType tipsType, bool show);
  void CreatTips(Ref<Object> go, TipsType tipsType, bool show);
  Ref<Object> CreatTips(Vec3 position, TipsType tipsType, const std::string& area_id, const std::string& gameID);
  static Ref<Object> CreatTipsModel(TipsType tipsType);

 private:
  Task MakeReady(std::string mapName);
  void TakeTemplates(const engine::Asset<Template>& container);

  Ref<Object> Roof() const;
  Ref<Object> RoofPiece(const std::string& regionName) const;  // covers the region until it is built
  Ref<Object> RegionObject(const std::string& regionName) const;

  std::vector<Ref<Model>> PlacedItems() const;
  void ReplaceItem(Ref<Model> old, const ItemInfo& itemInfo, bool init);
  void Highlight(Ref<Object> item, int id);
  static void PlayUpgrade(Ref<Object> item, int itemID);

  Ref<Object> equip_;  // parent of region triggers and placed items
};

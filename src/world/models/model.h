#pragma once

#include <string>
#include <vector>

#include "engine/names.h"
#include "world/models/model_state_type.h"

// An item placed on the map: which facility it is, where the layout has it, and the effect of its upgrades.
class Model : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;
  void Fields(engine::Fields& f) override;

  void UpgradeItemEff(bool childAnim);  // smoke and a bounce, of each part by itself when `childAnim`

  int ModelType = 0;  // row of table "Model"
  int ModelKeyID = 0, ModelLevel = 0;
  int ItemID = 0;  // row of table "SceneAreaFacilityLevel"
  ::ModelStateType ModelStateType = ::ModelStateType::Null;
  Vec3 StartPosition{0};  // as the layout has it
  Quat StartRotation = engine::kNoTurn;
  Vec3 StartScale{1};
  std::string RegionName;
  std::string RelationID;  // key of the table that it belongs to

  bool YanwuEff = true;              // upgrades smoke
  std::vector<Ref<Object>> grandFa;  // parts that an effect has moved elsewhere
  int LancheSwitch = 0;              // cable car: half of the round that was announced last

 private:
  void Ride();
  Task Bounce(bool childAnim);
  static Ref<Object> NewBounce(const Object& part);  // where the part stands
  void Smoke();
  Task ShowPiece();

  std::vector<Ref<Object>> smoke_;  // smoke that is out
  float wait_update_ = 0;           // seconds until a cable car sets off
};

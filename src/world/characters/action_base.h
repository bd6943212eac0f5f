#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/layers.h"
#include "engine/names.h"
#include "player/kinds/npc_type.h"
#include "world/points/find_path.h"

struct NPCInfos;
class PathGraph;

namespace engine {
class Animator;
class AudioSource;
class CapsuleMover;
}  // namespace engine

// Base of every character that moves through the resort: guests, staff, vehicles, card characters. It walks the
// shortest way from its start waypoint to its end waypoint, and does one thing at a time, written as a routine:
//   Task BusinessGuest::Visit() {
//     const Ref<Object> stage = PointManager::GetMovePointTran("sponsor_car", NPCPointType::GuestPoint, false);
//     if (!stage) co_await Instead(GoHome());
//     co_await WalkTo(stage);
//     Animate(AnimatKey::dance);             // until somebody says Do(GoHome())
//   }
class ActionBase : public Component {
 public:
  static constexpr const char* Anim_Param = "play";

  enum class State { stand, move, queued, wait, astern };  // it walks in `move` only
  struct Sex {
    static constexpr const char* girl = "0";
    static constexpr const char* boy = "1";
  };

  // What it does from now on, in place of what it does now. Within a routine say co_await Instead(…): after a plain Do
  // the lines up to the next wait would still run.
  void Do(Task task);
  Task Instead(Task other);
  void StopDoing() { StopTask(std::exchange(doing_, {})); }

  // Goes on once it is there. Without a way it tries again, and is treated as stuck every ten seconds.
  Task WalkTo(Ref<Object> point);
  void PlaceOn(Ref<Object> point);  // stands where the marker is and turned like it, feet on the floor
  void Animate(int motion) { SetAnimation(Anim_Param, motion); }
  void Face(Ref<Object> point);             // at once, upright
  void TurnLike(Ref<Object> point);         // as the marker is turned
  void Hold(const char* prop, bool shown);  // a piece of its model, by name; nothing when the model has none
  // The nearest thing in front of it, at the height of `level` or of its own middle.
  Ref<Object> Ahead(float metres, Ref<Object> level = {}, engine::LayerMask layers = engine::kAllLayers) const;
  void StandInLine();  // stops and waits …
  void GoOn();         // … and walks on to where it was going

  virtual void Init();
  virtual void Begin();
  virtual void Pause() { begin = false; }  // keeps the way and the target
  virtual void Resume();
  virtual void SetLookAt();
  virtual void SetNextTarget();
  virtual void Move();              // once a frame
  virtual void ProtectToReset() {}  // got nowhere for ten seconds
  virtual void BreastTheYarn();     // arrived
  virtual void ChangeShifts() {}    // each frame of the last metres
  virtual void SetAnimation(const std::string& aName, int key);
  virtual void OnDispose();

  void CaculatePath();
  void ProtectSelf();  // once a frame, notices when it is stuck
  void PlaySmokeEffect();

  State GetState() const { return state; }
  Ref<Object> GetStartPoint() const { return startPoint; }
  void SetStartPoint(Ref<Object> point) { startPoint = point; }
  Ref<Object> GetEndPoint() const { return endPoint; }
  void SetEndPoint(Ref<Object> point) { endPoint = point; }
  void SetBornPoint(Ref<Object> point) { bornPoint = point; }
  const std::string& GetRegionName() const { return regionName; }
  int GetId() const { return id; }
  void SetId(int number) { id = number; }
  // The row of table "NPCInfos" that it was made after: kind, sex, age. Empty for characters of the scene itself.
  const std::shared_ptr<const NPCInfos>& GetInfos() const { return infos; }
  void SetInfos(std::shared_ptr<const NPCInfos> row) { infos = std::move(row); }
  NPCType GetNPCType() const { return npcType; }
  void SetNPCType(NPCType type) { npcType = type; }
  bool GetBegin() const { return begin; }
  void SetPathIdList(FindPath::PathIds points) { pathIdList = std::move(points); }
  void SetSmokePrefab(Ref<Object> smoke) { smokePrefab = smoke; }
  Ref<Object> GetTransform() const { return moveTran; }

  void OnFrame() override {
    Move();
    ProtectSelf();
  }
  void OnDestroy() override { OnDispose(); }

 protected:
  void Plan(const PathGraph& ways);  // the way from the start to the end point
  bool SetOff();                     // false when there is no way

  std::vector<Ref<Object>> pathEnableList;  // waypoints still to come after the present target
  FindPath::PathIds pathIdList;             // all waypoints by number
  std::shared_ptr<const NPCInfos> infos;
  NPCType npcType = NPCType::custom;
  State state = State::stand;
  Vec3 prePosition{0};    // at the last look whether it is stuck
  Vec3 currentDirect{0};  // metres a second
  Ref<engine::CapsuleMover> controller;
  Ref<engine::Animator> animator;
  Ref<engine::AudioSource> audioSource;
  Ref<Object> currentTarget;
  Ref<Object> passed;    // the waypoint before it
  Ref<Object> moveTran;  // its own object
  Ref<Object> smokePrefab;
  Ref<Object> bornPoint, startPoint, endPoint;
  std::string regionName;
  float moveSpeed = 5;  // metres a second
  float gravity = 150;
  float stopDistance = 0.2f;    // from the end point
  float changeDirector = 0.2f;  // from the present target
  float pointUseDis = 0.5f;     // the same at a waypoint that somebody holds
  float pointNotUseDis = 0.2f;  // and at a free one
  float protectTime = 0;        // seconds without getting on
  float checkTime = 0;
  int id = 0;
  bool begin = false;     // on its way
  bool lookAting = true;  // faces its target
  bool arrived = false;   // since the last Begin
  Ref<Object> smokeEffect;

 private:
  TaskId doing_;
};

/*
 * Makes, numbers and takes back the characters of a map, and rebuilds their ways when regions
 * change. OnCreate adds the directors by class name and listens for messages; once the map is
 * loaded or a region is built, the ways are computed first and the directors told afterwards.
 * CreateNPC takes a figure from NPCPool or builds one from a loaded template, then places and
 * readies it; Release hands it back to the pool. OnDestroy also empties the static stores, which
 * would otherwise outlive the scene.
 */
#include "world/characters/npc_manager.h"

#include <algorithm>
#include <vector>

#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/lessons.h"
#include "frame/sound/audio_load.h"
#include "frame/tables/cs_extensions.h"
#include "player/kinds/npc_infos.h"
#include "world/characters/action_base.h"
#include "world/characters/ai_prefab_load.h"
#include "world/characters/director_part.h"
#include "world/characters/npc_pool.h"
#include "world/characters/npc_queued.h"
#include "world/data_area_manager.h"
#include "world/models/model_config.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/region_reception.h"
#include "world/probability_util.h"

ENGINE_COMPONENT(NPCManager);

namespace {

constexpr int kLastId = 999;  // numbers start again beyond it
constexpr Vec3 kTimeGate{43.9f, 2.9f, 42.2f};

NPCType TypeOf(const NPCInfos& who) {
  if (who.carType != CarType::none) return NPCType::car;
  // The relation is tested before the guest type, so a guest with a relation counts as a card
  // character.
  if (!who.relationId.empty()) return NPCType::card;
  return who.customType != CustomType::none ? NPCType::custom : NPCType::employee;
}

// Taps, waiting lines and progress bars tell characters by their names.
std::string NameOf(const NPCInfos& who, int id) {
  // A car is named by its car type and staff by their employee type; the others get the name of
  // the general type, so a guest with number 12 becomes "custom12".
  const NPCType type = TypeOf(who);
  return (type == NPCType::car                     ? CSExtensions::EnumToString(who.carType)
          : who.employeeType != EmployeeType::none ? CSExtensions::EnumToString(who.employeeType)
                                                   : CSExtensions::EnumToString(type)) +
         std::to_string(id);
}

// From the waypoint's marker down to the feet.
Vec3 Drop(NPCType type, const Object& point) {
  // With a marker at height 1, a guest starts at 0.2 and a car at 0.4. The rest move half a unit
  // against the marker's own up direction, so a tilted marker also shifts them sideways.
  if (type == NPCType::custom) return {0, -0.8f, 0};
  if (type == NPCType::car) return {0, -0.6f, 0};
  return point.Up() * -0.5f;
}

}  // namespace

void NPCManager::OnCreate() {
  On("Msg_UpdateAIPoint", [this](const Values& args) {
    // Regions pile up in the set until the task has waited, so a restart loses none of them, and
    // one reported twice is handled once.
    built_.insert(args.at(0).ToText());
    StartTask(on_receive_build_fun_, OnReceiveBuild());
  });
  On("Msg_LoadingMapFinish", [this](const Values&) { OnMapLoaded(); });
  On("Msg_BunnyGirlState", [](const Values& args) { Parameters::EMPLOY_BUNNYGIRL_FULL = args.at(0).As<int>() == 1; });
  On("Msg_TutorialFinish", [this](const Values&) { begin_create_ = true; });
  AudioLoad::Init();
  for (const char* part : {"GuestDirector", "VehicleDirector", "LessonGuests", "ServiceCalls", "StaffDirector",
                           "SecurityDirector", "CardDirector"})
    if (const engine::ClassInfo* info = engine::FindClass(part)) object()->Add(*info);
}

NPCManager::Template NPCManager::OneOf(const std::function<bool(const NPCInfos&)>& fits) {
  std::vector<Template> found;
  for (const auto& who : AIPrefabLoad::npcPrefabList)
    if (who->npc_prefab && fits(*who)) found.push_back(who);
  return ProbabilityUtil::OneOf(found);
}

Ref<ActionBase> NPCManager::CreateNPC(const Template& who, std::string_view behaviour, Ref<Object> bornPoint) {
  if (!bornPoint) LogWarning("NPCManager----->没有找到出生点");
  if (!who || !bornPoint) return nullptr;
  const NPCType type = TypeOf(*who);
  // A used figure of the same kind and class comes first; only without one is a new object built.
  Ref<ActionBase> npc = NPCPool::GetTransform(*who, behaviour);
  if (!npc) {
    const engine::ClassInfo* info = engine::FindClass(behaviour);
    if (!info) {
      LogWarning("NPCManager----->{} has no behaviour {}", who->name, behaviour);
      return nullptr;
    }
    const Ref<Object> object = Instantiate(who->npc_prefab, Parent());
    // The cast is unchecked, so the behaviour must name a class derived from ActionBase.
    npc = static_cast<ActionBase*>(object->Add(*info).Get());
    // Shadows are added only when a figure is built, so reuse doesn't give it a second one.
    const Ref<Object> shadow = AIPrefabLoad::otherPref[Define::OtherPrefabKey::RoleShadow];
    if (shadow && type != NPCType::car) Instantiate(shadow, object);
  }
  const int id = NewId();
  const Ref<Object> object = npc->object();
  object->SetName(NameOf(*who, id));
  object->SetLocalPosition(bornPoint->LocalPosition() + Drop(type, *bornPoint));
  object->SetLocalRotation(bornPoint->LocalRotation());
  const char* layer = type == NPCType::car ? Define::LayerName::car_and_boat : Define::LayerName::water;
  object->SetLayer(layer);
  // Only direct children follow the layer; anything deeper keeps its own.
  for (const Ref<Object>& child : object->Children()) child->SetLayer(layer);
  if (!npc->GetInfos()) npc->SetInfos(who);  // a figure stays who it is
  InitNPC(type, *npc, id, bornPoint);
  present_[id] = npc;
  return npc;
}

void NPCManager::Release(Ref<ActionBase> npc) {
  if (!npc) return;
  present_.erase(npc->GetId());
  // The count is set back only here, so numbers can run past 999 until somebody leaves. After 1000
  // it becomes 0, and the next number tried is 1.
  if (id_count_ > kLastId) id_count_ = 0;
  NPCPool::Push(npc->object());
}

int NPCManager::NewId() {
  // Numbers still in use are passed over: with 1 and 2 present, a count of 0 leads to 3. A number
  // whose character is gone counts as free. Asking contains first keeps the lookup from adding
  // empty entries.
  do ++id_count_;
  while (present_.contains(id_count_) && present_[id_count_]);
  return id_count_;
}

// Where the waypoints' parent stands, so that characters and waypoints share their local places.
Ref<Object> NPCManager::Parent() {
  if (!npc_parent_) {
    npc_parent_ = engine::NewObject(Define::ParentName::npc_parent);
    if (const Ref<Object> items = Find(ModelConfig::MapTypeEquip)) npc_parent_->SetPosition(items->Position());
  }
  return npc_parent_;
}

void NPCManager::InitNPC(NPCType npcType, ActionBase& npcAction, int id, Ref<Object> bornPoint) const {
  // Pooled figures pass through here too, so they get a new number and the current ways instead of
  // those from their last visit.
  npcAction.SetNPCType(npcType);
  npcAction.SetId(id);
  npcAction.SetStartPoint(bornPoint);
  npcAction.SetBornPoint(bornPoint);
  npcAction.SetPathIdList(find_path_.GetPathIdList());
  // Looked up for each character, because the effect may have finished loading since the last one;
  // it can still be empty.
  npcAction.SetSmokePrefab(AIPrefabLoad::otherPref[Define::OtherPrefabKey::appear]);
}

void NPCManager::BuildPaths() {
  find_path_.InitPath(PointManager::AddMovePathPoints());
  LightTimeGate();
}

// The time gate glimmers once its area is open.
void NPCManager::LightTimeGate() {
  const Ref<Object> glimmer = AIPrefabLoad::otherPref[Define::OtherPrefabKey::EFF_chuansongmendaiji];
  // Tried again whenever the ways are built, until the effect is loaded and the area open; the
  // kept reference prevents a second glimmer.
  if (!time_gate_ && glimmer && PointManager::IsOpen(DataAreaManager::RegionId::shuttle_time))
    time_gate_ = Instantiate(glimmer, kTimeGate, glimmer->LocalRotation());
}

void NPCManager::OnMapLoaded() {
  BuildPaths();
  Parameters::STOP_CAR_NUM = 0;
  Parameters::CURRENT_LINGER_NUM = 0;
  Parameters::BUNNYGIRL_RELAX_NUM = 0;
  Parameters::CURRENT_RECEPTION_NUM = 0;
  Parameters::EMPLOY_BUNNYGIRL = false;
  Parameters::EMPLOY_BUNNYGIRL_FULL = false;
  // During the tutorial this stays false until Msg_TutorialFinish arrives.
  begin_create_ = !Lessons::IsTutorial;
  for (const Ref<DirectorPart>& part : object()->GetAll<DirectorPart>()) part->OnMapReady();
}

// Another region may be finished meanwhile: then it begins anew, for all of them.
Task NPCManager::OnReceiveBuild() {
  // Open answers false from here until the new ways are there, so the directors can hold back
  // arrivals.
  finding_path_ = true;
  co_await Seconds(0.1f);
  BuildPaths();
  finding_path_ = false;
  // The set is emptied before the directors are told, so a region reported during these calls
  // waits for the next run and doesn't disturb this loop.
  for (const std::string& region : std::exchange(built_, {}))
    for (const Ref<DirectorPart>& part : object()->GetAll<DirectorPart>()) part->OnRegionBuilt(region);
}

void NPCManager::OnDestroy() {
  if (npc_parent_) Destroy(npc_parent_);
  PointManager::OnDispose();
  NPCPool::OnDispose();
  NPCQueued::OnDispose();
  DataAreaManager::OnDispose();
  RegionReception::OnDispose();
  StopListening();
  find_path_.OnDispose();
  DelegeteManager::RemoveAllEventListener();
}

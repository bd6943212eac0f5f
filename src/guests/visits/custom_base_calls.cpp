/*
 * Handles a guest's wish for a hostess, from the icon over its head to the return to its game.
 * TriggerService or OnReceiveTriggerService picks a service and shows the icon; CallService then
 * takes the hostess and starts one of two routines. WaitService stays at the table until
 * ServerArrive sets its flag, whereas SpecialService goes to a room at once. Both finish with
 * EndService before they go on with PlayOn, and server_, serving_ and guest_room_ carry the state
 * between them.
 */
#include "engine/assets/settings.h"
#include "engine/drawing/camera.h"
#include "engine/random.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "frame/first_time.h"
#include "frame/sound/audio_play.h"
#include "frame/tables/extension_string.h"
#include "guests/services/meanwhile.h"
#include "guests/visits/custom_base.h"
#include "player/global_data_manater.h"
#include "staff/call_service.h"
#include "staff/e_bunny_girl_action.h"
#include "staff/staff_director.h"
#include "ui/income_bar.h"
#include "world/camera_controller.h"
#include "world/characters/ai_prefab_load.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/points/region_reception.h"

using Area = DataAreaManager::RegionId;
using engine::Settings;
using namespace Define::AnimatKey;

namespace {

// The value of service_type_ is the index, so the order has to match BunnyServiceType.
constexpr const char* kIcons[] = {"", "drink", "play_with", "special"};  // by service
constexpr float kBubble = 3;  // metres over the feet: above the ring of a game

float ServiceTime() { return ToFloat(DataAreaManager::GetHandTimeValue(Area::service_table)); }

}  // namespace

// Every second time it wants something, if somebody can come.
void CustomBase::TriggerService() {
  // With no icon up, request 1 goes on, request 2 is dropped and 3 goes on. CallService sets the
  // count to 1, so the first request after a service is dropped. While an icon is up, nothing is
  // counted.
  if (serving_ || (!service_tran_ && ++requests_ % 2 == 0)) return;
  ChooseService();
  // A couple's room has a hostess of its own.
  const bool somebody = IsCouple() ? !engine::FindFirst<StaffDirector>()->FreeHostesses(regionName).empty()
                                   : Parameters::BUNNYGIRL_RELAX_NUM > 0 && PointManager::IsOpen(Area::service_table);
  if (Parameters::EMPLOY_BUNNYGIRL && somebody) ShowCall();
}

void CustomBase::OnReceiveTriggerService() {
  // Unlike TriggerService, this neither counts the request nor asks whether a hostess is free.
  if (service_tran_ || IsCouple()) return;
  ChooseService();
  ShowCall();
  // ShowCall leaves this empty when the prefab is not loaded, and then there is nothing to point
  // the lesson at.
  if (service_tran_) Fire("Msg_TutorialFirstServer", {service_tran_});
}

// Ladies take a drink. The special service needs a bed: that of its private room, or a guest room.
void CustomBase::ChooseService() {
  const bool suite = regionName.find(Area::viproom) != regionName.npos &&
                     Player().m_mapId != Define::LevelKey::level_1 &&
                     PointManager::GetMovePointTran(regionName, NPCPointType::BedPoint);
  const bool bed = IsCouple() ? suite : !PointManager::GetCorrectRegionName(Area::guest_room).empty();
  const bool lady = infos && infos->sex == Sex::girl;
  // The upper bound is exclusive: 4 allows the values 1 to 3, while 3 leaves out the special
  // service when there is no bed.
  service_type_ =
      lady ? BunnyServiceType::drinking : static_cast<BunnyServiceType>(engine::Random::Int(1, bed ? 4 : 3));
}

void CustomBase::ShowCall() {
  CloseService();
  const Ref<Object> prefab = AIPrefabLoad::otherPref[Define::OtherPrefabKey::CallService];
  if (!prefab) return;
  service_tran_ = Instantiate(prefab, object());
  service_tran_->SetLayer(Define::LayerName::water);
  service_tran_->SetLocalPosition({0, kBubble, 0});
  service_tran_->Add<::CallService>()->Init(this, EmployEvent::call_service);
  service_tran_->Find(kIcons[static_cast<int>(service_type_)])->SetActive(true);
  if (const auto camera = engine::Camera::Main()) {
    const Vec3 eye = camera->object()->Position();
    // Aims at the camera's x and z but at the icon's own height, so that with the guest's feet at
    // height 0 it turns without tilting.
    service_tran_->LookAt({eye.x, kBubble, eye.z});
  }
  if (service_type_ == BunnyServiceType::special) Fire("Msg_CallServiceEvent", {service_tran_, true});
}

void CustomBase::CloseService() {
  if (!service_tran_) return;
  if (service_type_ == BunnyServiceType::special) Fire("Msg_CallServiceEvent", {service_tran_, false});
  // The field is emptied as the icon goes, so a second call returns at the top.
  Destroy(std::exchange(service_tran_, nullptr));
}

void CustomBase::CallService(Ref<EBunnyGirlAction> hostess, Ref<Object> guestPoint) {
  CloseService();
  AudioPlay::PlayAudioOneShot(Define::ClipName::service_click, object()->Position());
  requests_ = 1;
  server_ = hostess;
  serving_ = true;
  // Cleared before WaitService starts, or an arrival from an earlier service would end the wait at
  // once.
  server_here_ = false;
  if (service_type_ == BunnyServiceType::special) return Do(SpecialService(guestPoint));
  Do(WaitService());
  // The exchange sets the flag and returns its old value, so the setting is stored and the event
  // fired only on the first call.
  if (std::exchange(Parameters::FIRST_CALLSERVICE, true)) return;
  Settings::SetText(Define::SettingsKey::First_CallService, "True");
  Fire("Msg_TutorialCallServer");
}

void CustomBase::ServerArrive(Ref<EBunnyGirlAction> hostess) {
  if (!hostess) return LogInfo("没有雇佣到兔女郎");
  server_here_ = true;
}

Task CustomBase::PlayOn() {
  co_await PlayGames();
  co_await Play();
}

// At its table, where it misses the rounds meanwhile.
Task CustomBase::WaitService() {
  const bool drinks = service_type_ == BunnyServiceType::drinking;
  {
    const Effect hearts(object(), drinks ? "EFF_daojiu" : "EFF_zuotuishang", {0, 2, 0});
    // The wait also ends when the hostess is gone or hidden; otherwise the guest would sit here
    // for good.
    co_await Until([this] { return server_here_ || !server_ || !server_->ActiveInScene(); });
    const InHand glass(this, {drinks ? "KVX_CT_yinliao" : ""});
    Animate(drinks ? drink : embraceGirl);
    Sound(drinks ? Define::ClipName::bar_sound : Define::ClipName::women_shy_sound);
    // The effect and the glass belong to this block and go when it ends, before the guest sits
    // again.
    co_await Seconds(ServiceTime());
  }
  Quiet();
  Animate(toSit);
  EndService();
  co_await Instead(PlayOn());
}

// To a bed and back to its seat. She goes with it.
Task CustomBase::SpecialService(Ref<Object> guestPoint) {
  LeaveTable();
  PlaceOn(guestPoint);
  Animate(hand_in_hand);
  co_await Seconds(0.7f);
  // Kept in the field so that EndService can give the room back, also when LetGo breaks off the
  // visit on the way.
  guest_room_ = guestPoint->Get<PointRecord>()->regionName;
  RegionReception::AddGuestRoom(guest_room_);
  if (CameraController::Instance && FirstTime("ShowSpecialService"))
    CameraController::Instance->LookRegionWithoutSize(guest_room_);
  // Without a bed point the guest skips the block and goes straight back to its game.
  if (const Ref<Object> bed = PointManager::GetMovePointTran(guest_room_, NPCPointType::BedPoint)) {
    co_await WalkTo(bed);
    const Unseen both(object());
    const Effect blanket(bed, Define::OtherPrefabKey::EFF_makeLove), hearts(bed, Define::OtherPrefabKey::EFF_aixin);
    PlaySmokeEffect();
    Sound(Define::ClipName::bed_jiya_sound);
    // The ring runs for the same ServiceTime() as the wait below. Its area is the hostess's work
    // region, or the guest's own region if she is no longer set.
    ShowIncomeBar({.over = object(),
                   .seconds = ServiceTime(),
                   .area = DataAreaManager::GetRegionId(server_ ? server_->GetWorkRegion() : regionName),
                   .special = true});
    co_await Seconds(ServiceTime());
  }
  Quiet();
  EndService();
  co_await Instead(PlayOn());
}

void CustomBase::EndService() {
  // She is released before the reference is dropped. With no hostess and no room this changes
  // nothing that matters, so LetGo can call it at any time.
  if (server_) server_->EndService();
  server_ = nullptr;
  serving_ = server_here_ = false;
  if (!guest_room_.empty()) RegionReception::ReduceGuestRoom(std::exchange(guest_room_, ""));
}

void CustomBase::DealerDismissal() {
  if (serving_ && service_type_ == BunnyServiceType::special) return;  // it finds out when it comes back
  Do(LoseDealer());
}

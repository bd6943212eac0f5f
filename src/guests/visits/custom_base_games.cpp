/*
 * Carries a guest from one area to the next. Play asks NextArea where to go; PlayIn gets a place
 * there, queues if it must, and hands over to UseService or PlayGames. At a table the dealer sets
 * the pace: DealerEarnings opens a round, DealerReadyGame and DealerSettle leave a cue, and
 * PlayTable waits for it and acts it out. At a machine the guest times its own rounds. Both count
 * them in playCount, which PlayedEnough compares with a limit.
 */
#include <algorithm>

#include "engine/random.h"
#include "engine/sound/audio.h"
#include "frame/define.h"
#include "frame/lessons.h"
#include "frame/tables/extension_string.h"
#include "guests/services/meanwhile.h"
#include "guests/services/services.h"
#include "guests/visits/custom_base.h"
#include "staff/custom_play_dic.h"
#include "staff/game_tables_action.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/points/region_reception.h"

using Area = DataAreaManager::RegionId;
using CustomId = CustomBase::CustomId;
using engine::Random;
using namespace Define::AnimatKey;

namespace {

namespace ClipName = Define::ClipName;

constexpr float kMachineRound = 10, kLessonRound = 16;  // seconds
constexpr float kMachineHearing = 10;                   // metres

// How a guest takes a win or a loss, by the column of its weight.
struct Mood {
  const char* column = "";
  int motion = toSit;
  const char* sound = "";
};
using Moods = Mood[2][2];  // lost, won
constexpr Moods kAtTable = {{{"act_sad1_1", dampen}, {"act_sad2_1", frustrated}},
                            {{"act_chips_1", collectChip}, {"act_cheer_1", applause}}};
constexpr Moods kInPrivate = {
    {{"act_sad1_3", dampen}, {"act_sad2_3", frustrated}},
    {{"act_chips_3", collectChip, ClipName::get_chip_sound}, {"act_cheer_3", applause, ClipName::aplause_sound_02}}};
constexpr Moods kAtMachine = {{{"act_sad1_2", dampen}, {"act_sad2_3", frustrated}},
                              {{"act_cheer_2", victory}, {"act_applause_2", applause}}};

// Chance alone picks the row, lost or won, and the weights of the state then pick one of its two
// moods. An answer that isn't the first column counts as the second. The result refers into the
// table passed in, which has to outlive it.
const Mood& Draw(const Moods& moods, CustomId state) {
  const auto& [one, other] = moods[Random::Int(0, 2)];
  return DataNPCManager::Choose(state, {one.column, other.column}) == one.column ? one : other;
}

}  // namespace

// Tables, machines, services and private rooms each put it in another state, with weights of its own.
void CustomBase::GetCurrentCustomId(const std::string& region) {
  const std::pair<bool, CustomId> states[] = {
      {DataAreaManager::IsPlayPokerArea(region), CustomId::playedPoker},
      {DataAreaManager::IsPlayMachineArea(region), CustomId::playedMachine},
      {DataAreaManager::IsPlayServiceArea(region), CustomId::playedService},
      {DataAreaManager::IsPlayVipRoomArea(region), CustomId::couples},
  };
  // Each kind that fits is applied in turn, so for a region of several kinds the last one stays,
  // and preCustomId keeps the state just before it. A region that fits only the current state, or
  // none, changes neither.
  for (const auto& [fits, state] : states)
    if (fits && state != currentCustomId) preCustomId = std::exchange(currentCustomId, state);
}

std::string CustomBase::NextArea() {
  const std::string group = DataNPCManager::GetOriginArea(currentCustomId);
  // Moves the state on first, so that GetArea below is asked with the state the guest comes from.
  if (!group.empty()) GetCurrentCustomId(group);
  if (play_service_) return DataNPCManager::GetNextServiceArea(regionName, recordRegionName);
  return DataNPCManager::GetArea(regionName, group, preCustomId);
}

Task CustomBase::Play() {
  for (;;) {
    const std::string area = NextArea();
    if (area.empty()) co_await Instead(NothingLeft());
    const std::string region = PointManager::GetCorrectRegionName(area);
    if (region.empty()) co_await Instead(GoHome());
    co_await PlayIn(region);
    co_await NextFrame();  // whatever the tables say, it takes time
  }
}

Task CustomBase::PlayIn(std::string region) {
  LetGo();
  regionName = region;
  if (DataAreaManager::IsPlayVipRoomArea(region)) RegionReception::AddVipRoom(room_ = region);
  // QueueFor comes back only after TakePlace has succeeded, so the lines below can count on a
  // place.
  if (!TakePlace(region)) co_await QueueFor(region);
  // Recorded once, and not before it has a place: a line it gave up on doesn't count as a visit.
  if (std::ranges::count(recordRegionName, region) == 0) recordRegionName.push_back(region);
  if (region == Area::restaurant) Wish(DesiredState::Hungry);
  if (region == Area::bar) Wish(DesiredState::DrinkCoffee);
  const bool service = !DataAreaManager::IsPlayGameArea(region) && DataAreaManager::IsPlayServiceArea(region);
  if (service) co_await UseService();
  if (!service) co_await PlayGames();
}

// Whoever has begun with services sees them all, one after the other.
Task CustomBase::UseService() {
  co_await WalkTo(place_);
  co_await SitDown();
  play_service_ = true;
  const AreaService& service = ServiceOf(regionName);
  const float seconds = ToFloat(DataAreaManager::GetHandTimeValue(regionName));
  if (!service.ride) ShowBar(seconds);
  co_await service.use(this, seconds);
  TakeSeat();
  co_await Seconds(1);
  co_await StandUp();
  // While services are left, this goes back to the loop in Play, and play_service_ makes NextArea
  // look for the next one.
  if (!DataAreaManager::IsPlayAllServiceArea(recordRegionName)) co_return;
  play_service_ = false;
  co_await Instead(Linger());
}

// On its chair or cushion, if the place has one.
void CustomBase::TakeSeat() {
  const Ref<PointRecord> seat = place_ ? place_->Get<PointRecord>() : nullptr;
  const bool cushion = seat && seat->pointType == NPCPointType::TailorSittingPoint;
  // Without a place, or with neither a cushion nor a relationID, it stays on its feet where it is.
  if (!cushion && (!seat || seat->relationID.empty())) return Animate(toStation);
  PlaceOn(place_);
  Animate(cushion ? japanese_sit_stand : toSit);
}

Task CustomBase::SitDown() {
  TurnLike(place_);
  TakeSeat();
  co_await Seconds(1.2f);
}

Task CustomBase::StandUp() {
  Quiet();
  LeaveTable();
  Animate(sitToStation);
  co_await Seconds(0.2f);
}

// Where it plays it may change seats in between.
Task CustomBase::PlayGames() {
  const bool machine = DataAreaManager::IsPlayMachineArea(regionName);
  // Each pass is one seat. ChangeSeat leaves playCount alone, so moving doesn't lengthen the stay.
  while (!PlayedEnough()) {
    if (!joining) co_await WalkTo(place_);
    if (machine) co_await PlayMachine();
    if (!machine) co_await PlayTable();
    co_await StandUp();
  }
  playCount = 0;
}

bool CustomBase::PlayedEnough() const {
  return playCount >= (DataAreaManager::IsPlayMachineArea(regionName)
                           ? DataNPCManager::GetLeaveMachine(CustomId::original)
                           : DataNPCManager::GetLeavePoker(CustomId::original));
}

Task CustomBase::PlayTable() {
  if (!joining) {
    OnTable();
    table_ = place_->Get<PointRecord>()->relationID;
    if (!GameTablesAction::IsRegister(table_)) co_await Instead(LoseDealer());
    co_await SitDown();
    joining = true;
    cue_ = Cue::none;
    CustomPlayDic::Add(table_, object());
    GameTablesAction::CallAction(table_, object(), true);
  }
  while (joining && !PlayedEnough()) {
    co_await Until([this] { return cue_ != Cue::none; });
    // Cleared before it is acted on, so a cue that comes during the motions waits for the next
    // pass. There is room for one only: a later cue replaces it.
    if (std::exchange(cue_, Cue::none) == Cue::play) {
      const InHand cards(this, {"KV1_G_puke02"});
      OnCards();
      Animate(playPoker);
      co_await Seconds(1.1f);
      Animate(toSit);
      continue;
    }
    React();
    co_await Seconds(1.5f);
    Quiet();
    Animate(toSit);
    // A round ends with the first settlement whose reaction is over after round_end_. With 16
    // seconds, one at 14 is over at 15.5 and play goes on; one at 15 ends the round at 16.5.
    if (Time::Now() < round_end_) continue;
    beginRound = false;
    if (service_tran_) Lessons::Tell("Msg_TutorialServerTimeup");
    CloseService();
    ++playCount;
    if (!PlayedEnough()) co_await BetweenRounds();
  }
}

void CustomBase::React() {
  const Mood& mood = Draw(IsCouple() ? kInPrivate : kAtTable, currentCustomId);
  Animate(mood.motion);
  if (mood.motion != applause || Random::Int(0, 2) == 0) Sound(mood.sound);
}

Task CustomBase::BetweenRounds() {
  const std::string wish =
      DataNPCManager::Choose(preCustomId, {"act_changetable_1", "act_stay_1", "act_callservice_1"});
  if (wish == "act_changetable_1") ChangeSeat();
  // Not before the last round: with a limit of 3 it may call after the first, as 1 < 2, but not
  // after the second.
  if (wish == "act_callservice_1" && playCount < DataNPCManager::GetLeavePoker(CustomId::original) - 1)
    TriggerService();
  // Nothing is awaited here, and without this it wouldn't be a coroutine.
  co_return;
}

bool CustomBase::ChangeSeat() {
  const Ref<Object> other = PointManager::GetMovePointTran(regionName, NPCPointType::GuestPoint, true);
  if (!other) return false;
  // Signs off from the old table before it takes the new seat. With joining cleared, PlayTable
  // ends and PlayGames walks to the new place.
  LeaveTable();
  Take(other);
  return true;
}

void CustomBase::LeaveTable() {
  beginRound = false;
  // May be called again, as StandUp does after ChangeSeat: only the first call signs off.
  if (!std::exchange(joining, false)) return;
  CustomPlayDic::Remove(table_, object());
  GameTablesAction::CallAction(table_, object(), false);
}

// Dealers play shorter rounds than guests pay for: who is still in one doesn't begin another.
void CustomBase::DealerEarnings() {
  if (serving_ || beginRound || !joining) return;
  beginRound = true;
  round_end_ = Time::Now() + RoundSeconds();
  if (!service_tran_) ShowBar(RoundSeconds());
}

float CustomBase::RoundSeconds() const {
  const bool first_lesson = Lessons::FirstLesson();
  return first_lesson ? kLessonRound : ToFloat(DataAreaManager::GetHandTimeValue(regionName));
}

// Without a round of its own it ignores the cue, so whoever sits down in the middle of the
// dealer's game waits for DealerEarnings.
void CustomBase::DealerReadyGame() {
  if (beginRound && !serving_) cue_ = Cue::play;
}

void CustomBase::DealerSettle() {
  if (beginRound && !serving_) cue_ = Cue::settle;
}

Task CustomBase::LoseDealer() {
  CloseService();
  EndService();
  LeaveTable();
  TakeSeat();
  co_await Seconds(1.4f);
  co_await StandUp();
  playCount = 0;
  std::erase(recordRegionName, regionName);
  const std::string next = DataAreaManager::IsPlayVipRoomArea(regionName)
                               ? DataNPCManager::GetLeaveFromVIP(currentCustomId)
                               : DataNPCManager::GetLeaveFromPoker(currentCustomId);
  if (next.empty()) co_await Instead(NothingLeft());
  co_await Instead(Play());
}

Task CustomBase::PlayMachine() {
  co_await SitDown();
  while (!PlayedEnough()) {
    beginRound = true;
    if (!place_->Get<PointRecord>()->relationID.empty()) ShowBar(kMachineRound);
    // A pull takes 3.1 + 2 + 0.2 = 5.3 seconds and is finished once begun, so a round of 10 has
    // two and lasts about 10.6.
    for (const double end = Time::Now() + kMachineRound; Time::Now() < end;) co_await PullLever();
    ++playCount;
    const std::string wish = DataNPCManager::Choose(CustomId::playedMachine, {"act_changetable_2", "act_stay_2"});
    // ChangeSeat comes last because it already takes the other seat; if none is free, the guest
    // plays on here.
    if (!PlayedEnough() && wish == "act_changetable_2" && ChangeSeat()) break;
  }
}

Task CustomBase::PullLever() {
  audioSource->SetDistance(kMachineHearing);
  Sound(Define::ClipName::slot_sound);
  Animate(regionName == Area::slot_machine ? shakeMachine : patMachine);
  co_await Seconds(3.1f);
  Animate(Draw(kAtMachine, CustomId::original).motion);
  co_await Seconds(2);
  Animate(toSit);
  co_await Seconds(0.2f);
}

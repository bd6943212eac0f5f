#include "frame/define.h"
#include "frame/lessons.h"
#include "frame/tables/extension_string.h"
#include "guests/visits/custom_base.h"
#include "player/global_data_manater.h"
#include "staff/game_tables_action.h"
#include "world/characters/npc_queued.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/region_reception.h"

using Area = DataAreaManager::RegionId;

namespace {

constexpr float kLook = 0.15f;    // seconds between two looks ahead
constexpr float kGap = 1;         // metres between two guests
constexpr float kNearby = 0.1f;   // metres from its place, where it stops
constexpr float kComing = 2;      // metres before its end, where somebody who comes joins the line
constexpr float kPutAway = 3;     // seconds it takes for its chips
constexpr float kLessonTime = 2;  // seconds at the counter in the first lesson

}  // namespace

bool CustomBase::TakePlace(const std::string& region) {
  if (RegionReception::GetReception(region) >= RegionReception::Served(region)) return false;
  const bool cushions = Player().m_mapId == Define::LevelKey::level_4 && DataAreaManager::IsPlayServiceArea(region);
  const bool any = region != Area::chip_room;  // clerks take the first counters
  const Ref<Object> free = cushions ? PointManager::GetMovePointTran(region, NPCPointType::GuestPoint,
                                                                     NPCPointType::TailorSittingPoint, true)
                                    : PointManager::GetMovePointTran(region, NPCPointType::GuestPoint, true, any);
  if (!free) return false;
  Take(free);
  reception_ = region;
  RegionReception::AddReception(region, object());
  return true;
}

void CustomBase::JoinLine(const std::string& region) {
  if (!line_.empty()) NPCQueued::ReduceQueuedPersion(line_, object());
  line_ = region;
  if (!line_.empty()) NPCQueued::AddQueuedPersion(line_, object());
  Parameters::EXCHANGE_WAIT_SUM = NPCQueued::GetQueuedNumber(Area::chip_room);
}

// Guests stand behind each other on the way to the head of the line, and move up.
Task CustomBase::QueueFor(std::string region) {
  const int longest = ToInt(DataAreaManager::GetWaitPerNumValue(region));
  const float patience = ToFloat(DataAreaManager::GetWaitTimeValue(region));
  const Ref<Object> head = PointManager::GetQueuedPointTran(region);
  if (!head && region == Area::chip_room) co_await Instead(GoHome());
  if (!head) co_await Instead(Linger());
  SetEndPoint(head);
  Begin();
  double until = 0;  // Time::Now() when it has waited long enough
  bool moved_up = false;
  for (;;) {
    const bool waits = state == State::queued;
    if (line_.empty() || waits)
      co_await Seconds(kLook);
    else
      co_await NextFrame();  // it stops exactly at its place
    const int before = NPCQueued::GetRank(region, object());
    const Vec3 way = head->Position() - object()->Position();
    const float left = glm::length(Vec2(way.x, way.z)) - kGap * static_cast<float>(before + 1);  // to its place
    if (line_.empty() && left < kComing) {  // before the next one who comes counts the same number
      if (before >= longest) co_await GiveUp(region, false);
      JoinLine(region);
    }
    if (left > (waits ? 2 * kNearby : kNearby)) {
      if (waits) GoOn();
      moved_up |= waits;
      continue;
    }
    if (!waits) {
      StandInLine();
      until = Time::Now() + patience;
    }
    const bool next = before == 0 && moved_up && RegionReception::Served(region) > 0;  // after a wait: that one stays
    if (Time::Now() > until && !next) co_await GiveUp(region, true);
    if (before == 0 && TakePlace(region)) break;
  }
  JoinLine("");
}

Task CustomBase::GiveUp(std::string region, bool tired) {
  JoinLine("");
  if (region == Area::chip_room) {
    if (tired) Wish(DesiredState::NotHappy);
    co_await Instead(GoHome());
  }
  GetCurrentCustomId(region);
  if (tired || DataAreaManager::IsPlayGameArea(region)) co_await Instead(Play());
  if (DataAreaManager::IsPlayServiceArea(region)) co_await Instead(Linger());
  co_await Instead(GoHome());
}

// Money into chips on the way in, and back on the way out.
Task CustomBase::ExchangeChips() {
  regionName = Area::chip_room;
  co_await QueueFor(regionName);
  co_await WalkTo(place_);
  TurnLike(place_);
  OnExchange();
  const bool first_lesson = Lessons::FirstLesson();
  const float seconds = first_lesson ? kLessonTime : Parameters::EXCHANGE_CHIP_TIME;
  comes_in_.reset();
  ShowBar(seconds);
  co_await Seconds(seconds);
  GameTablesAction::CallAction(Area::chip_room, object(), false);
  RegionReception::ReduceReception(std::exchange(reception_, ""), object());
  const bool admitted = ComesIn();
  co_await Seconds(kPutAway);
  if (!admitted) {
    if (!play_out_) Wish(DesiredState::NotHappy);
    co_await Instead(GoHome());
  }
  Wish(IsCouple() ? DesiredState::GoToVipRoom : DesiredState::WantToGamble);
}

// Its ring asks, too, a frame sooner or later: who pays is in, though it may have taken the last place itself.
bool CustomBase::ComesIn() {
  if (!comes_in_) {
    comes_in_ = EnableEnter();
    if (*comes_in_) EnterHouse(true);
  }
  return *comes_in_;
}

bool CustomBase::EnableEnter() const {
  const bool room = IsCouple() ? RegionReception::GetVipRoomUseCount() <=
                                     static_cast<int>(DataAreaManager::GetAllVIPAreaName().size())
                               : Parameters::CURRENT_RECEPTION_NUM < Parameters::RECEPTION_NUM;
  return !play_out_ && room && !DataNPCManager::GetOriginArea(currentCustomId).empty();
}

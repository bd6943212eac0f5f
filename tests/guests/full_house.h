/*
 * Sets up a map in which guests come only when a test calls Entrance, and in which the games run
 * by a fixed clock instead of by dealers. Frame advances the engine and then that clock, which
 * gives all guests at the tables their cues in a round of ten seconds. Guests stay in the public
 * map until their "custom" event arrives, when OnLeft returns them to the pool, so an empty map
 * means that everybody has left. Tests advance time with Run or Await, since stepping the base
 * class gives no cues.
 */
#pragma once

#include <set>
#include <string>
#include <vector>

#include "frame/buses/delegete_manager.h"
#include "guests/visits/custom_base.h"
#include "player/kinds/npc_infos.h"
#include "staff/custom_play_dic.h"
#include "staff/game_tables_action.h"
#include "tests/support/nobody_comes.h"
#include "tests/world/real_map.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/points/region_reception.h"

// A packed map with all areas open and everybody served; tables deal by themselves.
class FullHouse : public RealMap {
 public:
  explicit FullHouse(const std::string& map) {
    Own(map, true);
    open_ = Enter(map);
    // The directors are silenced after the map is entered and before time passes, so that no guest
    // of theirs gets in.
    support::NobodyComes();
    Step(5);  // until the staff are counted
    for (const char* area :
         {"chip_room", "restaurant", "bar", "bbq", "swimming_pool", "ski_resort", "hot_spring", "shuttle_time"})
      RegionReception::SetServed(area, 100);
    Parameters::RECEPTION_NUM = 2000;
    // The tables are found through the points that refer to them. Several points share one table,
    // hence the set; the empty name of points without a table is removed below.
    for (const auto& [region, points] : PointManager::GetMovePointsTransList())
      for (const Ref<Object>& point : points) tables_.insert(point->Get<PointRecord>()->relationID);
    tables_.erase("");
    DelegeteManager::AddEventListener("custom", {this, &FullHouse::OnLeft});
    // An action that does nothing is registered for each table, as the cues come from Tell.
    for (const std::string& table : tables_) GameTablesAction::RegisterAction(table, [](Ref<Object>, bool) {});
  }

  void OnLeft(EventData& data) {
    // The event carries the guest's id. One that isn't in the map is ignored, so a second event
    // for the same guest does no harm.
    const auto guest = guests.find(data.value1.As<int>());
    if (guest == guests.end()) return;
    engine::Find("NPCManager")->Get<NPCManager>()->Release(guest->second);
    guests.erase(guest);
  }
  bool Open() const { return open_; }
  // One that begins its visit at this waypoint, or is inside already.
  Ref<CustomBase> Entrance(Ref<Object> point, const std::string& region = "chip_room", bool offline = false) {
    return Entrance(point, "CustomBase", CustomType::normalGambler, region, offline);
  }
  Ref<CustomBase> Entrance(Ref<Object> point, const char* behaviour, CustomType kind,
                           const std::string& region = "chip_room", bool offline = false) {
    // The character is that of a dressed normal guest whatever kind is asked for; the kind is
    // passed to the visit itself below.
    const auto who = NPCManager::OneOf(
        [](const NPCInfos& infos) { return infos.customType == CustomType::normalGambler && !infos.clothing.empty(); });
    const Ref<ActionBase> npc = engine::Find("NPCManager")->Get<NPCManager>()->CreateNPC(who, behaviour, point);
    const Ref<CustomBase> guest = npc->Get<CustomBase>();
    // Entered before the visit begins, so that OnLeft would know the guest even if it left at
    // once.
    guests[npc->GetId()] = guest;
    guest->Entrance(kind, region, offline);
    return guest;
  }
  static Ref<Object> Door() { return PointManager::GetMovePointTran("born_area", NPCPointType::BornPoint, false); }
  std::map<int, Ref<CustomBase>> guests;  // that are still there

  // Looks before each half second and once more for the result. The test is therefore called again
  // after it has succeeded, and one with side effects must bear that.
  bool Await(const std::function<bool()>& test, float seconds) {
    for (float left = seconds; left > 0 && !test(); left -= 0.5f) Run(0.5f);
    return test();
  }
  void Run(float seconds, float frame = 1 / 30.f) {
    // Comparing with half a frame rounds to the nearest number of frames and absorbs the error of
    // repeated subtraction: 0.5 seconds at 1/30 make 15 frames.
    for (float left = seconds; left > frame / 2; left -= frame) Frame(frame);
  }
  void Frame(float frame) {
    engine::Engine::Frame(frame);
    const float before = std::exchange(round_, round_ + frame);
    for (const auto& [moment, cue] :
         {std::pair(0.f, &CustomBase::DealerEarnings), std::pair(2.5f, &CustomBase::DealerReadyGame),
          std::pair(7.3f, &CustomBase::DealerSettle)})
      if (before <= moment && round_ > moment) Tell(cue);
    // Starts again at exactly 0 and drops the remainder; with a remainder the time before would be
    // past 0 and the first cue would be skipped.
    if (round_ > 10) round_ = 0;
  }

 private:
  void Tell(void (CustomBase::*cue)()) {
    for (const std::string& table : tables_) {
      const CustomPlayDic::Guests* guests = CustomPlayDic::GetList(table);
      if (!guests) continue;
      // Goes through a copy, because a guest may leave its table when it gets its cue, which would
      // change the list during the loop.
      for (const Ref<Object>& guest : CustomPlayDic::Guests(*guests)) ((*guest->Get<CustomBase>()).*cue)();
    }
  }

  bool open_ = false;
  std::set<std::string> tables_;
  float round_ = 0;
};

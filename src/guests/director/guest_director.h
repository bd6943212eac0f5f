#pragma once

#include <map>
#include <string>

#include "frame/buses/event_data.h"
#include "guests/director/stream.h"
#include "player/kinds/custom_type.h"
#include "world/characters/director_part.h"
#include "world/points/npc_point_type.h"

class CarBase;
class CustomBase;

// The guests of the map: who comes when, and how those that went home make room.
class GuestDirector : public DirectorPart {
 public:
  // A guest that begins its visit at this waypoint: one made after this template, or any of that kind. Empty when none
  // can come.
  Ref<CustomBase> Entrance(CustomType kind, Ref<Object> point, const std::string& name = "");
  // Several, a second apart. The first one belongs to the vehicle, if there is one, and goes home in it.
  void EntranceOneByOne(CustomType kind, Ref<Object> point, int number, Ref<CarBase> vehicle = {});
  // From a range as table "Scene" has them: "2_4" is 2, 3 or 4. -1 when it is none.
  static int GroupSize(const std::string& range);

  const std::map<int, Ref<CustomBase>>& Guests() const { return custom_list_; }

  void OnCreate() override;
  void OnFrame() override;
  void OnMapReady() override;
  void OnRegionBuilt(const std::string& region) override;

 private:
  Ref<CustomBase> Make(CustomType kind, Ref<Object> point, const std::string& region, bool offline,
                       const std::string& name = "");
  Task Arrive(CustomType kind, Ref<Object> point, int number, Ref<CarBase> vehicle);
  Task OfflineLogin();
  Task AltarAreaAction();
  void SendGroup();
  void InviteVampires();
  void PlanCompanies();
  void FormTheCompany();
  void OnLeft(EventData& data);
  void OnCapacity(int capacity, bool newUnlock);

  std::map<int, Ref<CustomBase>> custom_list_;
  Stream groups_, companies_;
  TaskId show_;                     // of the vampires
  bool just_entered_ = true;        // the map; nobody has told yet how many guests it takes
  bool is_first_vip_room_ = false;  // one was finished since the map was entered
};

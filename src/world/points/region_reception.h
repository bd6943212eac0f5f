#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"

// Who is served where, and which private rooms are taken. Whoever registers something takes it back himself.
class RegionReception {
 public:
  using Characters = std::vector<engine::Ref<engine::Object>>;
  using Names = std::vector<std::string>;

  static void AddReception(const std::string& regionName, engine::Ref<engine::Object> npc);
  static void ReduceReception(const std::string& regionName, engine::Ref<engine::Object> npc);
  static int GetReception(const std::string& regionName);
  static const std::map<std::string, Characters>& GetReceptionNpcList() { return receptionNpcList; }
  // Guests that the staff on duty there serve at a time. Where nobody serves there are as many as there are places.
  static int Served(const std::string& regionName);
  static void SetServed(const std::string& regionName, int guests) { served[regionName] = guests; }

  // "Msg_UpdateUsedRoomNum" tells of every change.
  static bool IsVipRoomUsing(const std::string& regionName);
  static void AddVipRoom(const std::string& regionName);
  static void ReduceVipRoom(const std::string& regionName);
  static int GetVipRoomUseCount() { return static_cast<int>(vipRoomUseList.size()); }
  static bool VipRoomAreaCanUsing(std::string_view regionName);  // an open one whose name contains this is free
  static const Names& GetVipRoomUseList() { return vipRoomUseList; }

  static bool IsGuestRoomUsing(const std::string& regionName);
  static void AddGuestRoom(const std::string& regionName);
  static void ReduceGuestRoom(const std::string& regionName);

  static void OnDispose();  // at the end of the map

 private:
  static std::map<std::string, Characters> receptionNpcList;
  static Names vipRoomUseList, guestRoomUseList;
  inline static std::map<std::string, int> served;
};

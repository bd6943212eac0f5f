#pragma once

#include <string>
#include <string_view>
#include <vector>

// The areas of the current map, as table "SceneArea" describes them. Area names contain the word of their kind
// ("viproom_2"), and are the names of the regions in the scene.
class DataAreaManager {
 public:
  using Names = std::vector<std::string>;

  static constexpr const char* File_Name = "SceneArea";
  struct Property {
    static constexpr const char* id = "id";
    static constexpr const char* area_id = "area_id";
    static constexpr const char* scene_id = "scene_id";
    static constexpr const char* customer_num = "customer_num";
    static constexpr const char* wait_per_num = "wait_per_num";
    static constexpr const char* wait_time = "wait_time";
    static constexpr const char* handle_time = "handle_time";
  };
  struct RegionId {
    static constexpr const char* born_area = "born_area";
    static constexpr const char* leave_area = "leave_area";
    static constexpr const char* chip_room = "chip_room";
    static constexpr const char* service_table = "service_table";
    static constexpr const char* bbq = "bbq";
    static constexpr const char* swimming_pool = "swimming_pool";
    static constexpr const char* restaurant = "restaurant";
    static constexpr const char* bar = "bar";
    static constexpr const char* game_area = "game_area";
    static constexpr const char* guest_room = "guest_room";
    static constexpr const char* parking_area = "parking_area";
    static constexpr const char* slot_machine = "slot_machine";
    static constexpr const char* pull_machine = "pull_machine";
    static constexpr const char* texas_poker = "texas_poker";
    static constexpr const char* black_jack = "black_jack";
    static constexpr const char* baccarat = "baccarat";
    static constexpr const char* roulette = "roulette";
    static constexpr const char* nroom = "nroom";
    static constexpr const char* viproom = "viproom";
    static constexpr const char* oxygen_room = "oxygen_room";
    static constexpr const char* lift_area = "lift_area";
    static constexpr const char* stairs = "stairs";
    static constexpr const char* street_area = "street_area";
    static constexpr const char* vipcar_area = "vipcar_area";
    static constexpr const char* bus_area = "bus_area";
    static constexpr const char* sponsor_car = "sponsor_car";
    static constexpr const char* manager_area = "manager_area";
    static constexpr const char* beach = "beach";
    static constexpr const char* ship_area = "ship_area";
    static constexpr const char* racecourse = "racecourse";
    static constexpr const char* hot_spring = "hot_spring";
    static constexpr const char* ski_resort = "ski_resort";
    static constexpr const char* shuttle_time = "shuttle_time";
    static constexpr const char* future_race = "future_race";
    static constexpr const char* other = "other";
    static constexpr const char* secret_room = "secret_room";
    static constexpr const char* dance_hall = "dance_hall";
    static constexpr const char* haunted_house = "haunted_house";
    static constexpr const char* altar_area = "altar_area";
  };

  // --- cells of an area's row; "" when missing
  static std::string GetValue(const std::string& prop, const std::string& id);  // id: the area's name
  static std::string GetAreaIdValueById(const std::string& id);                 // name by row id, of any map
  static std::string GetRegionId(const std::string& id) { return GetValue(Property::id, id); }
  static std::string GetHandTimeValue(const std::string& id) { return GetValue(Property::handle_time, id); }
  static std::string GetWaitPerNumValue(const std::string& id) { return GetValue(Property::wait_per_num, id); }
  static std::string GetWaitTimeValue(const std::string& id) { return GetValue(Property::wait_time, id); }
  static int GetCustomerNumValue(const std::string& id);

  // --- names of the map's areas by kind, read from the table when first asked for
  static const Names& GetAllPlayGameAreaName();
  static const Names& GetAllPokerAreaName();
  static const Names& GetAllMachineAreaName();
  static const Names& GetAllServiceAreaName();
  static const Names& GetAllVIPAreaName();
  static void OnDispose();  // at the end of the map

  static std::string GetOnePlayGameAreaName();  // a random open one with games or services

  // --- whether an area or a part of its name is of that kind
  static bool IsPlayGameArea(std::string_view regionName);
  static bool IsPlayPokerArea(std::string_view regionName);
  static bool IsPlayMachineArea(std::string_view regionName);
  static bool IsPlayServiceArea(std::string_view regionName);
  static bool IsPlayVipRoomArea(std::string_view regionName);
  static bool IsPlayAllServiceArea(const Names& recordRegionNames);  // a guest has used all that the map offers

 private:
  static Names gameNameList, pokerNameList, machineNameList, serviceNameList, vipNameList;
};

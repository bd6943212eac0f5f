/*
 * Gives named access to the columns of table "Scene". The getters pair a column with a conversion:
 * times become floats, while numbers stay text because they are ranges, which
 * GuestDirector::GroupSize turns into a count.
 */
#pragma once

#include <string>

#include "frame/tables/enum_names.h"

// How fast guests and vehicles arrive on the current map, from table "Scene". Times in seconds; numbers are ranges,
// "min_max".
class DataSceneManager {
 public:
  static constexpr const char* File_Name = "Scene";
  // These are the table's column names, so a value changed here must change in the table as well.
  struct Property {
    static constexpr const char* bus_time = "bus_time";
    static constexpr const char* customer_time = "customer_time";
    static constexpr const char* customer_num = "customer_num";
    static constexpr const char* time_limit = "time_limit";
    static constexpr const char* sponsors_time = "sponsors_time";
    static constexpr const char* car_time = "car_time";
    static constexpr const char* car_num = "car_num";
    static constexpr const char* vipcar_interval = "vipcar_interval";
    static constexpr const char* vipcar_time = "vipcar_time";
  };
  GAME_ENUM_IN_CLASS(Id, start_1 = 1, start_2, start_3, start_4, start_5)

  static std::string GetValue(const std::string& prop, const std::string& id);
  // Reads the row of the current map; the version with an id can reach any other map's row.
  static std::string GetValue(const std::string& key);
  static float GetTime(const std::string& key);

  static float GetCustomerTime() { return GetTime(Property::customer_time); }
  static std::string GetCustomerNum() { return GetValue(Property::customer_num); }
  static float GetCarTime() { return GetTime(Property::car_time); }
  static std::string GetCarNum() { return GetValue(Property::car_num); }
  static float GetVipCarInterval() { return GetTime(Property::vipcar_interval); }
  static float GetVipCarTime() { return GetTime(Property::vipcar_time); }
  static float GetTimeLimit() { return GetTime(Property::time_limit); }
  static float GetBusTime() { return GetTime(Property::bus_time); }
  static float GetSponsorsTime();  // the same on every map
};

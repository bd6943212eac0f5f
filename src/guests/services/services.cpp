/*
 * Maps the name of an area to the routine its guests run there, and marks the rides that show
 * their own bar. The tables are static, so the returned reference stays valid.
 */
#include "guests/services/services.h"

#include <algorithm>

#include "world/data_area_manager.h"

using Area = DataAreaManager::RegionId;

const AreaService& ServiceOf(const std::string& area) {
  static constexpr AreaService kServices[] = {
      {Area::restaurant, services::Eat},
      {Area::bar, services::Drink},
      {Area::secret_room, services::Drink},
      {Area::game_area, services::Watch},
      {Area::racecourse, services::Watch},
      {Area::dance_hall, services::Dance},
      {Area::haunted_house, services::Shiver},
      {Area::altar_area, services::TakePictures},
      {Area::swimming_pool, services::Swim},
      {Area::bbq, services::Paddle},
      {Area::hot_spring, services::Soak},
      {Area::ski_resort, services::Ski, true},
      {Area::shuttle_time, services::TravelInTime, true},
      {Area::future_race, services::Race, true},
  };
  const auto found = std::ranges::find(kServices, area, &AreaService::area);
  if (found != std::end(kServices)) return *found;
  LogError("region name is error:{}", area);
  // An unknown area is logged and still gets a usable routine: the guest just waits out its time,
  // so callers needn't test for null.
  static constexpr AreaService kNothing{"", services::Watch};
  return kNothing;
}

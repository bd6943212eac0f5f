/*
 * Answers the requests that put up an area on the current map, raise one of its facilities, or
 * shorten the time an area takes to build. Each first checks that the request is possible, then
 * takes the payment, and only then changes the area, because a refusal thrown halfway must not
 * leave something built or paid for by half. Afterwards the client gets the changed area or
 * facility and the map's new values.
 */
#include <algorithm>

#include "rules/building_cost.h"
#include "rules/cost.h"
#include "rules/day_counter.h"
#include "server/requests/requests.h"

namespace server {
namespace {

void NeedOxygen(Call& call, int more) {
  Map& map = call.OnMap();
  // The totals are renewed first, so the limit is compared with what is in use now. With 90 of 100
  // in use, 10 more pass and 11 are refused; a change that needs nothing more passes even on a map
  // that is over its limit.
  call.world.rules.Recount(map, call.now);
  if (more > 0 && map.oxygen + more > map.max_oxygen) throw Refusal("not enough oxygen");
}

void Build(Call& call) {
  const Rules& rules = call.world.rules;
  Map& map = call.OnMap();
  const int id = call.Number(1, 1, 1'000'000);
  const Row area = rules.Area(id);
  if (!IsBusiness(area) || area.Text("scene_id") != map.id) throw Refusal("no such area on the map");
  if (const auto built = map.regions.find(id); built != map.regions.end()) {
    call.Send(Id::Net_updateRegion, ToJson(built->second, map.activity != 0));  // the client doesn't know
    throw Refusal("area built already");
  }

  // The new area stays outside the map until oxygen and cash have been accepted, as both may still
  // refuse.
  Region region = rules.NewRegion(area);
  region.FinishAt(call.now + rules.BuildingSeconds(call.player, map, area), call.now);
  NeedOxygen(call, rules.Oxygen(region));
  call.PayCash(rules.WithCards(call.player, map, id, area.Float("price"), {CardEffect::BuildPrice}));
  map.regions.emplace(id, region);

  call.Send(Id::Net_updateRegion, ToJson(region, map.activity != 0));
  call.SendMapValues();
}

void Upgrade(Call& call) {
  const Rules& rules = call.world.rules;
  Map& map = call.OnMap();
  Region& region = call.BuiltRegion(1);
  const int facility = call.Number(2, 1, kMostId);
  const Row next = rules.NextLevel(region, facility);
  if (!next) throw Refusal("no such facility, or at its last level");

  const int level = next.Int("lv");
  // Only the difference between the two levels is needed: going from a level that consumes 8 to
  // one that consumes 12 asks for 4.
  NeedOxygen(call, next.Int("consume") - rules.FacilityLevel(region.id, facility, level - 1).Int("consume"));
  const float price = rules.UpgradePrice(call.player, map, region, next);
  const bool diamonds = CostsDiamonds(next);
  if (diamonds)
    call.PayDiamonds(static_cast<int>(price));
  else
    call.PayCash(price);
  region.facilities[facility] = level;
  call.Count(Deed::kUpgrade);

  if (map.activity != 0)
    call.Send(Id::Net_updateItem, region.id, facility, level);
  else
    call.Send(Id::Net_updateItem, region.id, Json{{"i", std::to_string(facility)}, {"l", level}});
  if (diamonds) call.SendDiamonds();
  call.SendMapValues();
}

// Mode 0 pays a diamond for every minute begun, mode 1 is an ad that was watched.
void SpeedUp(Call& call) {
  const bool ad = call.Number(1, 0, 1) == 1;
  // Not BuiltRegion, which would refuse the very areas that can be sped up.
  Region& region = call.OwnRegion(2);
  if (region.Built(call.now)) {
    call.Send(Id::Net_updateRegion, ToJson(region, call.OnMap().activity != 0));  // the client doesn't know
    throw Refusal("area finished already");
  }
  if (ad) {
    // The table says by how many seconds a film brings the end forward. A negative entry counts as
    // 0, so a film can't make the building take longer.
    region.FinishAt(region.built_at - std::max(0, call.world.rules.Cost(cost::kFilmBuilds)), call.now);
    if (call.player.OwnsManager(ManagerType::adType))
      call.SetToday(day_counter::kFilms, call.Today(day_counter::kFilms) + 1);
  } else {
    // Paid before the end is moved, as too few diamonds throw and the area must then keep its
    // time.
    call.PayDiamonds(DiamondsToFinish(static_cast<int>(region.built_at - call.now)));
    region.FinishAt(call.now, call.now);
  }
  call.Send(Id::Net_updateRegion, ToJson(region, call.OnMap().activity != 0));
  if (!ad) call.SendDiamonds();
  call.SendMapValues();
}

constexpr Answer kAnswers[] = {
    {Id::Net_unlockRegion, Build},
    {Id::Net_upgrade, Upgrade},
    {Id::Net_QuickBuild, SpeedUp},
};

}  // namespace

const Feature kBuilding{.answers = kAnswers};

}  // namespace server

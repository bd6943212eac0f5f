/*
 * Declares the component that receives roulette messages and holds the last text of each sort.
 * Other code can reach it through the static Instance, which is set in OnCreate and so is of use
 * only after that.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/names.h"
#include "frame/tables/enum_names.h"

GAME_ENUM(RankInfoType, None, World, Daily, Previous)

// The roulette page, while it is open.
class RouletteController : public Component {
 public:
  static Ref<RouletteController> Instance;

  // What the server tells; texts are JSON.
  void SetRouletteInfo(const std::string& data);
  void RoulettePlayerBets(const std::string& obj);
  void FLyChip(int chipType, int64_t amount);
  void RouletteFinish(const std::string& obj2, const std::string& rankInfo);
  void RouletteRankInfo(const std::string& data, RankInfoType rankInfoType);
  void RouletteRecord(const std::string& allData, const std::string& myData);

  void OnCreate() override;
  void OnDestroy() override;

 private:
  std::string rouletteInfo, playerBets, finishBets, allRecords, myRecords;
  // One text for each ranking; a newer one replaces it.
  std::map<RankInfoType, std::string> ranks;
  std::map<int, int64_t> allBets;  // by chip kind
};

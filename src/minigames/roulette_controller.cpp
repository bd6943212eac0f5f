/*
 * Keeps the latest roulette texts and chip amounts as they arrive, without parsing them. Creation
 * publishes the page through Instance and raises the global flag for an open small game;
 * destruction lowers the flag.
 */
#include "minigames/roulette_controller.h"

#include "engine/assets/settings.h"
#include "player/global_data_manater.h"

ENGINE_COMPONENT(RouletteController);

Ref<RouletteController> RouletteController::Instance;

void RouletteController::OnCreate() {
  Instance = this;
  GlobalDataManater::Instance().IsOpenLittleGame = true;
}

void RouletteController::OnDestroy() { GlobalDataManater::Instance().IsOpenLittleGame = false; }

void RouletteController::SetRouletteInfo(const std::string& data) { rouletteInfo = data; }
void RouletteController::RoulettePlayerBets(const std::string& obj) { playerBets = obj; }
// Overwrites instead of adding: 10 and then 20 for one kind leaves 20.
void RouletteController::FLyChip(int chipType, int64_t amount) { allBets[chipType] = amount; }

void RouletteController::RouletteFinish(const std::string& obj2, const std::string& rankInfo) {
  finishBets = obj2;
  ranks[RankInfoType::Previous] = rankInfo;
  engine::Settings::SetText("myAllBets", "0");
}

// Shares its slots with RouletteFinish, so Previous holds whichever text came last.
void RouletteController::RouletteRankInfo(const std::string& data, RankInfoType rankInfoType) {
  ranks[rankInfoType] = data;
}

void RouletteController::RouletteRecord(const std::string& allData, const std::string& myData) {
  allRecords = allData;
  myRecords = myData;
}

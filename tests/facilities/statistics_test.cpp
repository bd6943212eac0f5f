/*
 * Compares the income statistics with the map data behind them. The first test adds up the rows of
 * three lists on the page, and separately the income of the regions, and holds both sums against a
 * total. The second leaves a resort, starts a game on its folder and checks the cash for the
 * absence against income less pay.
 */
#include <gtest/gtest.h>

#include <cctype>

#include "engine/ui.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/day_income.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/left_resort.h"
#include "ui/page.h"

namespace {

float Number(const Ref<Object>& text) {
  std::string number = text->Get<engine::Text>()->GetText();
  // Digits, minus and point survive, so "$1,250" reads as 1250. A text without digits makes stof
  // throw and fails the test.
  std::erase_if(number, [](unsigned char c) { return !std::isdigit(c) && c != '-' && c != '.'; });
  return std::stof(number);
}

TEST(Statistics, WhatTheAreasBringAddsUpToTheTotal) {
  support::Game game;
  game.EnterMap();
  Player().Cards->CardValueDatas = {{"11", 4500}};  // games earn 45 % more
  // The cards were set directly, so the totals are worked out again before the page shows them.
  Player().GetCurMapData()->UpdateIncomeAndPay();
  const Ref<Object> page = Page::Open("facilitiesManagement", {true, ""});
  game.Step(1);
  float sum = 0;
  for (const char* list : {"RoomRows", "GameRows", "ServiceRows"})
    for (const Ref<Object>& row : Widgets(page).Named(list)->Children()) sum += Number(row->Find("greenBackVal"));
  // The summands are read back from displayed text, where rounding can add up; hence the tolerance
  // of 3.
  EXPECT_NEAR(sum, Number(Widgets(page).Named("dailyEarningsText")), 3);
  const MapData& map = *Player().GetCurMapData();
  float all = 0;
  for (const auto& region : map.RegionDatas) all += map.IncomeOf(*region);
  EXPECT_NEAR(map.TotalIncome, all, 1) << "somebody earns and is listed nowhere";
}

TEST(Statistics, TellWhatTheTimeAwayBrings) {
  const std::string folder = FreshFolder();
  support::Apart([&] {
    support::LeaveResort(folder, "2", support::Built::Full);
    return std::string();
  });
  support::Game game({.data = folder});
  game.EnterMap();
  const MapData& map = *Player().GetCurMapData();
  ASSERT_GT(map.OfflineCashNum, 0);
  // Turns seconds into game days, since income and pay are daily: at 500 net a day, two paid days
  // must bring 1000.
  const float days = static_cast<float>(map.OfflinePaidSeconds) / kGameDay;
  EXPECT_NEAR(map.OfflineCashNum / days, map.TotalIncome - map.EmployeePay, 1);
}

}  // namespace

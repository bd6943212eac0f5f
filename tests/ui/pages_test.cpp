#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/json.h"
#include "engine/names.h"
#include "engine/ui.h"
#include "tests/support/content_folder.h"
#include "tests/support/game.h"
#include "ui/award.h"
#include "ui/page.h"
#include "ui/page_frame.h"

using support::Game;

namespace {

// What a page can't open without; all others open as they are.
const std::map<std::string, Values> kGiven = {
    {"GoodsProperty", {"chip_room", -1}},
    {"BuildingAreaPage", {"roulette"}},
    {"priceSpreadPage", {2, 201, 20100}},
    {"facilitiesManagement", {false, ""}},
    {"UIMailContent", {"1"}},
    {"UIGetItem", {std::make_shared<std::vector<Award>>()}},
    {"taskFinishHint", {"1"}},
    {"CardParticulars", {"1"}},
    {"LevelUpView", {"1"}},
    {"onlineDepartureInterface", Values{engine::Value(engine::Json::object({{"201", 2}}))}},
    {"promptDialogBox", {0}},
    {"UILimitGambleTaskInfo", {"2"}},
    {"RecommendPlate", {0}},
    {"BoxParticulars", {1}},
    {"Till", {1}},
    {"acquireReserveGold", {"12", "3"}},
    {"smallgamewindow", {1, 1}},
    {"repairpipesgame", {1, 1}},
    {"SeizeSpyGame", {2, 1}},
    {"DreamHouseWindow", {3, 1}},
    {"CompleteTheMiniGame", {1, 1}},
    {"PleaseForeignAidWindow", {1, 1}},
    {"OpenBoxParent", {"7036", R"({"101":2,"103":1})"}},
};

std::vector<std::string> Pages() {
  std::vector<std::string> pages;
  for (const auto& file : std::filesystem::recursive_directory_iterator(support::ContentFolder() + "/templates")) {
    std::stringstream text;
    text << std::ifstream(file.path()).rdbuf();
    if (text.str().find("<PageFrame") != std::string::npos) pages.push_back(file.path().stem());
  }
  return pages;
}

class EveryPage : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(, EveryPage, testing::ValuesIn(Pages()), [](const auto& info) { return info.param; });

TEST_P(EveryPage, OpensWithNothingMissingAndCloses) {
  Game game;
  game.EnterMap();
  game.Step(5);
  for (const Ref<PageFrame>& open : engine::FindAll<PageFrame>()) Destroy(open->object());  // a welcome
  game.TakeLog();
  const auto given = kGiven.find(GetParam());
  ASSERT_TRUE(Page::Open(GetParam(), given == kGiven.end() ? Values() : given->second));
  game.Step(1);
  std::vector<std::string> complaints = game.TakeLog(engine::LogLevel::Warning);
  std::erase_if(complaints, [](const std::string& line) { return line.starts_with("Fire msg: msg has no receiver!"); });
  EXPECT_THAT(complaints, testing::IsEmpty());
  Page::Close(GetParam());
  game.Step(1);
  EXPECT_FALSE(Page::IsOpen(GetParam()));
  EXPECT_EQ(PageFrame::OpenCode(), 0);
}

}  // namespace

/*
 * Searches the template files for the pages that have a frame, and holds the arguments that some
 * pages need to open. A name from Pages can be handed to GivenTo as it is.
 */
#include "tests/support/pages.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "engine/json.h"
#include "tests/support/content_folder.h"
#include "ui/award.h"

namespace support {

std::vector<std::string> Pages() {
  std::vector<std::string> pages;
  for (const auto& file : std::filesystem::recursive_directory_iterator(ContentFolder() + "/templates")) {
    std::stringstream text;
    text << std::ifstream(file.path()).rdbuf();
    // The stem drops folder and extension, so a/b/Till.xml would give "Till". The names come in
    // the order of the directory iterator, which the standard leaves open; sort them where the
    // order matters.
    if (text.str().find("<PageFrame") != std::string::npos) pages.push_back(file.path().stem());
  }
  return pages;
}

engine::Values GivenTo(const std::string& page) {
  using engine::Values;
  // Built once, at the first call. Names are compared with case.
  static const std::map<std::string, Values> kGiven = {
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
  const auto given = kGiven.find(page);
  // A page that is not listed gets an empty list, the same as one that needs nothing.
  return given == kGiven.end() ? Values() : given->second;
}

}  // namespace support

#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace app {

constexpr int kAllLessons = 5;

// What the command line asks for.
struct Options {
  bool headless = false;
  std::string server{};  // host:port of a game server; empty: one of our own inside this program
  std::string login{};   // host:port that names the game server; empty: it is known
  std::string http{};    // host:port of an update server; empty: the assets that came with the program
  std::string data{};    // where settings, downloads and accounts are kept; empty: the user's data folder
  double speed = 0;      // times real time, as that of another server; 0: as fast as the machine can
  double seconds = 0;    // of game time until the program ends; 0: no end
  std::optional<uint32_t> seed{};
  std::string screenshot{};  // file that gets the last picture
  std::string map{};         // id of the map to enter; empty: where the player left
  bool ads = true;
  int lesson = kAllLessons;     // that a new player has behind him; with all of them nobody is taught
  std::string edit{};           // id of the map to open in the layout editor
  bool cheats = false;          // the developer console, and a server inside that obeys it
  std::string export_tables{};  // folder that gets the tables of facilities as workbooks, in place of a game
  std::string log = "warning";
  std::string size = "540x960";  // of the window, in pixels; empty: what suits the screen
  std::string look{};            // where the camera goes in the map: "x,z,size"
  struct Step {
    bool opens = false;  // a page, "GoodsProperty:chip_room:-1" with what it is given; otherwise a widget is tapped
    std::string name{};
  };
  std::vector<Step> steps{};  // to do there, in this order
  bool help = false;

  bool Elsewhere() const { return !server.empty() || !login.empty(); }  // another program is the server
};

class BadOption : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

Options ParseOptions(const std::vector<std::string>& arguments);  // throws BadOption
std::string HelpText();
std::pair<int, int> ParseSize(const std::string& text);  // "540x960"; throws BadOption

struct Place {
  float x, z, size;  // metres; the size is half the height that is seen
};
Place ParsePlace(const std::string& text);  // "12,-30,20"; throws BadOption

}  // namespace app

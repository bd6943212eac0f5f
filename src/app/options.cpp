#include "app/options.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <functional>
#include <limits>

namespace app {

namespace {

constexpr double kMostSpeed = 10000;  // times real time

double ToNumber(const std::string& text, double most = 1e9) {
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !(number >= 0 && number <= most))
    throw BadOption(fmt::format("'{}' is no number from 0 to {:.0f}", text, most));
  return number;
}

std::string ToAddress(const std::string& text) {
  const size_t colon = text.rfind(':');
  const double port = colon == std::string::npos || colon == 0 ? 0 : ToNumber(text.substr(colon + 1));
  if (port < 1 || port > 65535) throw BadOption("'" + text + "' is no host:port");
  return text;
}

std::string OneOf(const std::string& text, std::initializer_list<const char*> words) {
  for (const char* word : words)
    if (text == word) return text;
  throw BadOption(fmt::format("'{}' is none of {}", text, fmt::join(words, ", ")));
}

std::string ToMap(const std::string& text) { return OneOf(text, {"1", "2", "3", "4", "5", "101"}); }

std::string ToPlace(const std::string& text) {
  ParsePlace(text);
  return text;
}

std::string ToSize(const std::string& text) {
  ParseSize(text);
  return text;
}

struct Option {
  const char* name;
  const char* value;  // its name in the help text; null for a switch
  const char* help;
  std::function<void(Options&, const std::string&)> set;
};

const std::vector<Option>& AllOptions() {
  static const std::vector<Option> options = {
      {"--headless", nullptr, "no window; a line an hour of the game's day", [](auto& o, auto&) { o.headless = true; }},
      {"--server", "HOST:PORT", "play on this game server instead of one inside the program",
       [](auto& o, auto& text) { o.server = ToAddress(text); }},
      {"--login", "HOST:PORT", "log in at this address, which names the game server to play on",
       [](auto& o, auto& text) { o.login = ToAddress(text); }},
      {"--http", "HOST:PORT", "keep the assets up to date from this server",
       [](auto& o, auto& text) { o.http = ToAddress(text); }},
      {"--data", "DIR", "where settings, downloads and accounts are kept", [](auto& o, auto& text) { o.data = text; }},
      {"--speed", "N", "N times real time; headless runs as fast as the machine can without it",
       [](auto& o, auto& text) { o.speed = ToNumber(text, kMostSpeed); }},
      {"--seconds", "N", "end after N seconds of game time", [](auto& o, auto& text) { o.seconds = ToNumber(text); }},
      {"--seed", "N", "the same number plays the same game",
       [](auto& o, auto& text) {
         o.seed = static_cast<uint32_t>(ToNumber(text, std::numeric_limits<uint32_t>::max()));
       }},
      {"--screenshot", "FILE", "write the last picture as PNG", [](auto& o, auto& text) { o.screenshot = text; }},
      {"--size", "WxH", "of the window, in pixels; without it what suits the screen",
       [](auto& o, auto& text) { o.size = ToSize(text); }},
      {"--map", "N", "enter this map: 1 to 5 or 101", [](auto& o, auto& text) { o.map = ToMap(text); }},
      {"--lesson", "N", "how many of the 5 lessons a new player has behind him; 0 for who just plays",
       [](auto& o, auto& text) {
         o.lesson = static_cast<int>(ToNumber(OneOf(text, {"0", "1", "2", "3", "4", "5"})));
       }},
      {"--look", "X,Z,SIZE", "look at this place of the map, in metres",
       [](auto& o, auto& text) { o.look = ToPlace(text); }},
      {"--tap", "NAME", "tap this widget in the map; can be repeated, and Content#2 is the second row of a list",
       [](auto& o, auto& text) {
         o.steps.push_back({false, text});
       }},
      {"--open", "PAGE[:VALUE...]", "open the page of this template in the map; goes together with --tap",
       [](auto& o, auto& text) {
         o.steps.push_back({true, text});
       }},
      {"--no-ads", nullptr,
       "the variant in English, with a shop for real money; films stay until the ad manager is hired",
       [](auto& o, auto&) { o.ads = false; }},
      {"--cheats", nullptr, "the developer console", [](auto& o, auto&) { o.cheats = true; }},
      {"--edit", "N", "change the layout of this map", [](auto& o, auto& text) { o.edit = ToMap(text); }},
      {"--export-tables", "DIR", "write the tables of facilities there as workbooks, and end",
       [](auto& o, auto& text) { o.export_tables = text; }},
      {"--log", "LEVEL", "info, warning (as without it), error or none",
       [](auto& o, auto& text) {
         o.log = OneOf(text, {"info", "warning", "error", "none"});
       }},
      {"--help", nullptr, "this text", [](auto& o, auto&) { o.help = true; }},
  };
  return options;
}

const Option& FindOption(const std::string& name) {
  for (const Option& option : AllOptions())
    if ((name == "-h" ? "--help" : name) == option.name) return option;
  throw BadOption("there is no option '" + name + "'; --help lists them");
}

}  // namespace

std::pair<int, int> ParseSize(const std::string& text) {
  const size_t cross = text.find('x');
  const auto side = [&](const std::string& part) { return part.empty() ? 0 : ToNumber(part); };
  const double width = side(text.substr(0, cross)),
               height = cross == std::string::npos ? 0 : side(text.substr(cross + 1));
  if (width < 100 || height < 100 || width > 8192 || height > 8192)
    throw BadOption("'" + text + "' is no size like 540x960, from 100 to 8192 pixels");
  return {static_cast<int>(width), static_cast<int>(height)};
}

Place ParsePlace(const std::string& text) {
  Place place{};
  char more = 0;
  if (std::sscanf(text.c_str(), "%f,%f,%f%c", &place.x, &place.z, &place.size, &more) != 3 || !(place.size >= 1) ||
      !(place.size <= 200) || !(std::abs(place.x) < 1000) || !(std::abs(place.z) < 1000))
    throw BadOption("'" + text + "' is no place like 12,-30,20");
  return place;
}

Options ParseOptions(const std::vector<std::string>& arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const Option& option = FindOption(arguments[i]);
    if (option.value && i + 1 == arguments.size())
      throw BadOption(fmt::format("{} needs {}", option.name, option.value));
    try {
      option.set(options, option.value ? arguments[++i] : "");
    } catch (const BadOption& error) {
      throw BadOption(fmt::format("{}: {}", option.name, error.what()));
    }
  }
  const bool plays = !options.headless && options.steps.empty() && options.look.empty() && options.edit.empty();
  if (plays && !std::ranges::count(arguments, "--lesson")) options.lesson = 0;
  if (!std::ranges::count(arguments, "--size")) {
    if (!options.headless)
      options.size = "";
    else if (!options.edit.empty())
      options.size = "1600x900";
  }
  return options;
}

std::string HelpText() {
  std::string text = "resort [options]\n";
  for (const Option& option : AllOptions()) {
    const std::string name = option.value ? fmt::format("{} {}", option.name, option.value) : option.name;
    text += fmt::format("  {:<20} {}\n", name, option.help);
  }
  return text;
}

}  // namespace app

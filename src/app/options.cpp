/*
 * Fills an Options through a CLI11 parser that writes straight into its fields. The checks run
 * during parsing, and those for sizes and places use the same functions that read the text again
 * later, so both agree on what is valid. ParseOptions() then settles the defaults that depend on
 * several options at once and passes parse errors on as BadOption.
 */
#include "app/options.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>

#include "app/session.h"
#include "rules/table.h"
#include "server/number_check.h"

namespace app {

namespace {

using server::NumberFrom;

// What `read` complains about stands behind the option's name.
template <class Read>
CLI::Validator Readable(Read read) {
  // CLI11 takes an empty string as consent and other text as the complaint. Only a BadOption
  // becomes a complaint; other exceptions pass through.
  const auto check = [read](const std::string& text) {
    try {
      read(text);
    } catch (const BadOption& error) {
      return std::string(error.what());
    }
    return std::string();
  };
  return CLI::Validator(check, "");
}

// The last colon separates the port, so the host may hold colons itself. With no colon, or nothing
// before it as in ":80", the port counts as 0 and is refused.
void ReadAddress(const std::string& text) {
  const size_t colon = text.rfind(':');
  const int port = colon == std::string::npos || colon == 0 ? 0 : rules::ToInt(text.substr(colon + 1));
  if (port < 1 || port > 65535) throw BadOption("'" + text + "' is no host:port");
}

void ReadMap(const std::string& text) {
  const rules::Table maps(rules::ReadFile(DataFolder() + "/tables/Scene.tsv"));
  std::vector<std::string> ids;
  for (const rules::Row& map : maps.Rows()) ids.push_back(map.Id());
  if (!maps.Get(text)) throw BadOption(fmt::format("'{}' is none of {}", text, fmt::join(ids, ", ")));
}

// The parser refers to the fields of `options`, and its callbacks hold `this`, so the object must
// stay where it was built until parsing is over.
struct CommandLine {
  Options options{};
  CLI::App app{"", "resort"};

  CommandLine() {
    // An option given twice takes its last value. CLI11 copies these defaults into an option when
    // it is added, so this has to come first.
    app.option_defaults()->take_last();
    app.get_formatter()->column_width(24);
    app.set_help_flag("-h,--help", "this text");
    const auto add = [this](const char* name, auto& value, const char* kind, const char* help) {
      return app.add_option(name, value, help)->type_name(kind);
    };
    const auto step = [this](bool opens) {
      return [this, opens](const std::string& name) { options.steps.push_back({opens, name}); };
    };
    Options& o = options;
    app.add_flag("--headless", o.headless, "no window; a line an hour of the game's day");
    add("--server", o.server, "HOST:PORT", "play on this game server instead of one inside the program")
        ->check(Readable(ReadAddress));
    add("--login", o.login, "HOST:PORT", "log in at this address, which names the game server to play on")
        ->check(Readable(ReadAddress));
    add("--http", o.http, "HOST:PORT", "keep the assets up to date from this server")->check(Readable(ReadAddress));
    add("--data", o.data, "DIR", "where settings, downloads and accounts are kept");
    add("--speed", o.speed, "N",
        "N times real time, like the --speed of another server; headless runs go as fast as the machine can without")
        ->check(NumberFrom(0, 10000));
    add("--seconds", o.seconds, "N", "end after N seconds of game time")->check(NumberFrom(0, 1e9));
    add("--seed", o.seed, "N", "the same number plays the same game")
        ->check(NumberFrom(0, std::numeric_limits<uint32_t>::max()));
    add("--screenshot", o.screenshot, "FILE", "write the last picture as PNG");
    add("--size", o.size, "WxH", "of the window, in pixels; without it what suits the screen")
        ->check(Readable(ParseSize));
    add("--map", o.map, "N", "enter this map, a row of table Scene")->check(Readable(ReadMap));
    add("--lesson", o.lesson, "N", "how many of the 5 lessons a new player has behind him; 0 for who just plays")
        ->check(NumberFrom(0, kAllLessons));
    add("--look", o.look, "X,Z,SIZE", "look at this place of the map, in metres")->check(Readable(ParsePlace));
    // Triggered at each occurrence; otherwise take_last would keep a single tap. As --open adds to
    // the same list in the same way, "--tap A --open B --tap C" gives the steps A, B, C.
    app.add_option_function<std::string>(
           "--tap", step(false),
           "tap this widget in the map; can be repeated, and Content#2 is the second row of a list")
        ->type_name("NAME")
        ->trigger_on_parse();
    app.add_option_function<std::string>("--open", step(true),
                                         "open the page of this template in the map; goes together with --tap")
        ->type_name("PAGE[:VALUE...]")
        ->trigger_on_parse();
    app.add_flag_callback(
        "--no-ads", [this] { options.ads = false; },
        "the variant in English, with a shop for real money; films stay until the ad manager is hired");
    app.add_flag("--cheats", o.cheats, "the developer console");
    add("--edit", o.edit, "N", "change the layout of this map")->check(Readable(ReadMap));
    add("--export-tables", o.export_tables, "DIR", "write the tables of facilities there as workbooks, and end");
    add("--log", o.log, "LEVEL", "info, warning (as without it), error or none")
        ->check(CLI::IsMember({"info", "warning", "error", "none"}).description(""));
  }
};

}  // namespace

// `more` catches a rest: "540x960p" fills three fields instead of two and is refused. Five
// characters for each number keep it well within an int.
std::pair<int, int> ParseSize(const std::string& text) {
  int width = 0, height = 0;
  char more = 0;
  if (std::sscanf(text.c_str(), "%5dx%5d%c", &width, &height, &more) != 2 || std::min(width, height) < 100 ||
      std::max(width, height) > 8192)
    throw BadOption("'" + text + "' is no size like 540x960, from 100 to 8192 pixels");
  return {width, height};
}

// The negated comparisons also refuse NaN, which sscanf can read: `size < 1` would be false for
// it, but `!(size >= 1)` is true.
Place ParsePlace(const std::string& text) {
  Place place{};
  char more = 0;
  if (std::sscanf(text.c_str(), "%f,%f,%f%c", &place.x, &place.z, &place.size, &more) != 3 || !(place.size >= 1) ||
      !(place.size <= 200) || !(std::abs(place.x) < 1000) || !(std::abs(place.z) < 1000))
    throw BadOption("'" + text + "' is no place like 12,-30,20");
  return place;
}

Options ParseOptions(const std::vector<std::string>& arguments) {
  CommandLine line;
  Options& options = line.options;
  try {
    // CLI11 takes a vector of arguments from its back, hence the reversed copy.
    line.app.parse(std::vector<std::string>(arguments.rbegin(), arguments.rend()));
  } catch (const CLI::CallForHelp&) {
    // CallForHelp is a ParseError too, so it must be caught before the general case.
    options.help = true;
  } catch (const CLI::ParseError& error) {
    throw BadOption(error.what());
  }
  // Speed 0, without a limit, stays only for a headless run with the server inside.
  if ((!options.headless || options.Elsewhere()) && options.speed == 0) options.speed = 1;
  // Somebody who just plays begins before the first lesson. Headless runs, steps, a look or the
  // editor keep the default, which leaves the lessons out.
  const bool plays = !options.headless && options.steps.empty() && options.look.empty() && options.edit.empty();
  if (plays && line.app.count("--lesson") == 0) options.lesson = 0;
  // With no --size, a window leaves the choice to the display, a headless editor gets 1600x900,
  // and other headless runs keep 540x960.
  if (line.app.count("--size") == 0) {
    if (!options.headless)
      options.size = "";
    else if (!options.edit.empty())
      options.size = "1600x900";
  }
  return options;
}

std::string HelpText() { return CommandLine().app.help(); }

}  // namespace app

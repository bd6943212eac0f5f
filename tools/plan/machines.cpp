/*
 * Keeps a fixed table of machines and renders an entry in two ways: as the markup inside an
 * object, with an animator and one moving part, and as an animation file with its states. The two
 * are tied together by name, since the controller attribute and the file carry the same machine
 * name.
 */
#include "tools/plan/machines.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

namespace plan {
namespace {

struct Machine {
  std::string_view name, part, mesh, at, states;
};

// The states are raw text that names the part again, so a part must be renamed in both places.
constexpr Machine kMachines[] = {
    {"road_barrier", "Arm", "road_barrier_arm", "0,0.95,0", R"(
  <state name="down" when="play=1" length="0.6" loops="false"><turn part="Arm" keys="0: 0,0,80; 0.6: 0,0,0"/></state>
  <state name="up" when="play=2" length="0.6" loops="false"><turn part="Arm" keys="0: 0,0,0; 0.6: 0,0,80"/></state>)"},
    // Guests board in the first half of the round; in the second the cabin is up.
    {"cable_car", "Cabin", "cable_car", "0,0,0", R"(
  <state name="ani_lanche" length="20"><move part="Cabin" keys="0: 0,0,0; 4: 0,0,0; 10: 30,5,0; 12: 30,5,0; 18: 0,0,0; 20: 0,0,0"/></state>)"},
    {"dragon", "BXWP_fire", "dragon_fire", "1.6,2.5,0", R"(
  <state name="idle" length="4"><scale part="BXWP_fire" keys="0: 0.2; 2: 0.3; 4: 0.2"/></state>
  <state name="roar" length="3.3"><scale part="BXWP_fire" keys="0: 0.2; 0.6: 1.2; 1.4: 0.9; 2.2: 1.3; 3.3: 0.2"/></state>)"},
};

}  // namespace

std::string MachineParts(const std::string& machine, const std::string& colors) {
  const auto found = std::ranges::find(kMachines, machine, &Machine::name);
  // Comes from a table row in practice; ItemTemplates catches this and reports it with the place
  // of the row.
  if (found == std::end(kMachines)) throw std::runtime_error("no machine \"" + machine + "\"");
  return fmt::format("<Animator controller=\"{}\"/><model name=\"{}\" mesh=\"{}\" colors=\"{}\" pos=\"{}\"/>", machine,
                     found->part, found->mesh, colors, found->at);
}

std::map<std::string, std::string> MachineAnimations() {
  std::map<std::string, std::string> files;
  // The entry "dragon" becomes animations/dragon.xml, whether or not an item uses it.
  for (const Machine& machine : kMachines)
    files[fmt::format("animations/{}.xml", machine.name)] =
        fmt::format("<animation>{}\n</animation>\n", machine.states);
  return files;
}

}  // namespace plan

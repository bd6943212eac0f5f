#pragma once

#include <map>
#include <string>

namespace plan {

// The few things on a map with a part that moves: what an object needs inside to be one, and their animations.
std::string MachineParts(const std::string& machine,
                         const std::string& colors);     // throws when there is no such machine
std::map<std::string, std::string> MachineAnimations();  // path in the content folder -> text

}  // namespace plan

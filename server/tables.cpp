/*
 * Loads the game tables once and hands them out by name. The folders are read in the order given,
 * so a later file replaces the whole table of the same name.
 */
#include "server/tables.h"

#include <fmt/ranges.h>

#include <stdexcept>

namespace server {
namespace {

constexpr std::string_view kNeeded[] = {
    "Scene", "SceneStar", "SceneArea", "SceneAreaFacility", "SceneAreaFacilityLevel", "SceneAreaStaffSpecies", "Cost"};

}  // namespace

Tables::Tables(const std::vector<std::filesystem::path>& folders) {
  for (const std::filesystem::path& folder : folders)
    for (const auto& entry : std::filesystem::directory_iterator(folder))
      if (entry.path().extension() == ".tsv")
        tables_.insert_or_assign(entry.path().stem(), Table(rules::ReadFile(entry.path())));

  // All missing names are gathered for one message. A table without rows counts as missing, too.
  std::vector<std::string_view> missing;
  for (std::string_view name : kNeeded)
    if ((*this)[name].Rows().empty()) missing.push_back(name);
  if (!missing.empty()) throw std::runtime_error(fmt::format("game tables missing: {}", fmt::join(missing, ", ")));
}

const Table& Tables::operator[](std::string_view name) const {
  static const Table kEmpty;
  // An unknown name gives an empty table instead of an error, which the constructor's check relies
  // on.
  const auto found = tables_.find(name);
  return found == tables_.end() ? kEmpty : found->second;
}

}  // namespace server

#pragma once

#include <string>
#include <vector>

#include "devtools/editor/layout_draft.h"

// What can be put on a map, in folders: the facilities of its areas, chairs, and waypoints.
struct ReadResources {
  struct Model {
    int item = 0;  // row of "SceneAreaFacilityLevel"
    NPCPointType kind = NPCPointType::Null;
    std::string name{}, icon{};
  };
  static std::vector<std::string> ReadGeneralFloder();             // names of the folders
  static std::vector<Model> ReadFiles(const std::string& floder);  // what is in one
  static std::vector<Model> Find(const std::string& text);         // by name, or a row's number

  static std::string Words(const std::string& key);  // in the language of the program
  static std::string NameOf(const LayoutDraft::Thing& thing);
};

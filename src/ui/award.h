#pragma once

#include <string>
#include <vector>

// Something that the player gets, as pages show it.
struct Award {
  std::string picture;
  int number = 0;
};

// A window that lists what was just received. Nothing opens for an empty list.
void ShowAwards(std::vector<Award> awards);

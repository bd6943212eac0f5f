#pragma once

#include <string>

// Addresses and keys of the tools beside the game's own server link: built-in text "SpareClients".
std::string SpareSetting(const std::string& name);

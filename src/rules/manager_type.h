#pragma once

// The general managers, whom a player hires for good: rows of table "GeneralManager".
enum class ManagerType { buildType = 1, adType, offlineType };

inline constexpr ManagerType kAllManagers[] = {ManagerType::buildType, ManagerType::adType, ManagerType::offlineType};

constexpr int RowOf(ManagerType manager) { return static_cast<int>(manager); }

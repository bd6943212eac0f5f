#pragma once

#include "frame/tables/enum_names.h"

// Why a film is watched; comes back with "Msg_AdDoneCallback".
GAME_ENUM(AdEventId, Reward_sponsor, Reward_vip, Reward_bus, Reward_clear, Reward_makeUpDifference, Reward_gold,
          Reward_offline, Quick_build, normalchest_click, boubleTask, Sales_Promotion, RotaryTable_, Reward_HornKing)

#pragma once

#include "player/kinds/work_type.h"

// Tuning values and live counters that the characters' logic shares.
struct Parameters {
  inline static float CREATE_INTERVAL = 2;      // seconds between guests
  inline static float EXCHANGE_CHIP_TIME = 10;  // seconds at the chip counter
  inline static float STAY_TIME = 60;           // seconds that a lingering guest stays
  inline static int EXCHANGE_WAIT_SUM = 0;      // guests waiting at the chip counter
  inline static int RECEPTION_NUM = 10;         // guests that the resort takes
  inline static int CURRENT_RECEPTION_NUM = 0;  // guests inside
  inline static int CURRENT_LINGER_NUM = 0;
  inline static int BUNNYGIRL_RELAX_NUM = 0;  // hostesses of the lounge free for a service call
  inline static int STOP_CAR_NUM = 0;         // vehicles standing at a stop
  inline static int RACECOURSENUM = 0;

  inline static WorkType ALLWORKTYPE = WorkType::night;  // the current half of the game day
  inline static bool EMPLOY_BUNNYGIRL = false;
  inline static bool EMPLOY_BUNNYGIRL_FULL = false;  // all hostesses are taken

  // Settings of the same names.
  inline static bool FIRST_CALLSERVICE = false;
  inline static bool FIRST_CREATE_BUS = false;
};

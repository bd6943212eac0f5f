#pragma once

#include "engine/value.h"

// What one dispatched event carries; what each value means is up to the key.
struct EventData {
  engine::Value value1, value2, value3;
};

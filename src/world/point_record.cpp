/*
 * Holds the engine's component macro for PointRecord and no other code.
 */
#include "world/point_record.h"

ENGINE_COMPONENT(PointRecord);

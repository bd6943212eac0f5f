/*
 * Makes PointRecord known to the engine as a component.
 */
#include "world/points/point_record.h"

ENGINE_COMPONENT(PointRecord);

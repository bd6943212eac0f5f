#pragma once

#include "frame/tables/enum_names.h"

// Kinds of waypoints. Layout texts write 900000 + the number.
GAME_ENUM(NPCPointType, Null, BornPoint, MovePoint, GatePoint, GuestPoint, StaffPoint, LineUpPoint, LeavePoint,
          GetOffPoint, SofaPoint, WatchPoint, BedPoint, SwimmingPoint, GoSwimPoint, WritePoint, SecondStaffPoint,
          CardPoint, TailorSittingPoint,
          // sightseeing
          VisitBornPoint = 1001, VisitMovePoint, VehicleBornPoint, VehicleMovePoint, VehicleStopPoint,
          VehicleLeavePoint, VisitGuestPoint, VisitPhotoPoint, VisitDeckChairPoint, VisitGetOffPoint)

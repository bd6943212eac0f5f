/*
 * A plain record of one player id, 0 until it is set.
 */
#pragma once

struct Basic {
  int playerId = 0;
};

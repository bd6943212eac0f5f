/*
 * Tells which keys of the betting board win for a number and how many times the stake each of them
 * pays.
 */
#include "server/roulette.h"

#include <algorithm>
#include <array>

namespace server {
namespace {

constexpr std::array kRed = {1, 3, 5, 7, 9, 12, 14, 16, 18, 19, 21, 23, 25, 27, 30, 32, 34, 36};

// Keys of the board.
constexpr int kZero = 13, kDoubleZero = 14, kNumbers = 14;  // number n is key 14 + n
constexpr int kRedKey = 1, kBlack = 2, kEven = 3, kOdd = 4, kLow = 5, kHigh = 6, kFirstDozen = 7, kFirstColumn = 10;

constexpr int kForNumber = 36, kForThird = 3, kForHalf = 2;

}  // namespace

std::map<int, int> WinningKeys(int number) {
  // Neither zero belongs to a colour, half, dozen or column; whatever isn't 0 to 36 counts as the
  // double zero.
  if (number < 1 || number > 36) return {{number == 0 ? kZero : kDoubleZero, kForNumber}};
  const bool red = std::find(kRed.begin(), kRed.end(), number) != kRed.end();
  // For 17: key 31, black, odd, low, the second dozen (key 8) and the second column (key 11).
  return {{kNumbers + number, kForNumber},
          {red ? kRedKey : kBlack, kForHalf},
          {number % 2 == 0 ? kEven : kOdd, kForHalf},
          {number <= 18 ? kLow : kHigh, kForHalf},
          {kFirstDozen + (number - 1) / 12, kForThird},
          {kFirstColumn + (number - 1) % 3, kForThird}};
}

}  // namespace server

#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// The roulette table as the client shows it and the server pays it. Numbers go from 0 to 36; 37 is the double zero.
namespace roulette {

constexpr int kDoubleZero = 37;

constexpr int kRoundSeconds = 66;
constexpr int kScriptedWin = 280;    // gold, in the round that a lesson plays
constexpr int kBettingSeconds = 45;  // the last ones of a round; before that the wheel still turns for somebody

enum class Colour { Green, Red, Black };

constexpr Colour ColourOf(int number) {
  constexpr std::array kRed = {1, 3, 5, 7, 9, 12, 14, 16, 18, 19, 21, 23, 25, 27, 30, 32, 34, 36};
  if (number < 1 || number > 36) return Colour::Green;
  return std::find(kRed.begin(), kRed.end(), number) != kRed.end() ? Colour::Red : Colour::Black;
}

inline std::string NumberText(int number) { return number == kDoubleZero ? "00" : std::to_string(number); }

// The numbers around the wheel, counter-clockwise.
constexpr std::array kPockets = {37, 1, 13, 36, 24, 3, 15, 34, 22, 5, 17, 32, 20, 7, 11, 30, 26, 9,  28,
                                 0,  2, 14, 35, 23, 4, 16, 33, 21, 6, 18, 31, 19, 8, 12, 29, 25, 10, 27};

constexpr int PocketOf(int number) {
  const auto* const found = std::find(kPockets.begin(), kPockets.end(), number);
  return found == kPockets.end() ? 0 : static_cast<int>(found - kPockets.begin());
}

// What can be bet on has a key. The 36 numbers follow the named fields.
enum Key : int {
  kRed = 1,
  kBlack,
  kEven,
  kOdd,
  kLow,               // 1 to 18
  kHigh,              // 19 to 36
  kFirstDozen,        // and the two after it
  kFirstColumn = 10,  // 1, 4 … 34, and the two after it
  kZeroKey = 13,
  kDoubleZeroKey,
  kLastKey = kDoubleZeroKey + 36
};

constexpr int KeyOf(int number) {
  if (number == 0) return kZeroKey;
  return number == kDoubleZero ? int{kDoubleZeroKey} : kDoubleZeroKey + number;
}

// How often a winning key gives back its stake.
constexpr int PayoutOf(int key) { return key >= kZeroKey ? 36 : key >= kFirstDozen ? 3 : 2; }

// The keys that win with a number; its own comes first.
inline std::vector<int> WinningKeys(int number) {
  if (number < 1 || number > 36) return {KeyOf(number)};
  return {KeyOf(number),
          ColourOf(number) == Colour::Red ? kRed : kBlack,
          number % 2 == 0 ? kEven : kOdd,
          number <= 18 ? kLow : kHigh,
          kFirstDozen + (number - 1) / 12,
          kFirstColumn + (number - 1) % 3};
}

// Of the four kinds of chips, the smallest first.
using Chips = std::array<int64_t, 4>;

// The sizes that picture so much gold.
inline Chips ChipSizes(int64_t gold) {
  int64_t size = 1;
  while (gold / size >= 10'000) size *= 10;
  return {size, size * 10, size * 100, size * 1000};
}

// How many there are of each.
inline Chips ChipCounts(const Chips& sizes, int64_t gold) {
  Chips counts{};
  for (size_t i = sizes.size(); i-- > 0; gold %= sizes[i]) counts[i] = gold / sizes[i];
  return counts;
}

}  // namespace roulette

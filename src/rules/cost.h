#pragma once

// Rows of table "Cost", the single numbers of the game.
namespace cost {

inline constexpr int kRouletteGold = 102;      // opens the roulette
inline constexpr int kLongestAway = 201;       // seconds that count
inline constexpr int kFilmBuilds = 301;        // seconds that a film saves
inline constexpr int kEventForDiamonds = 303;  // and the three after it
inline constexpr int kReserveFilms = 501;      // that take the gold out
inline constexpr int kVisitsPerPlace = 801;
inline constexpr int kVisitsPerFree = 802;
inline constexpr int kVisitsPerService = 803;
inline constexpr int kFirstShare = 1001;
inline constexpr int kFreeSpins = 1002;
inline constexpr int kPaidSpin = 1003;
inline constexpr int kPromotionGift = 1005;
inline constexpr int kVipVisits = 3001;
inline constexpr int kFirstVip = 3002;
inline constexpr int kFurtherVip = 3003;
inline constexpr int kCardDiamonds = 3004;
inline constexpr int kHornTaps = 3301;
inline constexpr int kHornGuests = 3302;
inline constexpr int kHornUnit = 3304;       // seconds
inline constexpr int kHornBoost = 3305;      // seconds
inline constexpr int kHornBoostUnit = 3306;  // seconds
inline constexpr int kHornOffers = 3307;
inline constexpr int kPipeHint = 4002;
inline constexpr int kSmallGamePause = 4006;  // seconds
inline constexpr int kSmallGameSolved = 4008;
inline constexpr int kHorn = 4009;
inline constexpr int kFurtherHorn = 4010;

}  // namespace cost

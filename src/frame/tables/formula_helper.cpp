/*
 * Shortens an amount by whole thousands and adds a unit: 123456789 goes to 123456, then 123, and
 * two divisions give "M".
 */
#include "frame/tables/formula_helper.h"

#include <algorithm>
#include <string_view>

std::string FormulaHelper::ToUnitString(int64_t number) {
  int unitCount = 0;
  // Five digits stay whole: 99999 is unchanged, 100000 becomes "100K". Remainders are dropped, not
  // rounded.
  for (; number >= 100000; number /= 1000) ++unitCount;
  return std::to_string(number) + GetUnit(unitCount);
}

std::string FormulaHelper::GetUnit(int unitCount) {
  if (unitCount <= 0) return "";
  return unitCount <= 4 ? GetUnitWithKmb(unitCount - 1) : GetUnitWithAazz(unitCount - 5);
}

std::string FormulaHelper::GetUnitWithKmb(int unitCount) {
  constexpr std::string_view units = "KMBT";
  return {units[std::min<size_t>(unitCount, units.size() - 1)]};
}

std::string FormulaHelper::GetUnitWithAazz(int count) {
  constexpr int letters = 26;
  // Counts in base 26: 0 is "AA", 25 is "AZ", 26 is "BA". The first letter stops at Z.
  return {static_cast<char>('A' + std::min(count / letters, letters - 1)), static_cast<char>('A' + count % letters)};
}

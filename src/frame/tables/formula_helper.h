#pragma once

#include <cstdint>
#include <string>

#include "frame/singleton.h"

// Large amounts as short texts: 123456789 -> "123M".
class FormulaHelper : public Singleton<FormulaHelper> {
 public:
  static std::string ToUnitString(int64_t number);
  static std::string GetUnit(int unitCount);  // "", K, M, B, T, AA … ZZ
  static std::string GetUnitWithKmb(int unitCount);
  static std::string GetUnitWithAazz(int count);
};

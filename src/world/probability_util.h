#pragma once

#include <map>
#include <string>
#include <vector>

// Weighted chance. Weights are relative: they need not add up to anything.
struct ProbabilityUtil {
  // One of the names by its weight in `regionInfos` (a decimal text); "" when none has one.
  static std::string GetRegionByProbability(const std::vector<std::string>& regionNames,
                                            const std::map<std::string, std::string>& regionInfos);
  static int Rand(const std::vector<float>& rota, float total);  // index of a weight; rarely -1, when it draws `total`
};

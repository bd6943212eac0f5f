/*
 * Draws by weight: the names are reduced to those with a weight, then Rand picks an index into
 * that shorter list.
 */
#include "world/probability_util.h"

#include "frame/log_util.h"
#include "frame/tables/extension_string.h"

std::string ProbabilityUtil::GetRegionByProbability(const std::vector<std::string>& regionNames,
                                                    const std::map<std::string, std::string>& regionInfos) {
  std::vector<std::string> names;
  std::vector<float> weights;
  float total = 0;
  for (const std::string& name : regionNames) {
    const auto info = regionInfos.find(name);
    if (info == regionInfos.end()) {
      LogUtil::W("房间信息里没有该房间:" + name);
      continue;
    }
    const float weight = ToFloat(info->second);
    // Left out of both lists, whose indexes must stay in step.
    if (weight == 0) continue;
    names.push_back(name);
    weights.push_back(weight);
    total += weight;
  }
  const int drawn = Rand(weights, total);
  return drawn < 0 ? "" : names[drawn];
}

// With weights 1 and 3 and a total of 4, drawing 0.5 gives index 0 and 2.5 gives index 1. `total`
// must be the sum of `rota`.
int ProbabilityUtil::Rand(const std::vector<float>& rota, float total) {
  const float number = engine::Random::Float(0, total);
  float sum = 0;
  for (size_t i = 0; i < rota.size(); ++i)
    if (number < (sum += rota[i])) return static_cast<int>(i);
  return -1;
}

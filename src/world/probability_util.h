#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/random.h"

struct ProbabilityUtil {
  // One of the list, each as likely as the others; an empty one when there is none.
  template <class T>
  static T OneOf(const std::vector<T>& list) {
    return list.empty() ? T() : list[engine::Random::Int(0, static_cast<int>(list.size()))];
  }

  // --- by weights, which are relative: they need not add up to anything
  // One of the names; `regionInfos` has their weights as decimal texts. "" when none has one.
  static std::string GetRegionByProbability(const std::vector<std::string>& regionNames,
                                            const std::map<std::string, std::string>& regionInfos);
  static int Rand(const std::vector<float>& rota, float total);  // index of a weight; rarely -1, when it draws `total`
};

/*
 * Turns JSON texts into round data and bets, and looks up or adds up gold by board key. Entries
 * that lack a needed field are skipped.
 */
#include "minigames/roulette/table_gold.h"

#include <algorithm>

#include "frame/tables/extension_string.h"
#include "net/json_text.h"

using JsonText::Json;

namespace {

// A const Json must not be indexed with a missing key, so readers ask here first.
bool Has(const Json& json, std::initializer_list<const char*> keys) {
  return json.is_object() && std::ranges::all_of(keys, [&](const char* key) { return json.contains(key); });
}

}  // namespace

bool RouletteInfo::Read(const std::string& json, RouletteInfo& info) {
  const Json data = JsonText::Parse(json);
  if (!Has(data, {"n", "c", "t", "N"})) return false;
  // Replaces the whole record, so earlier bets vanish even when "G" is absent.
  info = {JsonText::Int(data["n"]), JsonText::Int(data["c"]), JsonText::Int(data["t"]), JsonText::Ints(data["N"])};
  // {"7":{"g":"100"}} becomes BetsInfo[7] = 100.
  if (const auto bets = data.find("G"); bets != data.end() && bets->is_object())
    for (const auto& [key, bet] : bets->items())
      if (Has(bet, {"g"})) info.BetsInfo[ToInt(key)] = ToLong(JsonText::Text(bet["g"]));
  return true;
}

// Keeps the list's order, and two entries for the same key stay separate.
std::vector<Bets> ReadBets(const std::string& json) {
  std::vector<Bets> bets;
  const Json list = JsonText::Parse(json);
  if (list.is_array())
    for (const Json& bet : list)
      if (Has(bet, {"i", "g"})) bets.push_back({JsonText::Int(bet["i"]), ToLong(JsonText::Text(bet["g"]))});
  return bets;
}

int64_t GoldOn(const BetsByKey& bets, int key) {
  const auto found = bets.find(key);
  return found == bets.end() ? 0 : found->second;
}

int64_t SumOf(const BetsByKey& bets) {
  int64_t sum = 0;
  for (const auto& [key, gold] : bets) sum += gold;
  return sum;
}

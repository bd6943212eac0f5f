/*
 * Passes a guest's coming or going to the callback under a key.
 */
#include "staff/game_tables_action.h"

// An empty callback still counts as registered; CallAction() just skips it.
bool GameTablesAction::RegisterAction(const std::string& id, Action action) {
  return !id.empty() && mcDic.emplace(id, std::move(action)).second;
}

void GameTablesAction::CallAction(const std::string& id, Guest custom, bool isPlay) {
  const auto found = mcDic.find(id);
  if (found == mcDic.end() || !found->second) return;
  const Action action = found->second;  // it may remove itself
  action(custom, isPlay);
}

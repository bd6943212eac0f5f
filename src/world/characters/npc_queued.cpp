/*
 * Keeps waiting lines by key in order of arrival, dropping destroyed members whenever a line is
 * counted.
 */
#include "world/characters/npc_queued.h"

#include <algorithm>

bool NPCQueued::IsFullQueued(const std::string& key, int max) {
  // A key that nobody has used is never full, even with a max of 0.
  return queuedList.contains(key) && GetQueuedNumber(key) >= max;
}

void NPCQueued::AddQueuedPersion(const std::string& key, engine::Ref<engine::Object> npc) {
  auto& line = queuedList[key];
  // Joining again keeps the old place.
  if (std::ranges::count(line, npc) == 0) line.push_back(npc);
}

void NPCQueued::ReduceQueuedPersion(const std::string& key, engine::Ref<engine::Object> npc) {
  if (const auto line = queuedList.find(key); line != queuedList.end()) std::erase(line->second, npc);
}

int NPCQueued::GetQueuedNumber(const std::string& key) {
  const auto line = queuedList.find(key);
  if (line == queuedList.end()) return 0;
  std::erase(line->second, nullptr);  // destroyed ones hold no place
  return static_cast<int>(line->second.size());
}

int NPCQueued::GetRank(const std::string& key, engine::Ref<engine::Object> npc) {
  const int all = GetQueuedNumber(key);
  const auto line = queuedList.find(key);
  // Counting first removes the destroyed, so they don't push a rank up. In a line of A, B and C, B
  // gets 1 and a stranger 3. The test for 0 also covers a missing line, which must not be
  // dereferenced.
  return all == 0 ? 0 : static_cast<int>(std::ranges::find(line->second, npc) - line->second.begin());
}

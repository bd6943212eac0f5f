/*
 * Keeps a list of plain functions for each event name and calls them in the order they were added.
 */
#include "spare/msg_system.h"

#include <algorithm>

std::map<std::string, std::vector<MsgSystem::Callback>> MsgSystem::eventTable;
std::set<std::string> MsgSystem::persistentMessages;

void MsgSystem::Add(const std::string& eventType, Callback handler) { eventTable[eventType].push_back(handler); }

void MsgSystem::Remove(const std::string& eventType, Callback handler) {
  std::vector<Callback>& handlers = eventTable.at(eventType);
  // Searches from the back, so the latest registration goes first: A, B, A becomes A, B. The next
  // reverse iterator's base points at the element found.
  if (const auto last = std::ranges::find(handlers.rbegin(), handlers.rend(), handler); last != handlers.rend())
    handlers.erase(std::next(last).base());
  if (handlers.empty()) eventTable.erase(eventType);
}

void MsgSystem::Dispatch(const std::string& eventType, const engine::Values& arg) {
  const auto found = eventTable.find(eventType);
  if (found == eventTable.end()) return;
  const std::vector<Callback> handlers = found->second;  // those of this moment, whatever they add or remove
  for (const Callback handler : handlers) handler(arg);
}

void MsgSystem::MarkAsPersistent(const std::string& eventType) { persistentMessages.insert(eventType); }

void MsgSystem::Clear() {
  // Marks outlive this call, so a persistent name stays protected when handlers are added to it
  // later.
  std::erase_if(eventTable, [](const auto& entry) { return !persistentMessages.contains(entry.first); });
}

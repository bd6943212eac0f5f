#pragma once

#include <string_view>
#include <vector>

#include "engine/names.h"

class ActionBase;
struct NPCInfos;

// Characters that have left, hidden until somebody of their kind is wanted again.
class NPCPool {
 public:
  static void Push(Ref<Object> npc);
  // One of the same kind and sex that behaves so, shown again with all that it remembers; empty when there is none.
  static Ref<ActionBase> GetTransform(const NPCInfos& wanted, std::string_view behaviour);
  static void OnDispose();  // at the end of the map

  static const std::vector<Ref<Object>>& GetNpcList() { return npcList; }

 private:
  inline static std::vector<Ref<Object>> npcList;
};

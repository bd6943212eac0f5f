/*
 * Keeps departed characters hidden in a static list and hands the first suitable one back, taking
 * it off the list so that it has one user at a time.
 */
#include "world/characters/npc_pool.h"

#include <algorithm>

#include "player/kinds/npc_infos.h"
#include "world/characters/action_base.h"

namespace {

bool SameKind(const NPCInfos& a, const NPCInfos& b) {
  // Name, age, clothing and relation aren't compared, so a returning figure may differ from the
  // wanted one in these.
  return a.customType == b.customType && a.carType == b.carType && a.employeeType == b.employeeType &&
         a.cardType == b.cardType && a.sex == b.sex;
}

}  // namespace

void NPCPool::Push(Ref<Object> npc) {
  // A second entry for the same object could be handed out as two characters.
  if (!npc || std::ranges::count(npcList, npc) > 0) return;
  npc->SetActive(false);
  npcList.push_back(npc);
}

Ref<ActionBase> NPCPool::GetTransform(const NPCInfos& wanted, std::string_view behaviour) {
  // Destroyed objects must go first, since the loop uses each entry without a check.
  std::erase_if(npcList, [](const Ref<Object>& npc) { return !npc; });
  for (auto npc = npcList.begin(); npc != npcList.end(); ++npc) {
    const Ref<ActionBase> character = (*npc)->Get<ActionBase>();
    if (!character || !character->GetInfos() || character->ClassName() != behaviour) continue;
    if (!SameKind(*character->GetInfos(), wanted)) continue;
    npcList.erase(npc);
    character->object()->SetActive(true);
    return character;
  }
  return nullptr;
}

void NPCPool::OnDispose() {
  for (const Ref<Object>& npc : std::exchange(npcList, {}))
    if (npc) Destroy(npc);
}

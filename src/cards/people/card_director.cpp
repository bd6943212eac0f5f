/*
 * Keeps a person in the resort for each owned card that has room, with card_list_ as the record of
 * who is present. Look goes through the player's cards again and again, creates whoever is missing
 * and updates changed stars. Whoever finds no room reports by event and is removed by NotGain, and
 * because the entry is then missing, the next pass of Look tries that card again.
 */
#include "cards/people/card_director.h"

#include "cards/people/gain_card_base.h"
#include "engine/json.h"
#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "net/json_text.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/kinds/npc_infos.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(CardDirector);

namespace {

constexpr float kPatience = 5;  // seconds until those who found no room try again

const char* AuraOf(const std::string& star) {
  using namespace Define::OtherPrefabKey;
  // The star is compared as text, just as it came with the card. Any other value, such as "0",
  // gives null and so no aura.
  return star == "1" ? EFF_puton : star == "2" ? EFF_xique : star == "3" ? EFF_chuanqi : nullptr;
}

}  // namespace

void CardDirector::OnCreate() {
  On("Msg_UpdateCardData", [this](const Values&) { StartTask(look_, Look()); });
  On("Msg_LuxuryLeave", [this](const Values&) {
    for (const auto& [card, person] : card_list_) person->LuxuryLeave();
  });
  DelegeteManager::AddEventListener(CSExtensions::EnumToString(NPCType::card), {this, &CardDirector::NotGain});
}

Task CardDirector::Look() {
  co_await Seconds(0.1f);
  for (;;) {
    // The loop runs over a copy, so that nothing called from it can upset it by changing the
    // player's list.
    for (const engine::Json& owned : std::vector(Player().Cards->CardLvData)) {
      if (!owned.contains("i") || !owned.contains("s")) continue;
      const std::string card = JsonText::Text(owned.at("i")), star = JsonText::Text(owned.at("s"));
      const auto present = card_list_.find(card);
      if (present == card_list_.end())
        GainCard(card, star);
      else if (present->second->GetStep() != star)
        present->second->ChangeStepEffect(star, AuraOf(star));
    }
    co_await Seconds(kPatience);
  }
}

void CardDirector::GainCard(const std::string& card, const std::string& star) {
  // Without the check for an empty id, such a card would match any character whose relationId is
  // empty.
  const auto who = NPCManager::OneOf([&](const NPCInfos& infos) { return !card.empty() && infos.relationId == card; });
  const Ref<Object> door =
      PointManager::GetMovePointTran(DataAreaManager::RegionId::born_area, NPCPointType::BornPoint, false);
  const Ref<ActionBase> npc = Manager().CreateNPC(who, "GainCardBase", door);
  if (!npc) return;
  const Ref<GainCardBase> person = npc->Get<GainCardBase>();
  // The entry and the aura come before the person's GainCard, since that call can raise the event
  // for want of room. NotGain finds the person through card_list_ and releases it.
  card_list_[card] = person;
  person->ChangeStepEffect(star, AuraOf(star));
  person->GainCard(who->cardType);
}

void CardDirector::NotGain(EventData& data) {
  const int id = data.value1.As<int>();
  for (const auto& [card, person] : card_list_) {
    if (person->GetId() != id) continue;
    // Release comes before the erase, because person refers into the entry that is about to go.
    // The return is needed as well: the loop can't go on from an erased entry.
    Manager().Release(person);
    card_list_.erase(card);
    return;
  }
}

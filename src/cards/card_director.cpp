/*
 * Keeps figures in the resort in step with the player's card list. When the map is ready or a card
 * changes, Reconcile runs after a short pause: it compares the list with figures_, creates a
 * figure that is missing and passes a changed star on to one that is there. A figure without a
 * place reports that by event, and NotGain takes it out again.
 */
#include <algorithm>

#include "cards/gain_card_base.h"
#include "engine/json.h"
#include "frame/buses/delegete_manager.h"
#include "frame/tables/cs_extensions.h"
#include "guests/data_area_manager.h"
#include "guests/director/director_part.h"
#include "guests/npc_infos.h"
#include "net/json_text.h"
#include "net/player/global_data_manater.h"
#include "world/points/point_manager.h"

// Brings the character of each card that the player owns to the resort.
class CardDirector final : public DirectorPart {
 public:
  void OnCreate() override {
    On("Msg_UpdateCardData", [this](const Values&) { Later(kPause, [this] { Reconcile(); }); });
    DelegeteManager::AddEventListener(CSExtensions::EnumToString(NPCType::card), {this, &CardDirector::NotGain});
  }
  void OnMapReady() override {
    Later(kPause, [this] { Reconcile(); });
  }

 private:
  static constexpr float kPause = 0.1f;  // seconds, until the player's cards are up to date

  // This only adds and updates, so a second run over the same list leaves existing figures as they
  // are. A card that has gone from the list doesn't remove its figure.
  void Reconcile() {
    for (const engine::Json& card : GlobalDataManater::Instance().CardLvData) {
      if (!card.contains("i") || !card.contains("s")) continue;
      const std::string id = JsonText::Text(card.at("i")), star = JsonText::Text(card.at("s"));
      const auto figure =
          std::ranges::find_if(figures_, [&](const auto& one) { return one && one->GetCardId() == id; });
      if (figure == figures_.end())
        GainCard(id, star);
      else if ((*figure)->GetStep() != star)
        (*figure)->ChangeStepEffect(star);
    }
  }

  void GainCard(const std::string& id, const std::string& star) {
    const auto who = NPCManager::OneOf([&](const NPCInfos& infos) { return infos.relationId == id; });
    const Ref<Object> born =
        PointManager::GetMovePointTran(DataAreaManager::RegionId::born_area, NPCPointType::BornPoint, false);
    const Ref<ActionBase> npc = Manager().CreateNPC(who, "GainCardBase", born);
    if (!npc) return;
    // The figure is entered before its own GainCard runs, because that call can raise the event
    // which NotGain answers by searching figures_.
    figures_.push_back(npc->Get<GainCardBase>());
    figures_.back()->GainCard(id, star);
  }

  // It found no place, and is tried again with the next change.
  void NotGain(EventData& data) {
    const auto found = std::ranges::find_if(
        figures_, [id = data.value1.As<int>()](const auto& figure) { return figure && figure->GetId() == id; });
    if (found == figures_.end()) return;
    // This reference outlives the erase below, which destroys the one in the list while Release
    // still needs the figure.
    const Ref<GainCardBase> figure = *found;
    figures_.erase(found);
    Manager().Release(figure);
  }

  std::vector<Ref<GainCardBase>> figures_;
};
ENGINE_COMPONENT(CardDirector);

/*
 * Puts together what is known of a card from the player's collection and the tables. The
 * constructor looks up the level and stars the player has, and Fill() works out the rest from
 * them. AfterStep() relies on this split: it raises one of the two on a copy and fills that again,
 * which leaves the player's data alone.
 */
#include "cards/card.h"

#include <algorithm>

#include "engine/json.h"
#include "facilities/area.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "rules/card_effect.h"

namespace {

struct Kind {
  CardEffect effect;
  const char* caption;
  const char* icon;
};
// Ties an effect to its caption and icon. Fill() skips gifts whose effect has no entry here.
constexpr Kind kKinds[] = {{CardEffect::Income, "CardIncome", "kp_icon_03_shouyi"},
                           {CardEffect::AreaIncome, "CardIncome", "kp_icon_03_shouyi"},
                           {CardEffect::UpgradePrice, "CardUpgradePrice", "kp_icon_03_feiyong"},
                           {CardEffect::BuildPrice, "CardBuildPrice", "kp_icon_03_feiyong"},
                           {CardEffect::BuildTime, "CardBuildTime", "kp_icon_03_shijian"},
                           {CardEffect::TimeAway, "CardTimeAway", "kp_icon_03_shijian"}};

// "Bar · Restaurant"
std::string AreasOf(const Row& effect) {
  // An effect that reaches even an empty area row counts as everywhere. Otherwise the first area
  // of each kind speaks for the whole kind.
  const std::string& map = Player().m_mapId;
  if (Reaches(effect, map, Row())) return UIText("CardEverywhere");
  std::string names;
  for (const AreaKind& kind : AreaKinds()) {
    const Row area = Row::With("SceneArea", {{"area_id", kind.areas.front()}, {"scene_id", map}});
    if (Reaches(effect, map, area)) names += (names.empty() ? "" : " · ") + kind.Title();
  }
  return names.empty() ? UIText("CardNowhere") : names;
}

// Shares come in hundredths of a percent.
std::string NumberOf(const Row& effect, int value) {
  // With param 2, a value of 1250 becomes "12%", as the division drops the rest. Other values are
  // shown as they are, with " s" behind times.
  const auto kind = static_cast<CardEffect>(effect.Int("type"));
  const std::string sign = Lowers(kind) ? "-" : "+";
  if (effect.Int("param") == 2) return sign + std::to_string(value / 100) + "%";
  const bool time = kind == CardEffect::BuildTime || kind == CardEffect::TimeAway;
  return sign + std::to_string(value) + (time ? " s" : "");
}

}  // namespace

// A card without an entry keeps the level and star it starts with; an entry that lacks one of them
// counts as 1 there.
Card::Card(const std::string& id) : id(id) {
  for (const engine::Json& owned : Player().Cards->CardLvData) {
    if (JsonText::Text(owned.value("i", engine::Json())) != id) continue;
    level = JsonText::Int(owned.value("l", engine::Json(1)));
    star = JsonText::Int(owned.value("s", engine::Json(1)));
  }
  Fill();
}

std::vector<Card> Card::All() {
  std::vector<Card> cards;
  // Goes by the table and not by the collection, so cards the player doesn't have are included.
  for (const Row& row : Rows("CardFront")) cards.emplace_back(row.Text("card_id"));
  return cards;
}

// With no step left the copy equals this card.
Card Card::AfterStep() const {
  Card card = *this;
  if (next == Step::Level) ++card.level;
  if (next == Step::Star) ++card.star;
  card.Fill();
  return card;
}

void Card::Fill() {
  const std::string language = LocalizationManager::Instance().LanguageName();
  const Row front = Row::With("CardFront", {{"card_id", id}}), row("Card", id);
  name = front.Text("name_" + language);
  about = front.Text("dec_" + language);
  picture = front.Text(star > 0 ? "package_big_card_picture" : "package_big_card_Gray_picture");
  const auto held = Player().Cards->CardData.find(row.Text("itemid"));
  pieces = held == Player().Cards->CardData.end() ? 0 : held->second;

  // `column` serves twice: in the card's row it names the group, in the other table the column to
  // match. For level 3 that is the CardLevel row of the card's group with level 3.
  const auto of = [&row](const char* table, const char* column, int value) {
    return Row::With(table, {{"group", row.Text(column)}, {column, std::to_string(value)}});
  };
  // A card without stars goes by the row of the first star.
  const Row of_star = of("CardStar", "star", std::max(1, star));
  // Levels come first, up to the limit of the present star. With lvmax 10, a card at level 10
  // needs a star next if that row has a count above 0, and is finished otherwise.
  next = level < of_star.Int("lvmax") ? Step::Level : of_star.Int("count") > 0 ? Step::Star : Step::None;
  needed = next == Step::Level  ? of("CardLevel", "level", level).Int("count")
           : next == Step::Star ? of_star.Int("count")
                                : 0;

  // AfterStep() fills a copy that already holds gifts; without this they would be listed twice.
  gifts.clear();
  for (const Row& gift : Rows("CardEffect", "group", row.Text("effect"))) {
    // The key is the card's id with the star behind it: "101" and "2" give "1012".
    const Row effect("SceneEffect", id + gift.Text("star"));
    const auto kind = std::ranges::find(kKinds, static_cast<CardEffect>(effect.Int("type")), &Kind::effect);
    if (kind == std::end(kKinds)) continue;
    // The number depends on the card's level, so it changes in the preview of a level step.
    const Row value = Row::With("CardValue", {{"group", gift.Text("value_list")}, {"level", std::to_string(level)}});
    gifts.push_back({.star = gift.Int("star"),
                     .icon = kind->icon,
                     .caption = UIText(kind->caption),
                     .number = NumberOf(effect, value.Int("number")),
                     .areas = AreasOf(effect),
                     .areas_icon = effect.Text("icon")});
  }
}

/*
 * Sends card messages into a running game and reads which figures stand in the scene. Seen() lists
 * them as id and star.
 */
#include <gmock/gmock.h>

#include "cards/gain_card_base.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "tests/support/game.h"

namespace {

// The cards with a character in the scene: "1*2" is the first one with two stars.
std::vector<std::string> Seen() {
  std::vector<std::string> seen;
  for (const Ref<GainCardBase>& figure : Find(Define::ParentName::npc_parent)->GetAllInChildren<GainCardBase>())
    seen.push_back(figure->GetCardId() + "*" + figure->GetStep());
  return seen;
}

}  // namespace

TEST(CardFigures, ComeOnceWithEachCardAndShowItsStar) {
  support::Game game;
  game.EnterMap();
  game.Step(1);
  EXPECT_THAT(Seen(), testing::IsEmpty());
  // The "i" of the message comes back before the asterisk and the "s" after it.
  Fire("Msg_UpdateCardData", {std::string(R"({"i":"1","l":"1","s":"1"})")});
  game.Step(1);
  EXPECT_THAT(Seen(), testing::ElementsAre("1*1"));
  // A second message about card 1 changes its figure in place: the list shows "1*2" once, not
  // beside "1*1".
  Fire("Msg_UpdateCardData", {std::string(R"({"i":"1","l":"2","s":"2"})")});
  Fire("Msg_UpdateCardData", {std::string(R"({"i":"4","l":"1","s":"1"})")});
  game.Step(30);
  EXPECT_THAT(Seen(), testing::ElementsAre("1*2", "4*1"));
}

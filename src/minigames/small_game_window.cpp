#include "engine/assets/settings.h"
#include "frame/define.h"
#include "minigames/offered_game.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/portrait.h"

using Define::AnimatKey::victory;

namespace {

// By the game's kind: who asks for help, how, and who gives it; the pictures of the offer, of help and of success.
struct Look {
  const char* asks;
  int how;
  const char *helps, *offer, *helped, *solved;
};
const Look& LookOf(const OfferedGame& game) {
  static constexpr Look kLooks[] = {
      {"KV1_nan_jingli001", Define::AnimatKey::stand_hand, "plumber", "casino_xsg_icon_009_xiushuiguan03",
       "casino_xsg_icon_009_xiushuiguan02", "casino_xsg_icon_009_xiushuiguan01"},
      {"KV1_nan_baoan001", Define::AnimatKey::stand_shakehead, "KV1_nan_baoan001", "casino_zjd_icon_007_zhuojiandie",
       "casino_zjd_icon_007_zhuojiandie02", "casino_zjd_icon_007_zhuojiandie02"},
      {"landlord", Define::AnimatKey::stand_hand, "landlord", "casino_cz_icon_008_chouzhentubiao",
       "casino_cz_icon_008_chouzhentubiao02", "casino_cz_icon_008_chouzhentubiao01"}};
  return kLooks[game.kind >= 1 && game.kind <= 3 ? game.kind - 1 : 0];
}

}  // namespace

// A puzzle is offered: a helper solves it for little, the player for more. Given: its kind and its level; the reward
// that follows is that of the tables.
class SmallGameWindow final : public Page {
 public:
  void OnStart() override {
    const OfferedGame game(Given<int>(0), Given<int>(1));
    const Look& look = LookOf(game);
    ShowPortrait(Named("Role"), look.asks, look.how);
    Picture("Picture", look.offer);
    Text("Title", game.Words("Title"));
    Text("Description", game.Words("ContentText01"));
    Text("Reward", "+" + std::to_string(game.Pay("money")));
    Text("HelpButton", game.Words("ButtonText01"));
    Text("PlayButton", game.Words("ButtonText02"));
    Show("closeBtn", false);
    Click("HelpButton", [this, game] {
      Close();
      EndGame(game, false);
    });
    Click("PlayButton", [this, game] {
      Close();
      PlayGame(game);
    });
    if (engine::Settings::Has("SmallGame")) return;
    engine::Settings::SetInt("SmallGame", 1);
    Later(0.5f, [this] { Pointing::ShowFinger(Named("PlayButton")); });
  }
};
ENGINE_COMPONENT(SmallGameWindow);

// A puzzle is over, and the server pays for it. Given: its kind and its level.
class FinishRepairPipesGame final : public Page {
 public:
  bool solved = false;  // by the player, not by a helper

  void Fields(engine::Fields& f) override { f("solved", solved); }
  void OnStart() override {
    const OfferedGame game(Given<int>(0), Given<int>(1));
    const Look& look = LookOf(game);
    ShowPortrait(Named("Role"), solved ? look.asks : look.helps, victory);
    Picture("Picture", solved ? look.solved : look.helped);
    Text("Title", game.Words("Title"));
    Text("Description", game.Words(solved ? "ContentText03" : "ContentText02"));
    Text("Reward", "+" + std::to_string(solved ? 2 * game.Pay("money") : game.Pay("fail")));
    Show("closeBtn", false);
    Click("ConfirmButton", [this, game] {
      if (Awaiting(SocketMessage::Net_RepairPipesFinish)) return;
      Send(game.Request(SocketMessage::Net_RepairPipesFinish, solved ? "2" : "1"), this, [this](bool granted) {
        if (granted) FlyReward(Money::Cash, Named("Reward"));
        Close();
      });
    });
  }
};
ENGINE_COMPONENT(FinishRepairPipesGame);

/*
 * Runs the page of the shared table in two phases, told apart by betting_. While it is true,
 * clicks send bets, and the server's replies move chips and figures. A result turns it false and
 * starts TurnAnim; outside the tutorial that ends in BetAgain, which draws from info_ what came in
 * meanwhile. Replies find the page through Instance, and Enter runs on start and again after a
 * reconnect.
 */
#include "minigames/roulette/roulette_controller.h"

#include <fmt/format.h>

#include <span>

#include "engine/assets/settings.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/reports.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/short_text.h"
#include "minigames/roulette/table_sound.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"

ENGINE_COMPONENT(RouletteController);

using Id = SocketMessage;

Ref<RouletteController> RouletteController::Instance;

namespace {

constexpr int kNumberIsOut = 42;  // seconds before the next result: by then the last one has been seen by everybody
constexpr const char* kStakeKept = "myAllBets";

// Needs no open page, as the answer to leaving can come after it is gone. The last value of the
// message is 1 for a result of zero or more and 0 for a loss.
void LeftTable(const Reply& r) {
  Fire("Msg_incomeOrPaySuccess", {"-1", r.Real(2), r.Real(2) >= 0 ? 1 : 0});
  engine::Settings::SetInt("LeaveResult", 1);
  engine::Settings::SetText(kStakeKept, "0");
}

// Nobody may sit at the table any more when they come.
const ReplyTo kTable = {
    {Id::Net_rouletteInfo, 3,
     [](const Reply& r) {
       if (const auto page = RouletteController::Instance) page->SetRouletteInfo(r.Text(2));
     }},
    {Id::Net_roulettePlayerBets, 3,
     [](const Reply& r) {
       if (const auto page = RouletteController::Instance) page->RoulettePlayerBets(r.Text(2));
     }},
    {Id::Net_rouletteAllBets, 4,
     [](const Reply& r) {
       if (const auto page = RouletteController::Instance) page->FLyChip(r.Int(2), r.Long(3));
     }},
    {Id::Net_rouletteFinish, 4,
     [](const Reply& r) {
       if (const auto page = RouletteController::Instance) page->RouletteFinish(r.Text(2), r.Text(3));
     }},
    {Id::Net_rouletteLeaveResult, 3, LeftTable},
};

}  // namespace

void RouletteController::OnCreate() {
  Page::OnCreate();
  Instance = this;
  AudioMannager::MiniGameOpen = true;
  board_ = Named("BetsFrame1")->Get<RouletteBoard>();
  chips_ = Named("ChipView")->Get<ChipView>();
  wheel_ = Named("TurnTableBG")->Get<RouletteWheel>();
}

// Also when the map changes under it. Who has lost the connection has lost the seat with it.
void RouletteController::OnDestroy() {
  AudioMannager::MiniGameOpen = false;
  // In the tutorial Enter sends nothing to the server, so there is no seat to give up.
  if (!IsInTutorial && SocketManager::instance && SocketManager::instance->Connected())
    Send({Id::Net_rouletteEnterOrLeave, "1"});
}

// IsInTutorial has to be set before this runs, because the buttons shown and the way Enter begins
// depend on it.
void RouletteController::OnStart() {
  Click("CloseButton", [this] { CloseRoulette(); });
  Click("RankButton", [] {
    PlayTableSound("ui_button_click");
    Page::Open("rouletteRank");
  });
  Click("RecordButton", [] {
    PlayTableSound("ui_button_click");
    Page::Open("rouletteRecord");
  });
  Click("ReBetsButton", [this] { TakeBack(); });
  board_->OnBet([this](int key) { Bet(key); });
  chips_->OnChoose([this] {
    PlayTableSound("roulette_selected");
    if (IsInTutorial) Fire("Msg_TutorialRouletteChip");
  });
  ShowFigures();
  chips_->SizeFor(Player().m_goldNum);
  On("Msg_Reconnect", [this](const Values&) { Enter(); });
  On("Msg_ServerReturn", [this](const Values& args) {
    if (args.at(0).ToText() == Id::Net_rouletteReBets) BetsReturned();
  });
  Enter();
}

void RouletteController::ShowFigures() {
  Show("ButtonView", !IsInTutorial);
  Text("BetsText/Count", engine::Settings::Text(kStakeKept, "0"));
  LiveText("MyAccountText/Count", [this] { return std::to_string(Gold()); });
  LiveText("CountDown/Count", [this] { return fmt::format("{:02}", static_cast<int>(Left())); });
  LiveFill("CountDown/Ring", [this] { return Left() / roulette::kBettingSeconds; });
  LiveText("Hint", [this] { return Hint(); });
}

std::string RouletteController::Hint() const {
  // Comes first so that the winning number stays named until BetAgain hides WinNum, whatever the
  // clock says by then.
  if (Named("WinNum")->Active())
    return FillIn(UIText("RouletteWins"), {Named("NumText")->Get<engine::Text>()->GetText()});
  if (!betting_) return UIText("RouletteNoMoreBets");
  if (IsInTutorial) return UIText("RoulettePlaceBets");
  if (Left() == 0) return UIText("RouletteNoMoreBets");
  return UIText(Left() > roulette::kBettingSeconds ? "RouletteWait" : "RoulettePlaceBets");
}

// With 50 seconds left this is false, from 42 down it is true, and at 0 it is false again because
// the next result is due.
bool RouletteController::NumberIsOut() const { return betting_ && Left() > 0 && Left() <= kNumberIsOut; }

// Also after a lost connection.
void RouletteController::Enter() {
  if (IsInTutorial) return ScriptedRound::Begin(*this);
  Send({Id::Net_rouletteEnterOrLeave, "0"});
}

void RouletteController::CloseRoulette() {
  PlayTableSound("ui_button_click");
  if (IsInTutorial) Fire("Msg_TutorialRouletteClose");
  Close();
}

void RouletteController::OnFrame() {
  FitWindow();
  chips_->Picture(IsInTutorial ? Player().m_goldNum : Gold());  // what is bet by script needs no cover
  const int second = static_cast<int>(Left());
  // Goes on only when the whole second has dropped, so once for 42 to 41 however many frames that
  // takes. When a new round sets the clock up again the larger value is just stored.
  if (std::exchange(second_, second) <= second) return;
  Tick();
  // Whole seconds are rounded down: at 42 there may still be 42.7 left, for which NumberIsOut is
  // false. At 41 it is surely true, and the newest number joins the list.
  if (second == kNumberIsOut - 1 && betting_) ShowNumbers();
}

void RouletteController::Tick() const {
  if (!betting_ || second_ > 5) return;
  // Seconds 5 to 3 have one sound, 2 to 0 the other.
  PlayTableSound(second_ > 2 ? "clock_dida_sound" : "clock_sound2");
  engine::Tween::PunchScale(Named("CountDown"), Vec3(0.15f), 0.5f, 4);
}

// From RouletteFinish until Settle the held gold takes the place of the player's. What the script
// has spent comes off as well: 100 held and 30 spent show 70.
int RouletteController::Gold() const { return std::max(0, held_.value_or(Player().m_goldNum) - script_.Spent()); }

void RouletteController::SetRouletteInfo(const std::string& data) {
  if (!RouletteInfo::Read(data, info_)) return LogWarning("no state of the roulette: {}", data);
  // Time is what is left of the round. As a fixed moment it lets Left() count down without further
  // replies.
  ends_ = Time::Now() + info_.Time;
  Show("CountDown", info_.Time > 0);
  // During the spin the new state is only kept, since the board still shows the bets of the old
  // round.
  if (betting_) ShowRound();
}

void RouletteController::ShowRound() {
  Text("Players/Count", std::to_string(info_.Players));
  ShowNumbers();
  // FLyChip compares with others_, so chips fly only to fields where the others' gold has grown;
  // the rest are redrawn at once.
  for (int key = 1; key <= roulette::kLastKey; ++key) FLyChip(key, info_.BetsInfo[key]);
}

void RouletteController::ShowNumbers() const {
  constexpr size_t kRoom = 7;
  std::span<const int> numbers = info_.LastNumList;
  // The newest number stands last and is dropped while it may not be seen yet. This has to come
  // before the cut to seven: of ten numbers the third to the ninth are then shown, where the other
  // order would leave only six.
  if (!NumberIsOut() && !numbers.empty()) numbers = numbers.first(numbers.size() - 1);
  numbers = numbers.last(std::min(numbers.size(), kRoom));
  List("ResultView/Viewport/Content", "rouletteResult", numbers, [](const Widgets& row, int number) {
    row.Picture("", NumberPlate(number));
    row.Text("Number", roulette::NumberText(number));
  });
}

void RouletteController::Bet(int key) {
  if (!betting_) return;
  PlayTableSound("roulettebet_sound");
  if (!chips_->Covered()) return Fire("Msg_Tips", {UIText("RouletteNoCover")});
  if (IsInTutorial) {
    Fire("Msg_TutorialRouletteBet");
    return script_.Bet(*this);
  }
  if (Left() == 0 || Left() > roulette::kBettingSeconds) return Fire("Msg_Tips", {UIText("RouletteWait")});
  // Nothing is laid on the board here. The chip flies when the server answers with the player's
  // bets, so a refused bet leaves no trace to undo.
  Send({Id::Net_rouletteBets, std::to_string(key), std::to_string(chips_->Size())});
  TrackEvent("Luckyspin_bet");
}

void RouletteController::TakeBack() {
  PlayTableSound("ui_button_click");
  if (own_.empty() || !betting_) return;
  // Clears the own chips without waiting for the server's answer.
  RoulettePlayerBets("[]");
  Send({Id::Net_rouletteReBets, ""}, this, [this](bool granted) {
    if (!granted) Enter();  // tells what lies there
  });
}

// Answers to earlier bets may come before this one, and those to newer ones together with it.
void RouletteController::BetsReturned() {
  RoulettePlayerBets("[]");
  chips_->SizeFor(Gold());
}

void RouletteController::RoulettePlayerBets(const std::string& data) {
  if (!betting_) return;
  // The data is the whole list of own bets, not an addition to it. The old amounts tell what has
  // grown: 10 becoming 30 sends a chip, while 30 becoming 10, or missing from the list, is drawn
  // at once.
  const BetsByKey before = std::exchange(own_, {});
  for (const ::Bets& bet : ReadBets(data))
    if (bet.Amount > 0 && board_->Place(bet.ID)) own_[bet.ID] = bet.Amount;
  for (int key = 1; key <= roulette::kLastKey; ++key) {
    // Reads own_ when the chip lands, not now, so a reply that comes during the flight is not
    // overwritten by an older amount.
    const auto land = [this, key] { board_->ShowMine(key, GoldOn(own_, key)); };
    if (GoldOn(own_, key) <= GoldOn(before, key)) {
      land();
      continue;
    }
    board_->Flash(key);
    Fly(chips_->Chosen(), chips_->Stack(), board_->Place(key), land);
  }
  ShowStake();
}

void RouletteController::FLyChip(int key, int64_t total) {
  // Kept even when nothing is drawn, because ShowRound reads it after the spin.
  info_.BetsInfo[key] = total;
  if (!betting_ || !board_->Place(key)) return;
  const auto land = [this, key] { board_->ShowAll(key, GoldOn(info_.BetsInfo, key)); };
  // The total includes the player's own gold, whose chips RoulettePlayerBets sends. A total of 50
  // with 20 of one's own leaves 30 for the others, and a chip flies only if they had less before.
  // The own bet may be known before the total that includes it, hence the lower limit of 0.
  const int64_t others = std::max<int64_t>(0, total - GoldOn(own_, key));
  if (std::exchange(others_[key], others) >= others) return land();
  Fly(engine::Random::Int(0, 4), Named("Players"), board_->Place(key), land);
}

void RouletteController::ShowStake() const {
  const std::string stake = std::to_string(SumOf(own_));
  Text("BetsText/Count", stake);
  engine::Settings::SetText(kStakeKept, stake);
}

void RouletteController::Fly(int chip, Ref<Object> from, Ref<Object> to, std::function<void()> then) const {
  constexpr float kScatter = 8;  // units
  // Looks are counted from 1 and stop at the fourth: chip 0 gives rouletteChip1, and chip 5 gives
  // rouletteChip4.
  const std::string look = "rouletteChip" + std::to_string(std::min(chip, 3) + 1);
  const Ref<Object> made = Page::Put(look, Named("FLyChipParent"));
  const auto beside = [] { return engine::Random::Float(-kScatter, kScatter); };
  made->SetPosition(from->Position());
  engine::Tween::Move(made, to->Position() + Vec3(beside(), beside(), 0), engine::Random::Float(0.8f, 1.2f))
      .OnDone([made, then = std::move(then)] {
        Destroy(made);
        then();
      });
}

// The same result may come twice, and the next one while the wheel still turns for somebody who was held up.
void RouletteController::RouletteFinish(const std::string& results, const std::string& ranking) {
  // A result that comes during the spin ends here and leaves results_ and ranking_ alone, which
  // TurnAnim still reads after its waits.
  if (!std::exchange(betting_, false)) return;
  results_ = ReadBets(results);
  ranking_ = ranking;
  held_ = Player().m_goldNum;
  engine::Settings::SetText(kStakeKept, "0");
  StartTask(TurnAnim());
}

/*
 * Plays timed rounds and gives the guests at the table their cues, while cards, motions and sound
 * go along. The table's relationID is the key to both the guest list in CustomPlayDic and the
 * registration in GameTablesAction. That registration outlasts a change of shift, since
 * ClosePlace() removes it and StopWork() doesn't. playing_ makes a colleague wait until the round
 * is over.
 */
#include <algorithm>

#include "engine/motion/animator.h"
#include "frame/define.h"
#include "frame/sound/audio_play.h"
#include "staff/custom_play_dic.h"
#include "staff/employee_base.h"
#include "staff/game_tables_action.h"
#include "staff/patron.h"
#include "world/points/point_record.h"

using namespace Define;

// Plays rounds with the guests at its table, as long as there are any.
class EDealerAction final : public EmployeeBase {
 protected:
  Task Work() override {
    table_ = GetWorkPoint()->Get<PointRecord>()->relationID;
    // Has no effect when the entry of the shift before still stands.
    GameTablesAction::RegisterAction(table_, {});  // from now on guests sit down here
    Hold(kCards, !IsAt("roulette"));
    for (;;) {
      while (Guests().empty()) co_await NextFrame();
      co_await Seconds(1);
      co_await PlayRound();
      co_await Seconds(1);
    }
  }

  void StopWork() override {
    // A round that is cut off doesn't reach its own last line; Busy() would stay true and hold up
    // the next handover.
    playing_ = false;
    Rest();
    Hold(kCards, false);
  }

  void ClosePlace() override {
    table_ = GetWorkPoint()->Get<PointRecord>()->relationID;  // she may never have come there
    GameTablesAction::RemoveAction(table_);
    TellGuests(&Patron::DealerDismissal);
    // Comes last, because TellGuests() finds the guests through this list.
    CustomPlayDic::Remove(table_);
  }

  bool Busy() const override { return playing_; }
  bool WaitsForColleague() const override { return true; }

 private:
  using Cue = void (Patron::*)();
  static constexpr const char* kCards = "puker";  // on the table before her

  // Lasts 9 seconds, with the guests' cues at 0, 2.5 and 7.3 seconds.
  Task PlayRound() {
    playing_ = true;
    const bool roulette = IsAt("roulette"), shown = !IsAt("viproom") && !IsAt("nroom");
    // In the "viproom" and "nroom" regions the dealer moves just when a companion is seated at the
    // table; sound, cues and timing stay the same.
    const bool moves = shown || std::ranges::any_of(Guests(), IsSeatedCompanion);
    if (!roulette) AudioPlay::PlayAudio(audioSource, ClipName::sent_poker_sound);
    if (moves) Animate(roulette ? AnimatKey::spin_roulette : AnimatKey::send_card);
    if (moves && !roulette) MoveCards(PropAnimatKey::send_card);
    TellGuests(&Patron::DealerEarnings);
    co_await Seconds(2.5f);
    Rest();
    TellGuests(&Patron::DealerReadyGame);
    co_await Seconds(1);
    if (moves) Animate(roulette ? AnimatKey::collect_chip : AnimatKey::collect_card);
    if (moves && !roulette) MoveCards(PropAnimatKey::collect_card);
    co_await Seconds(2.5f);
    Rest();
    co_await Seconds(1.3f);
    TellGuests(&Patron::DealerSettle);
    co_await Seconds(1.7f);
    playing_ = false;
  }

  void Rest() {
    AudioPlay::StopAudio(audioSource);
    Animate(AnimatKey::toStation);
    MoveCards(PropAnimatKey::idle);
  }

  // Does nothing where there are no cards or no animator, so Rest() needn't ask which game it is.
  void MoveCards(int motion) {
    const Ref<Object> cards = object()->Find(kCards);
    const Ref<engine::Animator> animator = cards ? cards->Get<engine::Animator>() : nullptr;
    if (animator) animator->SetInteger(Anim_Param, motion);
  }

  bool IsAt(const char* kind) const { return regionName.find(kind) != regionName.npos; }

  // Those who have left without getting up are taken off the table's list.
  std::vector<Ref<Patron>> Guests() const {
    std::vector<Ref<Patron>> guests;
    CustomPlayDic::Guests* seated = CustomPlayDic::GetList(table_);
    // No list yet counts as no guests, and Work() goes on waiting.
    if (!seated) return guests;
    std::erase_if(*seated, [](const Ref<Object>& guest) { return !guest || !guest->ActiveInScene(); });
    for (const Ref<Object>& guest : *seated) guests.push_back(guest->Get<Patron>());
    return guests;
  }

  void TellGuests(Cue cue) const {
    // Goes through a copy, so a cue may change the table's own list meanwhile.
    for (const Ref<Patron>& guest : Guests())
      if (guest) ((*guest).*cue)();
  }

  static bool IsSeatedCompanion(const Ref<Patron>& guest) {
    return guest->GetCustomType() == CustomType::companionGambler && guest->GetJoining();
  }

  std::string table_;
  bool playing_ = false;
};
ENGINE_COMPONENT(EDealerAction);

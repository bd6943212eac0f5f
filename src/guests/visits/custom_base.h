#pragma once

#include <optional>
#include <string>
#include <vector>

#include "guests/data_npc_manager.h"
#include "guests/visits/desired_state.h"
#include "staff/patron.h"

class CarBase;

// A guest. Its visit is one routine made of steps that all kinds of guests share: another kind has another Visit().
// However the visit ends, also when the object is hidden, it gives back what it holds. Effects, props and what it swims
// in it finds by name.
//   guest->Entrance(CustomType::normalGambler, "chip_room", false);   // … DelegeteManager "custom" [id]: it is gone
class CustomBase : public Patron {
 public:
  using CustomId = DataNPCManager::CustomId;

  // --- the director, right after InitNPC. `offline`: it is inside already, in that region, and chooses what to play
  void Entrance(CustomType kind, const std::string& region, bool offline);
  void SetExclusiveCar(Ref<CarBase> vehicle) { car_base_ = vehicle; }  // it goes home in this one
  Ref<CarBase> GetExclusiveCar() const { return car_base_; }
  CustomType GetCustomType() const override { return customType; }
  void Leave() { Do(GoHome()); }
  virtual void SetLingerGuestLeave();  // the same, when it has nothing left to do

  // --- the staff
  void DealerEarnings() override;
  void DealerReadyGame() override;
  void DealerSettle() override;
  void DealerDismissal() override;
  bool GetJoining() const override { return joining; }
  bool GetBeginRound() const { return beginRound; }  // it has a stake in the round
  void OnReceiveTriggerService();                    // asks for a hostess now, for the lesson
  void CallService(Ref<EBunnyGirlAction> hostess, Ref<Object> guestPoint) override;
  void ServerArrive(Ref<EBunnyGirlAction> hostess) override;
  BunnyServiceType GetServiceType() const override { return service_type_; }

  // --- what it does in service areas
  Ref<Object> Place() const override { return place_; }
  void Take(Ref<Object> point);       // holds this one instead
  Ref<Object> Swimsuit() const;       // template; empty when it has none
  void SetFigure(Ref<Object> model);  // this one moves, instead of the last
  void Sound(const char* clipName);
  void Quiet();
  void ShowBar(float seconds, Ref<Object> over = {});  // pays when it is full

  void Begin() override;
  void BreastTheYarn() override;
  void ProtectToReset() override;
  void OnDisable() override;

 protected:
  // --- steps. Where one sends the guest elsewhere, nothing after it runs
  virtual Task Visit();
  Task TakePhotos();
  Task ExchangeChips();
  Task QueueFor(std::string region);  // holds a place there afterwards
  virtual Task Play();                // one area after the other
  Task PlayIn(std::string region);
  Task PlayGames();  // at its table or machine, until it has had enough
  Task PlayOn();     // there, then elsewhere
  void TakeSeat();
  Task SitDown();
  Task StandUp();
  Task Linger();  // has nothing left to do
  Task GoHome();

  // --- what differs between kinds of guests
  virtual Task WalkOff();          // its time is over
  virtual std::string NextArea();  // "": there is none
  virtual Task NothingLeft();
  virtual bool PlayedEnough() const;
  virtual Task BetweenRounds();
  virtual float RoundSeconds() const;  // that it pays for at a table
  virtual void OnExchange() {}         // its chips are on the counter
  virtual void OnTable() {}            // it comes to a table
  virtual void OnCards() {}            // it gets them
  virtual void OnGone() {}             // it is out

  void EnterHouse(bool in);  // counts it
  bool ComesIn();            // at the counter: it gets a place in the house
  bool TakePlace(const std::string& region);
  void Vanish();  // it is out, and free for the next visit
  void LetGo();   // gives back all that it holds
  void LeaveTable();
  void TriggerService();
  void CloseService();
  void Wish(DesiredState wish) const { ShowWish(wish, object()); }
  bool IsCouple() const { return customType == CustomType::companionGambler; }
  double StayTime() const;  // seconds

  CustomType customType = CustomType::none;
  CustomId currentCustomId = CustomId::original, preCustomId = CustomId::original;
  std::vector<std::string> recordRegionName;  // areas that it has seen
  int playCount = 0;                          // rounds
  bool joining = false, beginRound = false;

 private:
  enum class Cue { none, play, settle };  // from the dealer

  bool EnableEnter() const;  // there is room in the house and something to play
  Task GiveUp(std::string region, bool tired);
  Task PlayTable();
  Task PlayMachine();
  Task PullLever();
  Task LoseDealer();
  Task UseService();
  Task WaitService();
  Task SpecialService(Ref<Object> guestPoint);
  void GetCurrentCustomId(const std::string& region);
  void JoinLine(const std::string& region);
  bool ChangeSeat();
  void React();
  void ChooseService();
  void ShowCall();
  void EndService();

  // What it holds.
  Ref<Object> place_;
  std::string reception_, line_, room_, guest_room_, table_;  // regions, and the key of its table
  Ref<CarBase> car_base_;
  bool in_play_ = false;          // counted in the house
  std::optional<bool> comes_in_;  // once that is decided

  double came_ = 0;       // Time::Now() when its stay began
  double round_end_ = 0;  // likewise
  Cue cue_ = Cue::none;
  bool play_out_ = false;      // changes its chips back
  bool play_service_ = false;  // sees one service area after the other
  bool is_stay_arrive_ = false;
  bool leaving_ = false;

  Ref<EBunnyGirlAction> server_;
  Ref<Object> service_tran_;  // the icon by which it asks for her
  BunnyServiceType service_type_ = BunnyServiceType::none;
  int requests_ = 0;  // requests: every second one counts
  bool serving_ = false, server_here_ = false;
};

#pragma once

#include "player/kinds/custom_type.h"
#include "staff/bunny_service_type.h"
#include "world/characters/action_base.h"

class EBunnyGirlAction;

// A guest, as the staff knows it.
class Patron : public ActionBase {
 public:
  virtual CustomType GetCustomType() const = 0;
  virtual Ref<Object> Place() const = 0;  // the waypoint that it holds

  // --- the dealer of its table, in this order in each round
  virtual void DealerEarnings() = 0;    // cards are dealt
  virtual void DealerReadyGame() = 0;   // guests play them
  virtual void DealerSettle() = 0;      // who has won?
  virtual void DealerDismissal() = 0;   // nobody deals here any more
  virtual bool GetJoining() const = 0;  // it sits at a table

  // --- hostesses
  virtual BunnyServiceType GetServiceType() const = 0;
  virtual void CallService(Ref<EBunnyGirlAction> hostess, Ref<Object> guestPoint) = 0;  // she has been sent
  virtual void ServerArrive(Ref<EBunnyGirlAction> hostess) = 0;  // she is there; empty: there is none
};

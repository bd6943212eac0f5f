#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "frame/tables/row.h"
#include "ui/widgets.h"

// One of the boxes of cards that the shop sells. The first is free a few times a day, all but the very first time for a
// film.
class CardBox {
 public:
  explicit CardBox(int id) : id_(id), front_("CardBoxFront", id), row_("CardBox", id) {}
  static std::vector<CardBox> All();

  int Id() const { return id_; }
  const std::string& Name() const;
  const std::string& Picture() const { return front_.Text("cardBox_icon"); }
  int Least() const { return front_.Int("card_num"); }
  int Most() const { return front_.Int("pro_num"); }
  int FreeToday() const;  // how often it is still free

  // Lets this button (part `price_button`) open the box in the way that is open now. What was in it shows by itself.
  void Offer(const Widgets& at, std::string_view button) const;

 private:
  void Open(bool free) const;

  int id_;
  Row front_, row_;
};

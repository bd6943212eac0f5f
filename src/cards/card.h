#pragma once

#include <string>
#include <vector>

// What a card does for the resort. It has one gift for each of its stars.
struct Gift {
  int star = 0;            // that opens it
  std::string icon;        // what it changes …
  std::string caption;     // … in words
  std::string number;      // by how much: "+15%"
  std::string areas;       // where on the present map
  std::string areas_icon;  // empty: everywhere
};

// One card of the collection, as the player has it now. Pages only draw it.
//   for (const Card& card : Card::All()) …
struct Card {
  enum class Step { None, Level, Star };

  Card() = default;
  explicit Card(const std::string& id);
  static std::vector<Card> All();  // in the order of the collection
  Card AfterStep() const;          // as it will be

  std::string id, name, about, picture;
  int star = 0;  // 0: the player hasn't got it
  int level = 1;
  int pieces = 0;
  Step next = Step::None;  // none is left for the highest level of the last star
  int needed = 0;          // pieces for the next step
  std::vector<Gift> gifts;

  bool Ready() const { return needed > 0 && pieces >= needed; }

 private:
  void Fill();
};

#pragma once

#include <string>

#include "frame/tables/row.h"

// Something for real money: a row of table "RechargeGoogle".
class Pack {
 public:
  explicit Pack(Row row) : row_(row) {}
  explicit Pack(int id) : Pack(Row("RechargeGoogle", id)) {}
  static Pack OfProduct(const std::string& product) {
    return Pack(Row::With("RechargeGoogle", {{"productId", product}}));
  }

  // The pack for the limited-time resort, and whether the player has all that it gives there: that resort's first two
  // packs are as good together.
  static Pack Vip();
  static bool HasVip(const std::string& map);

  const Row& row() const { return row_; }
  const std::string& Name() const;
  std::string Line(int number) const;  // 1 to 3: what is in it
  std::string Price() const;           // "$4.99"; empty: it isn't sold
  bool Bought() const;                 // as the server has told
  void Buy() const;                    // opens the till

 private:
  Row row_;
};

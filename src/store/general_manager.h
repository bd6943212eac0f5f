#pragma once

#include <string>

#include "frame/tables/row.h"
#include "rules/manager_type.h"

// One of the three general managers who are hired for good.
class GeneralManager {
 public:
  explicit GeneralManager(ManagerType type) : type_(type), row_("GeneralManager", RowOf(type)) {}

  std::string Says(const std::string& what) const;  // "name", "title", "slogan", "des", "skill", "school" or "exp"
  const std::string& Picture() const { return row_.Text("manager_icon"); }
  std::string Price() const;  // or that the player has them
  bool Hired() const;
  void Hire() const;  // opens the till

 private:
  int Promise() const;  // the number in what they do

  ManagerType type_;
  Row row_;
};

/*
 * Keeps mails ordered by what still needs the player; after a State is changed from outside,
 * SortMail restores that order.
 */
#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <vector>

struct MailData;

// The player's mails.
struct MailBox {
  using Json = nlohmann::ordered_json;

  std::vector<std::shared_ptr<MailData>> MailList;  // in display order

  void InitMailData(const Json& list);
  void UpdateMailData(const Json& mail);
  void SortMail();

 private:
  void Add(const MailData& data);
};

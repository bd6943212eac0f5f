#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>

#include "frame/tables/enum_names.h"

GAME_ENUM(MailState, New = 1, Readed, Accepted)  // not read, read, reward taken

// One mail of the player.
struct MailData {
  MailData() = default;
  explicit MailData(const nlohmann::ordered_json& data) { SetData(data); }
  void SetData(const nlohmann::ordered_json& data);  // throws, and changes nothing, when something is missing
  bool operator==(const MailData&) const = default;
  bool HasReward() const;  // to be taken, or taken already

  std::string Id;
  std::string RewardId;  // above 0 as a number when there is a reward
  std::string Title;
  std::string Content;
  MailState State = MailState::New;
  int SendTime = 0;  // server time
};

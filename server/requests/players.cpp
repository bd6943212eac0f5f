#include "rules/player_value.h"
#include "server/requests/requests.h"

namespace server {
namespace {

using player_value::kAvatar, player_value::kLesson;

void ChangeAvatar(Call& call) {
  const std::string avatar = std::to_string(call.Number(1, 0, 9999));
  const Table& heads = call.world.tables["Head"];
  if (!heads.Rows().empty() && !heads.Get(avatar)) throw Refusal("no such avatar");
  call.player.values[kAvatar] = avatar;
  call.Send(Id::Net_updatePlayerData, "0", kAvatar, avatar);
}

// Lessons are done one after the other; the client names the old and the new one and waits for nothing. A report that
// was lost with the connection isn't repeated: the next one makes up for it.
void FinishLesson(Call& call) {
  constexpr int kLast = 5;
  const int old = call.Number(1, ToInt(call.player.values.value(kLesson, "0")), kLast);
  call.Number(2, old + 1, old + 1);
  call.player.values[kLesson] = std::to_string(old + 1);
}

constexpr Answer kAnswers[] = {
    {Id::Net_changePlayerHead, ChangeAvatar},
    {Id::Net_SaveToturial, FinishLesson},
};

}  // namespace

const Feature kPlayers{.answers = kAnswers};

}  // namespace server

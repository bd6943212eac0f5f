/*
 * Turns a puzzle's kind and level into its page, its pay, its texts and its requests. Both numbers
 * are handed on to each page opened here.
 */
#include "minigames/offered_game.h"

#include <fmt/format.h>

#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "ui/page.h"

namespace {

const char* PageOf(const OfferedGame& game) {
  constexpr const char* kPages[] = {"repairpipesgame", "SeizeSpyGame", "DreamHouseWindow"};
  // Kinds count from 1, so kind 3 takes kPages[2]; others get an empty name.
  return game.kind >= 1 && game.kind <= 3 ? kPages[game.kind - 1] : "";
}

}  // namespace

// The game's row names the group; group and level together find the row that pays.
int OfferedGame::Pay(const char* column) const {
  return Row::With("GameLevel", {{"group", Row("Game", kind).Text("level")}, {"level", std::to_string(level)}})
      .Int(column);
}

std::string OfferedGame::Words(const char* key) const { return UIText(fmt::format("game{:02}{}", kind, key)); }

std::vector<std::string> OfferedGame::Request(const char* id, const char* what) const {
  return {id, what, std::to_string(kind), std::to_string(level)};
}

void PlayGame(const OfferedGame& game) { Page::Open(PageOf(game), {game.kind, game.level}); }

void EndGame(const OfferedGame& game, bool solved) {
  Page::Close(PageOf(game));
  Page::Open(solved ? "CompleteTheMiniGame" : "PleaseForeignAidWindow", {game.kind, game.level});
}

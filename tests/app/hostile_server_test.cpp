#include <gtest/gtest.h>

#include "engine/scenes.h"
#include "tests/support/game.h"

using support::Game;

// Each of these ended the game, or left it in the loading scene for good.
TEST(HostileServer, TheGameGoesOn) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  game.Step(0.15f);  // the map's areas are being reported one by one
  game.script().Send(
      R"(a021|0|{"i":"2","g":5000,"o":4,"mo":20,"p":"100","s":1,"sr":[],"gb":0,"t":500000000,"B":{},"tf":[],"A":{}})");
  game.Step(2);
  game.script().Send(R"(a022|0|{"i":"202","s":1,"dc":1,"nc":1,"bt":0,"F":{"20200":{"i":"20200","l":1}}})");
  game.Step(1);
  for (const char* staff : {"-3|-2", "2147483647|2147483647", "-2147483648|-2147483648"}) {
    game.script().Send("a024|0|1|202|0|" + std::string(staff));
    game.Step(1);
  }
  for (const char* map : {"77", "0", "", "-1"}) game.script().Send("a010|0|0|scene|" + std::string(map));
  game.Step(2);
  EXPECT_EQ(engine::Scenes::Active(), "Level2");
}

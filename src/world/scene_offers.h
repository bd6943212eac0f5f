#pragma once

#include "engine/assets/asset.h"
#include "engine/names.h"

// The small offers over a map, in the version with ads: the marker of a mini-game, which moves from region to region,
// the pop-up that shows a rise of the income, and the horn that calls guests.
class SceneOffers : public Component {
 public:
  inline static Ref<SceneOffers> Instance;  // of the current map; empty in the version without ads

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;

  void MapIsReady();
  void ShowSmallGameInScene();  // at another place than before
  void SmallGameFinish();       // a mini-game was played

  bool StartChangeEarnings = false;  // a rise of the income is shown once no page is open

 private:
  bool SmallGamesUsedUp() const;
  void ShowEarnings();
  void PlaceHorn();

  bool games_come_ = true;                   // the day's mini-games aren't used up
  float game_waited_ = 0, game_pause_ = 15;  // seconds
  float now_earnings_ = 0;                   // income of a game day as last shown
  Ref<Object> last_game_;
  engine::Asset<Template> earnings_change_;
  bool has_horn_king_ = false;
};

/*
 * Runs one house on a stage inside the page and turns taps into pulled pins. OnFrame passes on
 * taps while the hero waits and shows a gift once he has it; the Follow task watches his fate and
 * ends the game after a win or a loss. Paying for the solution pulls every pin and puts him at the
 * exit. Each way out goes through End, which reads the fate at that moment, so a solution granted
 * after a loss still counts as a win.
 */
#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/ui.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/row.h"
#include "minigames/dream_house/dream_house_role.h"
#include "minigames/offered_game.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/stage.h"

using engine::Input;
using engine::Settings;
using Fate = DreamHousePlayer::Fate;

namespace {

constexpr int kHouses = 3;
constexpr float kNear = 0.6f;  // metres beside a pin that still count as on it

void PlaySound(const char* name) { AudioMannager::Instance().PlaySound(name); }

}  // namespace

// Somebody finds his way to the door if the right pins are pulled. Given: kind and level of the game; the houses come
// one after the other, whatever the level.
class DreamHouseWindow final : public Page {
 public:
  void OnStart() override {
    // Outlives the page, so each opening shows the next house: 1, 2, 3, then 1 again.
    static int last = 0;
    last = last % kHouses + 1;
    game_ = OfferedGame(Given<int>(0), Given<int>(1));
    stage_ = Stage::In(Named("Image_game"), "DreamHouse0" + std::to_string(last));
    hero_ = stage_->Scene()->GetInChildren<DreamHousePlayer>();
    // The pause is shared by all houses and stays set when the player quits from the panel, so a
    // new page must lift it.
    Pause(false);
    const int price = Cost(cost::kSmallGameSolved);
    Text("Image_cash", "+" + std::to_string(2 * game_.Pay("money")));
    Text("Image_diamond", "0");
    Text("Text_diamond", std::to_string(price));
    Enable("Button_auto", Player().m_diamondNum >= price);
    Click("Button_auto", [this] {
      // While an answer is pending, further clicks send nothing.
      if (Awaiting(SocketMessage::Net_RepairPipesHint)) return;
      Send(game_.Request(SocketMessage::Net_RepairPipesHint, "2"), this, [this](bool granted) {
        if (granted) ShowTheWayOut();
      });
    });
    Click("closeBtn", [this] { Quit(); });
    Click("Button_quit", [this] { End(); });
    Click("Button_continue", [this] { Pause(false); });
    Click("Panel_fail", [this] { End(); });
    // Started before the return below, which from the second time on skips the rest.
    StartTask(Follow());
    if (Settings::Has("DreamHouseTips")) return;
    Settings::SetInt("DreamHouseTips", 1);
    Pointing::ShowFinger(Named("Image_01"));
  }

  void OnFrame() override {
    if (Input::PointerDown() && hero_->Waits() && !DreamHouseBase::paused) TapHouse();
    // The exchange makes this happen once, whether he picked the gift up or ShowTheWayOut gave it
    // to him.
    if (hero_->hasGift && !std::exchange(has_gift_, true)) ShowGift();
  }

 private:
  void Pause(bool paused) {
    DreamHouseBase::paused = paused;
    Show("Panel_quitTips", paused);
  }

  void TapHouse() {
    const auto hit = engine::Pointer::HitAll(Input::PointerPosition());
    // Only a tap whose topmost hit is the picture counts; one on a button above it must not pull a
    // pin.
    if (hit.empty() || hit.front() != Named("Image_game")) return;
    const engine::Ray ray = stage_->Under(Input::PointerPosition());
    const float depth = stage_->Scene()->Position().z - ray.origin.z;
    // Where the ray crosses the plane of the house: from z -10 to a house at z 0 with direction.z
    // 0.5, it goes 10 / 0.5 = 20 lengths.
    const Vec3 place = ray.origin + ray.direction * (depth / ray.direction.z);
    // Measured to the nearest point of the pin's box, not to its middle, so a long pin isn't at a
    // disadvantage near its ends.
    const auto away = [&](const Ref<engine::Collider>& pin) {
      const engine::Bounds bounds = pin->WorldBounds();
      return glm::distance(place, glm::clamp(place, bounds.min, bounds.max));
    };
    const auto pins = engine::Physics::OverlapSphere(place, kNear, engine::Layers({"DreamHouse_needle"}));
    if (pins.empty()) return;
    PlaySound("game03_zhen");
    (*std::ranges::min_element(pins, {}, away))->object()->Get<DreamHouseNeedle>()->Pull();
  }

  void ShowGift() {
    FlyReward(Money::Diamonds, Named("Image_game"), Named("Image_diamond"));
    // The number changes only after the diamonds have had half a second to fly.
    Later(0.5f, [this] { Text("Image_diamond", std::to_string(game_.Pay("diamonds"))); });
  }

  Task Follow() {
    while (hero_->fate == Fate::Open) co_await NextFrame();
    Enable("Button_auto", false);
    if (hero_->fate == Fate::Won) {
      Show("EFF_win");
      co_await Seconds(3);
      co_return End();
    }
    co_await Seconds(1);
    PlaySound("game03_shibai");
    Show("Panel_fail");
    co_await Seconds(3);
    End();
  }

  // The way out may have been paid for when all seemed lost.
  void End() { EndGame(game_, hero_->fate == Fate::Won); }

  // The first time, it asks whoever would leave diamonds behind.
  void Quit() {
    const bool leaves = has_gift_ && hero_->fate == Fate::Open;
    if (!leaves || Settings::Has("DreamHouse_QuitTips")) return End();
    Settings::SetInt("DreamHouse_QuitTips", 1);
    Pause(true);
  }

  void ShowTheWayOut() {
    // He may have reached the exit by himself before the answer came.
    if (hero_->fate == Fate::Won) return;
    for (const Ref<DreamHouseNeedle>& pin : stage_->Scene()->GetAllInChildren<DreamHouseNeedle>()) pin->Pull();
    for (const Ref<DreamHouseItem>& item : stage_->Scene()->GetAllInChildren<DreamHouseItem>()) {
      if (item->kind == DreamHouseItem::Kind::Gift) {
        Destroy(item->object());
      } else if (item->kind == DreamHouseItem::Kind::Exit) {
        hero_->object()->SetPosition(item->object()->Position());
        // Called directly, because his trigger handler ignores an exit once his fate is no longer
        // open, as after a loss.
        hero_->Win(item);
      }
    }
    hero_->hasGift = true;
  }

  OfferedGame game_{OfferedGame::House, 1};
  Ref<Stage> stage_;
  Ref<DreamHousePlayer> hero_;
  bool has_gift_ = false;
};
ENGINE_COMPONENT(DreamHouseWindow);

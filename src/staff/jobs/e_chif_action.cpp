/*
 * Picks a dish by the cook's stove, shows its tools, starts the motion and, for a dish that
 * sizzles, a looping sound. Work() returns after that, and the cooking goes on until StopWork()
 * hides the tools and silences the sound. Both go by dish_.
 */
#include <algorithm>

#include "engine/sound/audio.h"
#include "frame/define.h"
#include "frame/sound/audio_play.h"
#include "player/global_data_manater.h"
#include "staff/employee_base.h"
#include "world/points/point_manager.h"

namespace AnimatKey = Define::AnimatKey;

namespace {

constexpr float kHeard = 10;  // metres

struct Dish {
  int motion;
  bool sizzles;
  std::vector<const char*> tools;
};
const Dish kSteak{AnimatKey::stir_fry, true, {"KV1_G_chang", "KV1_G_guo", "Stirfry_niupai"}};
const Dish kGreens{AnimatKey::cut, false, {"KV1_G_dao", "KV1_G_cai"}};
const Dish kSkewers{AnimatKey::barbecue, true, {"KV1_G_kaochuan"}};

}  // namespace

// Cooks: one stove has meat on it, the next one greens, whoever stands there.
class EChifAction final : public EmployeeBase {
 public:
  void Init() override {
    EmployeeBase::Init();
    audioSource->SetDistance(kHeard);
  }

 protected:
  Task Work() override {
    // Chosen before the first wait, so that StopWork() hides the right tools even if work is cut
    // off there.
    dish_ = &ChooseDish();
    co_await Seconds(0.1f);
    ShowTools(true);
    Animate(dish_->motion);
    if (dish_->sizzles) AudioPlay::PlayAudio(audioSource, Define::ClipName::restaurant_kitchen_pan_loop);
  }

  void StopWork() override {
    ShowTools(false);
    AudioPlay::StopAudio(audioSource);
  }

 private:
  const Dish& ChooseDish() const {
    const auto stoves = PointManager::GetAllMovePointTran(regionName, NPCPointType::StaffPoint);
    // The position in the region's list decides: stoves 0 and 2 get meat, stove 1 gets greens.
    const auto stove = std::ranges::find(stoves, GetWorkPoint()) - stoves.begin();
    if (stove % 2 == 1) return kGreens;
    return Player().m_mapId == "2" ? kSkewers : kSteak;
  }

  void ShowTools(bool shown) {
    for (const char* tool : dish_->tools) Hold(tool, shown);
  }

  const Dish* dish_ = &kSteak;
};
ENGINE_COMPONENT(EChifAction);

/*
 * Watches each frame for the moment to teach hiring, then marks the chip counter and leads a
 * finger to it. OnFrame sets leads_, and Reached() hands it over once to the counter's panel.
 */
#include "facilities/chip_room_hint.h"

#include "frame/lessons.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/finger.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page_frame.h"
#include "ui/ui_data_manager.h"
#include "world/camera_controller.h"
#include "world/models/model_manager.h"
#include "world/parameters.h"

ENGINE_COMPONENT(ChipRoomHint);

namespace {

constexpr const char* kCounter = "chip_room";
constexpr const char* kMarker = "EquipParent/chip_room/Tips";  // that asks for staff

bool EnoughClerks() { return Player().GetCurMapData()->CurEmployNum(kCounter, WorkType::daytime) > 1; }

bool Due() {
  return UiDataManager::Instance().playerSaveData.isFirstChipRoomHint && Parameters::EXCHANGE_WAIT_SUM > 0 &&
         Player().IsFirstMap() && !EnoughClerks() && !CameraController::Instance->IsFollowing();
}

}  // namespace

void ChipRoomHint::OnFrame() {
  if (PageFrame::OpenCode() != 0) {
    // Only its own finger is hidden; leads_ survives, so the opening panel can still ask
    // Reached().
    if (std::exchange(points_, false)) Pointing::HideFinger();
    return;
  }
  if (!ServiceUpManage::instance->isKeyDown || Lessons::IsTutorial || Pointing::IsShowingFinger()) return;
  if (leads_) {
    Pointing::ShowFingerOnModel(Find(kMarker));
    // If no finger could be shown, the lead ends here.
    points_ = leads_ = Pointing::IsShowingFinger();
  } else if (Due()) {
    // Spent before the delay, otherwise Due() would hold again in the next frames.
    UiDataManager::Instance().FirstTime(&PlayerSaveData::isFirstChipRoomHint);
    ModelManager::Instance->CreatTips(kCounter, TipsType::Hire, true);
    Later(0.4f, [this] { leads_ = true; });
  }
}

bool ChipRoomHint::Reached() { return std::exchange(leads_, false) && !EnoughClerks(); }

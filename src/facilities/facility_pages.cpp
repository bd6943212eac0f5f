/*
 * Opens the pages of areas and facilities and turns the camera to an area. PositionAreaGoto
 * chooses between an area's panel and the list of all areas, and GetAreaTypeMinimumIncomeArea
 * first finds the area to pass to it.
 */
#include "facilities/facility_pages.h"

#include <algorithm>

#include "facilities/area.h"
#include "facilities/facility_level.h"
#include "frame/lessons.h"
#include "ui/page.h"
#include "world/camera_controller.h"
#include "world/scene_helper.h"

namespace {

constexpr float kViewSize = 20;  // half the height that the camera sees, in metres

}  // namespace

void GoodsPropertyInit(const std::string& regionName, int associat_id) {
  // The lesson moves on only if the panel really opened.
  if (Page::Open("GoodsProperty", {regionName, associat_id})) Lessons::Tell("Msg_TutorialOpenRegionUI");
}

void FacilitiesManagementInit(bool isDefaultStatistics, const std::string& area) {
  Page::Open("facilitiesManagement", {isDefaultStatistics, area});
}

void CreateBuildingOrBuildPage(const std::string& area) { Page::Open("BuildingAreaPage", {area}); }

void ToDesignatedArea(const std::string& area) {
  if (CameraController::Instance) CameraController::Instance->LookRegion(area, true, nullptr, Vec3(0), kViewSize);
  SceneHelper::Instance().SetRegionHighLight(area, true);
}

void ThrowRibbons() {
  constexpr float kSeconds = 5;
  if (const Ref<Object> ribbons = Page::Put("EFF_shouyi", Find("ServiceUpManage"))) Destroy(ribbons, kSeconds);
}

void PositionAreaGoto(const std::string& area, int associat_id) {
  if (AreaOf(area).Finished()) return GoodsPropertyInit(area, associat_id);
  // The list doesn't move the camera when it opens, but puts it back on closing, so the area is
  // looked at here.
  ToDesignatedArea(area);
  FacilitiesManagementInit(false, area);
}

void GetAreaTypeMinimumIncomeArea(int areaType) {
  std::vector<AreaEmployeeAttribute> areas;
  for (const AreaKind& kind : AreaKinds())
    for (const std::string& name : kind.areas)
      if (AreaEmployeeAttribute area = AreaOf(name); area.statisticsShowType == areaType) areas.push_back(area);
  const auto complete = [](const AreaEmployeeAttribute& area) {
    return area.Finished() && UpgradeProgress(FacilitiesOf(area.areaName)) >= 1;
  };
  // Fully upgraded areas drop out unless all are, since then the poorest of them is still shown.
  // With earnings of 10 (complete), 20 and 30, the one with 20 is chosen.
  if (!std::ranges::all_of(areas, complete)) std::erase_if(areas, complete);
  const auto poorest = std::ranges::min_element(areas, {}, &AreaEmployeeAttribute::curEarnings);
  if (poorest != areas.end()) PositionAreaGoto(poorest->areaName);
}

#pragma once

#include <string>

// Ways into the pages of areas and facilities. Each does nothing while another panel is open.

// An area's own panel. `associat_id`: level row of a facility that a task asks for; its row is pointed at.
void GoodsPropertyInit(const std::string& regionName, int associat_id = -1);
// The window with all areas; on its statistics, or with the row of `area` marked.
void FacilitiesManagementInit(bool isDefaultStatistics, const std::string& area = "");
// What building the area costs and brings, or how long it still takes.
void CreateBuildingOrBuildPage(const std::string& area);

// Looks at an area and opens its panel; one that isn't built yet is marked in the list of all areas.
void PositionAreaGoto(const std::string& area, int associat_id = -1);
void ToDesignatedArea(const std::string& area);  // only looks at it
void ThrowRibbons();                             // something was built
// To the area that earns least of those that the statistics show under this type and that can still be improved.
void GetAreaTypeMinimumIncomeArea(int areaType);

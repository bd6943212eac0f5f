#include "frame/game_configs.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "store/ad_manager.h"
#include "ui/page.h"

// Offers one of the general managers, in the build without films. A page puts it where it has room; it goes by itself
// when there is nothing to offer:
//   Put("hiringManagersItem", Named("Offer"), {1});   // row of table "GeneralManager"
class HiringManagersItem final : public Page {
 public:
  void OnStart() override {
    const int id = Given<int>(0);
    if (GameConfigs::ADVersion || Owned(id)) return Close();
    ExcelDataHelper& tables = ExcelDataHelper::Instance();
    const RowData* manager = tables.GetRow("GeneralManager", std::to_string(id));
    for (const char* what : {"slogan", "title", "name", "des"})
      Text(what,
           LocalizationManager::Instance().GetExcelValue("Launguage", "name", tables.GetValue(manager, "name") + what));
    Picture("hrIco", tables.GetValue(manager, "manager_icon"));
    Text("employButton", "$" + tables.GetValue(manager, "price"));
    EnableWhile("employButton", [id] { return !Owned(id); });
    Click("employButton", [product = tables.GetValue(manager, "purchaseId")] { AdManager::BuyButtonClick(product); });
  }

 private:
  static bool Owned(int id) { return GlobalDataManater::Instance().HaveManagerOf(id); }
};
ENGINE_COMPONENT(HiringManagersItem);

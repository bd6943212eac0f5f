#include "frame/game_configs.h"
#include "store/general_manager.h"
#include "ui/page.h"

// Offers one of the general managers, in the build without films. A page puts it where it has room; it goes by itself
// when there is nothing to offer:
//   Put("hiringManagersItem", Named("Offer"), {ManagerType::buildType});
class HiringManagersItem final : public Page {
 public:
  void OnStart() override {
    const GeneralManager manager(Given<ManagerType>(0));
    if (GameConfigs::ADVersion || manager.Hired()) return Close();
    for (const char* what : {"slogan", "title", "name", "des"}) Text(what, manager.Says(what));
    Picture("hrIco", manager.Picture());
    LiveText("employButton", [manager] { return manager.Price(); });
    EnableWhile("employButton", [manager] { return !manager.Hired(); });
    Click("employButton", [manager] { manager.Hire(); });
  }
};
ENGINE_COMPONENT(HiringManagersItem);

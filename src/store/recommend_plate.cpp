#include "frame/tables/localization_manager.h"
#include "rules/manager_type.h"
#include "store/general_manager.h"
#include "ui/page.h"

// Recommends a single manager. Given: 0 for the one who watches the films, anything else for the one who earns while
// the player is away.
class RecommendPlate final : public Page {
 public:
  void OnStart() override {
    const bool films = Given<int>(0) == 0;
    const GeneralManager manager(films ? ManagerType::adType : ManagerType::offlineType);
    Picture("headIco", manager.Picture());
    Show("Films", films);
    Show("Away", !films);
    const std::string title = UIText(films ? "NoFilmsTitle" : "GeneralManagerTitle");
    Text("Title", title);
    Text("tyteText", title);
    Text("nameText", films ? UIText("NoFilmsName") : manager.Says("name"));
    Text("presentationText", UIText(films ? "NoFilmsWhy" : "GeneralManagerWhy"));
    LiveText("employButton", [manager] { return manager.Price(); });
    EnableWhile("employButton", [manager] { return !manager.Hired(); });
    Click("employButton", [manager] { manager.Hire(); });
    Click("closeBtn", [this] { Close(); });
  }
};
ENGINE_COMPONENT(RecommendPlate);

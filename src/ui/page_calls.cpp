#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/localization_manager.h"
#include "ui/page.h"

namespace {

struct Call {
  const char* message;
  const char* page;
};
constexpr Call kCalls[] = {
    {"Msg_ShowTaskReward", "taskFinishHint"},
    {"Msg_UpdateCard", "OpenBoxParent"},
    {"Msg_SmallGame", "smallgamewindow"},
};

}  // namespace

// Opens the pages that nobody taps for, each given what its message carries.
class PageCalls final : public Component, public MsgListener {
 public:
  void OnStart() override {
    for (const Call& call : kCalls) {
      On(call.message, [&call](const Values& args) {
        if (!Page::Exists(call.page)) return Fire("Msg_Tips", {UIText("FunctionNotOpen")});
        Page::Open(call.page, args);
      });
    }
  }
};
ENGINE_COMPONENT(PageCalls);

/*
 * Collects PageCall constants into one list, from which a component in the scene subscribes a
 * handler for each message that opens a page.
 */
#include "ui/page_calls.h"

#include <vector>

#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/localization_manager.h"
#include "ui/page.h"

namespace {

std::vector<PageCall>& Calls() {
  static std::vector<PageCall> calls;
  return calls;
}

}  // namespace

PageCall::PageCall(const char* message, const char* page) : message(message), page(page) { Calls().push_back(*this); }

class PageCalls final : public Component, public MsgListener {
 public:
  void OnStart() override {
    for (const PageCall& call : Calls()) {
      // The handler keeps a reference into the list. No PageCall may be constructed after this, as
      // a growing vector moves its elements.
      On(call.message, [&call](const Values& args) {
        if (!Page::Exists(call.page)) return Fire("Msg_Tips", {UIText("FunctionNotOpen")});
        Page::Open(call.page, args);
      });
    }
  }
};
ENGINE_COMPONENT(PageCalls);

/*
 * Follows one event through adding, broadcasting and removing listeners, and checks the errors on
 * the way. The first listener settles the parameter types of the event; adding or broadcasting
 * with others throws std::logic_error. Listeners are held behind static methods, so the test
 * removes its own before it ends.
 */
#include "devtools/editor/button_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using testing::ElementsAre;
using testing::ThrowsMessage;

namespace {

struct Panel {
  // Adds the name once per count, so the list shows that both arguments arrived.
  void Hear(BtnName name, int times) {
    for (int i = 0; i < times; ++i) heard.push_back(name);
  }
  void Other(BtnName) {}
  std::vector<BtnName> heard;
};

}  // namespace

TEST(ButtonManager, CallsListenersInOrderAsOftenAsTheyWereAdded) {
  constexpr BtnType edit = BtnType::Btn_edit;
  Panel panel;
  const CallBack hear(&panel, &Panel::Hear);
  ButtonManager::Broadcast(edit);  // nobody listens
  ButtonManager::AddListener(edit, hear);
  ButtonManager::AddListener(edit, hear);
  ButtonManager::Broadcast(edit, BtnName::Btn_save, 1);
  EXPECT_THAT(panel.heard, ElementsAre(BtnName::Btn_save, BtnName::Btn_save));

  const std::string held = "CallBack<BtnName, int>", given = "CallBack<BtnName>";
  EXPECT_THAT([&] { ButtonManager::AddListener(edit, CallBack(&panel, &Panel::Other)); },
              ThrowsMessage<std::logic_error>("尝试为事件Btn_edit添加不同类型的委托，当前事件所对应的委托是" + held +
                                              "，要添加的委托类型为" + given));
  EXPECT_THAT([&] { ButtonManager::Broadcast(edit, BtnName::Btn_save); },
              ThrowsMessage<std::logic_error>("广播事件错误：事件Btn_edit对应的委托具有不同的类型" + held));

  // Takes away one of the two equal entries, so the next broadcast adds a single Btn_load.
  ButtonManager::RemoveListener(edit, hear);
  ButtonManager::Broadcast(edit, BtnName::Btn_load, 1);
  EXPECT_THAT(panel.heard, ElementsAre(BtnName::Btn_save, BtnName::Btn_save, BtnName::Btn_load));
  ButtonManager::RemoveListener(edit, hear);
  // With its last listener gone the event itself is unknown, which is what the message says.
  EXPECT_THAT([&] { ButtonManager::RemoveListener(edit, hear); },
              ThrowsMessage<std::logic_error>("移除监听错误，没有事件Btn_edit"));
}

/*
 * Tests the two ways in which parts of the game call each other. A message goes to its receivers
 * in the order of subscription until one returns true or throws; the dispatcher logs either case.
 * An event hands one set of data from listener to listener, and an exception comes back to the
 * sender. Receivers that are destroyed drop out of both. The helpers write into a shared string or
 * a sum, which shows the order as well as the delivery.
 */
#include <functional>

#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/buses/msg_listener.h"
#include "tests/frame/frame_test.h"

namespace {

struct Receiver : IMsgReceiver {
  Receiver(std::string name, std::string& heard) : name(std::move(name)), heard(heard) {}
  bool OnMsgHandler(const std::string&, const Values& args) override {
    heard += name;
    // Without a reaction the answer is false, which lets the message travel on.
    return react && react(args);
  }
  std::string name;
  std::string& heard;
  std::function<bool(const Values&)> react;
};

struct Page : Component, MsgListener {
  void OnStart() override {
    On("Msg_Sum", [this](const Values& args) { sum += args.at(0).As<int>(); });
    // The order shows in the result: from 0, a message with 5 gives (0 + 5) * 2 = 10, while the
    // reverse would give 5.
    On("Msg_Sum", [this](const Values&) { sum *= 2; });
  }
  void Add(EventData& data) {
    sum += data.value1.As<int>();
    // Overwrites the shared value, so the next listener adds 100 instead of what was sent.
    data.value1 = 100;
  }
  int sum = 0;
};

class Buses : public FrameTest {
 protected:
  MsgDispatcher& bus = MsgDispatcher::GetInstance();
  // Declared ahead of the receivers that refer to it, so it is built before them and destroyed
  // after them.
  std::string heard;
  Receiver a{"a", heard}, b{"b", heard}, c{"c", heard};

  void SubscribeAll() {
    for (Receiver* receiver : {&a, &b, &c}) bus.Subscribe("Msg_x", receiver);
    TakeLog();
  }
  std::string Fire() {
    heard.clear();
    bus.Fire("Msg_x");
    return heard;
  }
  using Lines = std::vector<std::string>;
};

}  // namespace

TEST_F(Buses, MessagesReachReceiversInOrderUntilOneStopsThem) {
  SubscribeAll();
  EXPECT_EQ(Fire(), "abc");
  b.react = [](const Values&) { return true; };
  EXPECT_EQ(Fire(), "ab");
  // Fire sends no values, so reading the fourth one throws. The round ends after b, as with a
  // stop, but the log calls it an error.
  b.react = [](const Values& args) { return args.at(3).As<bool>(); };
  EXPECT_EQ(Fire(), "ab");
  ASSERT_EQ(log.size(), 2u);
  EXPECT_EQ(log[0], "Fire msg: msg[Msg_x] has been stop fire!");
  EXPECT_TRUE(log[1].starts_with("fire error:")) << log[1];
  b.react = nullptr;
  EXPECT_EQ(Fire(), "abc");
}

TEST_F(Buses, ReceiversComeAndGoDuringAMessage) {
  bus.Subscribe("Msg_x", &a);
  a.react = [this](const Values&) {
    // b joins while the message is under way and still hears it. The check keeps a later message
    // from subscribing it again.
    if (!bus.Check("Msg_x", &b)) bus.Subscribe("Msg_x", &b);
    return false;
  };
  EXPECT_EQ(Fire(), "ab");
}

TEST_F(Buses, SubscriptionsAreSingleAndEndWithTheirOwner) {
  {
    Receiver brief("d", heard);
    bus.Subscribe("Msg_x", &brief);
    bus.Subscribe("Msg_x", &brief);
    EXPECT_EQ(Fire(), "d");
  }
  TakeLog();
  EXPECT_EQ(Fire(), "");
  EXPECT_EQ(TakeLog(), Lines());

  const Ref<Page> page = engine::NewObject("Page")->Add<Page>();
  // The Ref may be empty after Destroy, so a plain pointer is kept for the last look at the sum.
  // It is good only as long as no Step follows.
  Page* memory = page.Get();
  Step(0.05f);
  ::Fire("Msg_Sum", {5});  // both handlers, in order
  EXPECT_EQ(memory->sum, 10);
  Destroy(page->object());
  ::Fire("Msg_Sum", {5});  // its memory stays until the frame is over
  EXPECT_EQ(memory->sum, 10);
}

TEST_F(Buses, EventsShareTheirDataAndReachTheSenderWhenTheyFail) {
  const Ref<Page> first = engine::NewObject("A")->Add<Page>(), second = engine::NewObject("B")->Add<Page>();
  DelegeteManager::AddEventListener("welcome", {first.Get(), &Page::Add});
  DelegeteManager::AddEventListener("welcome", {second.Get(), &Page::Add});
  DelegeteManager::AddEventListener("welcome", {second.Get(), &Page::Add});
  DelegeteManager::DispatchEvent("welcome", 1);
  EXPECT_EQ(first->sum, 1);
  // Unlike messages, events keep a double subscription: the first page adds 1 and leaves 100,
  // which the second page adds twice.
  EXPECT_EQ(second->sum, 200);

  EXPECT_THROW(DelegeteManager::DispatchEvent("welcome", "text"), engine::WrongValue);

  Destroy(first->object());
  DelegeteManager::DispatchEvent("welcome", 2);
  // With the first page gone, the second gets the 2 itself and then its own 100: 200 + 2 + 100.
  EXPECT_EQ(second->sum, 302);
}

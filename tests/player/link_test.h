#pragma once

#include <chrono>
#include <thread>

#include "engine/assets/settings.h"
#include "engine/clock.h"
#include "engine/ui.h"
#include "tests/player/player_test.h"
#include "tests/support/scripted_server.h"

// The same with a game server at the other end of a real socket.
class LinkTest : public PlayerTest {
 protected:
  using Fields = server::ScriptedServer::Fields;

  LinkTest() {
    engine::Settings::SetText("UserAcount_Key", "account-17");
    server.On("7000", {LoginLine()});
    server.On("9998", {"a003|$echo"});
    SocketManager::UseServer("127.0.0.1:" + std::to_string(server.port()));
  }

  // Frames of hardly any game time, until the socket's threads have done their part. On a busy machine a server with
  // sanitizers takes ten seconds to start.
  static bool Await(const std::function<bool()>& test) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!test()) {
      if (std::chrono::steady_clock::now() > end) return false;
      engine::Engine::Frame(0.0001f);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
  }
  // Waits for a message; those before it are forgotten.
  bool AwaitMessage(const std::string& part) {
    return Await([&] { return !Heard(part).empty(); });
  }
  void EnterGame() {
    link->Init();
    link->Connect();
    ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(9998)"));
    server.WaitFor("9998");
    server.Forget();
  }
  void WaitForRequest() {  // with the heartbeats around it
    for (int heart = 0; heart < 2; ++heart) ASSERT_TRUE(server.WaitFor("9998"));
  }
  static bool BoxShown() {
    const Ref<Object> box = engine::Find("Canvas")->Find("MessageBox(Clone)");
    return box && box->Active();
  }
  static bool Busy() {
    const Ref<Object> overlay = engine::Find("Canvas")->Find("LoadingWindow(Clone)");
    return overlay && overlay->Active();
  }
  static void Press(const char* button) {
    engine::Find("Canvas")->Find("MessageBox(Clone)/" + std::string(button))->Get<engine::Button>()->Click();
  }

  server::ScriptedServer server;
};

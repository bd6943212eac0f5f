#pragma once

#include <chrono>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/names.h"
#include "frame/tables/enum_names.h"

class LinkNotice;
class PendingAnswers;
class Reply;
namespace TestStub::Common {
class Client;
}

// The game's one connection to its server: logs in, sends every request, hands on every answer, and comes back after a
// loss. Stands on an object of the first scene and stays for the whole run.
//   SocketManager::instance->SendMsg({SocketMessage::Net_upgrade, region_id, facility_id});
class SocketManager final : public Component {
 public:
  // `Google` takes its address from the login of the platform, the others from ServerIps and ServerPort.
  GAME_ENUM_IN_CLASS(ServerType, Test, Online, Local, Google, ChinaTest, LocalTeset, AdChinaTest, OnlineTest)

  static Ref<SocketManager> instance;

  // "host:port" that holds for the whole run instead of what the scene sets. Throws std::invalid_argument. Accounts are
  // kept by the server's name: one whose address changes needs a name besides.
  static void UseServer(std::string_view address, const std::string& name = "");

  // The login of the platform names the server instead. `name`: as above.
  static void UsePlatformLogin(const std::string& name);

  // What the settings know of the player's account at a server, by the server's name; " " when there is none.
  static std::string AccountAt(const std::string& server);
  static void KeepAccount(const std::string& server, const std::string& account);

  static inline std::chrono::milliseconds LoginPatience{20000};

  SocketManager();
  ~SocketManager() override;

  // Set by the scene.
  ServerType CurServerType = ServerType::Test;
  std::vector<std::string> ServerIps;  // by server type
  std::vector<int> ServerPort;
  bool Enable = true;  // false: the game runs without a server

  std::string SdkToken;
  bool EnterGame = false;             // the first login has succeeded
  bool IsSpecialSaveDataMsg = false;  // the next gain is held back

  void Init();
  bool Connected() const;
  static bool Away();                  // the connection was lost and isn't there again
  void SetIp(const std::string& url);  // "host:port" from the platform's login
  void Connect();
  void Login();
  // The request's id, then its fields. While the line comes back nothing goes out.
  void SendMsg(const std::vector<std::string>& datas);
  // The same between two heartbeats. By the number of the first, if it has one, the server knows the request again. Its
  // answer is whole when the second one is answered: the result counts for HeartbeatCame.
  int Ask(const std::vector<std::string>& datas, const std::string& number);
  std::string NextNumber();
  void AddMessage(const std::string& line);  // as if the server had sent it
  void Disconnect();                         // closes the connection and starts the reconnect
  void Reconnect();

  void HandleMsg(const std::string& line);

  // Called by the reply table.
  void ConnectDone(bool connected);
  void LoginDone(const Reply& reply);
  void HeartDone();
  void PlayedElsewhere();  // another game has logged in with this account, and this one's connection ends
  bool IsPlayedElsewhere() const;

  void OnCreate() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override;
  void Fields(engine::Fields& f) override;

 private:
  struct Line {
    std::string text;
    int connection;  // 0: queued by the game itself
  };

  void OnMessage(const std::string& line, int connection);  // from any thread
  bool Outdated(const Line& line) const;
  bool LoggedIn() const;
  bool ComingBack() const;
  void TakeGivenServer();
  bool PlayerChanged(const Reply& login) const;
  void TakeTurn(const Reply& login);
  std::string ServerName() const;
  void CheckLogin();
  Task HeartBeat();
  void SendHeart();
  void Queue(const std::vector<std::string>& datas);

  std::unique_ptr<TestStub::Common::Client> client_;
  std::unique_ptr<PendingAnswers> pending_;
  std::unique_ptr<LinkNotice> notice_;
  std::chrono::steady_clock::time_point asked_login_;
  std::recursive_mutex lock_;  // of msg_list_; held while its lines are handled
  std::deque<Line> msg_list_;
  bool trying_ = false;         // to get to the server and in, from the platform's login on
  int closed_ = 0;              // number of the last connection that was closed here: what it reports is no news
  int logged_in_ = 0;           // number of the last connection whose login was answered
  int heart_index_ = 1;         // of the next one
  bool begun_ = false;          // the server has heard that this game has
  std::string turn_;            // names the last login that was answered, for the server to keep
  std::string turn_before_;     // what the server still names if it hasn't heard of that
  bool request_heart_ = false;  // a heartbeat waits for its answer
  int hearts_ = 0, answered_hearts_ = 0;
  std::string server_ip_, server_port_;
};

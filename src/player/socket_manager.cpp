/*
 * Keeps the connection to the game server: it logs in, sends requests, handles the lines that come
 * and recovers from a loss. Lines are collected in OnMessage under a lock and handled in OnFrame,
 * which drops outdated ones and routes the rest. After a loss the path is Disconnect, Reconnect,
 * Connect, ConnectDone, Login and LoginDone, which either resumes the game or begins it anew.
 * Heartbeats are counted when sent and when answered, and by these counts requests.cpp knows which
 * requests are done. Turns, random marks left with the server, show whether another game has
 * played since.
 */
#include "player/socket_manager.h"

#include <algorithm>
#include <random>
#include <stdexcept>

#include "engine/assets/settings.h"
#include "engine/engine.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/lessons.h"
#include "frame/log_util_zelb.h"
#include "frame/reports.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/extension_string.h"
#include "net/client.h"
#include "net/json_text.h"
#include "net/pending_answers.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/global_data_manater.h"
#include "player/link_notice.h"
#include "player/requests.h"
#include "rules/player_value.h"
#include "rules/protocol.h"

ENGINE_COMPONENT(SocketManager);

using engine::Guard;
using engine::Settings;
using TestStub::Common::Client;

Ref<SocketManager> SocketManager::instance;

namespace {

// An empty name means that none was chosen, and the component's own fields apply.
struct Address {
  std::string host;  // empty: the platform's login names it
  int port = 0;
  std::string name;
};
Address given;  // by UseServer

// What UserAcount_Key holds is the account at this server. Each server's own is kept under its name besides.
constexpr const char* kServerOfAccount = "UserAcount_Server";
std::string AccountKey(const std::string& server) { return GlobalDataManater::UserAcount_Key + ("@" + server); }

constexpr const char* kFirstHeart = "0";  // tells that this game knows nothing of earlier requests
// The count goes back to 1 after this, never to 0, which is kept for kFirstHeart.
constexpr int kLastHeartIndex = 10000;

// These answer no request that waits, whatever their second field says.
bool EndsEveryWait(const std::string& id) {
  return id == SocketMessage::Net_error || id == SocketMessage::Net_connect || id == SocketMessage::Net_loginDone;
}

// The answered request's id, which the server sends as a decimal number and everybody here reads as "7022".
std::string TakeEcho(Reply& reply) {
  const std::string& id = reply.Text(0);
  // In these lines field 1 is no request id, so it must not be rewritten.
  const bool none =
      id == SocketMessage::Net_loginDone || id == SocketMessage::Net_tips || id == SocketMessage::Net_NewMail;
  if (none || reply.Count() < 2) return "";
  // For example 28706 becomes "7022", and 34 is padded to "0022". It is written back so that
  // handlers read the same form.
  reply.SetText(1, fmt::format("{:04x}", static_cast<unsigned>(reply.Int(1))));
  return reply.Text(1);
}

// Empty when the server's player data holds no turn.
std::string TurnOf(const Reply& login) {
  const auto values = JsonText::Object(login.Text(static_cast<int>(GlobalDataManater::LoginMsgType::playerData)));
  return JsonText::Text(values.value(player_value::kTurn, JsonText::Json("")));
}

void LogSocketMsg(const std::string& line, const Reply& reply) {
  if (reply.Text(0) != SocketMessage::Net_loginDone) {
    std::string text = line;
    // The fields are separated by carriage returns, which would break up the log line.
    std::ranges::replace(text, '\r', ' ');
    return LogUtil_zelb::LogSocket(fmt::format("msg:{},len:{}", text, reply.Count()));
  }
  using Login = GlobalDataManater::LoginMsgType;
  LogUtil_zelb::LogSocket("*******************************login data******************************");
  for (int i = 0; i < reply.Count(); ++i) {
    const auto field = static_cast<Login>(i);
    const std::string name = CSExtensions::EnumToString(field);
    // The account's id is all that a login needs.
    LogUtil_zelb::LogSocket(fmt::format("login data--{}:{}", name.empty() ? std::to_string(i) : name,
                                        field == Login::acountName ? "***" : reply.Text(i)));
  }
  LogUtil_zelb::LogSocket("*******************************login data end******************************");
}

}  // namespace

SocketManager::SocketManager()
    : ServerIps(8, "127.0.0.1"),
      ServerPort{6001, 6001, 6001, 6001, 6002, 6001, 6002, 6007},
      pending_(std::make_unique<PendingAnswers>()),
      notice_(std::make_unique<LinkNotice>([this] { Reconnect(); }, [] { engine::Engine::Quit(); })) {}

// The client goes first because its handlers use pending_, the lock and the list of this object.
SocketManager::~SocketManager() { client_.reset(); }

void SocketManager::Fields(engine::Fields& f) {
  f("CurServerType", CurServerType);
  f("ServerIps", ServerIps);
  f("ServerPort", ServerPort);
  f("Enable", Enable);
}

void SocketManager::UseServer(std::string_view address, const std::string& name) {
  // Split at the last colon: "localhost:6001" gives host "localhost" and port 6001. Without a
  // colon the port stays 0 and the address is refused, before anything given earlier is
  // overwritten.
  const size_t colon = address.rfind(':');
  const int port = colon == address.npos ? 0 : ToInt(address.substr(colon + 1));
  if (colon == 0 || port < 1 || port > 65535)
    throw std::invalid_argument(fmt::format("'{}' is no server address (host:port)", address));
  given = {std::string(address.substr(0, colon)), port, name.empty() ? std::string(address) : name};
  if (instance) instance->TakeGivenServer();
}

void SocketManager::UsePlatformLogin(const std::string& name) {
  given = {"", 0, name};
  if (instance) instance->TakeGivenServer();
}

// Works before and after the component exists: OnCreate picks up what was given earlier. A given
// host takes the place of the Local entry, so that Connect needs no case of its own.
void SocketManager::TakeGivenServer() {
  if (given.name.empty()) return;
  CurServerType = given.host.empty() ? ServerType::Google : ServerType::Local;
  if (given.host.empty()) return;
  ServerIps.at(static_cast<int>(ServerType::Local)) = given.host;
  ServerPort.at(static_cast<int>(ServerType::Local)) = given.port;
}

void SocketManager::OnCreate() {
  instance = this;
  engine::KeepAcrossScenes(object());
  TakeGivenServer();
  StartTask(HeartBeat());
}

void SocketManager::Init() {
  // Without a server the connection is reported as made, and Login does the same for itself.
  // client_ then stays null, which the other methods have to check.
  if (!Enable) {
    SetEnabled(false);
    return Fire("Msg_Connection", {1});
  }
  client_ = std::make_unique<Client>();
  client_->MessageHandler = [this](const std::string& line, int connection) { OnMessage(line, connection); };
  client_->ReadHandler = [this] { pending_->ReadEnded(); };
}

bool SocketManager::Connected() const { return client_ && client_->Connected(); }
bool SocketManager::Away() { return instance && instance->notice_->UnderWay(); }

void SocketManager::SetIp(const std::string& url) {
  const std::vector<std::string> parts = ToStrArray2(url, ':');
  // Anything but host and port is ignored, and the address before it stays.
  if (parts.size() != 2) return;
  server_ip_ = parts[0];
  server_port_ = parts[1];
}

// Accounts are kept under this name, so changing how it is formed would lose sight of those
// already stored.
std::string SocketManager::ServerName() const {
  if (!given.name.empty()) return given.name;
  const int type = static_cast<int>(CurServerType);
  return fmt::format("{}:{}", ServerIps.at(type), ServerPort.at(type));
}

void SocketManager::Connect() {
  if (!client_) return;
  trying_ = true;
  notice_->Busy();
  // Must come before Sent, or the new attempt would be forgotten along with the old one.
  pending_->Forget();  // the attempt before this one is given up and answers no more
  pending_->Sent(SocketMessage::Net_connect);
  const int type = static_cast<int>(CurServerType);
  if (CurServerType == ServerType::Google)
    client_->BeginConnect(server_ip_, ToInt(server_port_));
  else
    client_->BeginConnect(ServerIps.at(type), ServerPort.at(type));
}

void SocketManager::Login() {
  notice_->Busy();
  // CheckLogin measures the server's silence from here.
  asked_login_ = std::chrono::steady_clock::now();
  LogInfo("Login");
  if (!Enable) return Fire("Msg_Login", {true});
  if (!client_) return;
  if (CurServerType == ServerType::Google)
    SendMsg({SocketMessage::Net_loginByToken, SdkToken});
  else
    SendMsg({SocketMessage::Net_login, AccountAt(ServerName())});
}

std::string SocketManager::AccountAt(const std::string& server) {
  // If the last account was kept for server A, asking for A reads the common key and asking for B
  // reads B's own key. A single space stands for no account yet.
  const bool last = Settings::Text(kServerOfAccount, server) == server;  // without a name it is older than the names
  return Settings::Text(last ? GlobalDataManater::UserAcount_Key : AccountKey(server), " ");
}

// The common key and the server's name must change together, or AccountAt would offer one server
// the account of another.
void SocketManager::KeepAccount(const std::string& server, const std::string& account) {
  Settings::SetText(GlobalDataManater::UserAcount_Key, account);
  Settings::SetText(kServerOfAccount, server);
  Settings::SetText(AccountKey(server), account);
}

// Compares connection numbers, so a new connection counts as not logged in without any flag being
// reset.
bool SocketManager::LoggedIn() const { return Connected() && logged_in_ == client_->Connection(); }
// True from the start of an attempt until its login is done or Disconnect gives it up.
bool SocketManager::ComingBack() const { return trying_ && !LoggedIn(); }

void SocketManager::SendMsg(const std::vector<std::string>& datas) {
  Queue(datas);
  if (client_) client_->Flush();
}

// A numbered request is framed by two heartbeats: the one ahead carries its number, the one behind
// marks the end of its answer. With 4 sent so far these are the 5th and 6th, and 6 is returned, so
// the answer to the 5th doesn't end the wait.
int SocketManager::Ask(const std::vector<std::string>& datas, const std::string& number) {
  if (LoggedIn() && !number.empty()) Queue({SocketMessage::Net_heart, number});
  Queue(datas);
  if (LoggedIn()) SendMsg({SocketMessage::Net_heart, NextNumber()});
  return hearts_;
}

void SocketManager::Queue(const std::vector<std::string>& datas) {
  if (!client_) return;
  const std::string& id = datas.at(0);
  const bool login = id == SocketMessage::Net_login || id == SocketMessage::Net_loginByToken;
  // Until the login is done only the login itself may go out. Other requests are dropped here;
  // those that requests.cpp keeps waiting are sent again by AskAgain.
  if (ComingBack() && !login) return;
  if (!Connected()) return Disconnect();
  if (!SocketMessage::IsAutoSendMsg(id)) notice_->Busy(id);
  const bool builds = id == SocketMessage::Net_unlockRegion;
  if (builds || id == SocketMessage::Net_upgrade) Player().LastUpgradeTime = 0;
  if (builds && !Lessons::IsTutorial) TrackEvent("Firstbuild");
  // Counted only after the returns above, since a heartbeat that was never queued gets no answer
  // and would put the two counts out of step.
  if (id == SocketMessage::Net_heart) ++hearts_;
  pending_->Sent(id);
  client_->Queue(datas);
}

void SocketManager::HeartDone() {
  request_heart_ = false;
  begun_ = true;
  // The answer shows that the server has the new turn, so the one before it no longer counts as
  // ours. If the server sends no turns, the empty one is kept and goes on matching.
  if (!turn_before_.empty()) turn_before_ = turn_;  // not every server knows of turns
  // Answers carry no count of their own here: the nth answer is taken for the nth heartbeat sent.
  HeartbeatCame(++answered_hearts_);
}

std::string SocketManager::NextNumber() {
  // Returns the current number and moves on: after 9999 comes 10000, then 1.
  return std::to_string(std::exchange(heart_index_, heart_index_ % kLastHeartIndex + 1));
}

void SocketManager::OnMessage(const std::string& line, int connection) {
  std::lock_guard hold(lock_);
  msg_list_.push_back({line, connection});
  pending_->Came(line);
}

// Connection 0 marks a line that came from no connection; Outdated never drops it.
void SocketManager::AddMessage(const std::string& line) { OnMessage(line, 0); }

// News of a connection that was closed here is none; its answers count until they are asked for again.
bool SocketManager::Outdated(const Line& line) const {
  // If connection 3 was closed, its login or error lines are dropped at once, but its other
  // answers are still handled until connection 4 has logged in.
  if (line.connection != 0 && line.connection < logged_in_) return true;
  const std::string_view id = std::string_view(line.text).substr(0, line.text.find('\r'));
  const bool event =
      id == SocketMessage::Net_connect || id == SocketMessage::Net_error || id == SocketMessage::Net_loginDone;
  return event && line.connection != 0 && line.connection <= closed_;
}

void SocketManager::OnFrame() {
  std::lock_guard hold(lock_);
  while (!msg_list_.empty()) {
    const Line line = std::move(msg_list_.front());
    msg_list_.pop_front();
    if (!Outdated(line)) Guard([] { return std::string("a line of the server"); }, [&] { HandleMsg(line.text); });
  }
  // After the loop, so that a `then` finds the changes of all lines that came together in place.
  FinishAnswered();
  // Sends what the handlers and callbacks above have queued.
  if (client_) client_->Flush();
  pending_->GiveUpLate();
  notice_->Keep();
}

void SocketManager::HandleMsg(const std::string& line) {
  Reply reply(line);
  LogSocketMsg(line, reply);
  // Must precede the routing, because it rewrites field 1 for the handlers.
  const std::string echo = TakeEcho(reply);
  EndsEveryWait(reply.Text(0)) ? notice_->EndWait() : notice_->Answered(echo);
  // A repeated line is not applied twice, but Msg_ServerReturn is still fired for it.
  if (CountLine(echo, line)) {
    if (reply.Text(0) == SocketMessage::Net_S_RotaryTable) IsSpecialSaveDataMsg = true;
    ReplyRouter::Route(reply);
  }
  Fire("Msg_ServerReturn", {echo});
}

void SocketManager::ConnectDone(bool connected) {
  // The attempt goes on: trying_ stays set until LoginDone, so only the login gets through Queue.
  if (connected) return Login();
  notice_->AttemptFailed();
  Disconnect();
}

// Since this game was heard last: by another one, or because the server has lost its accounts or has older ones back.
bool SocketManager::PlayerChanged(const Reply& login) const {
  using enum GlobalDataManater::LoginMsgType;
  // A login too short to hold the player's values can't show a change and counts as none.
  if (login.Count() <= static_cast<int>(goldNum)) return false;
  const std::string turn = TurnOf(login);
  // Both turns are accepted because the connection may have been lost before the newest arrived.
  // The server then still reports the one before it, though nobody else has played.
  const bool ours = turn == turn_ || turn == turn_before_;
  return !ours || login.Text(static_cast<int>(playerGUID)) != Player().m_userId;
}

// Ahead of all that is asked from here on: if this doesn't arrive, neither does anything after it.
void SocketManager::TakeTurn(const Reply& login) {
  // The server's turn is kept until the new one is confirmed by a heartbeat's answer.
  turn_before_ = TurnOf(login);
  turn_ = fmt::format("{:08x}", std::random_device()());
  SendMsg({SocketMessage::Net_heart, begun_ ? NextNumber() : kFirstHeart, turn_});
}

// Three outcomes: the same player comes back and goes on, a changed state replaces the one in this
// game, or a login outside a recovery fills the player from the start.
void SocketManager::LoginDone(const Reply& reply) {
  if (client_ && !LoggedIn()) {
    // Must be set before anything is sent, since Queue drops all but logins while ComingBack is
    // true.
    logged_in_ = client_->Connection();
    // With 12 sent and 9 answered, the next answer belongs to the 13th, so the count has to jump
    // to 12.
    answered_hearts_ = hearts_;  // those before it get no answer any more
  }
  GlobalDataManater& player = Player();
  const bool back = EnterGame && notice_->UnderWay();
  const bool changed = back && PlayerChanged(reply);
  if (back && !changed) {
    using enum GlobalDataManater::LoginMsgType;
    if (reply.Count() > static_cast<int>(goldNum)) player.SetServerTime(reply.Int(static_cast<int>(serverTime)));
    notice_->Back();
    // The server knowing our turn proves that the first heartbeat arrived, even if its answer was
    // lost. This has to be read before TakeTurn replaces turn_.
    begun_ = begun_ || TurnOf(reply) == turn_;
    TakeTurn(reply);
    AskAgain();
    return Fire("Msg_Reconnect");
  }
  if (changed) {
    // What still waits was asked of a state that no longer exists, so it must not be sent again.
    AskNoMore();
    player.BeginAnew(reply);
  } else if (!player.InitValue(reply)) {
    return Disconnect();
  }
  // Makes TakeTurn send kFirstHeart, so the server doesn't match new requests with numbers used
  // earlier.
  begun_ = false;
  heart_index_ = 1;
  TakeTurn(reply);
  KeepAccount(ServerName(), player.m_userAcount);
  const bool first = !std::exchange(EnterGame, true);
  if (first || changed) notice_->Back();
  Fire("Msg_Login", {true});
  if (first) player.InitOnlineTime();
  if (changed) Fire("Msg_changeScene", {player.m_mapId});
}

void SocketManager::Disconnect() {
  if (!client_) return;
  LogUtil_zelb::LogSocket("Disconnect");
  trying_ = false;
  // Noted so that Outdated can drop late login, connect and error lines of this connection, which
  // would otherwise disturb the next attempt.
  closed_ = client_->Connection();
  client_->Close();
  pending_->Forget();
  request_heart_ = false;
  notice_->Lost(EnterGame);
}

void SocketManager::Reconnect() {
  if (ComingBack()) return;  // whoever asks again and again must not keep it from getting there
  LogUtil_zelb::LogSocket("reconnect");
  trying_ = true;
  // Here the platform's login comes first, so only the event is fired. trying_ is already set and
  // holds back further calls meanwhile.
  if (CurServerType == ServerType::Google)
    Fire("Msg_PlatformLogin", {Settings::Has("LoginSdk") ? 0 : 1});
  else
    Connect();
}

void SocketManager::PlayedElsewhere() { notice_->Displaced(); }
bool SocketManager::IsPlayedElsewhere() const { return notice_->IsDisplaced(); }

// Who lets us in and then says nothing, keeps nobody waiting in the loading scene.
void SocketManager::CheckLogin() {
  if (Connected() && std::chrono::steady_clock::now() - asked_login_ > LoginPatience) Disconnect();
}

// An answer is due within 10 s, a heartbeat every 30 s.
Task SocketManager::HeartBeat() {
  for (;;) {
    co_await RealSeconds(10);
    if (!EnterGame || ComingBack()) {
      CheckLogin();
      continue;
    }
    // Read before the longer wait: a heartbeat still unanswered after 10 s ends the connection,
    // otherwise 20 s more pass and the next one goes out.
    const bool lost = request_heart_;
    if (!lost) co_await RealSeconds(20);
    Guard([] { return std::string("heartbeat"); }, [this, lost] { lost ? Disconnect() : SendHeart(); });
  }
}

void SocketManager::SendHeart() {
  SendMsg({SocketMessage::Net_heart, NextNumber()});
  // Only when logged in: a heartbeat that Queue has dropped can't be answered and would be taken
  // for a loss 10 s later.
  request_heart_ = LoggedIn();
}

// No answer can be expected on time across a pause, so the open heartbeat is forgotten instead of
// being counted as a loss.
void SocketManager::OnPause(bool /*paused*/) { request_heart_ = false; }

void SocketManager::OnQuit() {
  // Closes without Disconnect, so no notice of a loss appears while the game ends.
  if (client_) client_->Close();
}

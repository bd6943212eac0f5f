/*
 * Accepts connections, answers the lines that sessions bring and keeps track of who is online, all
 * on one thread. Start() sets up the ports and that thread; calls that change something while it
 * runs are posted to it and waited for, so the handlers need no locks. An answer doesn't go out at
 * once: Hold() gathers it on its session, and SaveAndSend() first writes the accounts, then sends.
 * When the write fails, the held answers are dropped and their requests refused instead.
 */
#include "server/game_server.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <set>
#include <stdexcept>
#include <thread>
#include <utility>

#include "server/http_side.h"
#include "server/requests/requests.h"
#include "server/session.h"
#include "server/tokens.h"

namespace server {
namespace {

using asio::ip::tcp;

constexpr std::chrono::seconds kTimeToLogIn{30};
constexpr int kAcceptAtOnce = 16;  // between two writes to the disk

// Each new player is kept for good: a machine can bring some hundred at once, then one a minute.
constexpr std::chrono::minutes kForNewcomer{1}, kMostForNewcomers{100};

bool IsAccount(const std::string& text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

}  // namespace

class GameServer::Impl {
 public:
  // The functions in world_ keep `this`, so an Impl must stay where it was built; GameServer holds
  // it by pointer.
  explicit Impl(Options options)
      : options_(std::move(options)),
        tables_(options_.tables),
        rules_(tables_),
        accounts_(options_.accounts),
        clock_(options_.time, options_.speed, accounts_.Clock()),
        world_{.tables = tables_,
               .rules = rules_,
               .accounts = accounts_,
               .clock = clock_,
               .random = Chance(options_.seed),
               .cheats = options_.cheats,
               .till = options_.till,
               .always_open = options_.map,
               .online = [this] { return Online(); },
               .push = [this](const Player& player, const std::string& line) { Push(player, line); }} {}

  std::string PlayersAccount(const std::string& account);
  void Start();
  void Stop();
  void Second();
  void Sleep(const std::function<void()>& pass);

  int port() const { return options_.port; }
  int http_port() const { return http_ ? http_->port() : -1; }

 private:
  void Listen();
  void Run();
  void Accept();
  void Open(tcp::socket socket);
  std::shared_ptr<Session> WhoMakesRoom(const std::string& peer);
  void Closed(Session& session);
  void Tick();
  void DoWhatIsDue();

  void HandleLine(Session& session, std::string_view line);
  void Refuse(Session& session, const Request& request);
  void LogIn(Session& session, const Request& request);
  Player* PlayerFor(const Session& session, const Request& request);
  Player* Newcomer(const std::string& machine, Player player);
  void Hold(Session& session, std::string_view request, const std::string& text);
  void SaveAndSend();

  std::vector<Player*> Online();
  void Push(const Player& player, const std::string& line);

  // The order counts, as members are built from top to bottom: rules_ needs tables_, clock_ needs
  // the state kept in accounts_, and world_ refers to all of them. http_ comes after tokens_,
  // which it uses by reference, and so is destroyed before it.
  Options options_;
  const Tables tables_;
  const Rules rules_;
  Accounts accounts_;
  Clock clock_;
  World world_;
  Tokens tokens_;
  std::unique_ptr<HttpSide> http_;

  std::unique_ptr<asio::io_context> io_;
  std::unique_ptr<tcp::acceptor> acceptor_;
  std::unique_ptr<asio::steady_timer> ticker_;
  std::set<std::shared_ptr<Session>> sessions_;
  std::map<int, std::pair<Session*, Player*>> players_;  // who is online, by number
  bool sending_ = false;                                 // SaveAndSend is on its way
  std::set<int> arrived_;                                // players who were put on the map of the options
  bool told_seconds_ = false;                            // they come by Second()

  // By machine: until when its newcomers count.
  std::map<std::string, std::chrono::steady_clock::time_point> newcomers_;

  std::thread thread_;
};

std::string GameServer::Impl::PlayersAccount(const std::string& account) {
  if (accounts_.Find(account)) return account;
  const Player* last = accounts_.Latest();
  return last ? last->account : "";
}

void GameServer::Impl::Start() {
  if (thread_.joinable()) return;
  io_ = std::make_unique<asio::io_context>(1);
  try {
    // Before the HTTP side, which is given options_.port: if that was 0, the real number is known
    // only after Listen().
    Listen();
    if (options_.http_port >= 0) {
      http_ = std::make_unique<HttpSide>(options_.address, options_.http_port, options_.updates, options_.accounts,
                                         options_.port, tokens_);
      options_.http_port = http_->port();
    }
  } catch (...) {
    // Gives the port back and leaves nothing on io_, which the next Start() replaces.
    acceptor_.reset();
    throw;
  }
  ticker_ = std::make_unique<asio::steady_timer>(*io_);
  for (int i = 0; i < kAcceptAtOnce; ++i) Accept();
  Tick();
  thread_ = std::thread([this] { Run(); });
  spdlog::info("server: listening on {}:{}", options_.address, options_.port);
}

void GameServer::Impl::Listen() try {
  const tcp::endpoint end(asio::ip::make_address(options_.address), static_cast<asio::ip::port_type>(options_.port));
  acceptor_ = std::make_unique<tcp::acceptor>(*io_, end);  // free for reuse, so that a restart gets the port back
  // With port 0 the system has chosen one. It is kept in the options, so that a later Start() asks
  // for the same one again.
  options_.port = acceptor_->local_endpoint().port();
} catch (const std::system_error& error) {
  throw std::runtime_error(
      fmt::format("can't listen on {}:{}: {}", options_.address, options_.port, error.code().message()));
}

// An exception from a handler comes out of run(). It is logged and run() is called again, so one
// failed handler doesn't end the server; a normal return means that io_ was stopped.
void GameServer::Impl::Run() {
  for (;;) {
    try {
      io_->run();
      return;
    } catch (const std::exception& error) {
      spdlog::error("server: {}", error.what());
    }
  }
}

// A second call returns at once, since thread_ is no longer joinable; so the destructor can follow
// an explicit Stop().
void GameServer::Impl::Stop() {
  if (!thread_.joinable()) return;
  http_.reset();
  asio::post(*io_, [this] {
    std::error_code ignored;
    // Must come before the sessions close: Closed() takes an open acceptor as the sign that the
    // server goes on, and would then forget players who haven't asked for anything yet.
    acceptor_->close(ignored);
    ticker_->cancel();
    SaveAndSend();
    // Over a copy, since Closed() erases from sessions_ and would upset a loop over the set
    // itself. Tick() and SaveAndSend() do the same.
    for (const auto& session : std::set(sessions_)) session->Close();
    accounts_.Save(clock_.State());
    io_->stop();
  });
  thread_.join();
  // What was made on io_ has to go before io_ itself.
  sessions_.clear();
  ticker_.reset();
  acceptor_.reset();
  io_.reset();
  // If a posted SaveAndSend() never ran, this would still be true, and after the next start Hold()
  // would wait for it in vain.
  sending_ = false;
}

// Keeps one accept going: each connection taken starts the next wait, an error does so after 200
// milliseconds, and a cancelled accept ends the chain. Start() begins 16 such chains.
void GameServer::Impl::Accept() {
  acceptor_->async_accept([this](std::error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (!error) {
      Open(std::move(socket));
      return Accept();
    }
    // Out of file handles, most likely: let some connections end.
    auto pause = std::make_shared<asio::steady_timer>(*io_, std::chrono::milliseconds(200));
    // The handler holds the timer, which would otherwise be destroyed at once and cancel the wait.
    // Stop() may have closed the acceptor during the pause.
    pause->async_wait([this, pause](std::error_code) {
      if (acceptor_->is_open()) Accept();
    });
  });
}

void GameServer::Impl::Open(tcp::socket socket) {
  const auto session = std::make_shared<Session>(
      std::move(socket), Session::Events{.line = [this](Session& s, std::string_view line) { HandleLine(s, line); },
                                         .closed = [this](Session& s) { Closed(s); }});
  if (sessions_.size() >= options_.most_connections) {
    const std::shared_ptr<Session> other = WhoMakesRoom(session->Peer());
    if (!other) return;  // the new one closes itself
    other->Close();
  }
  sessions_.insert(session);
  session->Start();
}

// When the house is full: whoever has waited longest without logging in, or has been silent for longer than any
// player's game. Else somebody of the machine that has the most connections, unless the newcomer's has as many.
std::shared_ptr<Session> GameServer::Impl::WhoMakesRoom(const std::string& peer) {
  std::map<std::string, int> connections;
  for (const auto& session : sessions_) ++connections[session->Peer()];
  const auto most = std::ranges::max_element(connections, {}, [](const auto& entry) { return entry.second; });
  // The 1 is the newcomer himself. If the most is 5, a machine with 3 others displaces somebody
  // there, but one with 4 doesn't, as it would then have 5 as well.
  const bool crowded = most->second > connections[peer] + 1;
  const auto latest = std::chrono::steady_clock::now() - Session::LongestSilence;
  // The least pair goes first: the group decides, then the earlier time. Those in group 3 keep
  // their place, and if there are no others the newcomer is turned away.
  const auto rank = [&](const auto& session) {
    if (session->player == 0) return std::pair(0, session->Opened());
    if (session->Heard() <= latest) return std::pair(1, session->Heard());
    return std::pair(crowded && session->Peer() == most->first ? 2 : 3, session->Heard());
  };
  const auto first = std::ranges::min_element(sessions_, {}, rank);
  return rank(*first).first < 3 ? *first : nullptr;
}

void GameServer::Impl::Closed(Session& session) {
  const auto found = players_.find(session.player);
  // After a login from elsewhere the entry may already name the newer session; then this one ends
  // without touching the player.
  if (found != players_.end() && found->second.first == &session) {
    Player& player = *found->second.second;
    if (!accounts_.Failing()) player.CurrentMap().active_at = clock_.Now();
    accounts_.Changed(player);
    players_.erase(found);
    spdlog::info("server: player {} left", player.id);
    // HandleLine() sets `asked` at the first request after the login. Whoever leaves without one
    // is forgotten, along with his arrival on the map.
    if (!player.asked && acceptor_->is_open()) {  // when the server ends, he hasn't left
      arrived_.erase(player.id);
      accounts_.Forget(player);
    }
  }
  // This may have been the last pointer to the session, so nothing may use it afterwards.
  sessions_.erase(session.shared_from_this());
}

void GameServer::Impl::Tick() {
  ticker_->expires_after(std::chrono::seconds(1));
  ticker_->async_wait([this](std::error_code error) {
    if (error) return;
    // Set anew before the work, so that an exception below, which Run() logs, doesn't end the
    // ticking.
    Tick();
    const auto now = std::chrono::steady_clock::now();
    // Whose computer sleeps is away, though the connection would last for hours. A slower game is silent for longer,
    // and the one that this server is inside of tells when it slept.
    const bool watches = !options_.time && options_.speed >= 1;
    for (const auto& session : std::set(sessions_)) {
      const bool silent = watches && session->Heard() < now - Session::LongestSilence;
      // Before the login only the time since the opening counts, afterwards only the silence.
      if (session->player == 0 ? session->Opened() < now - kTimeToLogIn : silent) session->Close();
    }
    if (!told_seconds_) DoWhatIsDue();
  });
}

void GameServer::Impl::Second() {
  if (!thread_.joinable()) return;
  const auto due = [this] {
    told_seconds_ = true;
    DoWhatIsDue();
  };
  // Waits until the server's thread is done; called on that thread itself, it would never return.
  asio::post(*io_, asio::use_future(due)).wait();
}

void GameServer::Impl::Sleep(const std::function<void()>& pass) {
  if (!thread_.joinable()) return;
  // Can capture by reference, because this call waits until it has run.
  const auto wake_up = [&] {
    pass();
    if (accounts_.Failing()) return;
    for (const auto& [id, entry] : players_) Hold(*entry.first, {}, WakeUp(world_, *entry.second));
  };
  asio::post(*io_, asio::use_future(wake_up)).wait();
}

void GameServer::Impl::DoWhatIsDue() try {
  EverySecond(world_);
  // Runs even if nobody asked for anything. While saves fail, HandleLine() refuses requests before
  // they reach Hold(), so the next attempt to save comes from here.
  SaveAndSend();
} catch (const std::exception& error) {
  spdlog::error("server: {}", error.what());
}

void GameServer::Impl::HandleLine(Session& session, std::string_view line) try {
  const Request request(line);
  if (request.Echo() < 0) return;
  // Before the login, any other request is passed over without an answer.
  const bool login = request.IsLogin();
  if (!login && session.player == 0) return;
  if (accounts_.Failing()) return Refuse(session, request);
  if (login) return LogIn(session, request);
  // Throws if the player is no longer online, and the catch below then closes the session.
  Player& player = *players_.at(session.player).second;
  player.asked = true;
  if (request.Id() == Id::Net_heart) {
    // AnswerHeart() isn't given the World, so the change is marked here.
    accounts_.Changed(player);
    return Hold(session, line, AnswerHeart(player, request));
  }
  Hold(session, line, AnswerRequest(world_, player, request));
} catch (const std::exception& error) {
  spdlog::error("server: {} dropped, its request failed: {}", session.Peer(), error.what());
  session.Close();
}

// While nothing can be saved nothing changes, and nobody enters: what was earned while away would be lost.
void GameServer::Impl::Refuse(Session& session, const Request& request) {
  const bool takes_turn = request.Id() == Id::Net_heart && !request.Text(2).empty();
  if (request.IsLogin() || takes_turn) return session.Close();
  if (request.Id() == Id::Net_heart) return session.Send(Line(Id::Net_heartDone, {}));
  const auto found = players_.find(session.player);
  if (found == players_.end()) return;  // the login was refused, too
  session.Send(RefuseRequest(world_, *found->second.second, request, "accounts not saved"));
}

void GameServer::Impl::LogIn(Session& session, const Request& request) {
  Player* player = PlayerFor(session, request);
  // Null means an unknown token or too many newcomers. A session stays with its first player: a
  // login as somebody else closes it.
  if (!player || (session.player != 0 && session.player != player->id)) {
    if (player && !player->asked && !players_.contains(player->id)) accounts_.Forget(*player);  // was made for this
    return session.Close();
  }
  // The connection that the player had before is lost, even if that hasn't shown yet; or another game plays there.
  const auto before = players_.find(player->id);
  if (before != players_.end() && before->second.first != &session) {
    // Keeps Closed() from forgetting a player who hasn't asked for anything yet but is needed
    // right here.
    player->asked = true;
    before->second.first->Close(Line(Id::Net_tips, {"PLAYED_ELSEWHERE"}));
  }
  if (session.player == 0) {
    // Whoever only lost the connection stays where he has gone since.
    if (!options_.map.empty() && arrived_.insert(player->id).second) PlaceOn(world_, *player, options_.map);
    player->number.clear();
    spdlog::info("server: player {} joined from {}", player->id, session.Peer());
  }
  session.player = player->id;
  // Only after the session before was closed: from here on its Closed() finds another session in
  // the entry and leaves the player online.
  players_[player->id] = {&session, player};
  Hold(session, request.Line(), Welcome(world_, *player, request));
}

// Net_login names the account itself; the other login brings a token that stands for a device.
// Whoever isn't known becomes a new player, if Newcomer() lets him in.
Player* GameServer::Impl::PlayerFor(const Session& session, const Request& request) {
  if (request.Id() == Id::Net_login) {
    const std::string& account = request.Text(1);
    if (Player* known = accounts_.Find(account)) return known;
    Player fresh = NewPlayer(world_, options_.first_lesson);
    if (IsAccount(account)) fresh.account = account;  // forgotten here, but his game goes on naming it
    return Newcomer(session.Peer(), std::move(fresh));
  }
  const std::optional<std::string> device = tokens_.Device(request.Text(1));
  if (!device) return nullptr;
  if (Player* known = accounts_.FindDevice(*device)) return known;
  Player fresh = NewPlayer(world_, options_.first_lesson);
  fresh.device = *device;
  return Newcomer(session.Peer(), std::move(fresh));
}

// Each newcomer moves his machine's time a minute ahead, up to 100 minutes from now. So 100 can
// come at once, the 101st is refused, and each minute that passes makes room for one more. An
// entry whose time is over means the same as none and is erased.
Player* GameServer::Impl::Newcomer(const std::string& machine, Player player) {
  const auto now = std::chrono::steady_clock::now();
  std::erase_if(newcomers_, [now](const auto& entry) { return entry.second <= now; });
  auto& until = newcomers_.try_emplace(machine, now).first->second;
  if (until + kForNewcomer > now + kMostForNewcomers) return nullptr;
  until += kForNewcomer;
  if (until + kForNewcomer > now + kMostForNewcomers)
    spdlog::warn("server: many new players from {}, the next one can join in a minute", machine);
  return &accounts_.Add(std::move(player));
}

// Keeps the request beside its answer, so that SaveAndSend() can refuse it if the save fails; an
// empty request marks a text that nobody asked for, which is then just dropped. Only the first
// call posts a save: three requests handled before it runs cost one write.
void GameServer::Impl::Hold(Session& session, std::string_view request, const std::string& text) {
  session.held += text;
  if (!request.empty()) session.asked.emplace_back(request);
  if (sending_) return;
  sending_ = true;
  asio::post(*io_, [this] { SaveAndSend(); });
}

// One write to the disk for all requests that came meanwhile; nobody is told of a change before it is safe.
void GameServer::Impl::SaveAndSend() {
  // Set back first, so that whatever is held during this pass posts another one.
  sending_ = false;
  const bool saved = accounts_.Save(clock_.State());
  for (const auto& session : std::set(sessions_)) {
    // Both are emptied even when the save failed, or answers already refused would go out after
    // the next one.
    const std::vector<std::string> asked = std::exchange(session->asked, {});
    const std::string text = std::exchange(session->held, {});
    if (saved && !text.empty()) session->Send(text);
    if (saved) continue;
    for (const std::string& line : asked) Refuse(*session, Request(line));
  }
}

std::vector<Player*> GameServer::Impl::Online() {
  std::vector<Player*> players;
  for (const auto& [id, entry] : players_) players.push_back(entry.second);
  return players;
}

// Unasked lines wait for the save, too. One for the player whose request is just being answered
// goes out before that answer, which is held only afterwards.
void GameServer::Impl::Push(const Player& player, const std::string& line) {
  const auto found = players_.find(player.id);
  if (found != players_.end()) Hold(*found->second.first, {}, line);
}

GameServer::GameServer(Options options) : impl_(std::make_unique<Impl>(std::move(options))) {}
// The thread uses impl_ and must be joined first: destroying a joinable std::thread ends the
// program.
GameServer::~GameServer() { Stop(); }
std::string GameServer::PlayersAccount(const std::string& account) { return impl_->PlayersAccount(account); }
void GameServer::Start() { impl_->Start(); }
void GameServer::Stop() { impl_->Stop(); }
void GameServer::Second() { impl_->Second(); }
void GameServer::Sleep(const std::function<void()>& pass) { impl_->Sleep(pass); }
int GameServer::port() const { return impl_->port(); }
int GameServer::http_port() const { return impl_->http_port(); }

}  // namespace server

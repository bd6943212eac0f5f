#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>

#include "server/game_server.h"
#include "server/tokens.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

std::string Fetch(int port, const std::string& method, const std::string& path, const std::string& headers = "") {
  asio::io_context io;
  asio::ip::tcp::socket socket(io);
  socket.connect({asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port)});
  asio::write(socket, asio::buffer(method + " " + path + " HTTP/1.1\r\nHost: 127.0.0.1\r\nConnection: close\r\n" +
                                   headers + "\r\n"));
  std::string answer;
  std::error_code end;
  asio::read(socket, asio::dynamic_buffer(answer), end);
  return answer;
}

std::string Body(const std::string& answer) { return answer.substr(answer.find("\r\n\r\n") + 4); }

class HttpSideTest : public testing::Test {
 protected:
  HttpSideTest() {
    std::filesystem::create_directories(folder_ / "updates/level2");
    std::ofstream(folder_ / "secret") << "accounts";
    std::ofstream(folder_ / "updates/version.txt") << "1.0.3";
    std::ofstream(folder_ / "updates/accounts.json.last") << "accounts";
    std::ofstream(folder_ / "updates/Android") << "manifest";
    std::ofstream(folder_ / "updates/level2/map") << std::string(100'000, 'x');
    game_ = std::make_unique<GameServer>(Options{.port = 0,
                                                 .http_port = 0,
                                                 .accounts = folder_ / "updates/accounts.json",
                                                 .tables = {ToyTables()},
                                                 .updates = folder_ / "updates"});
    game_->Start();
  }

  const std::filesystem::path folder_ = FreshFolder();
  std::unique_ptr<GameServer> game_;
};

TEST_F(HttpSideTest, ServesTheUpdateFolderAndNothingElse) {
  const int port = game_->http_port();
  EXPECT_EQ(Body(Fetch(port, "GET", "/Quenby_CN/Android/version.txt")), "1.0.3");
  EXPECT_EQ(Body(Fetch(port, "GET", "/Quenby_CN/Android/Android")), "manifest");
  EXPECT_NE(Fetch(port, "GET", "/Quenby_CN").find(" 200 "), std::string::npos) << "where \"Update\" leads";
  EXPECT_EQ(Body(Fetch(port, "GET", "/Quenby_CN/Android/level2/map")).size(), 100'000u);
  const std::string head = Fetch(port, "HEAD", "/Quenby_CN/Android/level2/map");
  EXPECT_NE(head.find("Content-Length: 100000"), head.npos) << head;
  EXPECT_EQ(Body(head), "");
  for (const char* path :
       {"/Quenby_CN/Android/../secret", "/Quenby_CN/Android/%2e%2e/secret", "/../secret", "/Android/..%2fsecret",
        "//../secret", "/Quenby_CN/Android/missing", "/accounts.json", "/Android/accounts.json.last", "/accounts.db",
        "/Android/accounts.db-wal", "//accounts.json%00/", "/./accounts%2ejson"})
    EXPECT_NE(Fetch(port, "GET", path).find(" 404 "), std::string::npos) << path;
}

TEST_F(HttpSideTest, ARequestWithoutEndTakesNoMemory) {
  const std::string start = "POST /login HTTP/1.1\r\nHost: x\r\n";
  const std::string line = "X-Line: " + std::string(1000, 'x') + "\r\n";
  const std::string chunk = "400\r\n" + std::string(1024, 'x') + "\r\n";
  for (const auto& [name, head, more] :
       {std::tuple("headers", start, line), std::tuple("body", start + "Transfer-Encoding: chunked\r\n\r\n", chunk),
        std::tuple("length", start + "Content-Length: 9000000000\r\n\r\n", chunk)}) {
    SCOPED_TRACE(name);
    Client client(game_->http_port());
    client.SendRaw(head);
    const auto go_on = [&client, &more] {
      for (int i = 0; i < 50'000; ++i) client.SendRaw(more);
    };
    EXPECT_THROW(go_on(), std::system_error);
  }
}

TEST_F(HttpSideTest, SilentConnectionsHoldItUpForSecondsOnly) {
  std::vector<std::unique_ptr<Client>> silent;
  for (int i = 0; i < 300; ++i) silent.push_back(std::make_unique<Client>(game_->http_port()));
  EXPECT_TRUE(silent.back()->Dropped());
  std::string answer;
  for (int second = 0; second < 20 && answer.empty(); ++second) {
    std::this_thread::sleep_for(std::chrono::seconds(1));
    answer = Fetch(game_->http_port(), "GET", "/Quenby_CN/Android/version.txt");
  }
  EXPECT_EQ(Body(answer), "1.0.3");
}

TEST_F(HttpSideTest, SlowReadersHoldNeitherOthersNorTheEndUp) {
  std::ofstream(folder_ / "updates/large").close();
  std::filesystem::resize_file(folder_ / "updates/large", 5'000'000);
  std::vector<std::unique_ptr<Client>> slow;
  const auto read_slowly = [&] {
    for (int i = 0; i < 150; ++i) {  // more than a machine may have
      slow.push_back(std::make_unique<Client>(game_->http_port(), true));
      slow.back()->SendRaw("GET /large HTTP/1.1\r\nHost: x\r\n\r\n");
    }
  };
  read_slowly();
  std::string answer;
  for (int second = 0; second < 30 && !answer.ends_with("1.0.3"); ++second) {
    for (const auto& client : slow) client->Skip(1000);
    std::this_thread::sleep_for(std::chrono::seconds(1));
    answer = Fetch(game_->http_port(), "GET", "/Android/version.txt");
  }
  EXPECT_TRUE(answer.ends_with("1.0.3"));
  read_slowly();
  const auto begin = std::chrono::steady_clock::now();
  game_->Stop();
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
}

TEST_F(HttpSideTest, WhoLoadsAnUpdateKeepsNobodyFromLoggingIn) {
  std::ofstream(folder_ / "updates/large").close();
  std::filesystem::resize_file(folder_ / "updates/large", 5'000'000);
  struct Case {
    const char* name;
    int machines, files;  // that each of them loads at a time, slowly
    bool behind_one_address;
  };
  for (const Case& c :
       {Case{"a town", 50, 5, false}, {"a family", 20, 5, true}, {"somebody who reads nothing", 1, 400, false}}) {
    SCOPED_TRACE(c.name);
    std::vector<std::unique_ptr<Client>> loading;
    for (int i = 0; i < c.machines * c.files; ++i) {
      const std::string machine = c.behind_one_address ? "127.0.0.1" : fmt::format("127.0.1.{}", 1 + i / c.files);
      loading.push_back(std::make_unique<Client>(game_->http_port(), true, machine.c_str()));
      loading.back()->SendRaw("GET /large HTTP/1.1\r\nHost: x\r\n\r\n");
    }
    const auto begin = std::chrono::steady_clock::now();
    const std::string answer = Fetch(game_->http_port(), "GET", "/login?id_cellphone=" + std::string(32, 'a'));
    EXPECT_NE(answer.find("token"), std::string::npos);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(4));
  }
}

TEST_F(HttpSideTest, RangesAreNoMoreThanTheFile) {
  const std::string path = "/Quenby_CN/Android/level2/map";
  for (const auto& [range, size] : {std::pair("5-14", 10u),
                                    {"99990-", 10u},
                                    {"-10", 10u},
                                    {"99990-100010", 10u},
                                    {"100000-", 0u},
                                    {"200000-200010", 0u}})
    EXPECT_EQ(Body(Fetch(game_->http_port(), "GET", path, fmt::format("Range: bytes={}\r\n", range))).size(), size)
        << range;
  std::string ranges = "Range: bytes=0-";
  for (int i = 0; i < 1000; ++i) ranges += ",0-";
  EXPECT_LE(Fetch(game_->http_port(), "GET", path, ranges + "\r\n").size(), 101'000u);
}

TEST(Tokens, ThousandsOfRequestsKeepNobodyOut) {
  Tokens tokens;
  for (int i = 0; i < 10'001; ++i) tokens.Issue(std::to_string(i));
  EXPECT_EQ(tokens.Device(tokens.Issue("player")), "player");
}

TEST_F(HttpSideTest, ADeviceGetsATokenForItsOwnAccount) {
  const auto log_in = [&](const std::string& device) {
    const std::string answer = Body(Fetch(game_->http_port(), "GET", "/login?atype=5&id_cellphone=" + device + "&g=5"));
    const Json data = Json::parse(answer)["result"]["data"];
    EXPECT_EQ(data["url"], "127.0.0.1:" + std::to_string(game_->port()));
    Client client(game_->port());
    const std::string account = client.Ask({"7001", data["token"]}, "a002")[5];
    client.Cash();
    return account;
  };
  const std::string first = log_in(std::string(32, 'a'));
  EXPECT_EQ(log_in(std::string(32, 'a')), first);
  EXPECT_NE(log_in(std::string(32, 'b')), first);
  EXPECT_EQ(Body(Fetch(game_->http_port(), "GET", "/login?atype=5&id_cellphone=abc&g=5")), "0");
}

}  // namespace
}  // namespace server

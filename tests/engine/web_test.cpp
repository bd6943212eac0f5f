/*
 * Sends web requests to an HTTP server on the loopback interface and checks the status, body and
 * error that come back. The fixture starts the engine and lets the server listen on a thread of
 * its own, so the handlers run beside the test. A request is driven through Finish, which waits
 * for work outside the engine and then steps one frame, because its result may show only in a
 * frame. The cases cover redirects, other protocols, local files, headers, parallel loads and the
 * limits on time, size and silence.
 */
#include "engine/assets/web.h"

#include <gtest/gtest.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/outside.h"
#include "tests/support/fresh_folder.h"

namespace engine {
namespace {

class WebTest : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Start({});
    using httplib::Request;
    using httplib::Response;
    server.Get("/echo", [](const Request& request, Response& reply) {
      reply.set_content("hello " + request.get_param_value("g") + request.get_header_value("X-Sent"), "text/plain");
    });
    // The handler reads big from a server thread without a lock. That holds only as long as no
    // test changes big while the server runs.
    server.Get("/big", [this](const Request&, Response& reply) { reply.set_content(big, "text/plain"); });
    server.Get("/slow", [](const Request&, Response& reply) {
      // The delay lies between the two time-outs that are tried on it: longer than 0.1 s, shorter
      // than 5 s.
      std::this_thread::sleep_for(std::chrono::milliseconds(600));
      reply.set_content("late", "text/plain");
    });
    server.Get("/moved", [](const Request&, Response& reply) { reply.set_redirect("/echo?g=moved"); });
    server.Get("/circle", [](const Request&, Response& reply) { reply.set_redirect("/circle"); });
    server.Get("/trap", [](const Request&, Response& reply) { reply.set_redirect("file:///etc/hostname"); });
    server.set_keep_alive_max_count(1);  // stops without waiting for idle connections
    // Binding comes before the thread starts, so the port that the system chose is known here and
    // can go into the address.
    address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
    // listen_after_bind blocks until stop is called, hence the thread. The loop below keeps the
    // test from connecting or stopping before the server runs.
    serving = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  void TearDown() override {
    // stop makes the listening call return. The join must follow, since destroying a thread that
    // is still joinable ends the process.
    server.stop();
    serving.join();
  }
  // As a headless run that steps as fast as it can.
  static void Finish(const std::shared_ptr<WebRequest>& request) {
    EXPECT_FALSE(request->Done());
    EXPECT_TRUE(Outside::WaitUntilNothingDue(10'000));
    EXPECT_FALSE(request->Done()) << "not within the frame";
    Engine::Frame(0.1f);
    EXPECT_TRUE(request->Done());
  }

  httplib::Server server;
  std::string address, big = std::string(3'000'000, 'b');
  std::thread serving;
};

TEST_F(WebTest, AnswersAndFailures) {
  const std::string folder = FreshFolder(), file = folder + "/a file";
  std::ofstream(file) << "from disk";
  struct Case {
    std::string url;
    int status;
    std::string body, error;  // a piece of it
  };
  for (const Case& c : {
           // A server's answer keeps its status even if the request counts as failed: 404 for a
           // missing page, 302 where redirects run in a circle or lead to another protocol. Status
           // 0 means that there was no answer at all. The piece "rotocol" leaves out the first
           // letter, so it fits a capital or a small one.
           Case{address + "/echo?g=5", 200, "hello 5", ""},
           Case{address + "/moved", 200, "hello moved", ""},
           Case{address + "/nothing", 404, "", "404"},
           Case{address + "/circle", 302, "", "redirects"},
           Case{address + "/trap", 302, "", "rotocol"},
           Case{"http://127.0.0.1:1/", 0, "", "connect"},
           Case{"ftp://127.0.0.1/", 0, "", "rotocol"},
           Case{file, 200, "from disk", ""},
           Case{"file://" + folder + "/a%20file", 200, "from disk", ""},
           Case{file + "/no", 0, "", "cannot read"},
           Case{folder, 0, "", "cannot read"},
       }) {
    SCOPED_TRACE(c.url);
    auto request = WebRequest::Get(c.url);
    Finish(request);
    EXPECT_EQ(request->Status(), c.status);
    EXPECT_EQ(request->Body(), c.body);
    // An empty piece is found in any text, so for the cases without an error this line is the one
    // that decides.
    EXPECT_EQ(request->Failed(), !c.error.empty());
    EXPECT_NE(request->Error().find(c.error), std::string::npos) << request->Error();
  }
}

TEST_F(WebTest, SendsHeadersAndLoadsSideBySide) {
  auto get = WebRequest::Get(address + "/echo", {{"X-Sent", "a/b"}});
  Finish(get);
  EXPECT_EQ(get->Body(), "hello a/b");

  std::vector<std::shared_ptr<WebRequest>> many;
  for (int i = 0; i < 5; ++i) many.push_back(WebRequest::Get(address + "/big"));
  // Waiting covers whatever is under way, not just the request passed in, so the other four are
  // complete after the same frame.
  Finish(many[0]);
  for (const auto& request : many) {
    EXPECT_EQ(request->Body(), big);
    EXPECT_EQ(request->Downloaded(), 3'000'000);
  }
}

TEST_F(WebTest, GivesUpAfterItsTimeOutOnly) {
  auto hasty = WebRequest::Get(address + "/slow", {}, 0.1f);
  auto patient = WebRequest::Get(address + "/slow", {}, 5);
  Finish(hasty);
  EXPECT_TRUE(hasty->Failed());
  // Finish was given only the hasty one, but its wait also lasted the 600 ms that this answer
  // takes.
  EXPECT_EQ(patient->Body(), "late");
}

TEST_F(WebTest, EndsWhatGrowsTooLongOrFallsSilent) {
  Finish(WebRequest::Get(address + "/big", {}, 0, static_cast<int64_t>(big.size())));
  const auto grown = WebRequest::Get(address + "/big", {}, 0, 1000);
  Finish(grown);
  EXPECT_EQ(grown->Error(), "the answer is longer than 1000 bytes");
  // 3,000,000 bytes run over the limit of 1000. What had arrived by then is dropped, not handed
  // out as a shortened body.
  EXPECT_EQ(grown->Body(), "");

  WebRequest::LongestSilence = std::chrono::seconds(1);
  const int deaf = ::socket(AF_INET, SOCK_STREAM, 0);  // the system accepts for it, and nobody answers
  // Port 0 lets the system pick a free one. getsockname then writes it into this struct in network
  // byte order, which ntohs turns round for the address.
  sockaddr_in at{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
  socklen_t size = sizeof at;
  ASSERT_EQ(::bind(deaf, reinterpret_cast<sockaddr*>(&at), size), 0);
  ASSERT_EQ(::listen(deaf, 1), 0);
  ::getsockname(deaf, reinterpret_cast<sockaddr*>(&at), &size);
  const auto silent = WebRequest::Get("http://127.0.0.1:" + std::to_string(ntohs(at.sin_port)));
  Finish(silent);
  EXPECT_TRUE(silent->Failed());
  ::close(deaf);
}

}  // namespace
}  // namespace engine

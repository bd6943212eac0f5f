#include <gmock/gmock.h>
#include <httplib.h>

#include <mutex>
#include <thread>

#include "spare/accept_all_certificates_signed_with_a_specific_public_key.h"
#include "spare/http_tool.h"
#include "spare/message.h"
#include "spare/tq_socket.h"
#include "tests/player/link_test.h"
#include "tests/support/scripted_server.h"
#include "ui/platform/ad_manager.h"

using testing::ElementsAre;

namespace {

// A web server on a free port of this machine.
class WebServer : public httplib::Server {
 public:
  WebServer() : port(bind_to_any_port("127.0.0.1")), thread_([this] { listen_after_bind(); }) {
    set_keep_alive_max_count(1);
    while (!is_running()) std::this_thread::yield();
  }
  ~WebServer() override {
    stop();
    thread_.join();
  }
  const int port;

 private:
  std::thread thread_;
};

constexpr const char* kCertificate =
    "3082017430820119a003020102021455286d1ccd4302b5487104605fdc6a43d6383dd0300a06082a8648ce3d040302300f31"
    "0d300b06035504030c0474657374301e170d3236313232323139333930365a170d3336313231393139333930365a300f310d"
    "300b06035504030c04746573743059301306072a8648ce3d020106082a8648ce3d030107034200046ae648e04231de7e7dd1"
    "52d5ab0ce4fe9ddc37f7c9bdbf5ae3c1309b744655debbe38398f67e1715967d74bcf558a429ed00ec644a8e871a12c2f2b6"
    "8b02fbfda3533051301d0603551d0e041604149ee8d08e2a08820ffaa1531905453a907b6213c2301f0603551d2304183016"
    "80149ee8d08e2a08820ffaa1531905453a907b6213c2300f0603551d130101ff040530030101ff300a06082a8648ce3d0403"
    "020349003046022100d6f124506afe372336ece7071815b367655d889d118f7d44831ec337f9635f19022100c363a9ff1836"
    "ee2dcfb1bb4a4c8e3291016cc47263b86cac8f1648eb2e52e4e0";
constexpr const char* kKey =
    "046ae648e04231de7e7dd152d5ab0ce4fe9ddc37f7c9bdbf5ae3c1309b744655debbe38398f67e1715967d74bcf558a429ed"
    "00ec644a8e871a12c2f2b68b02fbfd";

std::vector<uint8_t> Bytes(std::string_view hex) {
  std::vector<uint8_t> bytes;
  for (; hex.size() >= 2; hex.remove_prefix(2))
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(hex.substr(0, 2)), nullptr, 16)));
  return bytes;
}

}  // namespace

TEST_F(LinkTest, LogsInThroughThePlatform) {
  WebServer web;
  std::mutex lock;
  constexpr int kDeep = 1'000'000;
  std::string answer = R"({"result":{"data":)" + std::string(kDeep, '[') + std::string(kDeep, ']') + "}}", device;
  web.Get("/login", [&](const httplib::Request& request, httplib::Response& response) {
    std::lock_guard hold(lock);
    device = request.get_param_value("id_cellphone");
    response.set_content(answer, "text/plain");
  });
  engine::NewObject("AdManager")->Add<AdManager>();
  AdManager::LoginServer = "http://127.0.0.1:" + std::to_string(web.port);
  SocketManager::UsePlatformLogin("platform");
  server.On("7001", {LoginLine()});
  ChangeScene("Loading");
  engine::NewObject("Canvas");
  link->Init();

  const std::string address = std::exchange(AdManager::LoginServer, "http://127.0.0.1:1");  // nobody is there
  AdManager::Login(0);
  EXPECT_TRUE(AwaitMessage("Msg_Tips(再试一次？)"));
  EXPECT_TRUE(BoxShown() && !Busy());
  AdManager::LoginServer = address;
  AdManager::Login(0);
  EXPECT_TRUE(AwaitMessage("Msg_Tips(再试一次？)"));
  {
    std::lock_guard hold(lock);
    answer = "0";
  }
  AdManager::Login(0);
  EXPECT_TRUE(AwaitMessage("Msg_Tips(再试一次？)"));
  {
    std::lock_guard hold(lock);
    answer = R"({"result":{"data":{"url":"127.0.0.1:)" + std::to_string(server.port()) + R"(","token":"secret-5"}}})";
  }
  Press("Button_ok");
  ASSERT_TRUE(AwaitMessage("Msg_Login(True)"));
  EXPECT_EQ(server.WaitFor("7001"), (Fields{"7001", "secret-5"}));
  EXPECT_EQ(device.size(), 32u);
  EXPECT_EQ(device, engine::Settings::Text("GUID"));
  ChangeScene("Level2");
  engine::NewObject("Canvas");
  lock.lock();  // the platform takes its time
  server.Close();
  ASSERT_TRUE(Await([this] { return !link->Connected(); }));
  for (int request = 0; request < 2; ++request) link->SendMsg({"7025", "201", "1"});
  EXPECT_FALSE(BoxShown());
  lock.unlock();
  EXPECT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_THAT(TakeLog(),
              testing::Each(testing::Not(testing::AnyOf(testing::HasSubstr("secret-5"), testing::HasSubstr(device)))));
}

TEST_F(LinkTest, HttpToolSendsItsKey) {
  WebServer web;
  web.Get("/Server/list", [](const httplib::Request& request, httplib::Response& response) {
    response.set_content(request.get_header_value("sKey"), "text/plain");
  });
  web.Post("/Server/messagecode", [](const httplib::Request& request, httplib::Response& response) {
    response.set_content(request.body, "text/plain");
  });
  HttpTool& tool = HttpTool::Instance();
  tool.baseUrl = "http://127.0.0.1:" + std::to_string(web.port) + "/Server/";
  tool.requestHeader["sKey"] = "key";
  std::vector<std::string> answers;
  const auto keep = [&answers](const std::optional<std::string>& text) { answers.push_back(text.value_or("nothing")); };
  const auto answer = [&](Task task) {
    answers.clear();
    tool.StartTask(std::move(task));
    return Await([&] { return !answers.empty(); }) ? answers.front() : "";
  };
  EXPECT_EQ(answer(tool.Get("list", keep)), "key");
  EXPECT_EQ(answer(tool.Get("missing", keep)), "nothing");
  EXPECT_EQ(answer(tool.Post(0, "{}", keep)), "{}");
  EXPECT_EQ(tool.PostWebRequest(tool.baseUrl + "messagecode", "a=1"), "a=1");
  EXPECT_EQ(tool.PostWebRequest(tool.baseUrl + "missing", "a=1"), "");
}

TEST_F(LinkTest, RawSocketSendsTextsAndRecords) {
  TqSocket socket;
  socket.SendMessage("lost");
  ASSERT_TRUE(socket.Connect("127.0.0.1", server.port()));
  socket.SendMessage("7025\rx\r\n");
  EXPECT_EQ(server.WaitFor("7025"), (Fields{"7025", "x"}));
  server.SendRaw("hello");
  std::string heard;
  ASSERT_TRUE(Await([&] {
    for (const auto& package : socket.TakePackages()) heard += package.msg;
    return heard == "hello";
  }));
  struct Record {
    int a;
    float b;
  };
  const Record copy = TqSocket::BytesToStruct<Record>(TqSocket::StructToBytes(Record{7, 2.5f}));
  EXPECT_EQ(copy.a + copy.b, 9.5f);
}

TEST(PinnedKey, AcceptsItsOwnCertificateOnly) {
  AcceptAllCertificatesSignedWithASpecificPublicKey pinned;
  const std::vector<uint8_t> certificate = Bytes(kCertificate);
  EXPECT_FALSE(pinned.ValidateCertificate(certificate));
  pinned.PUB_KEY = kKey;
  EXPECT_TRUE(pinned.ValidateCertificate(certificate));
  for (size_t length = 0; length < certificate.size(); ++length)
    EXPECT_FALSE(pinned.ValidateCertificate({certificate.begin(), certificate.begin() + length}));
}

TEST(Message, WritesTheServersForm) {
  TestStub::Common::Message message(0xa003);
  message.Write(1);
  message.Write(true);
  message.Write("x");
  message.Write(2.5f);
  EXPECT_EQ(message.GetString(), "a003\r1\r1\rx\r2.5\r\r\n");
  EXPECT_EQ(message.GetByte().size(), message.GetString().size());
}

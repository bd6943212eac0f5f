/*
 * Logs in by asking a web server where the game server is. Login shows the loading window and
 * starts RequestLogin, which waits for the reply and passes its text to LoginCallback. That one
 * hides the window again and either hands address and token to the socket or shows an error and
 * disconnects.
 */
#include <fmt/format.h>

#include "engine/assets/settings.h"
#include "engine/assets/web.h"
#include "engine/json.h"
#include "engine/random.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/loading_hub_window.h"
#include "frame/tables/localization_manager.h"
#include "net/json_text.h"
#include "player/socket_manager.h"
#include "ui/platform/ad_manager.h"

using engine::Json;
using engine::Settings;

void AdManager::Login(int acountType) {
  if (!instacne) return;
  LoadingHubWindow::Instance().Show();
  instacne->login_type_ = acountType == 1 ? "1" : "0";
  instacne->StartTask(instacne->RequestLogin(instacne->DeviceId()));
}

std::string AdManager::DeviceId() {
  std::string id = Settings::Text("GUID");
  if (!id.empty()) return id;
  // Four numbers of eight hex digits each make 32 characters. They are stored, so later logins on
  // this device send the same id.
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", std::random_device()());
  Settings::SetText("GUID", id);
  return id;
}

Task AdManager::RequestLogin(std::string deviceId) {
  if (std::exchange(logging_in_, true)) co_return;
  const std::string address = LoginServer + "/login";
  const auto request =
      engine::WebRequest::Get(fmt::format("{}?atype=5&id_cellphone={}&g=5", address, deviceId), {}, 10);
  co_await request;
  // Cleared before the reply is looked at, so that after a failure the player can try again.
  logging_in_ = false;
  if (request->Failed()) LogError("{}:{}", request->Error(), address);
  // A failed request is passed on as empty text and so takes the same path as a refusal.
  LoginCallback(request->Failed() ? "" : request->Body());
}

void AdManager::LoginCallback(const std::string& responseData) {
  LoadingHubWindow::Instance().Hide();
  const Ref<SocketManager> link = SocketManager::instance;
  const Json reply = JsonText::Parse(responseData);
  const Json::json_pointer place("/result/data");
  const Json data = reply.is_object() && reply.contains(place) ? reply[place] : Json();
  // A missing field falls back to a null value, which is no string either, so both cases are
  // refused here and the conversions below can't throw.
  if (!data.is_object() || !data.value("url", Json()).is_string() || !data.value("token", Json()).is_string()) {
    LogInfo("logincallback: refused");
    Fire("Msg_Tips", {UIText("loginErrorText")});
    return link->Disconnect();
  }
  LogInfo("logincallback: accepted");
  link->SetIp(data["url"].get<std::string>());
  link->SdkToken = data["token"].get<std::string>();
  // Address and token must be in place before this message is queued.
  link->AddMessage("sdklogin");
  if (login_type_ == "0") Settings::SetInt("LoginSdk", 1);
}

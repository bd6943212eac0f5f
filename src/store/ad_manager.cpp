#include "store/ad_manager.h"

#include <fmt/format.h>

#include "engine/assets/settings.h"
#include "engine/assets/web.h"
#include "engine/json.h"
#include "engine/random.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/loading_hub_window.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/localization_manager.h"
#include "net/socket_manager.h"
#include "player/global_data_manater.h"

ENGINE_COMPONENT(AdManager);

using engine::Json;
using engine::Settings;

Ref<AdManager> AdManager::instacne;

constexpr float kFilmSeconds = 1;

void AdManager::Fields(engine::Fields& f) {
  f("LogEnable", LogEnable);
  f("TrackEventWithValue", TrackEventWithValue);
  f("LoginServer", LoginServer);
}

void AdManager::OnCreate() {
  instacne = this;
  engine::KeepAcrossScenes(object());
  if (!LogEnable) engine::SetLogLevel(engine::LogLevel::None);
}

void AdManager::CallHost(const std::string& method, const std::string& text) {
  if (instacne) LogInfo("host {} {}", method, text);
}

void AdManager::TrackEvent(const std::string& name, const std::string& data) {
  CallHost("TrackEvent", data.empty() ? name : name + " " + data);
}

void AdManager::TrackEvent(const std::string& name, const std::map<std::string, std::string>& properties) {
  CallHost("TrackEvent", properties.empty() ? name : name + " " + Json(properties).dump());
}

void AdManager::TrackGemBuy(const std::string& item, const std::string& eventName) {
  if (instacne && instacne->TrackEventWithValue)
    TrackEvent("gemBuy", Json{{"gemUnit", item}}.dump());
  else
    TrackEvent(eventName, "");
}

void AdManager::TrackSecondDayEvent() { CallHost("TrackSecondDayEvent"); }
void AdManager::BuyButtonClick(const std::string& productId) { CallHost("BuyButton", productId); }
void AdManager::LikeButtonClick() { CallHost("Appraise"); }

// The platform's film is not to be had on a desktop: it ends after a moment.
bool AdManager::AdButtonClick(AdEventId reason) {
  if (!instacne || std::exchange(instacne->clickingAd, true)) return false;
  const std::string name(CSExtensions::EnumToString(reason));
  CallHost("ShowVideo", name);
  ++GlobalDataManater::Instance().ShowAdTimes;
  Settings::SetInt("ShowAdTimes", GlobalDataManater::Instance().ShowAdTimes);
  instacne->Later(kFilmSeconds, [reason] {
    instacne->clickingAd = false;
    MsgDispatcher::GetInstance().Fire("Msg_AdDoneCallback", {reason, 0});
  });
  return true;
}

void AdManager::BuyConfig() {
  if (!instacne) return;
  instacne->m_purchaseId.clear();
  if (!std::exchange(instacne->m_purchaseToken, "").empty()) CallHost("ConfigPurchase");
}

void AdManager::ShareRewardDone() {
  if (instacne) instacne->needShareReward = false;
}

void AdManager::Login(int acountType) {
  if (!instacne) return;
  LoadingHubWindow::Instance().Show();
  instacne->LoginType = acountType == 1 ? "1" : "0";
  instacne->StartTask(instacne->RequestLogin(instacne->DeviceId()));
}

std::string AdManager::DeviceId() {
  std::string id = Settings::Text("GUID");
  if (!id.empty()) return id;
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", std::random_device()());
  Settings::SetText("GUID", id);
  return id;
}

Task AdManager::RequestLogin(std::string deviceId) {
  const std::string address = LoginServer + "/login";
  const auto request =
      engine::WebRequest::Get(fmt::format("{}?atype=5&id_cellphone={}&g=5", address, deviceId), {}, 10);
  co_await request;
  if (request->Failed())
    LogError("{}:{}", request->Error(), address);
  else
    LoginCallback(request->Body());
}

void AdManager::LoginCallback(const std::string& responseData) {
  LoadingHubWindow::Instance().Hide();
  const Ref<SocketManager> link = SocketManager::instance;
  const Json reply = Json::parse(responseData, nullptr, false);
  const Json::json_pointer place("/result/data");
  const Json data = reply.is_object() && reply.contains(place) ? reply[place] : Json();
  if (!data.is_object() || !data.contains("url") || !data.contains("token")) {
    LogInfo("logincallback: refused");
    Fire("Msg_Tips", {UIText("loginErrorText")});
    if (responseData.empty() || responseData == "0") link->Disconnect();
    return;
  }
  LogInfo("logincallback: accepted");
  link->SetIp(data["url"].get<std::string>());
  link->SdkToken = data["token"].get<std::string>();
  link->AddMessage("sdklogin");
  if (LoginType == "0") Settings::SetInt("LoginSdk", 1);
}

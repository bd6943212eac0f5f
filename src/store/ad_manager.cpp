/*
 * Joins the pages to films, purchases and the login server. AdButtonClick notes the reason, ShowAd
 * starts the film and AdButtonCallBack handles its end; the three share _curRewardId. The login
 * runs apart from this: it fetches an address and a token over HTTP and hands them to the
 * SocketManager. Static methods that need the object reach it through instacne, which OnCreate
 * sets.
 */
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
#include "net/socket_message.h"
#include "player/global_data_manater.h"
#include "store/film.h"

ENGINE_COMPONENT(AdManager);

using engine::Json;
using engine::Settings;

Ref<AdManager> AdManager::instacne;

namespace {

constexpr float kGuardSeconds = 1;  // in which a second tap on a film's button does nothing

// The value of the enum is the index, so the order must match AdEventId, and a new reason needs
// its text at the same place.
constexpr const char* kReasons[] = {  // by AdEventId, as the reports name them
    "赞助商",   "vip",  "大巴车",   "快速离场", "补差价", "黄金储备", "离线",
    "修建加速", "卡牌", "双倍任务", "促销活动", "轮盘",   "喇叭王"};

std::map<std::string, std::string> Reason(AdEventId reason) {
  return {{"view_reason", kReasons[static_cast<int>(reason)]}};
}

}  // namespace

void AdManager::Fields(engine::Fields& f) {
  f("LogEnable", LogEnable);
  f("EnableAltMediation", EnableAltMediation);
  f("TrackEventWithValue", TrackEventWithValue);
  f("LoginServer", LoginServer);
}

void AdManager::OnCreate() {
  instacne = this;
  engine::KeepAcrossScenes(object());
  if (!LogEnable) engine::SetLogLevel(engine::LogLevel::None);
  On("Msg_PlatformLogin", [](const Values& args) { Login(args.at(0).As<int>()); });
  On("Msg_ServerReturn", [this](const Values& args) {
    const std::string request = args.at(0).ToText();
    if (request == "700c") BuyConfig();
    if (request == SocketMessage::Net_share) ShareRewardDone();
  });
}

void AdManager::CallHost(const std::string& method, const std::string& text) {
  if (instacne) LogInfo("host {} {}", method, text);
}

void AdManager::TrackGemBuy(const std::string& item, const std::string& eventName) {
  // With the switch on, eventName is ignored and item is sent; otherwise, or without an object, it
  // is the other way round.
  if (instacne && instacne->TrackEventWithValue)
    ::TrackEvent("gemBuy", Json{{"gemUnit", item}}.dump());
  else
    ::TrackEvent(eventName);
}

void AdManager::BuyButtonClick(const std::string& productId) { CallHost("BuyButton", productId); }

// The leading :: picks the global function, which the static member of the same name would hide
// here.
void AdManager::AdButtonShowTrack(AdEventId reason) { ::TrackEvent("show_button", Reason(reason)); }

bool AdManager::AdButtonClick(AdEventId reason) {
  // The exchange raises the guard and tests its old value in one step; a tap that finds it raised
  // leaves the counters and the reason as they are.
  if (!instacne || std::exchange(instacne->clickingAd, true)) return false;
  instacne->Later(kGuardSeconds, [] { instacne->clickingAd = false; });
  // Set before ShowAd, because the reports and the closing message read the reason from here.
  instacne->_curRewardId = reason;
  ::TrackEvent("click_button", Reason(reason));
  // Counts accepted taps, not films: it rises before ShowAd finds out whether there is one to
  // show.
  ++GlobalDataManater::Instance().ShowAdTimes;
  Settings::SetInt("ShowAdTimes", GlobalDataManater::Instance().ShowAdTimes);
  ShowAd();
  return true;
}

void AdManager::ShowAd() {
  if (!instacne || instacne->EnableAltMediation) return;
  // A film that was broken off arrives as "1", which AdButtonCallBack drops, so the pages hear
  // nothing of it.
  const bool shown = ShowFilm([](bool watched) { AdButtonCallBack(watched ? "0" : "1"); });
  if (!shown) return Fire("Msg_Tips", {UIText("ADNotReady")});
  ::TrackEvent("ad_start", Reason(instacne->_curRewardId));
}

// AdGiftBagWindow calls this with "0" too, after its pack was bought; the reward then goes to the
// reason of the last accepted tap.
void AdManager::AdButtonCallBack(const std::string& state) {
  if (!instacne || state != "0") return;
  constexpr const char* kFinished = "ADFinishCount";
  Settings::SetInt(kFinished, Settings::Int(kFinished) + 1);
  ::TrackEvent("ad_end", Reason(instacne->_curRewardId));
  Fire("Msg_AdDoneCallback", {instacne->_curRewardId, 0});
}

void AdManager::BuyConfig() {
  m_purchaseId.clear();
  if (!std::exchange(m_purchaseToken, "").empty()) CallHost("ConfigPurchase");
}

void AdManager::ShareRewardDone() { needShareReward = false; }

void AdManager::Login(int acountType) {
  if (!instacne) return;
  LoadingHubWindow::Instance().Show();
  instacne->LoginType = acountType == 1 ? "1" : "0";
  instacne->StartTask(instacne->RequestLogin(instacne->DeviceId()));
}

std::string AdManager::DeviceId() {
  std::string id = Settings::Text("GUID");
  if (!id.empty()) return id;
  // Four numbers of eight hex digits, padded with zeros (255 becomes 000000ff), make an id of 32
  // characters. It is stored, so later logins send the same one.
  for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", std::random_device()());
  Settings::SetText("GUID", id);
  return id;
}

// Takes the id by value: the coroutine goes on after Login has returned, when a reference to its
// temporary would be dead.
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
  // Text that is not JSON gives a discarded value instead of an exception. It fails is_object and
  // ends as a refused login, like a reply without the data.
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
  // Address and token are in place before the login message is added.
  link->SetIp(data["url"].get<std::string>());
  link->SdkToken = data["token"].get<std::string>();
  link->AddMessage("sdklogin");
  if (LoginType == "0") Settings::SetInt("LoginSdk", 1);
}

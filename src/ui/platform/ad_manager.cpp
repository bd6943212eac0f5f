/*
 * Takes a film from the tap on its button to its reward, and sets up the one component behind the
 * static operations. AdButtonClick notes the reason and counts the click, ShowAd starts the film,
 * and AdButtonCallBack reports its end and fires the message that pages wait for. The reason is
 * kept in the component between these steps, so a click has to come first.
 */
#include "ui/platform/ad_manager.h"

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/tables/localization_manager.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/page.h"
#include "ui/platform/film.h"

ENGINE_COMPONENT(AdManager);

using engine::Json;
using engine::Settings;

Ref<AdManager> AdManager::instacne;

namespace {

constexpr float kGuardSeconds = 1;  // in which a second tap on a film's button does nothing

constexpr int kOfferAfter = 5;  // films of a day

// Looked up by the enumerator's number, so the order must follow AdEventId, and a new reason needs
// its entry at the same place. Reward_bus, the third reason, finds the third text.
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
  f("packageName", packageName);
}

void AdManager::OnCreate() {
  instacne = this;
  engine::KeepAcrossScenes(object());
  if (!LogEnable) engine::SetLogLevel(engine::LogLevel::None);
  On("Msg_PlatformLogin", [](const Values& args) { Login(args.at(0).As<int>()); });
  On("Msg_GetActivityShopData",
     [](const Values&) { AnswerCame(SocketMessage::Net_command); });  // a payment was granted
  On("Msg_LoadingMapFinish", [this](const Values&) {
    // Later maps find event_ already set, so the login is reported once for as long as this
    // component lives.
    if (!std::exchange(event_, true)) ::TrackEvent("login");
  });
}

void AdManager::TrackGemBuy(const std::string& item, const std::string& eventName) {
  if (instacne && instacne->TrackEventWithValue)
    ::TrackEvent("gemBuy", Json{{"gemUnit", item}}.dump());
  else
    ::TrackEvent(eventName);
}

void AdManager::AdButtonShowTrack(AdEventId reason) { ::TrackEvent("show_button", Reason(reason)); }

bool AdManager::AdButtonClick(AdEventId reason) {
  // Sets the guard and tests it in one step. A tap that finds it set changes nothing else: neither
  // the reason nor the day's count.
  if (!instacne || std::exchange(instacne->clicking_ad_, true)) return false;
  instacne->Later(kGuardSeconds, [] { instacne->clicking_ad_ = false; });
  instacne->cur_reward_id_ = reason;
  ::TrackEvent("click_button", Reason(reason));
  ++Player().Today->ShowAdTimes;
  Settings::SetInt("ShowAdTimes", Player().Today->ShowAdTimes);
  // Compares for equality, so the offer comes at the fifth click of a day and not at the fourth or
  // sixth. Clicks are counted, whether or not the film is watched to its end.
  const bool offers = !GameConfigs::ADVersion && Player().Today->ShowAdTimes == kOfferAfter;
  // The film also runs when the offer was due but its page could not open.
  if (!offers || !Page::Open("AdGiftBagWindow")) ShowAd();
  return true;
}

void AdManager::ShowAd() {
  if (!instacne || instacne->EnableAltMediation) return;
  const bool shown = ShowFilm([](bool watched) { AdButtonCallBack(watched ? "0" : "1"); });
  if (!shown) return Fire("Msg_Tips", {UIText("ADNotReady")});
  ::TrackEvent("ad_start", Reason(instacne->cur_reward_id_));
}

void AdManager::AdButtonCallBack(const std::string& state) {
  // A film that was broken off ends here without a message, so whoever waits for the reward hears
  // nothing.
  if (!instacne || state != "0") return;
  constexpr const char* kFinished = "ADFinishCount";
  Settings::SetInt(kFinished, Settings::Int(kFinished) + 1);
  ::TrackEvent("ad_end", Reason(instacne->cur_reward_id_));
  Fire("Msg_AdDoneCallback", {instacne->cur_reward_id_, 0});
}

#pragma once

#include <map>
#include <string>

#include "engine/names.h"
#include "store/ad_event_id.h"

// The bridge to the platform that hosts the game: login, purchases, tracking, rating. It survives scene loads. What the
// host does not offer, as on a desktop, ends in a log line; the static operations do nothing while there is no bridge.
class AdManager : public Component {
 public:
  static Ref<AdManager> instacne;

  bool LogEnable = true;             // false switches the engine's log off
  bool TrackEventWithValue = false;  // purchase events go out as "gemBuy" with a value
  std::string LoginServer = "http://127.0.0.1:8080";

  // Asks the login server for the game server's address and a token. 1 = guest, anything else = account.
  static void Login(int acountType);
  static void TrackEvent(const std::string& name, const std::string& data);
  static void TrackEvent(const std::string& name, const std::map<std::string, std::string>& properties);
  static void TrackGemBuy(const std::string& item, const std::string& eventName);  // in the form of TrackEventWithValue
  static void TrackSecondDayEvent();
  static void BuyButtonClick(const std::string& productId);  // opens the platform's till
  static void BuyConfig();                                   // the server has checked the purchase
  static void ShareRewardDone();                             // the server has answered the claim
  static void LikeButtonClick();                             // asks for a rating
  // Starts a film, whose end comes as "Msg_AdDoneCallback" [reason, 0]. False when one was started within the last
  // second. See WatchAd.
  static bool AdButtonClick(AdEventId reason);

  void OnCreate() override;
  void Fields(engine::Fields& f) override;

 private:
  static void CallHost(const std::string& method, const std::string& text = "");
  std::string DeviceId();
  Task RequestLogin(std::string deviceId);
  void LoginCallback(const std::string& responseData);

  std::string LoginType;
  std::string m_purchaseId, m_purchaseToken;
  bool needShareReward = false;
  bool clickingAd = false;  // one was started just now
};

#pragma once

#include <map>
#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/reports.h"
#include "store/ad_event_id.h"

// The bridge to the platform that hosts the game: login, purchases, tracking, rating. It survives scene loads. What the
// host does not offer, as on a desktop, ends in a log line; the static operations do nothing while there is no bridge.
class AdManager : public Component, public MsgListener {
 public:
  static Ref<AdManager> instacne;

  bool LogEnable = true;             // false switches the engine's log off
  bool EnableAltMediation = true;    // no films are shown, and nothing is given for them
  bool TrackEventWithValue = false;  // purchase events go out as "gemBuy" with a value
  std::string LoginServer = "http://127.0.0.1:8080";

  // Asks the login server for the game server's address and a token. 1 = guest, anything else = account.
  static void Login(int acountType);
  static void TrackEvent(const std::string& name, const std::string& data) { ::TrackEvent(name, data); }
  static void TrackGemBuy(const std::string& item, const std::string& eventName);  // in the form of TrackEventWithValue
  static void BuyButtonClick(const std::string& productId);                        // opens the platform's till
  static void AdButtonShowTrack(AdEventId reason);                                 // a page shows a button for a film
  // Shows a film; when it was watched to its end, "Msg_AdDoneCallback" [reason, 0] follows. False when one was asked
  // for within the last second. Pages use FilmButton.
  static bool AdButtonClick(AdEventId reason);
  static void ShowAd();                                    // the film of the last click
  static void AdButtonCallBack(const std::string& state);  // its end: "0" when it earned its reward

  void OnCreate() override;
  void Fields(engine::Fields& f) override;

 private:
  static void CallHost(const std::string& method, const std::string& text = "");
  std::string DeviceId();
  Task RequestLogin(std::string deviceId);
  void LoginCallback(const std::string& responseData);
  void BuyConfig();        // the server has checked the purchase
  void ShareRewardDone();  // the server has answered the claim

  std::string LoginType;
  std::string m_purchaseId, m_purchaseToken;
  bool needShareReward = false;
  AdEventId _curRewardId{};  // what the last film was asked for
  bool clickingAd = false;   // one was asked for just now
};

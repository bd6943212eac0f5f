#pragma once

#include <functional>
#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/reports.h"
#include "ui/platform/ad_event_id.h"

// All that the game wants of the platform that it runs on: films, payments, sharing, links, reports and the login by a
// web address. A desktop has neither films nor a till: both are played, and say so. It survives scene loads; the static
// operations do nothing while there is none.
class AdManager : public Component, public MsgListener {
 public:
  static Ref<AdManager> instacne;

  // Set by the scene.
  bool LogEnable = true;               // false switches the engine's log off
  bool EnableAltMediation = true;      // no films are shown, and nothing is given for them
  bool TrackEventWithValue = false;    // purchase events go out as "gemBuy" with a value
  std::string packageName = "resort";  // goes along with purchases

  inline static std::string LoginServer = "http://127.0.0.1:8080";  // set by the program at its start

  // What the computer can do; set by the program that opens a window.
  inline static std::function<void(const std::string& text)> Copy;       // into the clipboard
  inline static std::function<void(const std::string& address)> Browse;  // in the browser

  // Films. Pages use FilmButton.
  static void AdButtonShowTrack(AdEventId reason);  // a page shows a button for one
  // When it was watched to its end, "Msg_AdDoneCallback" [reason, 0] follows. False when one was asked for within the
  // last second.
  static bool AdButtonClick(AdEventId reason);
  static void ShowAd();                                    // the film of the last click
  static void AdButtonCallBack(const std::string& state);  // its end: "0" when it earned its reward

  // Payments, by the product's id in table "RechargeGoogle". What was bought comes from the server.
  static void BuyButtonClick(const std::string& productId);   // opens the till
  static void BuyButtonCallack(const std::string& purchase);  // the till was paid

  static void Share();                                   // an invitation; the first one of a day is rewarded
  static void ShareCallback(const std::string& result);  // "1", or why it wasn't shared
  static void OpenUserterm();
  static void OpenPrivatePage();

  static void TrackEvent(const std::string& name, const std::string& data) { ::TrackEvent(name, data); }
  static void TrackGemBuy(const std::string& item, const std::string& eventName);  // in the form of TrackEventWithValue

  // Asks the login server for the game server's address and a token. 1 = guest, anything else = account.
  static void Login(int acountType);

  void OnCreate() override;
  void Fields(engine::Fields& f) override;

 private:
  std::string DeviceId();
  Task RequestLogin(std::string deviceId);
  void LoginCallback(const std::string& responseData);

  std::string login_type_;
  AdEventId cur_reward_id_{};  // what the last film was asked for
  bool clicking_ad_ = false;   // one was asked for just now
  bool logging_in_ = false;    // the login server was asked
  bool event_ = false;         // the first map was reported
};

/*
 * Handles payments, sharing and the links to legal texts. BuyButtonClick opens the till.
 * BuyButtonCallack takes the platform's report of a payment, turns it into a request to the
 * server, and celebrates only when the server has granted it. Share copies an invitation and goes
 * on to ShareCallback, which thanks the player and asks the server for the day's reward. Pages and
 * requests do the actual work, so little state is kept here.
 */
#include "engine/assets/settings.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "player/card_collection.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/platform/ad_manager.h"
#include "ui/platform/pack.h"

using engine::Settings;

namespace {

struct Report {
  std::string product;
  std::vector<std::string> request;  // by which the server learns of it; empty when the data make no sense
};

// What the platform says of a payment: the product's id, or on a phone "product#token" or four fields.
Report ReadReport(const std::string& data, const std::string& package) {
  const bool phone = SocketManager::instance->CurServerType == SocketManager::ServerType::Google;
  // A report without '#' is just a product id and is looked up in the packs. For row 7 the
  // request's text becomes "Recharge||7".
  if (!phone || data.find('#') == std::string::npos) {
    const Pack pack = Pack::OfProduct(data);
    if (!pack.row()) return {data, {}};
    return {data, {SocketMessage::Net_command, "Recharge||" + pack.row().Id()}};
  }
  const std::vector<std::string> fields = ToStrArray2(data, '#');
  // "packA#abc" gives the product packA and the token abc, sent along with the package name.
  if (fields.size() == 2) return {fields[0], {SocketMessage::Net_purchase, package, fields[0], fields[1]}};
  // With four fields the product is the third one, and all four go to the server in the order in
  // which they came.
  if (fields.size() == 4)
    return {fields[2], {SocketMessage::Net_purchaseOfFour, fields[0], fields[1], fields[2], fields[3]}};
  // Any other number of fields leaves the request empty, by which the caller knows that the report
  // can't be read.
  return {};
}

void Celebrate(const std::string& product) {
  Fire("Msg_Tips", {UIText("PaymentPlayed")});
  // The diamonds fly when either of the two columns holds an amount.
  if (const Pack pack = Pack::OfProduct(product); pack.row().Int("num") + pack.row().Int("zuan") > 0)
    FlyReward(Money::Diamonds);
  // The setting is written right after, so the rating is asked for at the first granted payment
  // and not again.
  if (!Settings::Has("LikeBuyDone")) AskForRating();
  Settings::SetInt("LikeBuyDone", 1);
  if (product == "kv_jl_12") TrackEvent("Offline_Finish");
  if (product == "kv_jl_2") TrackEvent("Removeads_Finish");
  if (product == "kv_jl_3") TrackEvent("Halfare_Finish");
}

void OpenAddress(const std::string& key) {
  const std::string address = UIText(key);
  // The address comes from the text table, so an entry that isn't a web address is shown but not
  // handed to the browser.
  if (AdManager::Browse && (address.starts_with("https://") || address.starts_with("http://")))
    AdManager::Browse(address);
  Fire("Msg_Tips", {address});  // there may be no browser
}

}  // namespace

void AdManager::BuyButtonClick(const std::string& productId) {
  const Pack pack = Pack::OfProduct(productId);
  // A product without a price counts as unknown, and the till stays shut.
  if (!pack.Price().empty()) {
    Page::Open("Till", {pack.row().Int("id")});
    return;
  }
  LogError("the store has no pack '{}'", productId);
  Fire("Msg_Tips", {UIText("NO_SUCH_PACK")});
}

void AdManager::BuyButtonCallack(const std::string& data) {
  if (!instacne) return;
  const auto [product, request] = ReadReport(data, instacne->packageName);
  if (request.empty()) return LogError("IAP error: a payment can't be read");  // it may hold a token
  // Noted before the request goes out, so it is already there when the answer arrives.
  if (const Row pack = Pack::OfProduct(product).row(); pack.Int("box") > 0) Player().Cards->boxid = pack.Text("box");
  // The product is captured by value, as the answer comes after this function has returned.
  Send(request, instacne, [product](bool granted) {
    if (granted) Celebrate(product);
  });
}

void AdManager::Share() {
  if (!Copy) return ShareCallback(UIText("ShareNotHere"));
  Copy(UIText("Invitation"));
  ShareCallback("1");
}

void AdManager::ShareCallback(const std::string& result) {
  const bool shared = result == "1";
  // Anything but "1" is itself the text to show, so callers must pass a readable reason.
  Fire("Msg_Tips", {shared ? UIText("InvitationCopied") : result});
  if (!shared) return;
  Settings::SetInt("SHOWAPPRAISE_KEY", 1);
  // The day's count alone would not do: until the first answer is in, a second share would send
  // another request.
  if (Player().Today->ShareTimes != 0 || Awaiting(SocketMessage::Net_share)) return;
  Send({SocketMessage::Net_share, " "});
}

void AdManager::OpenUserterm() { OpenAddress("UserTermURL"); }
void AdManager::OpenPrivatePage() { OpenAddress("PrivateURL"); }

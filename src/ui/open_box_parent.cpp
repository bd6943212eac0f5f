#include <algorithm>
#include <array>

#include "engine/json.h"
#include "engine/motion/tween.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "rules/protocol.h"
#include "ui/page.h"
#include "ui/page_calls.h"
#include "ui/page_frame.h"
#include "ui/play_effect.h"

namespace {

using engine::Tween;

constexpr float kBoxSeconds = 3;       // the box shakes and swells
constexpr float kBetweenCards = 0.5f;  // all times are real ones: the game may stand still
constexpr int kColumns = 3, kMost = 9;
constexpr std::array<float, kColumns> kX = {-310, 0, 310};
constexpr std::array<float, 3> kY = {386, 0, -386};

// Row by row; a short last row stands in the middle.
Vec3 Place(int card, int cards) {
  const int row = card / kColumns, in_row = std::min(kColumns, cards - row * kColumns);
  const float shift = in_row == kColumns ? 0 : (kColumns - in_row) * 155.0f;
  return {kX[card % kColumns] + shift, kY[row], 0};
}

const PageCall kCall("Msg_UpdateCard", "OpenBoxParent");

}  // namespace

// Shows what was in a card box, card by card. Given: the request that it answers, and the cards as {"item": number}.
class OpenBoxParent final : public Page {
 public:
  void OnCreate() override {
    Page::OnCreate();
    kind_ = Player().Cards->boxid;
  }
  void OnStart() override { StartTask(Reveal(Given<std::string>(0), Given<std::string>(1))); }

 private:
  Task Reveal(std::string request, std::string cards) {
    while (PageFrame::Find("OpenBoxParent")->object() != object()) {  // another one comes first
      object()->SetSiblingIndex(0);
      co_await NextFrame();
    }
    object()->SetSiblingIndex(object()->Parent()->ChildCount());
    Shake();
    co_await RealSeconds(kBoxSeconds);
    Show("Box", false);
    PlayEffect("UI_lihe", Named("Light"), 3);
    const engine::Json items = JsonText::Parse(cards);
    const int count = std::min(kMost, static_cast<int>(items.size()));
    int card = 0;
    for (const auto& [item, number] : items.items()) {
      if (card == kMost) break;
      Deal(item, JsonText::Int(number), Place(card++, count));
      co_await RealSeconds(kBetweenCards);
    }
    Show("Light", false);
    co_await RealSeconds(1 + 0.1f * static_cast<float>(count));
    AudioMannager::Instance().PlaySound("card_get");
    if (request != SocketMessage::Net_activityGetTaskAward) Page::Close("Shop");
    FlyToTheAlbum();
    Close();
  }

  void Shake() const {
    for (const char* part : {"Box", "Light"})
      for (const std::string box : {"1", "2", "3"}) Show(part + ("/" + box), box == (kind_.empty() ? "1" : kind_));
    Named("Box")->SetLocalEuler({0, 0, -3});
    Tween::Rotate(Named("Box"), {0, 0, 3}, 0.06f).Loops(-1, engine::Loop::YoYo).Unscaled();
    Tween::Scale(Named("Box"), 1.3f, kBoxSeconds).Ease(engine::Ease::InQuad).Unscaled();
    AudioMannager::Instance().PlaySound("cardbox_open");
  }

  static void FlyToTheAlbum() {
    const Ref<Object> album = Find("CardButton");
    if (!album) return;  // some pages hide it
    if (const Ref<Object> cards = PlayEffect("EFF_kapai_tuowei", nullptr, 1))
      Tween::Move(cards, album->Position(), 1).Unscaled();
  }

  // It flies out of the box and turns over on its way.
  void Deal(const std::string& item, int number, Vec3 place) {
    const Row front("CardFront", Row::With("Card", {{"itemid", item}}).Text("id"));
    const Ref<Object> card = Put("OpenBoxItem", Named("Cards"));
    if (!card) return;
    const Widgets face(card);
    face.Text("Name", front.Text(InLanguage("name_")));
    face.Picture("Icon", front.Text("card_picture"));
    face.Text("num", "×" + std::to_string(number));
    AudioMannager::Instance().PlaySound("card_fly");
    card->SetLocalScale(Vec3(0.1f));
    Tween::MoveLocal(card, place, 0.5f).Unscaled();
    engine::Sequence()
        .Append(Tween::Scale(card, 1, 0.25f).Unscaled())
        .Append(Tween::ScaleX(card, 0, 0.05f).Unscaled().OnDone([card] { Widgets(card).Show("Back", false); }))
        .Append(Tween::ScaleX(card, 1, 0.15f).Unscaled());
  }

  std::string kind_;  // others may come before this one has its turn
};
ENGINE_COMPONENT(OpenBoxParent);

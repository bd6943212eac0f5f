/*
 * Keeps three boards showing the free places for guests, in rooms and for cars. Messages bring new
 * counts; each handler stores what it needs and rewrites its own board, while capacities are read
 * afresh from the current map. The car counts are kept in the shared player data, not in the
 * component.
 */
#include <algorithm>

#include "engine/drawing/text_mesh.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "frame/tables/extension_string.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/day_income.h"

using engine::TextMesh;

namespace {

// Gives null when the map has no such board, which Write() then skips.
Ref<TextMesh> Sign(const char* name) {
  const Ref<Object> board = Find(name);
  return board ? board->Get<TextMesh>() : nullptr;
}

// Overfull places read as a red 0: both 0 and -2 do, while 3 is a green 3.
void Write(const Ref<TextMesh>& sign, int places) {
  if (!sign) return;
  sign->SetText(std::to_string(std::max(0, places)));
  sign->SetColor(places > 0 ? engine::Color{0, 1, 0, 1} : engine::Color{1, 0, 0, 1});
}

}  // namespace

// The boards of the map that say for how many guests there is a place, in the halls, the rooms and the car park.
class PlaceSigns final : public Component, public MsgListener {
 public:
  void OnStart() override {
    guest_sign_ = Sign("CapacityText");
    room_sign_ = Sign("RoomText");
    car_sign_ = Sign("CarNumText");
    On("Msg_UpdateCurrentCapacity", [this](const Values&) { ShowGuests(); });
    On("Msg_UpdateInsideCustomNum", [this](const Values& args) {
      guests_ = ToInt(args.at(0).ToText());
      ShowGuests();
    });
    On("Msg_UpdateTotalRoomNum", [this](const Values&) { ShowRooms(); });
    On("Msg_UpdateUsedRoomNum", [this](const Values& args) {
      used_rooms_ = args.at(0).As<int>();
      ShowRooms();
    });
    On("Msg_UpdateParkNum", [this](const Values& args) {
      GlobalDataManater& player = Player();
      player.ParkNum = args.at(0).As<int>();
      player.CurCarNum = args.at(1).As<int>();
      // With 20 spaces and 5 cars the board shows 15. It is first written when this message
      // arrives.
      Write(car_sign_, player.ParkNum - player.CurCarNum);
    });
    ShowGuests();
    ShowRooms();
  }

 private:
  void ShowGuests() const { Write(guest_sign_, Minus(Player().GetCurMapData()->GuestPlaces(), guests_)); }
  void ShowRooms() const {
    // The board counts places, not rooms: 10 rooms with 4 used give 6 times kSeatsOfARoom.
    Write(room_sign_, Times(Minus(Player().GetCurMapData()->CurrentRoomNum, used_rooms_), kSeatsOfARoom));
  }

  Ref<TextMesh> guest_sign_, room_sign_, car_sign_;
  // Until the first messages arrive, everything counts as free.
  int guests_ = 0, used_rooms_ = 0;
};
ENGINE_COMPONENT(PlaceSigns);

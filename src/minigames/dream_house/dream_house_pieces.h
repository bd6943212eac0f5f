#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/named_enum.h"
#include "engine/names.h"

// What a level of the dream house is made of. It stands in the x-y plane, in cells of 3 metres. Nobody but a finger on
// a pin sets anything going.

enum class HouseWay { Left, Right, Up, Down };
std::span<const std::string_view> NamesOf(HouseWay);
Vec3 ToVec(HouseWay way);

constexpr float kHouseCell = 3;  // metres

// Holds up what stands on it, or bars the way, until it is pulled.
class DreamHouseNeedle final : public Component {
 public:
  HouseWay way = HouseWay::Up;
  int cells = 1;
  bool open = false;

  void Fields(engine::Fields& f) override;
  void Pull();
};

// Where the hero makes up his mind: he goes on, or jumps, once all the pins are pulled.
class DreamHouseTrigger final : public Component {
 public:
  HouseWay way = HouseWay::Right;
  int cells = 1;
  bool jump = false;
  std::vector<Ref<DreamHouseNeedle>> pins;
  bool reached = false;

  void Fields(engine::Fields& f) override;
};

// Stands on a floor or a pin, and falls when that is gone.
class DreamHouseBase : public Component {
 public:
  inline static bool paused = false;  // nobody moves

  bool Standing() const { return standing_; }
  void OnFrame() override;

 protected:
  float speed_ = 0;      // upwards, metres a second
  float fastest_ = -20;  // it falls no faster

 private:
  bool standing_ = true;
};

class DreamHouseItem final : public DreamHouseBase {
 public:
  enum class Kind { Trap, Gift, Exit } kind = Kind::Trap;
  bool spent = false;  // a trap strikes once

  DreamHouseItem() { fastest_ = -5; }
  void Fields(engine::Fields& f) override;
};
std::span<const std::string_view> NamesOf(DreamHouseItem::Kind);

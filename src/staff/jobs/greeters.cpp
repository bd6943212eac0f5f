#include "frame/define.h"
#include "staff/employee_base.h"

namespace {

// Stands at its post and serves or greets who comes, one at a time.
class Greeter : public EmployeeBase {
 public:
  void OnReceiveCustomComing() override {
    if (GetWorking() && !greeting_) Do(Greet());
  }

 protected:
  Greeter(float moves, float rests) : moves_(moves), rests_(rests) {}  // seconds
  void StopWork() override {
    greeting_ = false;
    Hold(kChips, false);
  }

 private:
  static constexpr const char* kChips = "KV1_G_chouma";  // in the hands of those who have some

  Task Greet() {
    greeting_ = true;
    Animate(Define::AnimatKey::getChip);
    Hold(kChips, true);
    co_await Seconds(1);
    Hold(kChips, false);
    co_await Seconds(moves_ - 1);
    Animate(Define::AnimatKey::toStation);
    co_await Seconds(rests_);
    greeting_ = false;
  }

  float moves_, rests_;
  bool greeting_ = false;
};

}  // namespace

// Changes money into chips.
class EChipAcion final : public Greeter {
 public:
  EChipAcion() : Greeter(1.5f, 0) {}
};
ENGINE_COMPONENT(EChipAcion);

class EHotSpringAction final : public Greeter {
 public:
  EHotSpringAction() : Greeter(1.3f, 0.2f) {}
};
ENGINE_COMPONENT(EHotSpringAction);

class ESkiResortAction final : public Greeter {
 public:
  ESkiResortAction() : Greeter(1.7f, 0.2f) {}
};
ENGINE_COMPONENT(ESkiResortAction);

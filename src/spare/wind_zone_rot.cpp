#include "engine/drawing/graphics.h"
#include "engine/names.h"

// Turns a wind zone with the flow of the water, which whoever draws the water tells.
class WindZoneRot final : public Component {
 public:
  void OnLateFrame() override {
    const Vec3 flow(engine::Graphics::GlobalFloat("_WaterLocalUvNX"), 0,
                    engine::Graphics::GlobalFloat("_WaterLocalUvNZ"));
    const engine::Quat along = flow == Vec3(0) ? engine::kNoTurn : engine::LookRotation(flow);
    object()->SetRotation(glm::angleAxis(glm::radians(-40.f), engine::kUp) * along);
  }
};
ENGINE_COMPONENT(WindZoneRot);

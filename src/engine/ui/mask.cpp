#include "engine/ui/mask.h"

namespace engine {

ENGINE_COMPONENT(Mask);
ENGINE_COMPONENT(CutOut);

namespace {
std::vector<CutOut*> live;
}

void Mask::Fields(engine::Fields& f) { f("showGraphic", show_graphic_); }

void CutOut::OnEnable() { live.push_back(this); }
void CutOut::OnDisable() { std::erase(live, this); }
const std::vector<CutOut*>& CutOut::Live() { return live; }

}  // namespace engine

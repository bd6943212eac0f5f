#pragma once

#include <unordered_map>

#include "display/atlas.h"
#include "engine/drawing/texture.h"

namespace display {

// What cameras draw into instead of the window.
class Targets {
 public:
  // Its picture, which is drawn only while somebody asks for it.
  const Spot& Find(const engine::Asset<engine::Texture>& target);
  bool Wanted(const engine::Texture& target) const;
  void Use(const engine::Texture& target);  // drawing goes there from now on
  void EndFrame();                          // frees those that nobody holds any more

 private:
  struct Target {
    std::weak_ptr<engine::Texture> owner;
    Texture picture;
    Renderbuffer depth;
    Framebuffer frame;
    Spot spot;
    bool wanted = true;
  };
  std::unordered_map<const engine::Texture*, Target> targets_;
};

}  // namespace display

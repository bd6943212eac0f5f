/*
 * Gives each engine texture that cameras draw into a frame buffer with its own picture and depth.
 * Find makes these on first request and marks them wanted; Use then directs drawing there and
 * throws if Find never made the target. EndFrame clears the marks, so every frame must ask anew.
 */
#include "display/targets.h"

namespace display {

const Spot& Targets::Find(const engine::Asset<engine::Texture>& asked) {
  Target& target = targets_[asked.Get()];
  target.wanted = true;
  // The key is a bare address, which a new texture may get after the old one died. The expired
  // owner reveals that, and everything is made again.
  if (target.frame && !target.owner.expired()) return target.spot;

  const int width = asked->Width(), height = asked->Height();
  target.owner = asked.Shared();
  target.picture = NewTexture(width, height, 1, nullptr);
  target.depth = MakeGl<Renderbuffer>(glGenRenderbuffers);
  target.frame = MakeGl<Framebuffer>(glGenFramebuffers);
  glBindRenderbuffer(GL_RENDERBUFFER, target.depth);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, target.picture, 0, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, target.depth);
  target.spot = {target.picture, 0, {0, 1}, {1, 0}};  // the driver draws from the bottom up
  return target.spot;
}

bool Targets::Wanted(const engine::Texture& target) const {
  const auto found = targets_.find(&target);
  return found != targets_.end() && found->second.wanted;
}

void Targets::Use(const engine::Texture& target) {
  glBindFramebuffer(GL_FRAMEBUFFER, targets_.at(&target).frame);
  glViewport(0, 0, target.Width(), target.Height());
}

void Targets::EndFrame() {
  std::erase_if(targets_, [](const auto& one) { return one.second.owner.expired(); });
  for (auto& [texture, target] : targets_) target.wanted = false;
}

}  // namespace display

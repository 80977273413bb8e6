/*
 * Points GL at a box of a framebuffer; the viewport alone doesn't limit glClear, so Scissor keeps
 * clears inside that box.
 */
#include "engine/draw/gl/Surface.h"

namespace engine {

void Surface::Use() const {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glViewport(viewport.min.x, viewport.min.y, viewport.Size().x, viewport.Size().y);
  Scissor(viewport);
}

void Surface::Clear(Color color) const {
  Use();
  // The color is premultiplied: half-transparent white clears to 0.5 in all four channels.
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Scissor(const PixelBox& box) {
  glEnable(GL_SCISSOR_TEST);
  glScissor(box.min.x, box.min.y, box.Size().x, box.Size().y);
}

}  // namespace engine

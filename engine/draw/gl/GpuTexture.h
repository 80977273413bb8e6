#pragma once

#include <GLES3/gl3.h>

#include "engine/draw/Texture.h"

namespace engine {

class Gpu;

// The graphics card's copy of a texture: see `Gpu::For`. Each call first brings it up to date as
// far as it needs, which changes what is bound to the active unit.
class GpuTexture {
 public:
  explicit GpuTexture(Texture& texture);
  GpuTexture(const GpuTexture&) = delete;
  ~GpuTexture();

  static bool CompressionPays();       // with the present context
  static void MakePrograms(Gpu& gpu);  // ahead of time

  // Begins to fetch what `Halved` will need, so that several pictures are decoded at once. False if
  // it has to wait for the next frame.
  bool Order(int times);
  void Refresh();
  void Bind(bool shrunk, bool repeats);
  // A copy of half the size, `times` over. Flat things are drawn from these: the software
  // rasteriser is slow at choosing among smaller versions itself. May change the framebuffer.
  GpuTexture& Halved(int times, Gpu& gpu);
  bool IsOpaque();  // known to be, in every pixel

  // What letting it go would free; 0 once it has been drawn into, since that can't be fetched
  // again.
  size_t SpareBytes() const;

  GLuint Framebuffer();                  // to draw over all of it: what it held may be gone
  void MakeOpaque() { opaque_ = true; }  // after drawing: it was drawn over in every pixel
  Strips ReadBack();                     // to be passed before the next GL call

 private:
  struct Half;

  void DropIdleSize(bool halfIsUsed);
  bool DoesWithItsHalf();
  void StreamHalf();
  void Fetch();
  bool TakeSpace(glm::ivec2 size);
  void SendFromCrew();
  void AwaitArrival();
  void SendCompressedIfOpaque();
  GLuint ReadFramebuffer();
  void Send(std::span<Rgba> strip, int firstRow);

  Texture& texture_;
  GLenum format_;
  GLuint name_ = 0;
  GLuint framebuffer_ = 0;
  glm::ivec2 size_{0};
  bool arriving_ = false;  // the crew is still decoding it
  bool opaque_ = false;
  bool compressed_ = false;
  bool drawnInto_ = false;
  bool hasSmallerVersions_ = false;
  bool halfIsFresh_ = false;
  std::unique_ptr<Half> half_;
  int64_t wholeUsed_ = 0, halfUsed_ = 0;  // frames of the stage
};

}  // namespace engine

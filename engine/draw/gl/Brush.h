#pragma once

#include <memory>
#include <optional>

#include "engine/draw/Mesh.h"
#include "engine/draw/gl/Coverage.h"

namespace engine {

class Gpu;
class Graphic;

// The pixels that masks leave open.
struct ClipArea {
  PixelBox box;
  std::shared_ptr<Coverage> coverage;  // null: all of the box

  bool operator==(const ClipArea&) const = default;
};

// All that the triangles of one draw call have in common.
struct Brush {
  std::shared_ptr<Texture> texture;
  ClipArea clip;
  const Graphic* effects = nullptr;  // whose material has a hole or a highlight
  Blend blend = Blend::Normal;
  bool opens = false;  // it draws a mask's shape into a `Coverage`
  int halvings = 0;    // of the texture, so that it is not drawn at less than half its size
  bool repeats = false;
  std::optional<Vec4> color;  // of every vertex, if they agree
  bool solid = false;         // then it is opaque if its texture is, which `Prepare` finds out
  bool opaque = false;        // nothing below shows through

  // Ahead of time, so that no frame waits for them.
  static void MakeCommonPrograms(Gpu& gpu);

  // These four come before the surface is set.
  void Claim(Gpu& gpu) const;  // its texture is wanted, though nothing is drawn yet
  // Its texture, which arrives together with those of others. False if it has to wait for a frame.
  bool Order(Gpu& gpu) const;
  bool IsOpaque(Gpu& gpu) const;
  void Prepare(Gpu& gpu);
  void Use(Gpu& gpu) const;
  bool operator==(const Brush&) const = default;
};

// What a brush's shaders take, in the order of their locations.
struct BrushVertex {
  Vec4 clip;
  Vec2 uv;
  Vec2 local;
  Vec4 color;
};

}  // namespace engine

/*
 * Turns a Brush into the GL state of a draw call: program, uniforms, textures, scissor and
 * blending. Claim, Order and Prepare see to the textures beforehand, so that Use can mostly look
 * up what is there. The programs sit in one map for each Gpu, keyed by their features, which
 * become constants in front of a single fragment shader. Colours arrive multiplied by their alpha,
 * and the blend factors rely on that.
 */
#include "engine/draw/gl/Brush.h"

#include <map>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/gl/Gpu.h"
#include "engine/draw/gl/GpuTexture.h"

namespace engine {
namespace {

constexpr char kVertexShader[] = R"(
layout(location = 0) in vec4 aClip;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec2 aLocal;
layout(location = 3) in vec4 aColor;
out vec2 uv;
out vec2 local;
out vec4 color;
void main() {
  gl_Position = aClip;
  uv = aUv;
  local = aLocal;
  color = aColor;
})";

// With a hole of radius 10 and softness 2, nothing is drawn up to a distance of 8 and all of it
// from 10 on. The shade leaves alpha alone: with dimming 1, where the highlight's alpha is 0, no
// red stays, 0.1 of the green and 0.65 of the blue.
constexpr char kFragmentShader[] = R"(
uniform highp sampler2D picture, coverage, highlight;
uniform vec4 hole;  // centre, radius, softness
uniform vec4 rect;  // top left corner, way to the bottom right one
uniform float dimming;
uniform vec4 dye;
in vec2 uv;
in vec2 local;
in vec4 color;
out vec4 result;
void main() {
  result = vec4(1);
  if (kTextured) result = texture(picture, uv);
  if (kDyed) result *= dye;
  // The min keeps this off the fast way of Mesa 22's rasteriser, which mixes up two inputs.
  if (kColored) result *= min(color, 1.0);
  if (kMasked) result *= 1.0 - texelFetch(coverage, ivec2(gl_FragCoord.xy), 0).r;
  if (kHoled) result *= smoothstep(hole.z - hole.w, hole.z, distance(local, hole.xy));
  if (kHighlit) {
    // What lies in the shade turns as blue as an evening.
    vec3 shade = dimming * vec3(1.0, 0.9, 0.35);
    result.rgb *= 1.0 - shade * (1.0 - texture(highlight, (local - rect.xy) / rect.zw).a);
  }
})";

enum Unit { kPictureUnit, kCoverageUnit, kHighlightUnit };

// Each mix of features has a program of its own, so that no pixel pays for what it does not use.
struct Features {
  bool textured, dyed, colored, masked, holed, highlit;

  auto operator<=>(const Features&) const = default;
};

// Masked pixels are few and slow anyway, so one program does for them.
constexpr Features kAnyMasked{.textured = true, .colored = true, .masked = true};

// Made later, it would bring the compiler's 6 MB back while a book's pictures are there.
constexpr Features kPictureInTheLight{.textured = true, .highlit = true};
constexpr Features kFiguresInTheLight{.textured = true, .colored = true, .highlit = true};

std::string Constant(const char* name, bool value) {
  return std::string("const bool ") + name + (value ? " = true;\n" : " = false;\n");
}

struct BrushProgram : GlProgram {
  explicit BrushProgram(const Features& with)
      : GlProgram(kVertexShader,
                  Constant("kTextured", with.textured) + Constant("kDyed", with.dyed) +
                      Constant("kColored", with.colored) + Constant("kMasked", with.masked) +
                      Constant("kHoled", with.holed) + Constant("kHighlit", with.highlit) +
                      kFragmentShader) {
    Use();
    // A program keeps its units, so once is enough. `picture` needs no line, because uniforms
    // start at 0, which is kPictureUnit.
    glUniform1i(Uniform("coverage"), kCoverageUnit);
    glUniform1i(Uniform("highlight"), kHighlightUnit);
  }

  const GLint dye = Uniform("dye");
};

using Programs = std::map<Features, BrushProgram>;

void SetEffects(const Graphic& graphic, const GlProgram& program, Gpu& gpu) {
  const Material& material = graphic.material;
  const Rect rect = graphic.object->LocalRect();
  // The program must be in use already. Uniforms that it lacks have location -1, which GL ignores,
  // so no feature is checked here. Softness stays above 0 because smoothstep is undefined when its
  // edges meet.
  glUniform4f(program.Uniform("hole"), material.holeCenter.x, material.holeCenter.y,
              material.holeRadius, std::max(material.holeSoftness, 0.01f));
  // The negative height turns y over: with a rect from (0, 0) to (4, 2), the local point (4, 0)
  // reads the highlight at (1, 1).
  glUniform4f(program.Uniform("rect"), rect.min.x, rect.max.y, rect.Size().x, -rect.Size().y);
  glUniform1f(program.Uniform("dimming"), material.dimming);
  if (material.highlight) gpu.Bind(material.highlight, kHighlightUnit, false);
}

std::shared_ptr<Texture> LightOf(const Graphic* effects) {
  return effects ? effects->material.highlight : nullptr;
}

void SetBlend(Blend blend) {
  glEnable(GL_BLEND);
  // clang-format off
  switch (blend) {
    case Blend::Normal:   return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    case Blend::Additive: return glBlendFunc(GL_ONE, GL_ONE);
    // The second factor keeps the target where the source is clear: alpha 0 changes nothing.
    case Blend::Multiply: return glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
    case Blend::Screen:   return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
  }
  // clang-format on
}

}  // namespace

void Brush::MakeCommonPrograms(Gpu& gpu) {
  Programs& programs = gpu.Shared<Programs>();
  for (bool textured : {false, true}) {
    for (const Features& features : {Features{.textured = textured},
                                     {.textured = textured, .dyed = true},
                                     {.textured = textured, .colored = true}}) {
      programs.try_emplace(features, features);
    }
  }
  programs.try_emplace(kAnyMasked, kAnyMasked);
  programs.try_emplace(kPictureInTheLight, kPictureInTheLight);
  programs.try_emplace(kFiguresInTheLight, kFiguresInTheLight);
  GpuTexture::MakePrograms(gpu);
  // Last, since making the programs above brings the compiler back.
  Gpu::ReleaseCompiler();
}

void Brush::Claim(Gpu& gpu) const {
  for (const auto& wanted : {texture, LightOf(effects)})
    if (wanted) gpu.For<GpuTexture>(wanted);
}

// The light is wanted in full. Where it is the picture itself, that is halved from this one.
bool Brush::Order(Gpu& gpu) const {
  const std::shared_ptr<Texture> light = LightOf(effects);
  // If the light has to wait, the picture is not ordered either.
  return (!light || gpu.For<GpuTexture>(light).Order(0)) &&
         (!texture || gpu.For<GpuTexture>(texture).Order(halvings));
}

bool Brush::IsOpaque(Gpu& gpu) const {
  return opaque ||
         (solid && (!texture || gpu.For<GpuTexture>(texture).Halved(halvings, gpu).IsOpaque()));
}

void Brush::Prepare(Gpu& gpu) {
  // Halving may draw into another texture with a program of its own, which would upset the state
  // that Use sets up, so it happens here.
  if (texture) gpu.For<GpuTexture>(texture).Halved(halvings, gpu).Refresh();
  opaque = IsOpaque(gpu);
}

void Brush::Use(Gpu& gpu) const {
  Features features = kAnyMasked;
  // One colour for all vertices becomes the dye, white needs no factor, and only differing colours
  // are read from the vertices. The masked program reads them there in any case.
  if (!clip.coverage) features = {texture != nullptr, color && *color != Vec4(1), !color};
  features.holed = effects && effects->material.holeRadius > 0;
  features.highlit = effects && effects->material.highlight;
  const auto [entry, isNew] = gpu.Shared<Programs>().try_emplace(features, features);
  if (isNew) Gpu::ReleaseCompiler();
  const BrushProgram& program = entry->second;
  program.Use();

  if (features.dyed) glUniform4fv(program.dye, 1, &color->x);
  if (effects) SetEffects(*effects, program, gpu);
  if (clip.coverage) {
    glActiveTexture(GL_TEXTURE0 + kCoverageUnit);
    gpu.For<GpuCoverage>(clip.coverage).Bind();
  }
  if (texture) {
    glActiveTexture(GL_TEXTURE0 + kPictureUnit);
    gpu.For<GpuTexture>(texture).Halved(halvings, gpu).Bind(false, repeats || texture->repeats);
  } else if (features.textured) {
    // The masked program samples a picture even for a brush without one, and white changes
    // nothing.
    gpu.Bind(nullptr, kPictureUnit);
  }
  Scissor(clip.box);
  if (opens) {
    glEnable(GL_BLEND);
    // Coverage starts at 1, all hidden, and a shape multiplies it by 1 minus its alpha: 0.25
    // leaves 0.75 hidden.
    glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
  } else if (opaque) {
    glDisable(GL_BLEND);
  } else {
    SetBlend(blend);
  }
}

}  // namespace engine

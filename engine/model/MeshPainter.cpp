/*
 * Draws the parts of meshes with two GL programs that share one vertex shader, which works out the
 * light at each point. Begin sets what holds for a whole mesh: camera, eye and lamps. Paint relies
 * on that, picks the program for a part's material, sets the GL state and has GpuMeshPart upload
 * the posed points and draw. Colours and triangles are uploaded once, in the constructor of
 * GpuMeshPart.
 */
#include "engine/model/MeshPainter.h"

#include <glm/gtc/type_ptr.hpp>

#include "engine/draw/Solid.h"
#include "engine/model/Light.h"

namespace engine {
namespace {

// Light is worked out at the points, and wraps around a little: shadows have soft edges.
constexpr std::string_view kVertexShader = R"(
layout(location = 0) in highp vec3 position;
layout(location = 1) in highp vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in highp vec2 uv;
uniform highp mat4 worldToClip;
uniform highp vec4 places[4];
uniform highp vec3 eye;
uniform vec3 colors[4];
uniform vec3 ambient;
uniform highp vec2 uvOffset;
uniform bool unlit;
uniform bool twoSided;
out vec4 shade;
out highp vec2 spot;

void main() {
  highp vec3 facing = normal * inversesqrt(max(dot(normal, normal), 1e-30));
  if (twoSided && dot(facing, eye - position) < 0.0) facing = -facing;
  vec3 light = ambient;
  for (int i = 0; i < 4; ++i) {
    highp vec3 toLamp = places[i].xyz;
    float strength = 1.0;
    if (places[i].w > 0.0) {
      toLamp -= position;
      strength = max(1.0 - length(toLamp) / places[i].w, 0.0);
      toLamp = normalize(toLamp);
    }
    light += colors[i] * strength * max(dot(facing, toLamp) * 0.75 + 0.25, 0.0);
  }
  shade = unlit ? color : vec4(color.rgb * light, color.a);
  spot = uv + uvOffset;
  gl_Position = worldToClip * vec4(position, 1.0);
})";

constexpr std::string_view kPlainShader = R"(
in vec4 shade;
out vec4 pixel;
void main() { pixel = vec4(shade.rgb, 1.0); })";

// The picture's colours are divided by its alpha here, and multiplied again at the end when the
// part blends: with a shade of 1, red 0.25 at alpha 0.5 becomes 0.5, then 0.25 once more. The
// floor of 0.004 avoids a division by zero.
constexpr std::string_view kTexturedShader = R"(
in vec4 shade;
in highp vec2 spot;
uniform sampler2D picture;
uniform float cutoff;
uniform bool blends;
out vec4 pixel;

void main() {
  vec4 texel = texture(picture, spot);
  float alpha = texel.a * shade.a;
  if (alpha < cutoff) discard;
  vec3 color = min(texel.rgb / max(texel.a, 0.004) * shade.rgb, 1.0);
  pixel = vec4(color, 1.0) * (blends ? alpha : 1.0);
})";

// A part on the graphics card. Its points come anew for each picture.
class GpuMeshPart {
 public:
  explicit GpuMeshPart(const MeshPart& part) {
    using Point = MeshPart::Point;
    using Paint = MeshPart::Paint;
    glGenVertexArrays(1, &array_);
    glGenBuffers(kBufferCount, buffers_);
    glBindVertexArray(array_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[kPoints]);
    // The array remembers the buffer and the offsets, not the contents, so these hold for whatever
    // Draw uploads later.
    Attribute(0, 3, sizeof(Point), offsetof(Point, position));
    Attribute(1, 3, sizeof(Point), offsetof(Point, normal));
    // Fill leaves the paints bound, and the next two attributes take their numbers from the buffer
    // bound last.
    Fill(GL_ARRAY_BUFFER, kPaints, std::span(part.paints), GL_STATIC_DRAW);
    Attribute(2, 4, sizeof(Paint), offsetof(Paint, color));
    Attribute(3, 2, sizeof(Paint), offsetof(Paint, uv));
    Fill(GL_ELEMENT_ARRAY_BUFFER, kTriangles, std::span(part.triangles), GL_STATIC_DRAW);
  }
  // A copy would delete the same GL names twice.
  GpuMeshPart(const GpuMeshPart&) = delete;
  ~GpuMeshPart() {
    glDeleteBuffers(kBufferCount, buffers_);
    glDeleteVertexArrays(1, &array_);
  }

  void Draw(std::span<const MeshPart::Point> points, size_t corners) {
    glBindVertexArray(array_);
    // glBufferData gives the buffer new storage, so a draw still under way keeps its old points.
    Fill(GL_ARRAY_BUFFER, kPoints, points, GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, corners, GL_UNSIGNED_INT, nullptr);
    glBindVertexArray(0);
  }

 private:
  enum Buffer { kPoints, kPaints, kTriangles, kBufferCount };

  static void Attribute(GLuint place, int width, size_t stride, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, width, GL_FLOAT, GL_FALSE, stride,
                          reinterpret_cast<void*>(offset));
  }

  template <class T>
  void Fill(GLenum kind, Buffer buffer, std::span<const T> items, GLenum use) {
    glBindBuffer(kind, buffers_[buffer]);
    glBufferData(kind, items.size_bytes(), items.data(), use);
  }

  GLuint array_ = 0;
  GLuint buffers_[kBufferCount] = {};
};

void Switch(GLenum feature, bool on) { on ? glEnable(feature) : glDisable(feature); }

}  // namespace

MeshPainter::MeshPainter()
    : plain_(kVertexShader, kPlainShader), textured_(kVertexShader, kTexturedShader) {}

void MeshPainter::Begin(const SolidPass& pass, const Lighting& lighting) {
  const Vec3 eye = glm::inverse(pass.worldToEye)[3];
  // Uniforms belong to a program, and Paint may use either.
  for (const GlProgram* program : {&plain_, &textured_}) {
    program->Use();
    glUniformMatrix4fv(program->Uniform("worldToClip"), 1, false, glm::value_ptr(pass.worldToClip));
    glUniform3fv(program->Uniform("eye"), 1, &eye.x);
    glUniform3fv(program->Uniform("ambient"), 1, &lighting.ambient.x);
    glUniform3fv(program->Uniform("colors"), Lighting::kLamps, &lighting.colors[0].x);
    glUniform4fv(program->Uniform("places"), Lighting::kLamps, &lighting.places[0].x);
  }
}

void MeshPainter::Paint(Gpu& gpu, const std::shared_ptr<const MeshPart>& part,
                        std::span<const MeshPart::Point> points, bool mirrored, Vec2 uvOffset) {
  const MeshMaterial& material = part->material;
  const bool blends = material.alpha == MeshMaterial::Alpha::Blend;
  // A masked or blended part takes textured_ even without a picture, as plain_ neither discards
  // nor writes its alpha.
  const bool isPlain = !material.texture && material.alpha == MeshMaterial::Alpha::Opaque;
  const GlProgram& program = isPlain ? plain_ : textured_;
  program.Use();
  glUniform1i(program.Uniform("unlit"), material.unlit);
  glUniform1i(program.Uniform("twoSided"), material.twoSided);
  if (!isPlain) {
    gpu.Bind(material.texture);
    constexpr GLint kWraps[] = {GL_REPEAT, GL_CLAMP_TO_EDGE, GL_MIRRORED_REPEAT};
    // Wrapping is kept with the texture, so it is set again after each Bind: another part may use
    // the same picture with another wrap.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, kWraps[static_cast<int>(material.wrapU)]);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, kWraps[static_cast<int>(material.wrapV)]);
    glUniform2f(program.Uniform("uvOffset"), uvOffset.x, uvOffset.y);
    glUniform1i(program.Uniform("blends"), blends);
    glUniform1f(program.Uniform("cutoff"),
                material.alpha == MeshMaterial::Alpha::Mask ? material.cutoff : 0);
  }

  Switch(GL_CULL_FACE, !material.twoSided);
  // Mirroring turns the winding of the triangles round, so the faces to drop are then the front
  // ones.
  glCullFace(mirrored ? GL_FRONT : GL_BACK);
  Switch(GL_BLEND, blends);
  // The shader has already multiplied by alpha, hence GL_ONE.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // A blended part leaves no depth, so it can't hide what is drawn behind it later.
  glDepthMask(!blends);
  gpu.For<GpuMeshPart>(part).Draw(points, part->triangles.size());
  // Put back at once, since clearing the depth buffer obeys the mask too.
  glDepthMask(true);
}

}  // namespace engine

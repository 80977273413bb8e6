/*
 * Builds shader programs and keeps the GL copies of assets for as long as they are of use. Each
 * request for a copy goes through CopyOf, which notes the current frame, and MakeRoom decides by
 * these notes what to drop. Entries hold their asset weakly, so a copy never keeps its asset
 * alive.
 */
#include "engine/draw/gl/Gpu.h"

#include <array>
#include <stdexcept>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Stage.h"
#include "engine/draw/gl/GpuTexture.h"
#include "engine/draw/gl/Heap.h"

namespace engine {
namespace {

constexpr int kMostIdleFrames = 20 * kFramesPerSecond;
constexpr size_t kMostSpareBytes = 1 << 20;  // of pictures that the last frame did not show

int64_t FramesSince(int64_t frame) { return Now().frame - frame; }

// Does not ask whether the shader compiled: a broken one makes linking fail, and GlProgram then
// collects the logs.
void Attach(GLuint program, GLenum kind, std::string_view source) {
  const std::string text = "#version 300 es\nprecision highp float;\n" + std::string(source);
  const char* const start = text.c_str();
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  glAttachShader(program, shader);
  glDeleteShader(shader);  // it goes with the program
}

std::string Complaints(GLuint program) {
  std::array<char, 2000> text{};
  std::array<GLuint, 2> shaders{};
  glGetAttachedShaders(program, shaders.size(), nullptr, shaders.data());
  glGetProgramInfoLog(program, text.size(), nullptr, text.data());
  std::string all = text.data();
  for (GLuint shader : shaders) {
    glGetShaderInfoLog(shader, text.size(), nullptr, text.data());
    all += text.data();
  }
  return all;
}

struct WhiteTexture {
  std::shared_ptr<Texture> texture = std::make_shared<Texture>(glm::ivec2(1), kWhite);
};

}  // namespace

GlProgram::GlProgram(std::string_view vertexSource, std::string_view fragmentSource)
    : name_(glCreateProgram()) {
  Attach(name_, GL_VERTEX_SHADER, vertexSource);
  Attach(name_, GL_FRAGMENT_SHADER, fragmentSource);
  glLinkProgram(name_);
  GLint linked = GL_FALSE;
  glGetProgramiv(name_, GL_LINK_STATUS, &linked);
  if (linked) return;
  const std::string complaints = Complaints(name_);
  // The destructor does not run when the constructor throws, so the name is deleted here, after
  // the logs are read.
  glDeleteProgram(name_);
  throw std::runtime_error("A shader does not compile: " + complaints);
}

GlProgram::~GlProgram() { glDeleteProgram(name_); }

bool Gpu::DrawsInSoftware() {
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return renderer.starts_with("llvmpipe");
}

void Gpu::Bind(const std::shared_ptr<Texture>& texture, int unit, bool shrunk) {
  // A single white pixel needs no smaller versions.
  if (!texture) return Bind(Shared<WhiteTexture>().texture, unit, false);
  glActiveTexture(GL_TEXTURE0 + unit);
  For<GpuTexture>(texture).Bind(shrunk, texture->repeats);
}

void Gpu::MakeRoom() {
  // Counted before both kinds of removal, so that either can lead to shrinking the heap.
  const size_t count = copies_.size();
  std::erase_if(copies_, [](const auto& entry) {
    return entry.second.asset.expired() || FramesSince(entry.second.lastUsed) > kMostIdleFrames;
  });
  DropSparePictures();
  if (copies_.size() < count) heap::ShrinkIfMuchIsFree();
}

// It holds 6 MB, and comes back by itself when another program is made.
void Gpu::ReleaseCompiler() { glReleaseShaderCompiler(); }

// Those that were shown last stay, as far as they fit: what blinks is not decoded over and over.
void Gpu::DropSparePictures() {
  std::multimap<int64_t, decltype(copies_)::iterator> byIdleFrames;
  for (auto entry = copies_.begin(); entry != copies_.end(); ++entry) {
    const auto& [key, copy] = *entry;
    const int64_t idle = FramesSince(copy.lastUsed);
    // Pictures used in this frame or the last one are not candidates. The check of the type also
    // makes the cast below valid.
    if (key.second == typeid(GpuTexture) && copy.value && idle > 1)
      byIdleFrames.emplace(idle, entry);
  }
  size_t room = kMostSpareBytes;
  // The least idle come first, and one that does not fit does not stop smaller ones after it: of
  // 600, 500 and 300 KB, the second goes and the others stay.
  for (const auto& [frames, entry] : byIdleFrames) {
    const size_t bytes = static_cast<GpuTexture*>(entry->second.value.get())->SpareBytes();
    if (bytes <= room) {
      room -= bytes;
    } else {
      copies_.erase(entry);
    }
  }
}

Gpu::Copy& Gpu::CopyOf(const std::shared_ptr<const void>& asset, std::type_index type) {
  Copy& copy = copies_[{asset.get(), type}];
  // An empty weak pointer counts as expired, so a new entry passes here too. The assignment also
  // drops an old value, and For then makes one from the new asset.
  if (copy.asset.expired()) copy = {asset};  // new, or at the address of one that has gone
  copy.lastUsed = Now().frame;
  return copy;
}

}  // namespace engine

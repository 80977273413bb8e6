#pragma once

#include <GLES3/gl3.h>

#include <map>
#include <memory>
#include <string_view>
#include <typeindex>

namespace engine {

class Texture;

// A linked pair of shaders. The sources start after the lines for version and precision.
class GlProgram {
 public:
  GlProgram(std::string_view vertexSource, std::string_view fragmentSource);  // throws
  GlProgram(const GlProgram&) = delete;
  ~GlProgram();

  void Use() const { glUseProgram(name_); }
  GLint Uniform(const char* name) const { return glGetUniformLocation(name_, name); }

 private:
  GLuint name_;
};

// Owns what lives on the graphics card, so that all of it goes while its GL context is still there.
class Gpu {
 public:
  static bool DrawsInSoftware();  // with Mesa's rasteriser

  // The one T of this context, made at first use: for programs and shared buffers.
  template <class T>
  T& Shared() {
    std::shared_ptr<void>& kept = shared_[typeid(T)];
    if (!kept) {
      kept = std::make_shared<T>();
      ReleaseCompiler();
    }
    return *static_cast<T*>(kept.get());
  }

  // The T that belongs to an asset, made from it at first use. It goes with the asset, or when it
  // has not been asked for in a while; a picture sooner, if others lie unused too.
  template <class T, class Asset>
  T& For(const std::shared_ptr<Asset>& asset) {
    Copy& copy = CopyOf(asset, typeid(T));
    if (!copy.value) copy.value = std::make_shared<T>(*asset);
    return *static_cast<T*>(copy.value.get());
  }

  // Binds a texture, plain white for null, to a unit. Its colours are multiplied by their alpha.
  // `shrunk`: it may be drawn at less than half its size, so it needs its smaller versions.
  void Bind(const std::shared_ptr<Texture>& texture, int unit = 0, bool shrunk = true);

  void MakeRoom();  // lets go of what is no longer needed: before drawing brings in what is new
  static void ReleaseCompiler();  // after making programs

 private:
  struct Copy {
    std::weak_ptr<const void> asset;
    std::shared_ptr<void> value;
    int64_t lastUsed = 0;  // a frame of the stage
  };
  Copy& CopyOf(const std::shared_ptr<const void>& asset, std::type_index type);
  void DropSparePictures();

  std::map<std::type_index, std::shared_ptr<void>> shared_;
  std::map<std::pair<const void*, std::type_index>, Copy> copies_;
};

}  // namespace engine

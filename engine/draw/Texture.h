#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Assets.h"
#include "engine/draw/Pixels.h"

namespace engine {

// A picture to draw with. It knows its size and where its pixels come from, and fetches them only
// when they are drawn or read: a lesson that is not drawn decodes nothing, and one that is keeps no
// second copy. Texture coordinates run from (0, 0) at the top left to (1, 1).
class Texture {
 public:
  using Source = std::function<Pixels()>;

  explicit Texture(glm::ivec2 size = {1, 1}, Color fill = kTransparent);
  explicit Texture(Pixels pixels);
  virtual ~Texture();

  // `path`.png or .jpg.
  static std::shared_ptr<Texture> Load(Assets& assets, const std::string& path);
  // From the bytes of a PNG or JPEG file; null with a line in the log when its header is broken.
  // Damage further in shows when it is first drawn: a line in the log, and nothing to see.
  static std::shared_ptr<Texture> Decode(std::string file, std::string name);

  std::string name;
  std::string note;       // see `PictureHeader`
  bool smooth = true;     // false: the nearest pixel
  bool repeats = false;   // beyond 0..1; else the edge goes on
  bool compress = false;  // if it is opaque, and see `TextureCompression`

  glm::ivec2 Size() const { return size_; }
  int Width() const { return size_.x; }
  int Height() const { return size_.y; }

  virtual Pixels Read() const;
  float AlphaAt(Vec2 uv) const;

  // New content, which is fetched if and when it is needed: how a video shows its frames.
  void SetSource(glm::ivec2 size, Source source);
  void SetStream(Strips stream);  // the same, without the memory for all of it
  void Resize(glm::ivec2 size);   // stretches the content
  // The pixels, kept in memory from now on, to be changed before the next frame is drawn. Name the
  // rows if only a few change.
  Pixels& Edit() { return Edit(0, size_.y); }
  Pixels& Edit(int firstRow, int rowCount);

 private:
  friend class GpuTexture;

  // The content as it is stored, not stretched. A stream gives all rows, whichever are asked for.
  glm::ivec2 StoredSize() const { return stream_ ? stream_->size : kept_.size; }
  void ReadStored(glm::ivec2 rows, const TakeStrip& take) const;

  glm::ivec2 size_;
  std::optional<Strips> stream_;
  DecodeStrips decode_;                  // if the stream is a file's
  Pixels kept_;                          // the content while there is no stream
  glm::ivec2 changedRows_;               // from, to: what the graphics card does not have yet
  mutable std::vector<uint8_t> alphas_;  // of a stream, once `AlphaAt` was asked
};

}  // namespace engine

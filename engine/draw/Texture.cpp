/*
 * Holds a picture's content in one of two forms: a stream that makes the pixels anew at each pass,
 * or pixels kept in memory. `SetStream` changes to the first and `Edit` to the second. Both `Read`
 * and `AlphaAt` ask `stream_` which form holds. New content goes through `Resize`, which marks all
 * rows as changed and drops the cached alphas.
 */
#include "engine/draw/Texture.h"

#include "engine/core/Log.h"
#include "engine/draw/PictureFile.h"

namespace engine {
namespace {

void LogBroken(const std::string& name) { LogError("The picture " + name + " is broken"); }

}  // namespace

Texture::Texture(glm::ivec2 size, Color fill) {
  size = glm::max(size, 1);
  SetStream(
      {size, [size, fill](const TakeStrip& take) { PassPlain(size, Rgba::From(fill), take); }});
}

// The delegated constructor sets size and changed rows with a plain transparent stream, which
// simply stays if there are no pixels.
Texture::Texture(Pixels pixels) : Texture(pixels.size) {
  if (pixels.data.empty()) return;
  stream_.reset();
  kept_ = std::move(pixels);
}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Load(Assets& assets, const std::string& path) {
  for (const char* extension : {".png", ".jpg"}) {
    if (auto file = assets.Read(path + extension)) return Decode(std::move(*file), path);
  }
  LogError("There is no picture " + path);
  return nullptr;
}

std::shared_ptr<Texture> Texture::Decode(std::string file, std::string name) {
  const std::optional<PictureHeader> header = ReadPictureHeader(file);
  if (!header) {
    LogBroken(name);
    return nullptr;
  }
  auto texture = std::make_shared<Texture>();
  texture->name = name;
  texture->note = header->note;
  const glm::ivec2 size = header->size;
  // `std::function` copies what it holds, and this one ends up in both the stream and `decode_`;
  // the shared pointer keeps the file's bytes single.
  const DecodeStrips decode = [file = std::make_shared<const std::string>(std::move(file))](
                                  const TakeStrip& take) { return DecodePicture(*file, take); };
  texture->SetStream({size, [decode, name, size, broken = false](const TakeStrip& take) mutable {
                        // After a failure a transparent picture follows from row 0 again, over any
                        // strips that already came. `broken` lasts, so later passes neither decode
                        // nor log again.
                        if (!broken && decode(take)) return;
                        if (!std::exchange(broken, true)) LogBroken(name);
                        PassPlain(size, {}, take);
                      }});
  // Must follow `SetStream`, which clears `decode_`.
  texture->decode_ = decode;
  return texture;
}

Pixels Texture::Read() const {
  if (!stream_) return kept_;
  Pixels pixels = Gathered(*stream_);
  return pixels.size == size_ ? std::move(pixels) : Resized(pixels, size_);
}

void Texture::ReadStored(glm::ivec2 rows, const TakeStrip& take) const {
  stream_ ? stream_->pass(take) : PassRows(kept_, rows, take);
}

float Texture::AlphaAt(Vec2 uv) const {
  // The clamp brings a point on or past the edge back inside: at width 100, u = 1 gives 100 and so
  // column 99.
  const glm::ivec2 at = glm::clamp(glm::ivec2(uv * Vec2(size_)), glm::ivec2(0), size_ - 1);
  if (!stream_) return kept_.At(at.x, at.y).a / 255.0f;
  // One byte a pixel is cached, so that repeated questions do not run the stream again.
  if (alphas_.empty()) {
    for (Rgba pixel : Read().data) alphas_.push_back(pixel.a);
  }
  return alphas_[at.y * size_.x + at.x] / 255.0f;
}

void Texture::SetSource(glm::ivec2 size, Source source) {
  size = glm::max(size, 1);
  SetStream({size, [size, source = std::move(source)](const TakeStrip& take) {
               Pixels pixels = source ? source() : Pixels();
               if (pixels.size != size) pixels = Resized(pixels, size);
               take(pixels.data, 0);
             }});
}

void Texture::SetStream(Strips stream) {
  stream_ = std::move(stream);
  decode_ = nullptr;
  kept_ = {};
  Resize(stream_->size);
}

void Texture::Resize(glm::ivec2 size) {
  size_ = glm::max(size, 1);
  // A stream keeps its own size and is stretched when read; kept pixels are stretched here.
  if (!stream_) kept_ = Resized(kept_, size_);
  changedRows_ = {0, size_.y};
  alphas_ = {};
}

Pixels& Texture::Edit(int firstRow, int rowCount) {
  // `Read` needs the stream, so it runs before the reset.
  if (stream_) {
    kept_ = Read();
    stream_.reset();
    decode_ = nullptr;
    alphas_ = {};
  }
  const glm::ivec2 rows = glm::clamp(glm::ivec2(firstRow, firstRow + rowCount), 0, size_.y);
  // An empty range is replaced, not widened: from {0, 0}, rows 5 to 8 give {5, 8}, where the union
  // below alone would give {0, 8}.
  if (changedRows_[0] >= changedRows_[1]) changedRows_ = rows;
  changedRows_ = {std::min(changedRows_[0], rows[0]), std::max(changedRows_[1], rows[1])};
  return kept_;
}

}  // namespace engine

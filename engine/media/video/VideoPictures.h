#pragma once

#include <filesystem>
#include <memory>

#include "engine/draw/Pixels.h"

namespace engine {

class Texture;
class Track;

// The pictures of a video file, by number. Frame n is what is seen from n / rate seconds on.
class VideoPictures : public std::enable_shared_from_this<VideoPictures> {
 public:
  static std::shared_ptr<VideoPictures> Open(const std::filesystem::path& file);  // or null
  static std::shared_ptr<VideoPictures> Open(std::unique_ptr<Track> track, std::string name);
  ~VideoPictures();

  glm::ivec2 size{0};  // as it is to be seen: upright, in square pixels
  double rate = 0;
  int frameCount = 0;  // the last picture stays while the sound goes on

  double Length() const { return frameCount / rate; }
  int FrameAt(double time) const;

  // Whether that frame can be shown without holding up a paced one: all since the last key picture
  // has to be decoded. It does a part of that each time it is asked.
  bool HasArrived(int frame);
  // Makes that frame the texture's content, stretched to its size. It is decoded when it is drawn
  // or read. Where the file is damaged, the last good picture stays, with one line in the log.
  void Show(int frame, Texture& texture);

 private:
  struct Decoder;

  VideoPictures();
  double MiddleOf(int frame) const;  // a file's times are rounded
  void Pass(int frame, glm::ivec2 toSize, const TakeStrip& take);

  std::unique_ptr<Decoder> decoder_;
  int pictureCount_ = 0;
  std::string name_;
  bool toldOfDamage_ = false;
};

}  // namespace engine

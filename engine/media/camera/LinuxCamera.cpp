/*
 * Takes pictures from a webcam through buffers that the driver fills and the process maps into its
 * memory. Opening agrees on a form, maps and queues the buffers and starts the stream, in that
 * order. From then on a task of the stage's motion phase collects the filled buffers, hands copies
 * of them to the texture and queues them again. The conversion to RGB is part of the texture's
 * source.
 */
#include "engine/media/camera/LinuxCamera.h"

#include <fcntl.h>
#include <linux/videodev2.h>
#include <sys/ioctl.h>
#include <sys/mman.h>
#include <unistd.h>

#include "engine/core/Stage.h"
#include "engine/draw/Texture.h"

namespace engine {
namespace {

constexpr uint32_t kCapture = V4L2_BUF_TYPE_VIDEO_CAPTURE;

v4l2_buffer Buffer(uint32_t index = 0) {
  return {.index = index, .type = kCapture, .memory = V4L2_MEMORY_MMAP};
}

// Colors are reckoned in 256ths; adding 128 before the shift rounds to the nearest.
uint8_t Byte(int times256) { return std::clamp((times256 + 128) >> 8, 0, 255); }

}  // namespace

std::unique_ptr<LinuxCamera> LinuxCamera::Open(const std::string& device, glm::ivec2 size,
                                               int framesPerSecond) {
  auto camera = std::make_unique<LinuxCamera>();
  camera->descriptor_ = open(device.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
  // A device that didn't open has descriptor -1, with which the first ioctl fails. On failure the
  // destructor frees what was already set up.
  if (!camera->Configure(size, framesPerSecond) || !camera->StartStream()) return nullptr;
  camera->picture = std::make_shared<Texture>(camera->size_);
  Stage::Current().At(Phase::Motion).Add(camera.get(), [it = camera.get()] { it->Fetch(); });
  return camera;
}

LinuxCamera::~LinuxCamera() {
  for (const std::span<uint8_t> buffer : buffers_) munmap(buffer.data(), buffer.size());
  if (descriptor_ >= 0) close(descriptor_);
}

bool LinuxCamera::Configure(glm::ivec2 size, int framesPerSecond) {
  v4l2_format format{.type = kCapture};
  v4l2_pix_format& given = format.fmt.pix;
  given.width = size.x;
  given.height = size.y;
  given.pixelformat = V4L2_PIX_FMT_YUYV;
  if (ioctl(descriptor_, VIDIOC_S_FMT, &format) < 0) return false;
  // The driver may answer with another size than the one asked for, so everything later goes by
  // this one.
  size_ = {given.width, given.height};
  rowBytes_ = std::max(given.bytesperline, 2 * given.width);

  v4l2_streamparm pace{.type = kCapture};
  pace.parm.capture.timeperframe = {1, static_cast<uint32_t>(framesPerSecond)};
  ioctl(descriptor_, VIDIOC_S_PARM, &pace);  // any other pace will do too
  // The driver may also put another pixel form in place of the wanted one and still report
  // success.
  return given.pixelformat == V4L2_PIX_FMT_YUYV;
}

bool LinuxCamera::StartStream() {
  v4l2_requestbuffers request{.count = 3, .type = kCapture, .memory = V4L2_MEMORY_MMAP};
  if (ioctl(descriptor_, VIDIOC_REQBUFS, &request) < 0) return false;
  // The driver may grant another number of buffers than 3 and writes it into the request.
  for (uint32_t i = 0; i < request.count; ++i) {
    v4l2_buffer buffer = Buffer(i);
    if (ioctl(descriptor_, VIDIOC_QUERYBUF, &buffer) < 0) return false;
    void* memory =
        mmap(nullptr, buffer.length, PROT_READ, MAP_SHARED, descriptor_, buffer.m.offset);
    if (memory == MAP_FAILED) return false;
    buffers_.emplace_back(static_cast<uint8_t*>(memory), buffer.length);
    if (ioctl(descriptor_, VIDIOC_QBUF, &buffer) < 0) return false;
  }
  return ioctl(descriptor_, VIDIOC_STREAMON, &kCapture) == 0;
}

void LinuxCamera::Fetch() {
  for (size_t i = 0; i < buffers_.size(); ++i) {
    v4l2_buffer buffer = Buffer();
    // The device is open without blocking, so this fails at once when no filled buffer is left.
    if (ioctl(descriptor_, VIDIOC_DQBUF, &buffer) < 0) return;
    const std::span<uint8_t> filled = buffers_.at(buffer.index);
    // The bytes are copied because the driver may overwrite the buffer as soon as it is queued
    // again.
    picture->SetSource(size_, [bytes = std::vector(filled.begin(), filled.end()), size = size_,
                               rowBytes = rowBytes_] { return FromYuyv(bytes, size, rowBytes); });
    ioctl(descriptor_, VIDIOC_QBUF, &buffer);
  }
}

Pixels LinuxCamera::FromYuyv(std::span<const uint8_t> bytes, glm::ivec2 size, size_t rowBytes) {
  Pixels pixels(size);
  // Rows that a short buffer doesn't hold in full stay as `Pixels` made them, as does the last
  // column of an odd width.
  for (int y = 0; y < size.y && (y + 1) * rowBytes <= bytes.size(); ++y) {
    for (int x = 0; x < size.x / 2 * 2; ++x) {
      const uint8_t* pair = &bytes[y * rowBytes + x / 2 * 4];
      // Pixel 3 lies in the pair at byte 4 and has its brightness at byte 2 of it. Brightness runs
      // from 16 to 235: 235 without color gives 298 * 219 = 65262, which `Byte` turns into 255.
      const int light = 298 * (pair[x % 2 * 2] - 16), blue = pair[1] - 128, red = pair[3] - 128;
      pixels.At(x, y) = {Byte(light + 409 * red), Byte(light - 100 * blue - 208 * red),
                         Byte(light + 516 * blue), 255};
    }
  }
  return pixels;
}

}  // namespace engine

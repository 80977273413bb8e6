#include "engine/draw/PictureFile.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>

// These two need <cstdio> before them.
#include <jpeglib.h>
#include <png.h>

namespace engine {
namespace {

using namespace std::string_view_literals;

constexpr std::string_view kPngSignature = "\x89PNG\r\n\x1a\n";
constexpr std::string_view kJpegEnd = "\xff\xd9";
constexpr std::string_view kNoteKeyword = "Sprite\0"sv;

// A few bytes can claim any size or any number of passes; these are far beyond any lesson's.
constexpr uint32_t kLongestSide = 16384;
constexpr uint32_t kMostPixels = 32 << 20;
constexpr int kMostJpegScans = 200;

// What one byte of a file holds at best: deflate packs 1,032 bytes into it, and a JPEG's block of
// 64 pixels takes a bit.
constexpr size_t kMostPngBitsInAByte = 1032 * 8;
constexpr size_t kMostJpegPixelsInAByte = 64 * 8;

bool IsSane(uint32_t width, uint32_t height, size_t roomForPixels) {
  return width > 0 && height > 0 && width <= kLongestSide && height <= kLongestSide &&
         width * height <= std::min<size_t>(kMostPixels, roomForPixels);
}

// --- PNG ---

uint32_t BigEndian(std::string_view bytes) {
  uint32_t number = 0;
  for (uint8_t byte : bytes.substr(0, 4)) number = number << 8 | byte;
  return number;
}

std::optional<PictureHeader> ReadPngHeader(std::string_view file) {
  constexpr size_t kChunkFrame = 12;  // length and type before the content, a checksum after it
  PictureHeader header;
  const size_t mostBits = file.size() * kMostPngBitsInAByte;
  size_t bitsInAPixel = 1;
  for (file.remove_prefix(kPngSignature.size()); file.size() >= kChunkFrame;) {
    const size_t length = BigEndian(file);
    if (length > file.size() - kChunkFrame) break;
    const std::string_view type = file.substr(4, 4), content = file.substr(8, length);
    if (type == "IHDR" && length >= 10) {
      header.size = {BigEndian(content), BigEndian(content.substr(4))};
      constexpr int kChannelsOfColorType[] = {1, 1, 3, 1, 2, 1, 4, 1};
      bitsInAPixel = std::max<uint8_t>(content[8], 1) * kChannelsOfColorType[content[9] & 7];
    } else if (type == "tEXt" && content.starts_with(kNoteKeyword)) {
      header.note = content.substr(kNoteKeyword.size());
    } else if (type == "IEND") {
      const bool sane = IsSane(header.size.x, header.size.y, mostBits / bitsInAPixel);
      return sane ? std::optional(header) : std::nullopt;
    }
    file.remove_prefix(kChunkFrame + length);
  }
  return {};
}

struct PngImage : png_image {
  PngImage() : png_image{.version = PNG_IMAGE_VERSION} {}
  ~PngImage() { png_image_free(this); }
};

std::optional<Pixels> DecodePng(std::string_view file) {
  PngImage image;
  if (!ReadPngHeader(file)) return {};
  const std::optional<PictureHeader> header = ReadPngHeader(file);
  if (!header || !png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
  if (header->size != glm::ivec2(image.width, image.height)) return {};
  image.format = PNG_FORMAT_RGBA;
  image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
  Pixels pixels({image.width, image.height});
  if (!png_image_finish_read(&image, nullptr, pixels.data.data(), 0, nullptr)) return {};
  return pixels;
}

// --- JPEG ---

// The library leaves a failed call by a long jump, so the functions that call it keep all that
// needs a destructor outside themselves.
struct JpegErrors : jpeg_error_mgr {
  JpegErrors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr info) { longjmp(static_cast<JpegErrors*>(info->err)->exit, 1); };
    output_message = [](j_common_ptr) {};
  }
  std::jmp_buf exit;
};

class JpegReader {
 public:
  JpegReader() {
    info_.err = &errors_;
    jpeg_create_decompress(&info_);
    info_.progress = &progress_;
    progress_.progress_monitor = [](j_common_ptr info) {
      const int scan = reinterpret_cast<j_decompress_ptr>(info)->input_scan_number;
      if (scan > kMostJpegScans) info->err->error_exit(info);
    };
  }
  ~JpegReader() { jpeg_destroy_decompress(&info_); }

  bool Open(std::string_view file) {
    if (setjmp(errors_.exit)) return false;
    jpeg_mem_src(&info_, reinterpret_cast<const uint8_t*>(file.data()), file.size());
    jpeg_read_header(&info_, TRUE);
    // The library would fill the rest of a cut file with grey.
    const bool isWhole = file.find(kJpegEnd, file.size() - info_.src->bytes_in_buffer) != file.npos;
    return isWhole &&
           IsSane(info_.image_width, info_.image_height, file.size() * kMostJpegPixelsInAByte);
  }

  glm::ivec2 Size() const { return {info_.image_width, info_.image_height}; }

  bool ReadInto(Pixels& pixels) {
    if (setjmp(errors_.exit)) return false;
    info_.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info_);
    while (info_.output_scanline < info_.output_height) {
      JSAMPROW row = &pixels.At(0, info_.output_scanline).r;
      jpeg_read_scanlines(&info_, &row, 1);
    }
    return true;
  }

 private:
  JpegErrors errors_;
  jpeg_progress_mgr progress_{};
  jpeg_decompress_struct info_{};
};

class JpegWriter {
 public:
  JpegWriter() {
    info_.err = &errors_;
    jpeg_create_compress(&info_);
  }
  ~JpegWriter() {
    jpeg_destroy_compress(&info_);
    std::free(file_);
  }

  std::string_view Write(const Pixels& pixels, int quality) {
    if (setjmp(errors_.exit)) return {};
    jpeg_mem_dest(&info_, &file_, &length_);
    info_.image_width = pixels.size.x;
    info_.image_height = pixels.size.y;
    info_.input_components = sizeof(Rgba);
    info_.in_color_space = JCS_EXT_RGBA;
    jpeg_set_defaults(&info_);
    jpeg_set_quality(&info_, quality, TRUE);
    jpeg_start_compress(&info_, TRUE);
    for (size_t first = 0; first < pixels.data.size(); first += pixels.size.x) {
      JSAMPROW row = const_cast<JSAMPROW>(&pixels.data[first].r);
      jpeg_write_scanlines(&info_, &row, 1);
    }
    jpeg_finish_compress(&info_);
    return {reinterpret_cast<const char*>(file_), length_};
  }

 private:
  JpegErrors errors_;
  jpeg_compress_struct info_{};
  unsigned char* file_ = nullptr;
  unsigned long length_ = 0;
};

}  // namespace

std::optional<PictureHeader> ReadPictureHeader(std::string_view file) {
  if (file.starts_with(kPngSignature)) return ReadPngHeader(file);
  JpegReader reader;
  if (!reader.Open(file)) return {};
  return PictureHeader{reader.Size()};
}

std::optional<Pixels> DecodePicture(std::string_view file) {
  if (file.starts_with(kPngSignature)) return DecodePng(file);
  JpegReader reader;
  if (!reader.Open(file)) return {};
  Pixels pixels(reader.Size());
  if (!reader.ReadInto(pixels)) return {};
  return pixels;
}

std::string EncodePng(const Pixels& pixels) {
  PngImage image;
  image.width = pixels.size.x;
  image.height = pixels.size.y;
  image.format = PNG_FORMAT_RGBA;
  png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(length, '\0');
  if (!png_image_write_to_memory(&image, file.data(), &length, 0, pixels.data.data(), 0, nullptr)) {
    return {};
  }
  return file.substr(0, length);
}

std::string EncodeJpeg(const Pixels& pixels, int quality) {
  return std::string(JpegWriter().Write(pixels, quality));
}

}  // namespace engine

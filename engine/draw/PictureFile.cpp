/*
 * Turns PNG and JPEG bytes into rows of RGBA pixels and back, by way of libpng and libjpeg. The
 * first bytes choose the way: the PNG signature leads to ReadPngHeader and PngReader, and anything
 * else is tried as a JPEG. The size is checked against fixed limits and the file's length before
 * pixels are decoded. Rows then go through PassStrips to the caller's `take`, except those of
 * interlaced and turned pictures, which are gathered whole first. A failed library call jumps back
 * to the latest setjmp and comes out as false or an empty result.
 */
#include "engine/draw/PictureFile.h"

#include <csetjmp>
#include <cstdio>
#include <cstdlib>

// These two need <cstdio> before them.
#include <jpeglib.h>
#include <png.h>

#include "engine/draw/Orientation.h"

namespace engine {
namespace {

using namespace std::string_view_literals;

constexpr std::string_view kPngSignature = "\x89PNG\r\n\x1a\n";
constexpr std::string_view kJpegEnd = "\xff\xd9";
// A zero byte ends the keyword in a tEXt chunk; the `sv` suffix keeps it in the view, where a
// plain literal would stop before it.
constexpr std::string_view kNoteKeyword = "Sprite\0"sv;

// A few bytes can claim any size or any number of passes; these are far beyond any lesson's.
constexpr uint32_t kLongestSide = 16384;
constexpr uint32_t kMostPixels = 32 << 20;
constexpr uint32_t kMostPixelsInAPhoto = 128 << 20;  // as it is stored
constexpr int kMostJpegScans = 200;
constexpr int kExifMarker = JPEG_APP0 + 1;

// What one byte of a file holds at best: deflate packs 1,032 bytes into it, and a JPEG's block of
// 64 pixels takes a bit.
constexpr size_t kMostPngBitsInAByte = 1032 * 8;
constexpr size_t kMostJpegPixelsInAByte = 64 * 8;

bool IsSane(uint32_t width, uint32_t height, size_t mostPixels) {
  // The sides are checked first: with at most 16384 each, their product is at most 2^28 and can't
  // overflow 32 bits.
  return width > 0 && height > 0 && width <= kLongestSide && height <= kLongestSide &&
         width * height <= mostPixels;
}

// Both libraries leave a failed call by a long jump, so the functions that call them keep all that
// needs a destructor outside themselves.

// --- PNG ---

uint32_t BigEndian(std::string_view bytes) {
  uint32_t number = 0;
  for (uint8_t byte : bytes.substr(0, 4)) number = number << 8 | byte;
  return number;
}

// Walks the chunks without libpng and answers only at IEND, so a file that ends sooner gives
// nothing. Without an IHDR the size stays zero, which IsSane turns down.
std::optional<PictureHeader> ReadPngHeader(std::string_view file) {
  constexpr size_t kChunkFrame = 12;  // length and type before the content, a checksum after it
  PictureHeader header;
  const size_t mostBits = file.size() * kMostPngBitsInAByte;
  size_t bitsInAPixel = 1;
  for (file.remove_prefix(kPngSignature.size()); file.size() >= kChunkFrame;) {
    const size_t length = BigEndian(file);
    // The loop's condition keeps this subtraction from wrapping; the length comes from the file
    // and may be anything up to 2^32 - 1.
    if (length > file.size() - kChunkFrame) break;
    const std::string_view type = file.substr(4, 4), content = file.substr(8, length);
    if (type == "IHDR" && length >= 10) {
      header.size = {BigEndian(content), BigEndian(content.substr(4))};
      constexpr int kChannelsOfColorType[] = {1, 1, 3, 1, 2, 1, 4, 1};
      // Colour type 6 at depth 8 gives 8 * 4 = 32 bits, so a file of 1,000 bytes may claim up to
      // 1,000 * 8,256 / 32 = 258,000 pixels. The `& 7` keeps the index within the table, and the
      // least depth of 1 keeps the later divisor above zero.
      bitsInAPixel = std::max<uint8_t>(content[8], 1) * kChannelsOfColorType[content[9] & 7];
    } else if (type == "tEXt" && content.starts_with(kNoteKeyword)) {
      header.note = content.substr(kNoteKeyword.size());
    } else if (type == "IEND") {
      const bool sane = IsSane(header.size.x, header.size.y,
                               std::min<size_t>(kMostPixels, mostBits / bitsInAPixel));
      return sane ? std::optional(header) : std::nullopt;
    }
    file.remove_prefix(kChunkFrame + length);
  }
  return {};
}

// An error handler of libpng must not return, so it jumps.
void LeavePng(png_structp png, const char*) { png_longjmp(png, 1); }
void Ignore(png_structp, const char*) {}

// Reads one PNG: Open sets up the conversion to 8-bit RGBA, then the rows come from top to bottom.
// It holds only a view of the file, so the bytes must outlive it.
class PngReader {
 public:
  explicit PngReader(std::string_view file) : rest_(file) {}
  ~PngReader() { png_destroy_read_struct(&png_, &info_, nullptr); }

  bool Read(glm::ivec2 size, const TakeStrip& take) {
    // A null `info_` also covers a null `png_`, as no info is made from one. The caller sized its
    // pixels by `size`, so libpng must find the same.
    if (!info_ || !Open() || size != Size()) return false;
    bool sound = true;
    // After the first bad row the others are skipped, though strips still reach `take`; the result
    // tells that they don't count.
    const auto readRow = [&](std::span<Rgba> row, int) { sound = sound && ReadRow(row.data()); };
    if (passes_ == 1) {
      PassStrips(size.x, {0, size.y}, readRow, take);
      return sound;
    }
    Pixels whole(size);  // each pass of an interlaced picture adds to all rows
    // With 7 passes over 100 rows, i = 250 is row 50 in the third pass.
    for (int i = 0; sound && i < passes_ * size.y; ++i) sound = ReadRow(&whole.At(0, i % size.y));
    take(whole.data, 0);
    return sound;
  }

 private:
  bool Open() {
    if (setjmp(png_jmpbuf(png_))) return false;
    png_set_read_fn(png_, &rest_, [](png_structp png, png_bytep to, size_t count) {
      std::string_view& rest = *static_cast<std::string_view*>(png_get_io_ptr(png));
      if (count > rest.size()) png_error(png, "cut short");
      rest.remove_prefix(rest.copy(reinterpret_cast<char*>(to), count));
    });
    png_set_option(png_, PNG_IGNORE_ADLER32, PNG_OPTION_ON);  // each chunk has a checksum too
    png_read_info(png_, info_);
    png_set_alpha_mode(png_, PNG_ALPHA_PNG, PNG_DEFAULT_sRGB);
    // From here on palettes, greys, 16-bit samples and pictures without alpha are all turned into
    // 8-bit RGBA. These settings must come before png_read_update_info, which works out the new
    // row length.
    png_set_expand(png_);
    png_set_scale_16(png_);
    png_set_gray_to_rgb(png_);
    png_set_add_alpha(png_, 255, PNG_FILLER_AFTER);
    passes_ = png_set_interlace_handling(png_);
    png_read_update_info(png_, info_);
    // ReadRow has libpng write this many bytes into a row of Rgba, so a longer one would run past
    // its end.
    return png_get_rowbytes(png_, info_) == Size().x * sizeof(Rgba);
  }

  glm::ivec2 Size() const {
    return {png_get_image_width(png_, info_), png_get_image_height(png_, info_)};
  }

  bool ReadRow(Rgba* row) {
    // A jump may only lead into a function that is still running, so the setjmp in Open can't
    // serve here.
    if (setjmp(png_jmpbuf(png_))) return false;
    png_read_row(png_, &row->r, nullptr);
    return true;
  }

  std::string_view rest_;
  png_structp png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, LeavePng, Ignore);
  // Made from `png_`, so it must be declared after it.
  png_infop info_ = png_create_info_struct(png_);
  int passes_ = 1;
};

// Writes one PNG into a string: Begin, then rows as the strips come, then the end. Each of these
// steps runs under a fresh setjmp in Try; after a failure the rest is skipped and the result is
// empty.
class PngWriter {
 public:
  ~PngWriter() { png_destroy_write_struct(&png_, &info_); }

  std::string Write(const Strips& picture) {
    bool sound = info_ && Try([&] { Begin(picture.size); });
    if (!sound) return {};
    picture.pass([&](std::span<Rgba> strip, int) {
      for (size_t first = 0; sound && first < strip.size(); first += picture.size.x) {
        sound = Try([&] { png_write_row(png_, &strip[first].r); });
      }
    });
    return sound && Try([&] { png_write_end(png_, info_); }) ? std::move(file_) : "";
  }

 private:
  bool Try(const auto& step) {
    if (setjmp(png_jmpbuf(png_))) return false;
    step();
    return true;
  }

  void Begin(glm::ivec2 size) {
    const auto append = [](png_structp png, png_bytep bytes, size_t count) {
      static_cast<std::string*>(png_get_io_ptr(png))->append(bytes, bytes + count);
    };
    // Without a flush function libpng would use its own, which takes the pointer for a FILE.
    png_set_write_fn(png_, &file_, append, [](png_structp) {});
    png_set_IHDR(png_, info_, size.x, size.y, 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png_, info_);
  }

  std::string file_;
  png_structp png_ = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, LeavePng, Ignore);
  png_infop info_ = png_create_info_struct(png_);
};

// --- JPEG ---

struct JpegErrors : jpeg_error_mgr {
  // The library's own error_exit ends the process and its output_message prints; here a failure
  // jumps to `exit` and messages are dropped. `info->err` points to the base of this struct, so
  // the cast leads back to it.
  JpegErrors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr info) { longjmp(static_cast<JpegErrors*>(info->err)->exit, 1); };
    output_message = [](j_common_ptr) {};
  }
  std::jmp_buf exit;
};

// How a photo was taken, from the first directory of its EXIF mark.
Orientation OrientationOf(std::string_view mark) {
  constexpr std::string_view kExif = "Exif\0\0"sv;
  constexpr size_t kOrientation = 0x112, kEntryLength = 12;
  // Indexed by the EXIF value, where 0 and 1 mean upright. With 6, the top left pixel of a stored
  // 4 x 3 picture lands at (2, 0) of the upright 3 x 4 one: the first row becomes the right
  // column.
  constexpr Orientation kHeld[] = {{},
                                   {},
                                   {.fromRight = true},
                                   {.fromRight = true, .fromBelow = true},
                                   {.fromBelow = true},
                                   {.sideways = true},
                                   {.fromBelow = true, .sideways = true},
                                   {.fromRight = true, .fromBelow = true, .sideways = true},
                                   {.fromRight = true, .sideways = true}};
  // The second test makes sure that `mark[0]`, which tells the byte order, exists.
  if (!mark.starts_with(kExif) || mark.size() == kExif.size()) return {};
  mark.remove_prefix(kExif.size());
  // Bytes past the end of the mark count as zero, so a wrong offset reads nothing outside it.
  // After an 'I' the bytes 06 00 give 6; otherwise 00 06 do.
  const auto number = [mark](size_t first, size_t length) {
    size_t value = 0;
    for (size_t i = 0; i < length; ++i) {
      const size_t at = first + (mark[0] == 'I' ? length - 1 - i : i);  // the last byte may lead
      value = value << 8 | (at < mark.size() ? static_cast<uint8_t>(mark[at]) : 0);
    }
    return value;
  };
  // The directory's offset stands at byte 4. The directory opens with a count of 2 bytes; its
  // entries follow, each with its tag first and its value at byte 8.
  const size_t directory = number(4, 4), count = number(directory, 2);
  for (size_t i = 0; i < count; ++i) {
    const size_t entry = directory + 2 + i * kEntryLength;
    const size_t held = number(entry + 8, 2);
    if (number(entry, 2) == kOrientation && held < std::size(kHeld)) return kHeld[held];
  }
  return {};
}

// A phone's photo has many times the pixels of a screen, and is decoded much faster at a half, a
// quarter or an eighth of its size. It still fills any screen.
int DivisorFor(glm::ivec2 size) {
  constexpr int kShorterSide = 1080, kLongerSide = 1900, kMostDivisor = 8;
  const auto isLarge = [size](int divisor) {
    const glm::ivec2 left = size / divisor;
    return std::min(left.x, left.y) >= kShorterSide && std::max(left.x, left.y) >= kLongerSide;
  };
  // A picture of 4032 x 3024 ends at 2, since its quarter, 1008 x 756, is too small. Above
  // kMostPixels one halving is forced: 16384 x 2100 gives 2 although its half is only 1050 high.
  int divisor = size.x * size.y > int{kMostPixels} ? 2 : 1;
  while (divisor < kMostDivisor && isLarge(2 * divisor)) divisor *= 2;
  return divisor;
}

class JpegReader {
 public:
  JpegReader() {
    // jpeg_create_decompress clears the struct except for `err`, so the error handler goes in
    // before it and the progress monitor after it.
    info_.err = &errors_;
    jpeg_create_decompress(&info_);
    jpeg_save_markers(&info_, kExifMarker, 0xffff);
    info_.progress = &progress_;
    progress_.progress_monitor = [](j_common_ptr info) {
      const int scan = reinterpret_cast<j_decompress_ptr>(info)->input_scan_number;
      if (scan > kMostJpegScans) info->err->error_exit(info);
    };
  }
  ~JpegReader() { jpeg_destroy_decompress(&info_); }

  // Settles turn and scale, so it must come before Size and Read. The end mark is looked for only
  // behind what the library has consumed, so that of a preview inside the EXIF mark doesn't count.
  bool Open(std::string_view file) {
    if (setjmp(errors_.exit)) return false;
    jpeg_mem_src(&info_, reinterpret_cast<const uint8_t*>(file.data()), file.size());
    jpeg_read_header(&info_, TRUE);
    for (const jpeg_marker_struct* mark = info_.marker_list; mark; mark = mark->next) {
      const Orientation held =
          OrientationOf({reinterpret_cast<const char*>(mark->data), mark->data_length});
      // A later mark that tells of no turn must not undo an earlier one that does.
      if (!held.IsUpright()) held_ = held;
    }
    // The library would fill the rest of a cut file with grey.
    const bool isWhole = file.find(kJpegEnd, file.size() - info_.src->bytes_in_buffer) != file.npos;
    // The library holds all of a picture that comes in several scans, at up to 6 bytes a pixel.
    const size_t mostStored = kMostPixelsInAPhoto / (jpeg_has_multiple_scans(&info_) ? 2 : 1);
    // A file of 100,000 bytes can hold at most 51,200,000 pixels.
    const size_t mostPixels = std::min(mostStored, file.size() * kMostJpegPixelsInAByte);
    if (!isWhole || info_.jpeg_color_space == JCS_UNKNOWN ||
        !IsSane(info_.image_width, info_.image_height, mostPixels)) {
      return false;
    }
    // Must be set before jpeg_start_decompress. The library rounds up: a width of 4033 at 2 gives
    // 2017.
    info_.scale_denom = DivisorFor({info_.image_width, info_.image_height});
    jpeg_calc_output_dimensions(&info_);
    return true;
  }

  glm::ivec2 Size() const { return held_.Turned({info_.output_width, info_.output_height}); }

  bool Read(const TakeStrip& take) {
    if (held_.IsUpright()) return ReadStored(take);
    Pixels upright(Size());
    if (!ReadStored(CopyUpright(held_, upright))) return false;
    take(upright.data, 0);
    return true;
  }

 private:
  bool ReadStored(const TakeStrip& take) {
    bool sound = true;
    const auto readRow = [&](std::span<Rgba> row, int) {
      sound = sound && ReadRow(&row[0].r);
      if (IsForPrint()) InksToLight(row);
    };
    // Size gives the upright size; turning it once more gives back the stored one.
    const glm::ivec2 size = held_.Turned(Size());
    PassStrips(size.x, {0, size.y}, readRow, take);
    return sound;
  }

  bool IsForPrint() const { return info_.num_components == 4; }

  // Files with the printers' marker, which is nearly all, hold what each ink lets through.
  void InksToLight(std::span<Rgba> row) const {
    const auto through = [this](uint8_t ink) { return info_.saw_Adobe_marker ? ink : 255 - ink; };
    for (Rgba& pixel : row) {
      // The fourth byte holds black until it becomes an opaque alpha. A colour of 200 under a
      // black of 128 gives 200 * 128 / 255 = 100.
      const int black = through(std::exchange(pixel.a, 255));
      for (uint8_t* ink : {&pixel.r, &pixel.g, &pixel.b}) *ink = through(*ink) * black / 255;
    }
  }

  bool ReadRow(JSAMPROW row) {
    if (setjmp(errors_.exit)) return false;
    // The first row starts the decoder, so that its errors also land in the setjmp above. Both
    // colour spaces take four bytes a pixel, which fits a row of Rgba.
    if (!std::exchange(started_, true)) {
      info_.out_color_space = IsForPrint() ? JCS_CMYK : JCS_EXT_RGBA;
      jpeg_start_decompress(&info_);
    }
    return jpeg_read_scanlines(&info_, &row, 1) == 1;
  }

  Orientation held_;
  bool started_ = false;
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

  // The result points into `file_` and lives only as long as the writer; EncodeJpeg copies it
  // within the same expression. Alpha is not stored.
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

// A JPEG's size is the one after turning and shrinking, just as DecodePicture delivers it.
std::optional<PictureHeader> ReadPictureHeader(std::string_view file) {
  if (file.starts_with(kPngSignature)) return ReadPngHeader(file);
  JpegReader reader;
  if (!reader.Open(file)) return {};
  return PictureHeader{reader.Size()};
}

// The header is read here for the buffer's size and again by the decoder below; both see the same
// bytes, so the strips fit.
std::optional<Pixels> DecodePicture(std::string_view file) {
  const std::optional<PictureHeader> header = ReadPictureHeader(file);
  if (!header) return {};
  Pixels pixels(header->size);
  if (!DecodePicture(file, CopyInto(pixels))) return {};
  return pixels;
}

bool DecodePicture(std::string_view file, const TakeStrip& take) {
  if (file.starts_with(kPngSignature)) {
    const std::optional<PictureHeader> header = ReadPngHeader(file);
    return header && PngReader(file).Read(header->size, take);
  }
  JpegReader reader;
  return reader.Open(file) && reader.Read(take);
}

std::string EncodePng(const Pixels& pixels) {
  return EncodePng({pixels.size, [&](const TakeStrip& take) {
                      PassRows(pixels, {0, pixels.size.y}, take);
                    }});
}

std::string EncodePng(const Strips& picture) { return PngWriter().Write(picture); }

std::string EncodeJpeg(const Pixels& pixels, int quality) {
  return std::string(JpegWriter().Write(pixels, quality));
}

}  // namespace engine

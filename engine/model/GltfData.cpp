/*
 * Turns the bytes of a glTF file into a parsed model, then hands out its numbers and pictures with
 * their ranges checked. The constructor measures the JSON with CheckText before tinygltf sees it,
 * and files that it names are read through ReadNeighbour. Numbers goes by way of Unpack and View,
 * which hold an accessor against its view and a view against its buffer. What it reads is charged
 * to one budget, spent_, that lasts as long as the object.
 */
#include "engine/model/GltfData.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "engine/core/Assets.h"
#include "engine/io/Json.h"

namespace engine {
namespace {

constexpr size_t kMostNumbers = 128'000'000;
constexpr size_t kMostZeros = 500'000;
constexpr size_t kMostValues = 1'500'000;
constexpr std::string_view kKnownExtensions[] = {"KHR_materials_unlit", "KHR_mesh_quantization",
                                                 "KHR_texture_transform"};

struct Neighbours {
  Assets& assets;
  const std::string& folder;
};

bool ReadNeighbour(std::vector<unsigned char>* bytes, std::string*, const std::string& name,
                   void* user) {
  const auto& [assets, folder] = *static_cast<Neighbours*>(user);
  // A leading "./" is cut off, so that with the folder "props/" both "./a.bin" and "a.bin" become
  // "props/a.bin".
  const std::optional<std::string> file =
      assets.Read(folder + name.substr(name.starts_with("./") ? 2 : 0));
  if (file) bytes->assign(file->begin(), file->end());
  return file.has_value();
}

// Pictures are decoded when they are first drawn. One in a buffer stays there: its place has not
// been checked yet.
bool KeepPicture(tinygltf::Image* image, int, std::string*, std::string*, int, int,
                 const unsigned char* bytes, int size, void*) {
  if (image->bufferView < 0) image->image.assign(bytes, bytes + size);
  return true;
}

template <class T>
T Raw(const char* bytes) {
  // A copy, because the bytes may lie at an address that is not aligned for T.
  T value;
  std::memcpy(&value, bytes, sizeof value);
  return value;
}

template <class T>
float Whole(const char* bytes, bool normalized) {
  const float value = Raw<T>(bytes);
  // The signed types have one more step below zero than above: the byte -128 gives -128 / 127,
  // about -1.008, and is raised to -1.
  return normalized ? std::max(value / static_cast<float>(std::numeric_limits<T>::max()), -1.0f)
                    : value;
}

float Number(const char* bytes, int type, bool normalized) {
  // clang-format off
  switch (type) {
    case TINYGLTF_COMPONENT_TYPE_FLOAT:          return Raw<float>(bytes);
    case TINYGLTF_COMPONENT_TYPE_BYTE:           return Whole<int8_t>(bytes, normalized);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:  return Whole<uint8_t>(bytes, normalized);
    case TINYGLTF_COMPONENT_TYPE_SHORT:          return Whole<int16_t>(bytes, normalized);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return Whole<uint16_t>(bytes, normalized);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:   return Whole<uint32_t>(bytes, normalized);
  }
  // clang-format on
  throw std::runtime_error("numbers of an unknown kind");
}

// The JSON of a binary file, whose chunks must lie inside it.
std::string_view TextChunk(std::string_view file) {
  constexpr size_t kFileHeader = 12, kChunkHeader = 8;
  size_t end = kFileHeader;
  while (end + kChunkHeader <= file.size()) end += kChunkHeader + Raw<uint32_t>(&file[end]);
  // A lone chunk of 100 bytes ends at 12 + 8 + 100 = 120, which must be the file's size. Landing
  // beyond it means a chunk that runs out of the file, short of it a few bytes too many.
  if (end == kFileHeader || end != file.size()) throw std::runtime_error("it is cut short");
  return file.substr(kFileHeader + kChunkHeader, Raw<uint32_t>(&file[kFileHeader]));
}

// The parser makes 300 bytes of most empty objects, but 500 of a node and 2,000 of a material.
// `key` goes on to the text's end, and escapes may hide it.
size_t PriceOfValuesIn(std::string_view key) {
  const std::string_view plain = key.substr(0, key.find_first_of("\"\\"));
  if (plain == "nodes") return 2;
  // A key that stops at a backslash can't be compared as it stands, so it takes the highest price.
  return plain == "materials" || key.substr(plain.size()).starts_with('\\') ? 10 : 1;
}

// The parser follows any nesting by recursion.
void CheckText(std::string_view json) {
  bool inText = false;
  size_t values = 0, price = 1;
  for (int64_t at = 0, depth = 0; at < std::ssize(json); ++at) {
    const char sign = json[at];
    if (sign == '"') inText = !inText;
    if (inText) {
      if (sign == '"' && depth == 1) price = PriceOfValuesIn(json.substr(at + 1));
      at += sign == '\\';
    } else if (sign == '[' || sign == '{') {
      if (++depth > kDeepestJson) throw std::runtime_error("it is nested too deeply");
      values += price;
    } else if (sign == ']' || sign == '}') {
      --depth;
    } else if (sign == ',') {
      values += price;
    }
  }
  if (values > kMostValues) throw std::runtime_error("it has too many values");
}

}  // namespace

GltfData::GltfData(std::string_view file, Assets& assets, const std::string& folder) {
  const bool binary = file.starts_with("glTF");
  CheckText(binary ? TextChunk(file) : file);

  std::string error, warning;
  Neighbours neighbours{assets, folder};
  tinygltf::TinyGLTF parser;
  parser.SetImageLoader(KeepPicture, nullptr);
  // The parser asks whether a file exists before it reads it. The answer is yes for each name, and
  // ReadNeighbour reports the missing ones.
  parser.SetFsCallbacks({[](const std::string&, void*) { return true; },
                         [](const std::string& name, void*) { return name; }, ReadNeighbour,
                         nullptr, &neighbours});
  const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
  const bool parsed =
      binary ? parser.LoadBinaryFromMemory(&gltf, &error, &warning, bytes, file.size())
             : parser.LoadASCIIFromString(&gltf, &error, &warning, file.data(), file.size(), "");
  // Comes before the look at parsed, so that a file that failed for want of an extension names it
  // instead of the parser's error.
  for (const std::string& extension : gltf.extensionsRequired) {
    if (std::ranges::count(kKnownExtensions, extension) == 0) {
      throw std::runtime_error("it needs the extension " + extension);
    }
  }
  if (!parsed) throw std::runtime_error(error.substr(0, error.find('\n')));
}

void GltfData::Spend(size_t numbers) {
  // Subtracting keeps the sum from wrapping, as spent_ never passes kMostNumbers. With 100 million
  // spent, a request for 30 million meets 28 million left and throws.
  if (numbers > kMostNumbers - spent_) throw std::runtime_error("it is too big");
  spent_ += numbers;
}

int GltfData::Width(int accessor) const {
  return tinygltf::GetNumComponentsInType(Item(gltf.accessors, accessor).type);
}

std::string_view GltfData::View(int bufferView) const {
  const tinygltf::BufferView& view = Item(gltf.bufferViews, bufferView);
  const std::vector<unsigned char>& bytes = Item(gltf.buffers, view.buffer).data;
  // The offset is checked first, or the subtraction after it could wrap. The result points into
  // gltf.buffers and lasts only while those stay as they are.
  if (view.byteOffset > bytes.size() || view.byteLength > bytes.size() - view.byteOffset) {
    throw std::runtime_error("a view leaves its buffer");
  }
  return {reinterpret_cast<const char*>(bytes.data()) + view.byteOffset, view.byteLength};
}

std::string_view GltfData::Picture(int index) const {
  const tinygltf::Image& image = Item(gltf.images, index);
  if (image.bufferView >= 0) return View(image.bufferView);
  return {reinterpret_cast<const char*>(image.image.data()), image.image.size()};
}

std::vector<float> GltfData::Unpack(int bufferView, size_t offset, size_t count, int width,
                                    int type, bool normalized) const {
  const std::string_view bytes = View(bufferView);
  // An unknown type has a size of -1, which would become huge as a size_t. With 1 instead, Number
  // refuses the type at the first element.
  const size_t size = std::max(tinygltf::GetComponentSizeInBytes(type), 1);
  const size_t stride = std::max(gltf.bufferViews[bufferView].byteStride, size * width);
  if (count == 0) return {};
  // The last element needs no gap after it: three of 12 bytes at a stride of 16 take 2 * 16 + 12 =
  // 44 bytes. An empty accessor has returned by now, since count - 1 would wrap.
  if (offset > bytes.size() || (count - 1) * stride + size * width > bytes.size() - offset) {
    throw std::runtime_error("an accessor leaves its view");
  }
  std::vector<float> numbers(count * width);
  auto next = numbers.begin();
  for (size_t i = 0; i < count; ++i) {
    const char* item = &bytes[offset + i * stride];
    for (int k = 0; k < width; ++k) *next++ = Number(item + k * size, type, normalized);
  }
  if (!std::ranges::all_of(numbers, [](float number) { return std::isfinite(number); })) {
    throw std::runtime_error("a number is not finite");
  }
  return numbers;
}

std::vector<float> GltfData::Numbers(int index, int width) {
  const tinygltf::Accessor& accessor = Item(gltf.accessors, index);
  if (Width(index) != width) throw std::runtime_error("an accessor is of the wrong type");
  // One without a view has no bytes to hold its count against.
  if (accessor.bufferView < 0 && accessor.count > kMostZeros)
    throw std::runtime_error("it is too big");
  // One call for each component avoids count * width, which could overflow. After them the product
  // is known to fit the budget.
  for (int i = 0; i < width; ++i) Spend(accessor.count);
  std::vector<float> numbers =
      accessor.bufferView < 0 ? std::vector<float>(accessor.count * width)
                              : Unpack(accessor.bufferView, accessor.byteOffset, accessor.count,
                                       width, accessor.componentType, accessor.normalized);
  const auto& sparse = accessor.sparse;
  if (!sparse.isSparse) return numbers;

  Spend(sparse.count);
  const std::vector<float> places = Unpack(sparse.indices.bufferView, sparse.indices.byteOffset,
                                           sparse.count, 1, sparse.indices.componentType, false);
  const std::vector<float> values =
      Unpack(sparse.values.bufferView, sparse.values.byteOffset, sparse.count, width,
             accessor.componentType, accessor.normalized);
  for (size_t i = 0; i < places.size(); ++i) {
    // Compared as doubles, which hold the count exactly. A float would round a count of 16,777,217
    // down to 16,777,216 and turn away the last index.
    if (places[i] < 0 || double{places[i]} >= accessor.count) {
      throw std::runtime_error("a sparse value lies outside its accessor");
    }
    // Replaces a whole element; where an index repeats, the later value stays.
    std::copy_n(&values[i * width], width, &numbers[static_cast<size_t>(places[i]) * width]);
  }
  return numbers;
}

}  // namespace engine

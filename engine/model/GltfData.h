#pragma once

#include <tiny_gltf.h>

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Assets;

// A parsed glTF file with checked access: models are downloaded, so no number in one is trusted.
// Whatever does not fit throws.
class GltfData {
 public:
  GltfData(std::string_view file, Assets& assets, const std::string& folder);

  template <class T>
  static const T& Item(const std::vector<T>& list, int index) {
    if (index < 0 || index >= std::ssize(list)) throw std::runtime_error("an index names nothing");
    return list[index];
  }

  // The numbers of an accessor whose elements have `width` of them; all are finite.
  std::vector<float> Numbers(int accessor, int width);
  int Width(int accessor) const;
  std::string_view Picture(int image) const;  // the bytes of its file

  // Counts numbers that are kept or worked through, so that a small file can't ask for many.
  void Spend(size_t numbers);

  tinygltf::Model gltf;

 private:
  std::string_view View(int bufferView) const;
  std::vector<float> Unpack(int bufferView, size_t offset, size_t count, int width, int type,
                            bool normalized) const;

  size_t spent_ = 0;
};

}  // namespace engine

#pragma once

#include <nlohmann/json.hpp>
#include <span>
#include <string>

#include "tools/clay/ClayFigure.h"

namespace tools {

// A binary glTF file that starts with a figure's bones, each the node of its own number.
class GlbFile {
 public:
  struct Shape {
    std::string name;
    Clay clay;
  };

  explicit GlbFile(const ClayFigure& figure);

  void AddBody();  // with a single bone at the origin it needs no skin
  // Hangs on a bone as it is; each shape has the same points in other places.
  void AddFace(const Clay& face, std::span<const Shape> shapes, int bone);
  void AddClip(const std::string& name, const Motion& motion);

  std::string Bytes() const;

 private:
  int Append(const char* list, Json item);
  template <class T>
  int View(const std::vector<T>& items);
  template <class T>
  int Accessor(const std::vector<T>& items, const char* type, int component, Json more = {});
  Json Primitive(const Clay& clay);
  int Shifts(const Clay& from, const Clay& to);

  const ClayFigure& figure_;
  Json gltf_;
  std::string buffer_;
};

}  // namespace tools

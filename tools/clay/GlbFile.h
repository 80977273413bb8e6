#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <span>
#include <string>

#include "tools/clay/ClayFigure.h"

namespace tools {

// A binary glTF file. One with a body starts with the figure's bones, each the node of its own
// number. One of clips alone only names the bones that they set.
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
  void AddBones();
  int NodeOf(int bone);
  template <class T>
  int View(const std::vector<T>& items);
  template <class T>
  int Accessor(const std::vector<T>& items, const char* type, int component, Json more = {});
  Json Primitive(const Clay& clay);
  int Shifts(const Clay& from, const Clay& to);

  const ClayFigure& figure_;
  std::map<int, int> named_;  // the nodes of a file without a body, by bone
  Json gltf_;
  std::string buffer_;
};

}  // namespace tools

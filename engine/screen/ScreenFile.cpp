/*
 * Reads an XML file into a tree and turns a fault at a byte offset into an error that names file
 * and line. Load keeps the text beside the tree, because each refusal, during the load or later,
 * counts the newlines in it. Theme fills its maps from the built-in assets through the same loader
 * and then lets the file go.
 */
#include "engine/screen/ScreenFile.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr size_t kMostBytes = 4 << 20;  // a tree takes up to 20 times as much

}  // namespace

std::shared_ptr<ScreenFile> ScreenFile::Load(Assets& assets, const std::string& path) {
  auto file = std::make_shared<ScreenFile>();
  file->path_ = path + ".xml";
  std::optional<std::string> text = assets.Read(file->path_);
  if (!text) throw std::runtime_error("there is no screen " + path);
  file->text_ = std::move(*text);
  if (file->text_.size() > kMostBytes) file->RefuseAt(0, "the file is too big");
  // load_buffer parses a copy, so text_ stays as it was read and the offsets still fit it.
  const pugi::xml_parse_result result =
      file->document_.load_buffer(file->text_.data(), file->text_.size());
  if (!result) file->RefuseAt(result.offset, result.description());
  return file;
}

void ScreenFile::Refuse(pugi::xml_node node, const std::string& why) const {
  RefuseAt(node.offset_debug(), why);
}

std::string ScreenFile::PlaceOf(pugi::xml_node node) const { return PlaceAt(node.offset_debug()); }

void ScreenFile::RefuseAt(ptrdiff_t offset, const std::string& why) const {
  throw ScreenError(PlaceAt(offset) + ": " + why);
}

std::string ScreenFile::PlaceAt(ptrdiff_t offset) const {
  const auto end = text_.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text_));
  const auto line = 1 + std::count(text_.begin(), end, '\n');
  return path_ + ":" + std::to_string(line);
}

Theme::Theme() {
  Guarded([this] {
    const auto file = ScreenFile::Load(BuiltIn(), "Theme");
    // Where groups share a name, the later one wins.
    for (pugi::xml_node group : file->Top().children("Parameters"))
      for (pugi::xml_attribute entry : group.attributes()) parameters[entry.name()] = entry.value();
    for (pugi::xml_attribute entry : file->Top().child("Layers").attributes())
      layers[entry.name()] = entry.as_int();
  });
}

}  // namespace engine

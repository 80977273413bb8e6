#pragma once

#include <map>
#include <memory>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>

#include "engine/core/Assets.h"

namespace engine {

// A fault in a screen's file; its text starts with file and line.
struct ScreenError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One parsed XML file.
class ScreenFile {
 public:
  static std::shared_ptr<ScreenFile> Load(Assets& assets, const std::string& path);  // throws

  pugi::xml_node Top() const { return document_.document_element(); }
  [[noreturn]] void Refuse(pugi::xml_node node, const std::string& why) const;
  std::string PlaceOf(pugi::xml_node node) const;  // "FILE:LINE"

 private:
  [[noreturn]] void RefuseAt(ptrdiff_t offset, const std::string& why) const;
  std::string PlaceAt(ptrdiff_t offset) const;

  std::string path_;
  std::string text_;
  pugi::xml_document document_;
};

using Parameters = std::map<std::string, std::string, std::less<>>;

// resources/Theme.xml: the parameters that every screen knows, and the names of the layers.
struct Theme {
  Theme();

  Parameters parameters;
  std::map<std::string, int, std::less<>> layers;
};

}  // namespace engine

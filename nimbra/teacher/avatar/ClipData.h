#pragma once

#include <optional>
#include <string>

#include "nimbra/framework/UrlParser.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// One body clip of the teacher, and the prop that goes with it.
struct ClipData {
  struct ItemClipData {
    std::string id;
    UrlParser url;
  };

  const std::string& Path() const { return url.OrginURL(); }
  std::string Name() const { return url.Name(); }  // by which it is played

  std::string id;
  UrlParser url;
  std::optional<ItemClipData> Item;
};

namespace LectureDataParser {
// An address stays empty where the bundle mapping does not know the path.
ClipData ToClipData(const Lecture::Clip& clip);
}  // namespace LectureDataParser

}  // namespace nimbra

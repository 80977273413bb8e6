#include "nimbra/lesson/parts/PhonicsSplit.h"

#include "engine/io/Format.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

PhonicsSplit PhonicsSplit::Of(const Lecture::Word& word) {
  PhonicsSplit split;
  for (const Lecture::EtymonItem& item : word.etymon_config().items()) {
    const Place place = item.state() != "assist" ? Root : split.Has(Left) ? Right : Left;
    split.parts[place] = {item.chars(), item.animoji_id()};
  }

  // A lone side part may be an ending: "jump" and "ing".
  auto& [left, root, right] = split.parts;
  const auto spell = [&](const Part& first, const Part& second) {
    return engine::ToLower(first.letters + second.letters) == engine::ToLower(word.name());
  };
  if (!split.Has(Right) && spell(root, left) && !spell(left, root)) std::swap(left, right);
  return split;
}

}  // namespace nimbra

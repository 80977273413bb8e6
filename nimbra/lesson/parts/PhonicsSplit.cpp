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

  // A lone side part may be an ending, as in "jump" and "ing", and the root may stand at an end, as
  // in "a", "pp" and "le". The root stays in the middle where the word can be read so.
  constexpr std::array<std::array<int, 3>, 4> kOrders{
      {{Left, Root, Right}, {Right, Root, Left}, {Left, Right, Root}, {Root, Left, Right}}};
  for (const auto& [left, middle, right] : kOrders) {
    const std::array parts{split.parts[left], split.parts[middle], split.parts[right]};
    const std::string spelling = parts[Left].letters + parts[Root].letters + parts[Right].letters;
    if (engine::ToLower(spelling) == engine::ToLower(word.name())) return {parts};
  }
  return split;
}

}  // namespace nimbra

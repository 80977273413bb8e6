#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// Cards on a string, each with the picture of a word or of a page. They are pegged one after the
// other, so that no frame decodes more than one picture. Without any the string is hidden, too.
class Garland final : public Component {
 public:
  static constexpr size_t kMost = 6;

  struct Item {
    std::string picture;  // its address
    std::string word;     // below the picture; may be empty
    bool cutOut = false;  // the picture has no background

    static Item Of(const Lecture::Word& word);
    static Item Of(const Lecture::BookPage& page);
    bool operator==(const Item&) const = default;
  };

  // A new one before a module, tied at that share of its height.
  static Garland& Across(SceneObject* module, float height);

  void Describe(Fields& fields) override;
  void Hang(const std::vector<Item>& items);

  Decoration<SceneObject> Row, String;
  Vec2 Room{1240, 320};  // for the cards, which grow to fill it
  float delay = 0;       // seconds before the first is pegged
  bool flies = false;    // balloons carry the cards away again

 private:
  void LayRow(const Refs<SceneObject>& cards);
  Routine HangOneByOne(Refs<SceneObject> cards);
  Routine FlyAway(Refs<SceneObject> cards);
};

}  // namespace nimbra

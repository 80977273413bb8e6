/*
 * Turns items into picture cards, fits them as one row into the given room and pegs them along a
 * sagging string. Hang makes all the cards hidden, LayRow scales and places them, and a routine
 * then shows them one after the other. The layout needs the complete row, because a single scale
 * and the centring depend on the sum of the widths.
 */
#include "nimbra/lesson/hud/Garland.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kPictureHeight = 210, kWordHeight = 52;
constexpr float kRim = 16;
constexpr float kGap = 34;
constexpr float kLargest = 1.55f;
constexpr float kSag = 0.7f;  // how deep the string hangs, as a share of its picture's height
constexpr float kBetweenCards = 0.12f;

const std::string& FirstFilled(const std::string& one, const std::string& other) {
  return one.empty() ? other : one;
}

}  // namespace

Garland::Item Garland::Item::Of(const Lecture::Word& word) {
  const std::string& text = FirstFilled(word.word(), word.name());
  // The picture of a letter is that letter.
  return {FirstFilled(word.pic_cartoon_select(), word.pic_cartoon_color()),
          text.size() > 1 ? text : ""};
}

Garland::Item Garland::Item::Of(const Lecture::BookPage& page) {
  return {DataTransTool::GetPicUrl(&page), ""};
}

Garland& Garland::Across(SceneObject* module, float height) {
  SceneObject* garland = Instantiate("LessonModule/Parts/Garland", module);
  // A height of 0.75 on a module 1080 high ties it 270 above the middle.
  garland->SetLocalPosition({0, (height - 0.5f) * module->Size().y, 0});
  return *garland->Get<Garland>();
}

void Garland::Describe(Fields& fields) {
  fields("Row", Row)("String", String)("Room", Room)("delay", delay);
}

void Garland::Hang(const std::vector<Item>& items) {
  Refs<SceneObject> cards;
  for (const Item& item : items) {
    // Counts cards, not items, so an unreadable picture doesn't use up one of the places.
    if (cards.size() == kMost) break;
    // One that can't be read comes as a single pixel.
    const auto picture = DownloadManager::S().GetDownloadedImage(item.picture);
    if (picture->Size() == glm::ivec2(1)) continue;

    SceneObject* card = Instantiate("LessonModule/Parts/GarlandCard", Row);
    card->SetActive(false);
    // The width follows the picture's proportions: 400 by 300 becomes 280 by 210. With the rim
    // that card is 312 wide and 242 high, or 294 high with a word below.
    const float width = kPictureHeight * picture->Width() / picture->Height();
    const float below = item.word.empty() ? kRim : kRim + kWordHeight;
    card->SetSize(Vec2(width + 2 * kRim, kRim + kPictureHeight + below));
    RawImage* image = card->FindBelow<RawImage>();
    image->object->SetOffsets({kRim, below}, Vec2(-kRim));
    image->texture = picture;
    card->FindBelow<Text>()->SetText(item.word);
    cards.emplace_back(card);
  }
  object->SetActive(!cards.empty());
  // LayRow relies on this: an empty row would have a width of -34 and a height of 0 to divide by.
  if (cards.empty()) return;
  LayRow(cards);
  StartRoutine(HangOneByOne(std::move(cards)));
}

// The cards hang side by side, each from its own place on the string.
void Garland::LayRow(const Refs<SceneObject>& cards) {
  // Starts one gap short, as there is one gap fewer than cards: two of 312 make 658.
  Vec2 size(-kGap, 0);
  for (const SceneObject* card : cards)
    size = {size.x + card->Size().x + kGap, std::max(size.y, card->Size().y)};
  // The tightest limit wins. For those two cards, 242 high in a room of 1240 by 320, the height
  // decides: 320 / 242 is about 1.32, below the 1.88 of the width.
  const float scale = std::min({kLargest, Room.x / size.x, Room.y / size.y});
  Row->SetLocalScale(scale);

  float x = -size.x / 2;
  for (SceneObject* card : cards) {
    const float middle = x + card->Size().x / 2;
    // The string's own width isn't scaled with the row, so the card's middle is scaled to find its
    // share of it. The drop is a parabola, 0 at both ends and 0.7 of the string's height at the
    // centre; at a quarter of the way it is 0.525. It is divided by the scale again because the
    // card's position is inside the scaled row.
    const float share = middle * scale / String->Size().x + 0.5f;
    const float drop = 4 * kSag * String->Size().y * share * (1 - share);
    card->SetLocalPosition({middle, -drop / scale, 0});
    x += card->Size().x + kGap;
  }
}

Routine Garland::HangOneByOne(Refs<SceneObject> cards) {
  String->SetActive(false);
  co_await Seconds(delay);
  String->SetActive(true);
  for (SceneObject* card : cards) {
    card->SetActive(true);
    co_await Seconds(kBetweenCards);
  }
}

}  // namespace nimbra

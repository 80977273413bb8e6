#include "nimbra/games/gallery/GalleryFrame.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/lesson/book/BookFigures.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/props/PictureShape.h"

namespace nimbra {
namespace {

constexpr float kPopScale = 1.3f;
constexpr float kPopSeconds = 0.25f;
constexpr float kHop = 30, kHopSeconds = 0.2f;
constexpr float kPaleSeconds = 0.3f;
constexpr float kShown = 0.75f;       // of a wide page's width, at most
constexpr Vec2 kOffCenter{0.27f, 0};  // for the page's other figures to come into the picture
// Of a page whose figures act, in its units.
constexpr float kNarrowest = 1070, kWidest = 1470;
constexpr float kLowest = 1090;  // without the sky that nothing flies in
constexpr float kOverFigures = 60;
constexpr float kNamed = 300;       // from the middle of what a word names to its side
constexpr float kBroadest = 1.17f;  // a frame, in its heights, where a lower part would do
constexpr float kAside = 110;       // so far its figures may be off the picture's middle
constexpr int kMoments = 24;        // in which they are measured
// How the bones begin of what they stand behind, as the course tool's `MovingPages` writes them.
constexpr char kFront[] = "in-front-of-figures";

}  // namespace

void GalleryFrame::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Sprites", Sprites)("Frame", Frame)("Picture", Picture)("Word", Word);
  fields("Tick", Tick)("Light", Light)("Flowers", Flowers);
  fields("Figures", Figures)("Veil", Veil);
}

void GalleryFrame::Show(int page, std::shared_ptr<Texture> picture, std::string word,
                        std::optional<Vec2> place) {
  Index = page;
  width_ = object->Size().x;
  Frame->sprite = RandomItem(Sprites);
  Picture->texture = std::move(picture);
  Word->SetText(std::move(word));
  place_ = place;
}

// Picture and figures are cut alike.
void GalleryFrame::SetHeight(float height) {
  const Vec2 page = acted_ ? kPageUnits : FitPicture(Picture->texture.get(), kPageUnits);
  Vec2 size{width_, height};
  if (acted_) size.x = height * acted_->Size().x / acted_->Size().y;
  // A picture of another shape than a book's has a frame of its own.
  if (page.x < kPageUnits.x) size.x = std::min(size.x, height * page.x / page.y);
  if (page.y < kPageUnits.y) size.y = std::min(height, size.x * page.y / (kShown * page.x));
  object->SetSize(size);
  const Rect part = acted_.value_or(PartAround(place_.value_or(kPageUnits / 2.0f), page));
  const Vec2 beyond = kPageUnits - part.max;
  Picture->uvRect = {part.min / page, part.Size() / page};
  Figures->SetAnchors(Vec2(-part.min.x, -beyond.y) / part.Size(),
                      Vec2(1) + Vec2(beyond.x, part.min.y) / part.Size());
}

// Parts of the page are measured from its upper left corner; the place is one of a book's page.
Rect GalleryFrame::PartAround(Vec2 place, Vec2 page) const {
  const Vec2 shape = object->Size(), most{std::min(page.x, kShown * kPageUnits.x), page.y};
  const Vec2 shown = shape * std::min(most.x / shape.x, most.y / shape.y);
  place *= page / kPageUnits;
  const Vec2 middle =
      glm::clamp(page / 2.0f, place - kOffCenter * shown, place + kOffCenter * shown);
  const Vec2 corner = glm::clamp(middle - shown / 2.0f, Vec2(0), page - shown);
  return {corner, corner + shown};
}

void GalleryFrame::Enliven(BookFigures& figures) {
  if (Figures) actors_ = figures.Enliven(*Picture, *Figures, Index);
  if (!actors_) return;
  Rect drawn = actors_->DrawnRect(kFront);
  for (int i = 1; i < kMoments; ++i) {
    actors_->SetTime(actors_->Duration() * i / kMoments);
    const Rect now = actors_->DrawnRect(kFront);
    drawn = {glm::min(drawn.min, now.min), glm::max(drawn.max, now.max)};
  }
  actors_->SetTime(0);
  // Nobody sees what lies beyond the page.
  drawn = {glm::max(drawn.min, -kPageUnits / 2.0f), glm::min(drawn.max, kPageUnits / 2.0f)};

  // The word may name something that doesn't act, such as a house. It has what room they leave.
  float left = kPageUnits.x / 2 + drawn.min.x, right = kPageUnits.x / 2 + drawn.max.x;
  const float named = place_ ? place_->x : left;
  if (named > right) right = std::max(right, std::min(named + kNamed, left + kWidest));
  if (named < left) left = std::min(left, std::max(named - kNamed, right - kWidest));

  // No wider than need be: what stands at its sides would be cut.
  const float needed = right - left;
  const float width = std::clamp(needed, kNarrowest, kWidest);
  const float aside = std::min(kAside, std::max(width - needed, 0.0f) / 2);
  const float center = (left + right) / 2;
  const float middle = std::clamp(kPageUnits.x / 2, center - aside, center + aside);
  const float from = std::clamp(middle - width / 2, 0.0f, kPageUnits.x - width);

  const float head = kPageUnits.y / 2 + drawn.max.y + kOverFigures;
  const float height = std::min(std::max({kLowest, width / kBroadest, head}), kPageUnits.y);
  acted_ = {{from, kPageUnits.y - height}, {from + width, kPageUnits.y}};
}

void GalleryFrame::ShowWord(Color color) {
  Word->color = color;
  Word->object->Parent()->SetActive(!Word->GetText().empty());
}

void GalleryFrame::MarkFound(Color color) {
  found_ = true;
  ShowWord(color);
  Tick->SetActive(true);
  Flowers->SetActive(true);
  float delay = 0;
  for (SceneObject* flower : Flowers->Children())
    Tween::Scale(flower, 0, 0.4f).From().With(Ease::OutBack).After(delay += 0.08f);
}

// The light is only for a picture that may be chosen. A pale one lies below a veil, or the limbs of
// its figures would show through them.
void GalleryFrame::SetColor(Color color) {
  Picture->color = color.WithAlpha(1);
  if (actors_) actors_->color = Picture->color;
  Tween::Tint(Frame, color, kPaleSeconds);
  Tween::Fade(Veil, 1 - color.a, kPaleSeconds);
  Light->SetActive(color == kWhite);
}

void GalleryFrame::Pop(float hold) {
  if (!tapped_.Running()) tapped_ = StartRoutine(Popping(hold));
}

Routine GalleryFrame::Popping(float hold) {
  co_await Tween::Scale(Frame->object, kPopScale, kPopSeconds).With(Ease::Linear);
  co_await Tween::Scale(Frame->object, 1.0f, kPopSeconds / 2).With(Ease::Linear).After(hold);
}

void GalleryFrame::OnLateUpdate() {
  SceneObject& frame = *Frame->object;
  const float half = frame.Size().x / 2 * frame.LocalScale().x;
  const float grown = std::max(half - frame.Size().x / 2, 0.0f);
  if (grown == 0 && frame.LocalPosition().x == 0) return;
  const SceneObject& hall = *object->FindAbove<GameModule>()->object;
  const auto edge = [&](Vec2 corner) { return object->ToLocal(hall.ToWorld({corner, 0})).x; };
  const float left = edge(hall.LocalRect().min) + half, right = edge(hall.LocalRect().max) - half;
  const float lean = std::min(std::max(0.0f, left), right);
  frame.SetLocalPosition({std::clamp(lean, -grown, grown), frame.LocalPosition().y, 0});
}

void GalleryFrame::Hop() {
  Tween::MoveLocal(Frame->object, {0, kHop, 0}, kHopSeconds).With(Ease::OutQuad).PingPong(2);
}

void GalleryFrame::Swell() {
  tapped_.Stop();
  tapped_ = StartRoutine(Over(0.5f, [this](float share) {
    Frame->object->SetLocalScale(1 + 0.2f * std::sin(share * std::numbers::pi_v<float>));
  }));
}

}  // namespace nimbra

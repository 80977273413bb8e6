#include "nimbra/games/gallery/GalleryFrame.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/book/BookFigures.h"
#include "nimbra/lesson/book/PageWords.h"

namespace nimbra {
namespace {

constexpr float kPopScale = 1.3f;
constexpr float kPopSeconds = 0.25f;
constexpr float kShown = 0.75f;       // of the page's width, at most
constexpr Vec2 kOffCenter{0.27f, 0};  // for the page's other figures to come into the picture
// Of a page whose figures act, in its units.
constexpr float kNarrowest = 1070, kWidest = 1470;
constexpr float kAside = 110;  // so far its figures may be off the picture's middle
constexpr int kMoments = 24;   // in which they are measured

}  // namespace

void GalleryFrame::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Sprites", Sprites)("Frame", Frame)("Picture", Picture)("Word", Word);
  fields("Tick", Tick)("Light", Light)("Flowers", Flowers);
  fields("Figures", Figures)("Curtains", Curtains);
}

void GalleryFrame::Show(int page, std::shared_ptr<Texture> picture, std::string word, Vec2 place) {
  Index = page;
  Frame->sprite = RandomItem(Sprites);
  Picture->texture = std::move(picture);
  Word->SetText(std::move(word));
  place_ = place;
}

// Picture and figures are cut alike.
void GalleryFrame::SetHeight(float height) {
  const float width = acted_ ? height * acted_->Size().x / acted_->Size().y : object->Size().x;
  object->SetSize({width, height});
  const Rect part = acted_.value_or(PartAround(place_));
  const Vec2 beyond = kPageUnits - part.max;
  Picture->uvRect = {part.min / kPageUnits, part.Size() / kPageUnits};
  Figures->SetAnchors(Vec2(-part.min.x, -beyond.y) / part.Size(),
                      Vec2(1) + Vec2(beyond.x, part.min.y) / part.Size());
  if (actors_) actors_->object->SetLocalScale(Figures->Size().x / kPageUnits.x);
}

// Parts of the page are measured from its upper left corner.
Rect GalleryFrame::PartAround(Vec2 place) const {
  const Vec2 shape = object->Size();
  const Vec2 shown = shape * std::min(kShown * kPageUnits.x / shape.x, kPageUnits.y / shape.y);
  const Vec2 middle =
      glm::clamp(kPageUnits / 2.0f, place - kOffCenter * shown, place + kOffCenter * shown);
  const Vec2 corner = glm::clamp(middle - shown / 2.0f, Vec2(0), kPageUnits - shown);
  return {corner, corner + shown};
}

void GalleryFrame::Enliven(BookFigures& figures) {
  actors_ = figures.Enliven(*Picture, *Figures, Index);
  if (!actors_) return;
  float left = kPageUnits.x, right = 0;
  for (int i = 0; i < kMoments; ++i) {
    actors_->SetTime(actors_->Duration() * i / kMoments);
    const Rect drawn = actors_->DrawnRect();
    left = std::min(left, kPageUnits.x / 2 + drawn.min.x);
    right = std::max(right, kPageUnits.x / 2 + drawn.max.x);
  }
  actors_->SetTime(0);

  // In the page's whole height, and no wider than need be: what stands at its sides would be cut.
  const float width = std::clamp(right - left, kNarrowest, kWidest);
  const float aside = std::min(kAside, std::max(width - (right - left), 0.0f) / 2);
  const float center = (left + right) / 2;
  const float middle = std::clamp(kPageUnits.x / 2, center - aside, center + aside);
  const float from = std::clamp(middle - width / 2, 0.0f, kPageUnits.x - width);
  acted_ = {{from, 0}, {from + width, kPageUnits.y}};
}

void GalleryFrame::ShowWord(Color color) {
  Word->color = color;
  Word->object->Parent()->SetActive(!Word->GetText().empty());
}

void GalleryFrame::MarkFound(Color color) {
  ShowWord(color);
  Tick->SetActive(true);
  Flowers->SetActive(true);
  float delay = 0;
  for (SceneObject* flower : Flowers->Children())
    Tween::Scale(flower, 0, 0.4f).From().With(Ease::OutBack).After(delay += 0.08f);
}

// The light is only for a picture that may be chosen. Figures get darker in place of transparent,
// or their limbs would show through them.
void GalleryFrame::SetColor(Color color) {
  Frame->color = Picture->color = color;
  if (actors_) actors_->color = Lerp(kBlack, color, std::sqrt(color.a)).WithAlpha(1);
  Light->SetActive(color == kWhite);
}

void GalleryFrame::DrawCurtains() {
  for (SceneObject* curtain : Curtains) {
    curtain->SetActive(true);
    Tween::Scale(curtain, 1, 0.5f).With(Ease::OutSine);
  }
}

void GalleryFrame::Pop(float hold) {
  if (!tapped_.Running()) tapped_ = StartRoutine(Popping(hold));
}

Routine GalleryFrame::Popping(float hold) {
  co_await Tween::Scale(Frame->object, kPopScale, kPopSeconds).With(Ease::Linear);
  co_await Tween::Scale(Frame->object, 1.0f, kPopSeconds / 2).With(Ease::Linear).After(hold);
}

void GalleryFrame::Swell() {
  tapped_.Stop();
  tapped_ = StartRoutine(Over(0.5f, [this](float share) {
    Frame->object->SetLocalScale(1 + 0.2f * std::sin(share * std::numbers::pi_v<float>));
  }));
}

}  // namespace nimbra

#include "nimbra/games/gallery/GalleryFrame.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/book/BookFigures.h"

namespace nimbra {
namespace {

constexpr float kPopScale = 1.3f;
constexpr float kPopSeconds = 0.25f;

}  // namespace

void GalleryFrame::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Sprites", Sprites)("Frame", Frame)("Picture", Picture)("Word", Word)("Tick", Tick)(
      "Light", Light)("Figures", Figures);
}

void GalleryFrame::Show(int page, std::shared_ptr<Texture> picture, std::string word) {
  Index = page;
  Frame->sprite = RandomItem(Sprites);
  Picture->texture = std::move(picture);
  Word->SetText(std::move(word));
}

void GalleryFrame::Enliven(BookFigures& figures) {
  actors_ = figures.Enliven(*Picture, *Figures, Index);
}

void GalleryFrame::ShowWord(Color color) {
  Word->color = color;
  Word->object->Parent()->SetActive(!Word->GetText().empty());
}

void GalleryFrame::MarkFound(Color color) {
  ShowWord(color);
  Tick->SetActive(true);
}

// The light is only for a picture that may be chosen.
void GalleryFrame::SetColor(Color color) {
  Frame->color = Picture->color = color;
  if (actors_) actors_->color = color;
  Light->SetActive(color == kWhite);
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

#include "nimbra/modules/reading/echo/EchoReading_Review.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/book/ActingPage.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/hud/SlideOut.h"

namespace nimbra {
namespace {

constexpr float kBehindTheFirst = 0.3f;  // seconds, until that has left the middle

}  // namespace

void EchoReading_Review::Describe(Fields& fields) {
  EchoModule::Describe(fields);
  fields("NextCover", NextCover)("NextFigures", NextFigures);
}

void EchoReading_Review::OnInit() {
  EchoModule::OnInit();
  FillFirstCover();
  InitSpine(FirstCover().value_or(0));
}

Routine EchoReading_Review::Story() {
  co_await ChooseRecordMode();
  co_await Round(ReadOn());
  if (!IsPastLastPage()) {
    co_await ChangeBook();
    co_await Round(ReadOn());
  }
  co_await PageUI->TurnOverBook(PageCount, 2);
}

Routine EchoReading_Review::ChangeBook() {
  _secondStartIndex = _currentPage;
  PlaceNextCover();
  Sentence("second_book_notice");
  co_await PageUI->TurnOverBook(PageCount, 1);

  const Ref<SceneObject> next = NextCover->object->Parent();
  Delay(kBehindTheFirst, [this, next] {
    next->SetActive(true);
    NextFigures->Begin(_secondStartIndex);
  });
  const Vec3 home = ContentGO->Position();
  co_await SlideOut(ContentGO);
  co_await PageUI->Grow(0);
  BeginBook(_currentPage, LineOf(_currentPage), 1);
  InitSpine(_currentPage);
  // The cover slides in behind its picture, and takes it over.
  RawImage* picture = PageUI->CurrentView().BookPageImage;
  picture->SetEnabled(false);
  ContentGO->SetPosition(home + Vec3(EntranceDistance, 0, 0));
  co_await Tween::Move(ContentGO, home, EntranceSeconds).With(Ease::InOutSine);
  next->SetActive(false);
  picture->SetEnabled(true);
  PageUI->Enliven(PageUI->CurrentView(), _currentPage);

  co_await TeacherQuiet();
  Advance();
}

// Where the open book has its pictures.
void EchoReading_Review::PlaceNextCover() {
  const SceneObject& picture = *PageUI->CurrentView().Figures;
  SceneObject* card = NextCover->object->Parent();
  const Vec2 rim = card->Size() - NextCover->object->Size();
  const float scale = picture.WorldScale().x / object->WorldScale().x;
  card->SetSize(picture.Size() * scale + rim);
  card->SetPosition(picture.ToWorld(Vec3(picture.LocalRect().Center(), 0)));
  NextCover->texture = PictureOf(_secondStartIndex);
}

}  // namespace nimbra

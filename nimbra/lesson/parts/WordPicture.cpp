#include "nimbra/lesson/parts/WordPicture.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"

namespace nimbra {
namespace {

using Lesson = LessonAssetsUrlManager;
using UrlOfWord = std::string (Lesson::*)(int) const;

constexpr char kAnimation[] = "animation";

// By `Kind`.
constexpr UrlOfWord kStills[] = {
    &Lesson::GetLessonWordCartoonPicUrl, &Lesson::GetLessonWordLinePicUrl,
    &Lesson::GetLessonWordChoosePicUrl, &Lesson::GetLessonWordCartoonLivePicUrl};

// By `Shape`.
constexpr struct {
  std::shared_ptr<Skeleton> (Lesson::*skeleton)(int) const;
  UrlOfWord background;
  float width;
} kShapes[] = {
    {&Lesson::CreateWordSDA, &Lesson::GetWordBGUrl, Const::RECT_CARD_WIDTH},
    {&Lesson::CreateWordSquareSDA, &Lesson::GetWordSquareBGUrl, Const::SQUARE_CARD_WIDTH}};

std::shared_ptr<Texture> Load(UrlOfWord url, int word) {
  return DownloadManager::S().GetDownloadedImage((Lesson::S().*url)(word));
}

}  // namespace

void WordPicture::Describe(Fields& fields) {
  fields("Picture", Picture)("Animation", Animation)("Corners", Corners);
  fields("drawnWidth", drawnWidth)("sounds", sounds);
  fields.Choice("kind", kind, {"cartoon", "line", "choose", "live"});
  fields.Choice("shape", shape, {"rectangular", "square"});
}

void WordPicture::OnCreate() {
  Animation->onEvent.Add(this, [this](const SkeletonEvent& event) {
    if (sounds && ToLower(event.name) == "sound") LessonManager::S().PlaySound(word_);
  });
}

void WordPicture::Show(int word) {
  const auto& source = kShapes[static_cast<int>(shape)];
  const Lesson& lesson = Lesson::S();
  const auto skeleton = lesson.WordSpineExsit(word) ? (lesson.*source.skeleton)(word) : nullptr;
  if (!skeleton) return ShowStill(word);

  Clear();
  word_ = word;
  Picture->texture = Load(source.background, word);
  Picture->preserveAspect = false;
  Picture->SetEnabled(true);
  Animation->SetSkeleton(skeleton);
  Animation->Play(kAnimation);
  Animation->timeScale = 0;
  FitAnimation();
}

void WordPicture::ShowStill(int word) {
  Clear();
  word_ = word;
  Picture->texture = Load(kStills[static_cast<int>(kind)], word);
  Picture->preserveAspect = true;
  Picture->SetEnabled(true);
}

void WordPicture::Clear() {
  word_ = -1;
  Picture->texture = nullptr;
  Picture->SetEnabled(false);
  Animation->Clear();
  Animation->SetSkeleton(nullptr);
}

bool WordPicture::IsAnimated() const { return Animation->GetSkeleton() != nullptr; }

Completion WordPicture::Play() { return Start(false); }

void WordPicture::Loop() { Start(true); }

Completion WordPicture::Start(bool loop) {
  Animation->timeScale = 1;
  return Animation->Play(kAnimation, loop);
}

void WordPicture::SetColor(Color color) {
  Picture->color = Animation->color = color;
  for (Graphic* corner : Corners) corner->color = color;
}

void WordPicture::FitAnimation() {
  if (!Animation) return;
  const float width = drawnWidth > 0 ? drawnWidth : kShapes[static_cast<int>(shape)].width;
  Animation->object->SetLocalScale(object->Size().x / width);
}

}  // namespace nimbra

/*
 * Shows a word either as a still or as a skeleton animation over a background, both through Put,
 * which clears what was there before. Show tries the animation and falls back to the still; the
 * overloads that take a number look up the record first and note the number afterwards. A new
 * animation stands still until Play or Loop sets its time running. Layout changes fit its scale to
 * the card again.
 */
#include "nimbra/lesson/parts/WordPicture.h"

#include "engine/core/Fields.h"
#include "engine/draw/Mask.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr char kAnimation[] = "animation";

const Lecture::Word& RecordOf(int word) {
  const Lecture::Word* record = LessonContent().FindWord(word);
  // The default instance lives as long as the program, so a reference to it stays valid when the
  // word is unknown.
  return record ? *record : Lecture::Word::default_instance();
}

const std::string& StillOf(const Lecture::Word& word, WordPicture::Kind kind) {
  using enum WordPicture::Kind;
  if (kind == Line) return word.pic_cartoon_line();
  if (kind == Choose) return word.pic_cartoon_choose();
  return kind == Live ? word.pic_cartoon_live() : word.pic_cartoon_color();
}

}  // namespace

void WordPicture::Describe(Fields& fields) {
  fields("Picture", Picture)("Animation", Optional(Animation))("Corners", Corners);
  fields("drawnWidth", drawnWidth)("sounds", sounds);
  fields.Choice("kind", kind, {"cartoon", "line", "choose", "live"});
  fields.Choice("shape", shape, {"rectangular", "square"});
}

void WordPicture::OnCreate() {
  Animation->onEvent.Add(this, [this](const SkeletonEvent& event) {
    // The record is set only while an animation is shown, so a still never sounds.
    if (sounds && record_ && ToLower(event.name) == "sound") LessonModule::PlaySound(*record_);
  });
}

void WordPicture::Show(int word) {
  Show(RecordOf(word));
  // Only after the call, since Put clears the number to -1 on its way.
  word_ = word;
}

void WordPicture::ShowStill(int word) {
  ShowStill(RecordOf(word));
  word_ = word;
}

void WordPicture::Show(const Lecture::Word& word) {
  if (!DataTransTool::ExistSpine(word)) return ShowStill(word);
  const bool square = shape == Shape::Square;
  const auto skeleton =
      square ? DataTransTool::CreateWordSquareSDA(word) : DataTransTool::CreateWordSDA(word);
  // A word may list an animation that still can't be built; then the still takes its place.
  if (!skeleton) return ShowStill(word);

  Put(square ? word.animation_bg_square() : word.animation_bg_regular(), skeleton);
  // Must follow Put, which clears it. Only the address is kept, hence the record has to outlive
  // the showing.
  record_ = &word;
}

void WordPicture::ShowStill(const Lecture::Word& word) {
  const std::string& url = StillOf(word, kind);
  if (url.empty()) PrintError("The word \"{0}\" lacks the picture to show", word.name());
  Put(url);
}

void WordPicture::Put(const std::string& pictureUrl, std::shared_ptr<Skeleton> skeleton) {
  Clear();
  Picture->texture = DownloadManager::S().GetDownloadedImage(pictureUrl);
  // A still keeps its proportions; a background fills the whole rectangle behind the animation.
  Picture->preserveAspect = !skeleton;
  Picture->SetEnabled(true);
  if (!skeleton) return;

  Animation->SetSkeleton(std::move(skeleton));
  Animation->Play(kAnimation);
  // Playing and then stopping time leaves the animation on its first frame, ready for Start.
  Animation->timeScale = 0;
  FitAnimation();
}

void WordPicture::Clear() {
  word_ = -1;
  record_ = nullptr;
  Picture->texture = nullptr;
  Picture->SetEnabled(false);
  Animation->Clear();
  Animation->SetSkeleton(nullptr);
  SetMasked(true);
}

bool WordPicture::IsAnimated() const { return Animation->GetSkeleton() != nullptr; }

Completion WordPicture::Play() { return Start(false); }

void WordPicture::Loop() { Start(true); }

void WordPicture::Hold() { Animation->timeScale = 0; }

Completion WordPicture::Start(bool loop) {
  // PrepareToTilt may have switched the mask off, and a moving animation can reach beyond the card
  // again.
  SetMasked(true);
  Animation->timeScale = 1;
  return Animation->Play(kAnimation, loop);
}

void WordPicture::PrepareToTilt() {
  // Half the card's size in the animation's own units: a card 600 wide at a scale of 0.5 reaches
  // 300 / 0.5 = 600 to each side.
  const Vec2 reach = object->Size() / 2.0f / Animation->object->LocalScale().x;
  const Rect card{-reach, reach}, drawn = Animation->DrawnRect();
  // With both opposite corners inside the card, the whole drawing is, and the mask has nothing to
  // cut off.
  SetMasked(!card.Contains(drawn.min) || !card.Contains(drawn.max));
}

void WordPicture::SetMasked(bool masked) {
  if (Mask* mask = object->FindBelow<Mask>()) mask->SetEnabled(masked);
}

void WordPicture::SetColor(Color color) {
  Picture->color = Animation->color = color;
  for (Graphic* corner : Corners) corner->color = color;
}

void WordPicture::FitAnimation() {
  if (!Animation) return;
  const float usual = shape == Shape::Square ? Const::SQUARE_CARD_WIDTH : Const::RECT_CARD_WIDTH;
  // A card 300 wide and a drawing of 600 units give a scale of 0.5. A drawn width of 0 or less
  // selects the shape's constant.
  Animation->object->SetLocalScale(object->Size().x / (drawnWidth > 0 ? drawnWidth : usual));
}

}  // namespace nimbra

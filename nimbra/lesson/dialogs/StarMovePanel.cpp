/*
 * Plays an award in two independent ways. `GetStar` flies small stars to the counter with a chime
 * for each and closes by a timer. The big star either comes in through `BringStarIn`, which closes
 * the panel, or counts up through `CountUp`, which leaves it open. `OnOpen` has to run first,
 * since it records the counter's place and sizes the big star.
 */
#include "nimbra/lesson/dialogs/StarMovePanel.h"

#include "engine/core/Fields.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kMostStars = 3;  // that fly at once
constexpr float kSmallestHeight = 1080;

}  // namespace

void StarMovePanel::Describe(Fields& fields) {
  fields("ani", ani)("StarSpine", StarSpine);
  fields.Operation<bool>("ShowOrHideStar", [this](bool show) { ShowOrHideStar(show); });
  fields.Operation("ShowTotalStar", [this] { ShowTotalStar(); });
}

void StarMovePanel::OnOpen() {
  counter_ = ani->object->AnchoredPosition();
  SceneObject* star = StarSpine->object;
  const Vec2 size = object->Size();
  // On a panel of 1920 by 1080, a star of 300 by 306 gets scale 0.3 and is shifted by 640 - (45 +
  // 10) = 585.
  const float scale = 0.085f * size.y / star->Size().y;
  const float shift = size.x / 3 - (scale * star->Size().x / 2 + 10);
  star->SetActive(false);
  star->SetLocalScale(scale);
  Shift(star, {shift, 0, 0});
}

void StarMovePanel::GetStar(int count) {
  // Five stars play the clip for three, but `Chime` still sounds five times.
  ani->Play(Format("startmovepanel_show{0}", std::clamp(count, 1, kMostStars)));
  // The stars pop up at half the height, where the clips have them on the smallest canvas; a taller
  // one adds to their way.
  SceneObject* flight = ani->object;
  Tween::KillAll(flight);
  // Adds nothing at a height of 1080, and 180 at 1440.
  flight->SetAnchoredPosition(counter_ + Vec2(0, (object->Size().y - kSmallestHeight) / 2));
  Tween::MoveAnchored(flight, counter_, 0.5f).With(Ease::InSine).After(0.9f);
  // The timer of an earlier award would close the panel in the middle of this flight, which lands
  // after 0.9 + 0.5 = 1.4 seconds.
  corShow.Stop();
  corShow = Delay(1.75, [this] { Close(); });
  StartRoutine(Chime(count));
}

Routine StarMovePanel::Chime(int count) {
  co_await Seconds(0.35);
  for (int i = 0; i < count; ++i) {
    AudioManager::S().PlaySoundEffect("received_star", 0.2f);
    co_await Seconds(0.1);
  }
}

void StarMovePanel::ShowOrHideStar(bool v) {
  if (!v) return Close();
  // Asked again while the star is showing, it does not start over.
  if (!showStar.Running()) showStar = StartRoutine(BringStarIn());
}

void StarMovePanel::ShowCount() {
  StarSpine->object->FindBelow<Text>()->SetText(std::to_string(LessonStars::S().CurrentStar));
}

Routine StarMovePanel::BringStarIn() {
  SceneObject* star = StarSpine->object;
  star->SetActive(true);
  ShowCount();
  const Completion shown = StarSpine->Play("icon_star02");
  Tween::Scale(star, star->LocalScale() * 0.1f, 0.3f).From().With(Ease::Linear);
  co_await Tween::MoveLocal(star, star->LocalPosition() - Vec3(100, 100, 0), 0.3f)
      .From()
      .With(Ease::Linear);

  const double arrived = Now().realTime;
  co_await shown;
  // The clip counts towards the 3.7 seconds: if it runs on for 1.2, 2.5 are left.
  co_await Seconds(3.7 - (Now().realTime - arrived));
  Close();
}

Routine StarMovePanel::CountUp() {
  StarSpine->object->SetActive(true);
  const Completion counted = StarSpine->Play("icon_star");
  // The old number stays until the middle of the clip.
  co_await Seconds(StarSpine->Length() / 2);
  ShowCount();
  co_await counted;
  StarSpine->Play("icon_star03");
}

}  // namespace nimbra

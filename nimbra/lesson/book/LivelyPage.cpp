/*
 * Makes a page's figures hop when they are touched or when a word that names them is read. Show
 * takes over the figures and empties the cast, which then fills from their "cast" events as they
 * play. Touches, the teacher's line, the child's scored words and the cheering lead to Hop, which
 * lets nobody jump again in mid-air and moves an actor's bones together through Leap. Until Show
 * has been called there is no figure to move.
 */
#include "nimbra/lesson/book/LivelyPage.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>

#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Input.h"
#include "engine/ui/Pointer.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Typewritten.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/WordMarker.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/PageReading.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr char kFigure[] = "figure";  // how the bones begin that stand on a page's shadows
constexpr char kCast[] = "cast";
constexpr float kHopSeconds = 0.7f;
constexpr float kCrouch = 0.25f;  // the share of that in which it gathers its strength
constexpr float kHeight = 130;
constexpr float kBelly = 170;  // above its feet
constexpr int kTaps = 3, kCheers = 2;
constexpr float kOneAfterTheOther = 0.15f;
constexpr float kBeforeFirstWord = 0.1f;  // until then, figures that have just come are known

// Goes on while the page is hidden, or the figure would come back in the air. `apart` is from the
// feet on which it stands, and `unit` the size at which it is drawn.
void Leap(SkeletonView* figures, const auto& bone, Vec2 apart, Vec2 unit) {
  Tween::Value(figures, 0, 1, kHopSeconds, [=](float share) {
    const float crouch = std::sin(std::min(share / kCrouch, 1.0f) * std::numbers::pi_v<float>);
    const float air = std::max(share - kCrouch, 0.0f) / (1 - kCrouch);
    const float height = 4 * air * (1 - air);
    // Gathering strength peaks at a share of 0.125, with the scale at (1.09, 0.82); the top of the
    // hop comes at 0.625, with (0.94, 1.12). The sine of a float pi is not quite 0, so the last
    // step sets the stretch to 0 and the bone ends exactly unscaled.
    const float stretch = share < 1 ? 0.12f * height - 0.18f * crouch : 0;
    const Vec2 scale{1 - stretch / 2, 1 + stretch};
    // Scaling about the common feet moves a bone that stands apart from them: 100 above, at the
    // top of the hop, it rises 130 + 12 = 142. Drawn at half size, it needs a shift of 284.
    figures->ShiftBone(bone, (Vec2(0, kHeight * height) + (scale - 1.0f) * apart) / unit, scale);
  }).With(Ease::Linear);
}

// "bear" is called by "bear", "bears" and "bear's", but not by "bearing". Answer passes the word
// in lower case and the name is compared as it stands, so names must be in lower case too.
bool IsCalled(const std::string& name, const std::string& word) {
  if (name.empty() || !word.starts_with(name)) return false;
  const std::string ending = word.substr(name.size());
  return ending.empty() || ending == "s" || ending == "es" || ending == "'s";
}

}  // namespace

void LivelyPage::OnCreate() {
  PageReading::S().onBegin.Add(this, [this](const Lecture::BookPage& page, float seconds) {
    // Compares addresses, so another page with the same line does not set these figures off.
    if (!figures_ || !object->IsShown() || LessonContent().FindPage(page_) != &page) return;
    reading_.Stop();
    reading_ = StartRoutine(Follow(page.line(), seconds - kSilenceAfterLine));
  });
}

void LivelyPage::Show(int page, SkeletonView& figures) {
  reading_.Stop();
  page_ = page;
  figures_ = &figures;
  cast_.clear();
  heard_ = 0;
  landsAt_.clear();
  figures.onEvent.Add(this, [this](const SkeletonEvent& event) {
    const std::vector<std::string> halves = Split(event.text, ':');
    if (event.name != kCast || halves.size() < 2) return;
    Actor actor{Split(halves[0], ','), Split(halves[1], ',')};
    // An animation that repeats sends its events again; an actor with the same bones is kept once,
    // under the names that came first.
    if (!std::ranges::count(cast_, actor.bones, &Actor::bones)) cast_.push_back(std::move(actor));
  });
}

// --- What they answer ---

void LivelyPage::OnUpdate() {
  const Input& input = Service<Input>();
  if (!input.WentDown() || Now().scale == 0) return;
  const PointerEvent touch{.position = input.Position()};
  const std::optional<Vec2> point = touch.LocalPoint(*object);
  if (point && object->LocalRect().Contains(*point)) Touch(*point);
}

void LivelyPage::Touch(Vec2 point) {
  EffectManager::S().PlayEffect("FX_sahua", object, Vec3(point, 0));
  if (!figures_) return;
  const Vec2 place = figures_->object->ToLocal(object->ToWorld(Vec3(point, 0)));
  // The cast runs from back to front, so going backwards lets the foremost figure take the touch,
  // and it alone hops.
  for (const Actor& actor : cast_ | std::views::reverse) {
    const auto isThere = [&](auto& bone) { return figures_->BoneAround(place, bone) >= 0; };
    if (std::ranges::any_of(actor.bones, isThere)) return Hop(actor);
  }
  const int bone = figures_->BoneAround(place, kFigure);
  if (bone >= 0) Leap(figures_, bone, Vec2(0), Vec2(1));
}

Routine LivelyPage::ShowTouch(Ref<PageFinger> finger) {
  if (!figures_ || cast_.empty()) co_return;
  // A copy, since Show may empty the cast while this routine waits.
  const Actor actor = cast_.front();
  const Mat4 feet = figures_->BoneMatrix(actor.bones.front()).value_or(Mat4(1));
  finger->object->SetPosition(figures_->object->ToWorld(Vec3(feet[3]) + Vec3(0, kBelly, 0)));
  // Six frames of 0.2 s last as long as the three taps of 0.4 s below. The taps fall at 0.2, 0.6
  // and 1.0 s; a hop takes 0.7 s, so the second finds the figure in the air and only the first and
  // third make it hop.
  finger->Blink(2 * kTaps);
  for (int tap = 0; tap < kTaps; ++tap) {
    co_await Seconds(PageFinger::kFrameSeconds);
    Hop(actor);  // once it is down again
    co_await Seconds(PageFinger::kFrameSeconds);
  }
}

Routine LivelyPage::Follow(std::string line, float seconds) {
  co_await Seconds(kBeforeFirstWord);
  // Each word gets time for its letters and one space. "A big bear" has 10 characters, so 2.3 s
  // leave 2.2 / 11 = 0.2 s for each, and the words are answered at 0.1, 0.5 and 1.3 s.
  const float each = (seconds - kBeforeFirstWord) / (CharacterCount(line) + 1);
  for (const std::string& word : Split(Replace(line, "\n", " "), ' ')) {
    Answer(word);
    co_await Seconds(each * (CharacterCount(word) + 1));
  }
}

// The details hold the whole try so far, not just what is new, so heard_ counts the well-read
// words already answered. With heard_ at 1 and two such words, only the second is answered.
void LivelyPage::Hear(const std::string& details) {
  std::vector<std::string> words;
  for (const std::string& entry : Split(details, ',')) {
    const std::vector<std::string> halves = Split(entry, ':');
    if (halves.size() > 1 && ParseFloat(halves[1]).value_or(0) >= Const::S().RIGHT_SCORE)
      words.push_back(halves[0]);
  }
  if (words.size() < heard_) heard_ = 0;  // a new try
  for (; heard_ < words.size(); ++heard_) Answer(words[heard_]);
}

void LivelyPage::Answer(const std::string& word) {
  const std::string bare = ToLower(Trim(Typewritten(word), " .,!?;:\"()"));
  for (const Actor& actor : cast_)
    if (std::ranges::any_of(actor.names, [&](auto& name) { return IsCalled(name, bare); }))
      Hop(actor);
}

void LivelyPage::Cheer() {
  if (object->IsShown()) StartRoutine(Cheering());
}

Routine LivelyPage::Cheering() {
  for (int round = 0; round < kCheers; ++round) {
    // Goes through a copy, as the cast may change during the waits.
    for (const Actor& actor : std::vector(cast_)) {
      Hop(actor);
      co_await Seconds(kOneAfterTheOther);
    }
    // Lets the last one land before the next round, or Hop would pass over it.
    co_await Seconds(kHopSeconds);
  }
}

void LivelyPage::Hop(const Actor& actor) {
  if (!figures_) return;
  // A figure that has not hopped yet gets a 0 here, which lets its first hop through.
  double& landsAt = landsAt_[actor.bones.front()];
  if (Now().time < landsAt) return;
  landsAt = Now().time + kHopSeconds;

  // Leap divides by this, so a bone scaled to almost nothing counts as 1.
  const auto unit = [](float size) { return std::abs(size) < 0.1f ? 1 : size; };
  const Mat4 first = figures_->BoneMatrix(actor.bones.front()).value_or(Mat4(1));
  for (const std::string& bone : actor.bones) {
    // A bone that isn't found is taken to stand where the first one does, which leaves it no
    // distance to make up.
    const Mat4 place = figures_->BoneMatrix(bone).value_or(first);
    Leap(figures_, bone, Vec2(place[3] - first[3]), {unit(place[0].x), unit(place[1].y)});
  }
}

}  // namespace nimbra

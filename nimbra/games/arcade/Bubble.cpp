/*
 * Takes a word in a physics body from its launch to its end. SetWord comes first: it sets the
 * velocity and starts the routines that grow the bubble and correct its drift. Active later swaps
 * the listening sign for the label, and either Break ends it by way of Pop, which stops those
 * routines. A judged Break then starts one last routine, the flight of a star or cross, which
 * destroys the object on landing.
 */
#include "nimbra/games/arcade/Bubble.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/Graphic.h"
#include "engine/io/Format.h"
#include "engine/motion/Body2D.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"

namespace nimbra {
namespace {

constexpr float kFirstScale = 0.3f;
constexpr float kPhraseScale = 0.6f;
constexpr Vec2 kPhraseRoom{166, 140};
constexpr float kGrowSeconds = 10;
constexpr float kSteerSpeed = 3;
constexpr float kSteerSeconds = 5;
constexpr float kTooFast = 1.2f;  // times the speed of its launch
constexpr float kWobbleSpeed = 0.2f;

}  // namespace

void Bubble::Describe(Fields& fields) {
  fields("root", root)("topRoot", topRoot)("graphic", graphic)("text", text);
  fields("line", line)("sign", sign);
  fields("rigidbody2d", rigidbody2d)("starEffect", starEffect)("ErrorEffect", ErrorEffect);
  fields("effectActived", effectActived)("effectActivedSound", effectActivedSound);
  fields("BigColor", BigColor)("SmallColor", SmallColor)("speed", speed);
  // The callback is taken out before it is called, so it gets no second press.
  fields.Operation("Touch", [this] { std::exchange(Ontouch, {})(this); });
}

void Bubble::SetWord(const std::string& word, Vec2 velocity, const SceneObject& centre) {
  text->SetText(word);
  FitLabel();
  const int length = CharacterCount(word);
  // Serves as the scale to which the bubble grows, too.
  rigidbody2d->mass = length <= 3 ? 1.2f : length == 4 ? 1.45f : 1.55f;
  rigidbody2d->SetVelocity(velocity);
  rigidbody2d->onContact.Add(this, [this](Body2D&) {
    if (glm::length(rigidbody2d->Velocity()) >= kWobbleSpeed) graphic->Play("peng");
  });
  object->SetLocalScale(kFirstScale);
  StartRoutine(Growth(rigidbody2d->mass));
  // Takes the launch speed from the body, so the velocity must be set by now and not yet cut to a
  // third.
  StartRoutine(Randg(&centre));
  Delay(1, [this] { rigidbody2d->SetVelocity(rigidbody2d->Velocity() / 3.0f); });
}

const std::string& Bubble::Word() const { return text->GetText(); }

// A single letter is large, and stands askew. A phrase wraps, as large as it fits.
void Bubble::FitLabel() {
  // An empty word counts as one letter, which keeps the division below from zero.
  const int length = std::max(1, CharacterCount(Word()));
  const bool isLetter = length == 1, isPhrase = Contains(Trim(Word()), " ");
  const bool isSmallLetter = isLetter && Word()[0] >= 'a' && Word()[0] <= 'z';
  // Up to 4 characters keep 0.6, 8 get 0.3, and 24 or more 0.1.
  root->SetLocalScale(isPhrase ? kPhraseScale : std::clamp(2.4f / length, 0.1f, 0.6f));
  text->color = isSmallLetter ? BigColor : SmallColor;
  text->SetWrap(isPhrase);
  text->SetBestFit(isLetter || isPhrase);
  text->object->SetSize(isPhrase ? kPhraseRoom
                                 : Vec2(text->PreferredWidth(), isLetter ? 110 : 300));
  line->object->SetActive(isLetter);
  line->color = text->color;
  if (!isLetter) return;
  text->object->SetLocalScale(3.5f);
  topRoot->SetLocalEuler({0, 0, RandomFloat(-30, 30)});
}

Routine Bubble::Growth(float size) {
  // Each frame covers a part of what is left, 1% in a frame of 0.02 seconds, so the exact size is
  // set afterwards.
  co_await Over(kGrowSeconds, [&](float) {
    object->SetLocalScale(Lerp(object->LocalScale().x, size, 0.5f * Now().delta));
  });
  object->SetLocalScale(size);
}

// Now and then: one that has stalled makes for the centre, and one that races is slowed.
Routine Bubble::Randg(Ref<const SceneObject> centre) {
  Body2D& body = *rigidbody2d;
  const auto pace = [&] { return glm::length(body.Velocity()); };
  for (const float launch = pace();;) {
    co_await Seconds(RandomFloat(1, 2));
    const Vec2 way = centre->Position() - object->Position();
    // Launched at 2.5 it counts as stalled below 0.5. At the centre itself there is no direction
    // to normalize.
    if (pace() * 5 < launch && way != Vec2(0)) {
      const Vec2 target = kSteerSpeed * glm::normalize(way);
      for (const double end = Now().time + kSteerSeconds;
           Now().time <= end && pace() + 0.01f <= launch; co_await NextFrame())
        body.SetVelocity(Lerp(body.Velocity(), target, 1.2f * Now().delta));
    }
    // Launched at 2.5, a bubble at 3.6 is over the limit of 3 and drops to 3.
    if (pace() > kTooFast * launch) body.SetVelocity(body.Velocity() / kTooFast);
  }
}

void Bubble::Active(bool sound) {
  sign->SetActive(false);
  topRoot->SetActive(true);
  Tween::Scale(topRoot, 0.1f, 0.6f).From().With(Ease::OutElastic);
  (sound ? effectActived : effectActivedSound)->SetActive(true);
}

// --- Its end ---

// What is left takes no presses and pushes no others.
void Bubble::Pop() {
  EffectManager::S().PlayEffect("BubblePop", object->Position(), object->LocalScale().x);
  // Must come before a flight is started, which it would stop too. Growth, left running, would
  // undo the scale that Break sets.
  StopAllRoutines();
  rigidbody2d->SetEnabled(false);
  graphic->object->SetActive(false);
  root->SetActive(false);
  sign->SetActive(false);
}

void Bubble::Break() {
  Pop();
  object->Destroy();
}

void Bubble::Break(bool correct, const SceneObject& endRect, Callback<> landed) {
  Pop();
  object->SetLocalScale(1);  // so that what flies has its own size and speed
  // The target is converted after the scale is reset, as the image moves in the object's own
  // space.
  StartRoutine(ImageEffectDeal(correct ? starEffect : ErrorEffect,
                               object->ToLocal(endRect.Position()), std::move(landed)));
}

Routine Bubble::ImageEffectDeal(Ref<SceneObject> image, Vec3 end, Callback<> landed) {
  image->SetActive(true);
  object->MoveToLast();
  const Vec3 top{0, object->Size().y / 2, 0};
  co_await Tween::MoveLocal(image, top, 0.5f).With(Ease::Linear);
  co_await Tween::MoveLocal(image, end, glm::distance(top, end) / speed).With(Ease::Linear);
  // Reports before the object goes, as this routine belongs to it.
  landed();
  object->Destroy();
}

}  // namespace nimbra

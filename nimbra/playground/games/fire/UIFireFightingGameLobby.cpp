/*
 * Plays the fire scene around the answer buttons. SetButtonContent decides which button is right,
 * and ButtonClick, ListAnswers and PutOutAFire go by that index, so the buttons must not be filled
 * anew until the fire is out. ButonCanClick is opened from outside and shut here by the right tap.
 */
#include "nimbra/playground/games/fire/UIFireFightingGameLobby.h"

#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/props/fire/AnswerButtons.h"
#include "nimbra/props/fire/FireEngine.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// Used with the same index as the children of FirePanel, so both must keep the same order and
// number.
constexpr float _angles[] = {-22, -22, -35, -35, -46, -46};  // of the hose, for each fire
constexpr float kFlameHeart = 24;  // above a fire's middle, as its tip sways
constexpr float kWrongAlpha = 0.35f;

}  // namespace

void UIFireFightingGameLobby::InitTemplate() {
  Bind(ZibboCar, "ZibboCar");
  Bind(ButtonPanel, "ButtonPanel");
  Bind(ProImage, "ProImage");
}

void UIFireFightingGameLobby::InitModel() {
  // The place it has in the layout is where it will stop, so it must be noted before the engine is
  // moved. Half of both widths then puts it just outside: 600 and 2000 wide give x = 1300, with
  // its left edge at 1000.
  zibboCarEndPos = ZibboCar->object->LocalPosition();
  ZibboCar->MoveTo({(ZibboCar->object->Size().x + object->Size().x) / 2, zibboCarEndPos.y, 0});
  ButtonPanel->Init();
  ButtonPanel->Clicked.Add(this, [this](int index) { ButtonClick(index); });
}

std::vector<SkeletonView*> UIFireFightingGameLobby::SkeletonsOf(std::string_view parent) const {
  return object->Find(parent)->FindAllBelow<SkeletonView>();
}

void UIFireFightingGameLobby::SetZibboSpine(const char* anim1, const char* anim2) {
  ZibboCar->ZibboSpine->PlayThenLoop(anim1, anim2);
}

Routine UIFireFightingGameLobby::ZibboCarMoveIn() {
  const SoundHandle siren = ZibboCar->Play("BGM_xiaofangche", 0.2f);
  ZibboCar->ZibboSpine->Play("run", true);
  const Vec3 start = ZibboCar->object->LocalPosition();
  co_await Over(2,
                [=, this](float share) { ZibboCar->MoveTo(Lerp(start, zibboCarEndPos, share)); });
  ZibboCar->ZibboSpine->Play("Idle", true);
  siren.Stop();
}

Routine UIFireFightingGameLobby::MonsterMoveOut() {
  // Holds just the last house's completion. They all start together with the same animation, so
  // one wait serves for all.
  Completion shooing;
  for (SkeletonView* house : SkeletonsOf("FireFloor"))
    shooing = house->PlayThenLoop("over02", "worry");
  co_await shooing;
  const Ref<SceneObject> monsters = object->Find("Monsters");
  for (SceneObject* monster : monsters->Children()) {
    // Each monster is mirrored on its own to face the other way, while the walk out moves their
    // common parent.
    monster->SetLocalScale(monster->LocalScale() * Vec3(-1, 1, 1));
    monster->Get<SkeletonView>()->Play("walk_in", true);
  }
  co_await Tween::Move(monsters, object->Find("MonsterOutPos")->Position(), 2).With(Ease::Linear);
  monsters->SetActive(false);
}

void UIFireFightingGameLobby::GameEnd() {
  object->Find("Firework")->SetActive(true);
  const Ref<Image> rainbow = FindChild<Image>("RainBow");
  rainbow->object->SetActive(true);
  StartRoutine(Over(1, [rainbow](float share) { rainbow->fillAmount = share; }));
}

// --- The buttons ---

void UIFireFightingGameLobby::SetButtonContent(const std::vector<const Lecture::Word*>& options,
                                               const Lecture::Word& rightWord, bool isLive) {
  for (int i = 0; i < ButtonPanel->Count(); ++i) {
    SceneObject* button = ButtonPanel->At(i).object;
    button->SetActive(i < std::ssize(options));
    // Also guards the next line: with two options the third button is hidden, and options[2] is
    // never read.
    if (!button->IsActive()) continue;
    const Lecture::Word& word = *options[i];
    // Compared by address and not by text, so the options must hold the very object passed as
    // rightWord. Otherwise the index of the round before would stay.
    if (&word == &rightWord) _rightIndex = i;
    // Undoes a wrong tap of an earlier round, which leaves its button disabled and its picture
    // pale.
    ButtonPanel->At(i).interactable = true;
    if (RawImage* picture = button->FindBelow<RawImage>()) {
      picture->SetAlpha(1);
      picture->texture = DownloadManager::S().GetDownloadedImage(
          isLive ? word.pic_cartoon_live() : word.pic_cartoon_choose());
    } else {
      button->FindBelow<Text>()->SetText(word.word());
    }
  }
}

RoutineHandle UIFireFightingGameLobby::ButtonMove(bool isIn) {
  // Started at once and returned as a handle, so the caller can wait for it or let it run beside
  // the spoken word.
  return StartRoutine(isIn ? ButtonPanel->SlideIn() : ButtonsOut());
}

Routine UIFireFightingGameLobby::ButtonsOut() {
  co_await ButtonPanel->SlideOut(0.5f);
  ButtonPanel->Gather();
}

void UIFireFightingGameLobby::ButtonClick(int buttonIndex) {
  // A wrong tap leaves the flag open and only disables its own button, so the child can try the
  // others. The right one shuts it until the next round, and further taps do nothing.
  if (!ButonCanClick) return;
  Button& button = ButtonPanel->At(buttonIndex);
  const bool right = buttonIndex == _rightIndex;
  if (right) {
    ButonCanClick = false;
    ZibboCar->ZibboSpine->Play("zhenfankui", true);
  } else {
    button.interactable = false;
    // Its card stays, so that it turns pale and not into glass.
    if (RawImage* picture = button.object->FindBelow<RawImage>())
      Tween::Fade(picture, kWrongAlpha, 0.3f);
    SetZibboSpine("fufankui", "Idle");
  }
  // Told last, when the flag and the button are already settled for whoever was waiting.
  clickCallBack(right);
}

void UIFireFightingGameLobby::ListAnswers(Answers& answers) const {
  // Lists nothing while taps are ignored, and leaves out wrong buttons that were already tried.
  for (int i = 0; ButonCanClick && i < ButtonPanel->Count(); ++i) {
    if (ButtonPanel->At(i).interactable) answers.Tap(ButtonPanel->At(i).object, i == _rightIndex);
  }
}

// --- The water ---

Routine UIFireFightingGameLobby::PutOutAFire() {
  co_await ZibboCar->Load(ButtonPanel->At(_rightIndex).object, 0.5f);
  EffectManager::S().PlayEffect("Puzzle_1", ZibboCar->ZibboWordRect->Position(), 4);
  if (ProImage) co_await Over(0.5f, [this](float share) { ProImage->fillAmount = share; });
  // Goes through the fires in order and begins again after the sixth.
  const int index = _fireIndex++ % std::size(_angles);
  co_await ZibboCar->Aim(_angles[index], 0.8f);
  // Not awaited, unlike the filling above: the gauge runs empty while the engine sprays.
  if (ProImage) StartRoutine(Over(2.9f, [this](float share) { ProImage->fillAmount = 1 - share; }));

  const Ref<SkeletonView> fire = SkeletonsOf("FirePanel").at(index);
  co_await Spray(fire);
  // Every house has two fires, and the last house is saved first.
  if (index % 2 == 1) SkeletonsOf("FireFloor").at(2 - index / 2)->PlayThenLoop("happy", "Idle");
  co_await fire->Play("over");
  co_await NextFrame();
  // Spray returns with the water still running, so that it flows until the fire's last animation
  // is over. It has to be stopped here.
  co_await ZibboCar->StopWater();
  ZibboCar->ZibboSpine->Play("Idle", true);
}

Routine UIFireFightingGameLobby::Spray(Ref<SkeletonView> fire) {
  ZibboCar->ZibboSpine->Play("Idle2", true);
  // The offset is in the fire's own space, so the aim follows its scale and place. It is taken
  // once, before the water starts.
  co_await ZibboCar->StartWaterTo(fire->object->ToWorld({0, kFlameHeart, 0}));
  fire->Play("hit");
  const SoundHandle splash = ZibboCar->Play("BGM_xiaofangche_penshui", 0.2f);
  co_await Seconds(2);
  splash.Stop();
}

}  // namespace nimbra

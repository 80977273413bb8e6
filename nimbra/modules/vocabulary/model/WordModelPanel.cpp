/*
 * Swaps a word's flat card for a 3D model that a camera draws into a texture, and back again. Init
 * comes first and wires the touches, then AddCard loads a hidden model, ShowModel and HideModel do
 * the change, and GC clears up. Touches and the switch button restart the spoken word, and two
 * clocks in OnUpdate watch for a child who does nothing. The changes, the speech, the animation,
 * the hand and the wobble each run as a routine with its own handle, so that one can be stopped
 * without the others.
 */
#include "nimbra/modules/vocabulary/model/WordModelPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/RenderTexture.h"
#include "engine/io/Preferences.h"
#include "engine/model/Light.h"
#include "engine/model/ModelAnimation.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Button.h"
#include "nimbra/delivery/AssetLoader.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/props/TurnPageGuildArea.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kPictureSize = 512;
constexpr Vec3 kSelfRotationSpeed{0, -30, 0};
constexpr float kPuffSeconds = 0.3f;  // until the cloud hides the change
constexpr float kUntouchedSeconds = 30;
constexpr char kAnimation[] = "animation";
constexpr float kLongestAnimation = 6;
constexpr float kHandReach = 200;
constexpr float kWobbleSpeed = 70;

}  // namespace

void WordModelPanel::Describe(Fields& fields) {
  fields("camera", _camera)("rawImage", _rawImage)("scaled", _scale)("root", _root);
  fields("ChangeBtn", ChangeBtn)("ChangeIcon", ChangeIcon)("model", _model)("card", _card);
  fields("GuildArea", GuildArea)("handImg", _handImg)("multi", multi);
}

void WordModelPanel::Init(LessonModule* module, SceneObject* card, SceneObject* nextBtn,
                          Callback<> endDragAction, Callback<> firstClickAction) {
  Module = module;
  _2DCard = card;
  _nextBtn = nextBtn;
  // The wobble is measured from this place, so the button has to be at rest when Init is called.
  _btnPos = nextBtn->AnchoredPosition();
  EndDragAction = std::move(endDragAction);
  _firstClickAction = std::move(firstClickAction);

  GuildArea->OnPointerDownAction = {this, [this] { OnPointerDown(); }};
  GuildArea->OnDragAction = {this, [this](const PointerEvent& data) { OnDrag(data); }};
  GuildArea->OnDragEndAction = {this, [this](const PointerEvent&, float) { _isDraging = false; }};
  GuildArea->OnPointerUpAction = {this, [this] { OnPointerUp(); }};
  GuildArea->OnClickAction = {this, [this] { OnClick(); }};
  ChangeBtn->onClick.Add(this, [this] { OnChangeBtnClick(); });
  ChangeBtn->object->SetActive(false);
  object->SetActive(false);

  // The scale is captured once, before any fitting, so running this again starts from the first
  // size instead of multiplying the last result.
  FitToScreen(this, [this, scale = _scale->LocalScale()] {
    _scale->SetLocalScale(scale * ScaleFromPad(1.5f));
    KeepStudioSize();
  });
  TakeFreshPicture();
  _camera->SetEnabled(true);
}

// Only the picture grows with the screen. In a smaller studio the model would stand so close to the
// camera that its front was cut off.
void WordModelPanel::KeepStudioSize() {
  SceneObject* studio = _camera->object->Parent();
  // Dividing by the world scale cancels what the parents add. With a local scale of 2 under
  // parents of 1.5 the world scale is 3, the local one becomes 2/3, and the studio ends at 1.
  studio->SetLocalScale(studio->LocalScale() / studio->WorldScale());
}

// One that nothing has been drawn into holds no memory.
void WordModelPanel::TakeFreshPicture() {
  _rawImage->texture = _camera->target = std::make_shared<RenderTexture>(glm::ivec2(kPictureSize));
}

void WordModelPanel::SetCustomerNoActionCallBack(float thred, Callback<> callback) {
  _customerTimeThred = thred;
  _customerAction = std::move(callback);
}

// --- The model ---

Routine WordModelPanel::AddCard(const Lecture::Word* word) {
  // Each early return below leaves _3DModle as it was. A successful load replaces the reference
  // without destroying the model it held, so GC belongs between two words.
  _firstDrag = true;
  if (!word || word->card().path().empty()) co_return;
  _currentWord = word;
  _firstClick = true;

  const std::shared_ptr<AssetLoader> loader = LectureDataParser::GetABLoader(word->card());
  if (!loader) co_return;
  const auto request = loader->LoadAssetAsync<SceneObject>();
  co_await request;
  const SceneObject* asset = request.Asset();
  if (!asset) co_return;

  // The root is hidden before the clone is hung under it, so the model stays out of sight until
  // _ShowModel turns it on behind the cloud.
  SetModelActive(false);
  _3DModle = asset->Clone(_root);
  ResetTRS(_3DModle);
  const int layer = LayerNamed("Model");
  SetLayerRecursively(_3DModle, layer);
  // The light stays where it is while the model turns.
  if (Light* light = _3DModle->FindBelow<Light>()) {
    light->layers = LayerMask::Only(layer);
    _lightGO = light->object;
    _lightGO->SetParent(_root, Keep::World);
  }
}

void WordModelPanel::GC() {
  if (_3DModle) _3DModle->Destroy();
  // AddCard moved the light out from under the model, so destroying the model does not take it
  // along.
  if (_lightGO) _lightGO->Destroy();
  TakeFreshPicture();
}

void WordModelPanel::SetModelActive(bool active) {
  _root->SetActive(active);
  _scale->SetActive(active);
}

// --- Between card and model ---

void WordModelPanel::ShowModel() {
  _waitingTime = 0;
  // The panel has to be active before the routine starts, since hiding it ends its routines.
  // Stopping change_ keeps a hide that is still under way from undoing the show.
  object->SetActive(true);
  GuildArea->object->SetActive(true);
  ChangeBtn->interactable = true;
  change_.Stop();
  change_ = StartRoutine(_ShowModel());
}

Routine WordModelPanel::_ShowModel() {
  if (_3DModle) _3DModle->SetLocalEuler(Vec3(0));
  ChangeIcon->sprite = _card;
  ShowSoftly(*_2DCard, false);  // the cloud takes a while to cover it
  Puff("VocabTeachingSession/ToModel");
  co_await Seconds(kPuffSeconds);

  SetModelActive(true);
  ChangeBtn->object->SetActive(true);
  // On the first showing the wobble waits until a touch puts the hand away in HideHand.
  Prefs().HasKey(WORD_MODEL_TUTOR) ? WobbleNextBtn() : StartTutor();
}

RoutineHandle WordModelPanel::HideModel(Callback<> hide) {
  if (!object->IsShown()) {
    hide();
    return {};
  }
  change_.Stop();
  return change_ = StartRoutine(_HideModel(std::move(hide)));
}

Routine WordModelPanel::_HideModel(Callback<> hide) {
  // The switch stays locked when this routine ends. After a click playAudio opens it again, and
  // after the long wait DelayCallEndDragAction does.
  ChangeBtn->interactable = false;
  ChangeIcon->sprite = _model;
  GuildArea->object->SetActive(false);
  // If the change to the model was stopped within its first 0.3 seconds, the root is still
  // inactive. The card then comes back at once, without a cloud.
  if (_root->IsActive()) {
    Dissolve(_scale);
    SetModelActive(false);
    Puff("VocabTeachingSession/ToCard");
    co_await Seconds(kPuffSeconds);
  }
  _2DCard->SetActive(true);
  hide();
}

void WordModelPanel::Puff(const std::string& sound) {
  EffectManager::S().PlayEffect("cloud_cfx", _rawImage->object->Position(), 2.5f);
  AudioManager::S().PlayAudioClip(sound, 0.5f);
}

void WordModelPanel::OnChangeBtnClick() {
  // The card's own active flag tells which side is up.
  if (_2DCard->IsActive()) {
    ShowModel();
  } else {
    FirstClick();
    HideModel();
  }
  // A change says the word from the start, even if it is being said already, whereas a touch on
  // the model lets a running one finish.
  reading_.Stop();
  reading_ = StartRoutine(playAudio());
}

void WordModelPanel::FirstClick() {
  // The flag is cleared as it is read, so the callback runs once for a word, whether the switch or
  // the long wait came first. AddCard sets it again.
  if (std::exchange(_firstClick, false)) _firstClickAction();
}

// --- While nobody touches it ---

void WordModelPanel::OnUpdate() {
  // The step is multiplied in front of the rotation, so the model turns about the world's upright
  // axis. At 30 degrees a second a full turn takes 12 seconds.
  if (ModelIsSeen() && _firstDrag)
    _3DModle->SetRotation(FromEuler(kSelfRotationSpeed * float(Now().delta)) *
                          _3DModle->Rotation());
  // Neither clock runs while the hand is showing what to do.
  if (_handCor.Running()) return;

  if (ModelIsSeen() && (_waitingTime += Now().delta) >= kUntouchedSeconds) {
    StartRoutine(DelayCallEndDragAction());
    FirstClick();
  }
  CustomerUpdate();
}

Routine WordModelPanel::DelayCallEndDragAction() {
  co_await HideModel();
  co_await Seconds(1);
  ChangeBtn->interactable = true;
  EndDragAction();
}

void WordModelPanel::CustomerUpdate() {
  _customerTime = ModelIsSeen() && !_isDraging ? _customerTime + Now().delta : 0;
  if (_customerTime > _customerTimeThred) _customerAction();
}

void WordModelPanel::OnDisable() {
  _isDraging = false;
  _customerTime = 0;
  // The hand's routine ends with the panel and cannot clear up after itself, so its picture is put
  // away here.
  _handImg->object->SetActive(false);
}

// --- Touches ---

void WordModelPanel::ListAnswers(Answers& answers) const {
  if (ModelIsSeen() && _firstDrag) answers.Stroke(GuildArea->object, {{-100, 0}, {100, 0}});
}

void WordModelPanel::OnPointerDown() {
  _firstDrag = false;
  _waitingTime = _customerTime = 0;
  if (!reading_.Running()) reading_ = StartRoutine(playAudio());
  HideHand();
}

void WordModelPanel::OnDrag(const PointerEvent& data) {
  _isDraging = true;
  if (!ModelIsSeen()) return;
  // The turn back begun by OnPointerUp would otherwise pull against the finger.
  Tween::KillAll(_3DModle);
  // A sideways move turns the model about y and an upright one about x. With multi at 1, a delta
  // of (10, 4) takes 4 degrees off x and 10 off y.
  _3DModle->SetLocalEuler(_3DModle->LocalEuler() - Vec3(data.delta.y, data.delta.x, 0) * multi);
}

void WordModelPanel::OnPointerUp() {
  _waitingTime = 0;
  Tween::Rotate(_3DModle, Vec3(0), 1);
}

void WordModelPanel::OnClick() {
  if (ModelIsSeen() && !_isDraging && !animation_.Running()) animation_ = StartRoutine(playAnim());
}

Routine WordModelPanel::playAudio() {
  if (!_currentWord) co_return;
  ChangeBtn->interactable = false;
  co_await Seconds(Module->PlayWordNormal(*_currentWord).seconds);
  ChangeBtn->interactable = true;
}

// A screen brings its clips in an animator, a glTF file in a model animation.
Routine WordModelPanel::playAnim() {
  Completion played;
  if (Animator* animator = _3DModle->FindBelow<Animator>()) {
    played = animator->Play(kAnimation);
  } else if (ModelAnimation* animation = _3DModle->FindBelow<ModelAnimation>()) {
    played = animation->Play(kAnimation);
  }
  // Waiting here keeps animation_ running, so OnClick ignores further taps until the clip has
  // ended or 6 seconds have passed.
  co_await UntilOrAfter(kLongestAnimation, [played] { return played.Ended(); });
}

// --- The hand, once on a device, and the next button ---

void WordModelPanel::StartTutor() {
  // Noted at the start, so the hand counts as shown even if the child leaves before touching the
  // model.
  Prefs().SetInt(WORD_MODEL_TUTOR, 1);
  ChangeBtn->interactable = false;
  _handImg->object->SetActive(true);
  _handCor = StartRoutine(TweenHand());
}

Routine WordModelPanel::TweenHand() {
  const auto place = [this](float x) { _handImg->object->SetLocalPosition({x, 0, 0}); };
  for (;;) {
    place(-kHandReach);
    co_await Over(0.3f, [this](float share) { _handImg->SetAlpha(share); });
    co_await Over(0.6f, [&](float share) { place(Lerp(-kHandReach, kHandReach, share)); });
    co_await Over(0.3f, [this](float share) { _handImg->SetAlpha(1 - share); });
    co_await Seconds(0.3);
  }
}

void WordModelPanel::HideHand() {
  // Later touches stop here, so they do not start the wobble afresh.
  if (!_handCor.Running()) return;
  _handCor.Stop();
  _handImg->object->SetActive(false);
  ChangeBtn->interactable = true;
  WobbleNextBtn();
}

void WordModelPanel::WobbleNextBtn() {
  _btnCor.Stop();
  _btnCor = StartRoutine(TweenNextBtn());
}

// Quickly to the right, and back at half the speed.
Routine WordModelPanel::TweenNextBtn() {
  for (float t = 0;; co_await NextFrame()) {
    // Each round of 0.9 seconds goes 0.3 * 70 = 21 to the right and 0.6 * 35 = 21 back. Uneven
    // frames upset that balance a little, and the clamp keeps the button from creeping left of its
    // resting place.
    t = std::fmod(t + Now().delta, 0.9f);
    const float step = (t < 0.3f ? kWobbleSpeed : -kWobbleSpeed / 2) * Now().delta;
    const float x = _nextBtn->AnchoredPosition().x + step;
    _nextBtn->SetAnchoredPosition({std::clamp(x, _btnPos.x, _btnPos.x + kWobbleSpeed), _btnPos.y});
  }
}

}  // namespace nimbra

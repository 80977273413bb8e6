#pragma once

#include <memory>

#include "nimbra/Engine.h"
#include "nimbra/course/Answers.h"
#include "nimbra/schema/Messages.h"

namespace engine {
class Button;
class Camera;
class Image;
class RawImage;
struct Sprite;
struct PointerEvent;
}  // namespace engine

namespace nimbra {

class LessonModule;
class TurnPageGuildArea;

// Shows a word's 3D model in place of its card. The model turns by itself until it is touched; a
// drag spins it, a tap plays its animation, and the teacher says the word at every touch. Modules
// use it as the part `LessonModule.Parts.WordModelPanel`, and hide it when they move on.
class WordModelPanel : public Component, public AsksChild {
 public:
  static constexpr char WORD_MODEL_TUTOR[] = "WORD_MODEL_TUTOR";

  void Describe(Fields& fields) override;

  // `card` gives way to the model, and `nextBtn` wobbles meanwhile. `endDragAction` follows when
  // the model has left by itself; `firstClickAction` at a word's first change back to the card.
  void Init(LessonModule* module, SceneObject* card, SceneObject* nextBtn,
            Callback<> endDragAction = {}, Callback<> firstClickAction = {});
  // Called in every frame in which the model has not been touched for longer than `thred` seconds.
  void SetCustomerNoActionCallBack(float thred, Callback<> callback);

  Routine AddCard(const Lecture::Word* word);  // for the module to start: the panel is hidden
  bool ModelExist() const { return _3DModle != nullptr; }
  void ShowModel();
  RoutineHandle HideModel(Callback<> hide = {});  // back to the card
  void GC();

  void ListAnswers(Answers& answers) const override;

  Ref<SceneObject> _3DModle;

 private:
  void OnUpdate() override;
  void OnDisable() override;
  bool ModelIsSeen() const { return _3DModle && _3DModle->IsShown(); }
  void KeepStudioSize();
  void TakeFreshPicture();
  void SetModelActive(bool active);
  void Puff(const std::string& sound);
  Routine _ShowModel();
  Routine _HideModel(Callback<> hide);
  void OnChangeBtnClick();
  void FirstClick();
  Routine DelayCallEndDragAction();
  void CustomerUpdate();

  void OnPointerDown();
  void OnDrag(const PointerEvent& data);
  void OnPointerUp();
  void OnClick();
  Routine playAudio();
  Routine playAnim();

  void StartTutor();
  Routine TweenHand();
  void HideHand();
  void WobbleNextBtn();
  Routine TweenNextBtn();

  Ref<Camera> _camera;
  Ref<RawImage> _rawImage;
  Ref<SceneObject> _scale;
  Ref<SceneObject> _root;
  float multi = 1;  // degrees for a pixel of a drag
  Ref<Button> ChangeBtn;
  Ref<Image> ChangeIcon;
  std::shared_ptr<Sprite> _model;  // the switch shows what it leads to
  std::shared_ptr<Sprite> _card;
  Ref<TurnPageGuildArea> GuildArea;
  Ref<Image> _handImg;

  Ref<LessonModule> Module;
  Ref<SceneObject> _2DCard;
  Ref<SceneObject> _nextBtn;
  Vec2 _btnPos{0};
  Callback<> EndDragAction;
  Callback<> _firstClickAction;
  Callback<> _customerAction;
  float _customerTimeThred = 0;

  const Lecture::Word* _currentWord = nullptr;  // lies in the module's lesson
  Ref<SceneObject> _lightGO;
  bool _firstDrag = false;   // it has not been touched yet
  bool _firstClick = false;  // nor changed back to the card
  bool _isDraging = false;
  float _waitingTime = 0;
  float _customerTime = 0;

  // What is under way; hiding the panel ends it all.
  RoutineHandle change_;
  RoutineHandle reading_;
  RoutineHandle animation_;
  RoutineHandle _handCor;
  RoutineHandle _btnCor;
};

}  // namespace nimbra

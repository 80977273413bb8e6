#pragma once

#include <string>

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"

namespace engine {
class Image;
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

// Shows a text with its picture. Without a picture the text stands in the middle of its parent.
void ShowQuestionContent(const Lecture::QuestionAnswerContent& content, RawImage& image, Text& text,
                         Vec3 textPos);

// One answer to a question. It shows by itself whether a tap on it was right.
class QuestionAswerOptionItem final : public Component {
 public:
  void Describe(Fields& fields) override;

  bool canClick = false;
  bool is_answer = false;

  void Init(const Lecture::QuestionAnswerOption& option, Callback<bool> callback);
  void SetClickState(bool state) { canClick = state; }
  bool CanBeTapped() const;
  void OnClick();
  void Nod();             // to be tapped
  void OverTimeEffect();  // the right one shows itself
  void GC();

 private:
  void ShowMask();
  Routine TweenMask();

  Ref<RawImage> image;
  Ref<Text> text;
  Ref<Image> mask;
  Ref<SceneObject> rightSign;
  Color rightColor = kWhite, wrongColor = kWhite;

  std::optional<Vec3> textPos;
  Vec2 textSize_{0};
  Callback<bool> callBack;
};

}  // namespace nimbra

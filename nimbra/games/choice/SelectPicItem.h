#pragma once

#include "nimbra/props/JustClickBase.h"

namespace engine {
class CanvasGroup;
class Curve;
}  // namespace engine

namespace nimbra {

class LineAnimationCurve;
class WordPicture;

// A picture that rides along a closed path.
class SelectPicItem final : public JustClickBase {
 public:
  static constexpr float kShakeSeconds = 0.5f;
  static constexpr float kHideSeconds = 0.3f;

  void Describe(Fields& fields) override;

  void Init(float startTime, const LineAnimationCurve& path);  // its place, as a share of a lap
  void SetPicture(int word, bool photo, bool isRight);
  void SetPosition(float laps);
  Routine Show(const Curve& growth);  // then it takes a tap
  void ShowResult();
  bool IsFound() const;
  void Hide();  // a found one stays, and loses only its mark
  void ResetState();

 private:
  Ref<WordPicture> cardTexture;
  Ref<CanvasGroup> Looks;
  Ref<CanvasGroup> _rightImageGO;
  Ref<SceneObject> ShadowGO;
  float ErrorAlpha = 0.35f;

  float _startTime = 0;
  Ref<const LineAnimationCurve> theCurve;
};

}  // namespace nimbra

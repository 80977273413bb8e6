#pragma once

#include <memory>
#include <string>

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Animator;
class RawImage;
class Text;
class Texture;
}  // namespace engine

namespace nimbra {

// A lesson's cover: a book amid six decorations, which clear the stage one after the other.
class ClassOpenPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  Ref<RawImage> _page;
  Ref<Text> _info;
  Ref<SceneObject> _book;
  Ref<Animator> Curious;  // friends who peep out from behind it
  Ref<Animator> Opening;  // the book's cover, before the book goes
  Ref<SceneObject> _up, _down, _leftUp, _leftDown, _rightUp, _rightDown;
  Ref<SceneObject> ScalRect;  // the size of panel that the decorations were drawn for
  float fadeOut = 0.5f;       // seconds for each piece to go

  void UIAnim();  // ends in `UIAnimComplete`
  void UIAnimComplete();

 protected:
  // `action` follows when the book has gone.
  void Present(std::shared_ptr<Texture> page, const std::string& info, Callback<> action);

 private:
  void Arrange();

  Callback<> _action;
};

}  // namespace nimbra

#pragma once

#include <string>
#include <vector>

#include "engine/motion/SkeletonView.h"
#include "nimbra/games/gallery/GalleryFrame.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/lesson/book/BookFigures.h"
#include "nimbra/lesson/book/UISubtitle.h"
#include "nimbra/props/EndlessStrip.h"

namespace nimbra {

// The hall, its pictures and Zibbo, who leads through it.
class GalleryWalk : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void StartLesson() override;
  void ListAnswers(Answers& answers) const override;

 protected:
  static constexpr char kTapSound[] = "ZiboRun_GameSound/BT01";
  static constexpr char kRightSound[] = "ZiboRun_GameSound/BGM_jl_huanhu";
  static constexpr float kQuiet = 0.2f;

  static std::string FirstWordOf(int page);

  // The pictures hang from it. It grows with the hall, whose width is always the same to them.
  virtual SceneObject& Rail() const { return *Row->object; }
  float RailWidth() const { return object->Size().x / Rail().LocalScale().x; }
  GalleryFrame& Hang(int page, std::string word, SceneObject* row, float x, float width);
  // Three to the view, the first at its left; they come round again as the hall scrolls.
  GalleryFrame& HangNextInRow(int page, std::string word);
  GalleryFrame& FrameOf(int page) const;
  virtual bool IsRight(int page) const;  // a twin of the asked one is, too
  // That one of `toAsk_` is next. If its picture has been found in its twin's place, the twin's is
  // wanted now.
  void AskFor(size_t turn);
  void Find(GalleryFrame& frame, Color color = kWhite);  // the child has
  void Report(const GalleryFrame& frame) const;          // a tap
  void Scroll(float speed);                              // 0 stops it
  void Settle();  // stops it where three whole pictures are seen, the asked one among them

  // She reads it, and its line lights up below the pictures. Meanwhile he walks on to where the
  // picture is in view.
  Turn ReadAsked();
  Turn ReadAskedAgain();

  Routine WalkIn(Ease ease);
  Routine Introduce();
  Routine WalkOut(Ease ease);
  Routine WalkToEnd(Ease ease);  // and stays there
  void WalkOn(float speed);      // on the spot, while the hall scrolls

  Ref<SkeletonView> Zibbo;
  Ref<EndlessStrip> Row;
  Refs<GalleryFrame> frames_;  // that the child chooses from
  int asked_ = 0;              // a page
  Ref<GalleryFrame> wanted_;   // its picture, or the one that the child has found
  std::vector<int> toAsk_;     // after that, in any order

 private:
  void SetHeight(GalleryFrame& frame) const;
  Routine WalkTo(Ref<SceneObject> place, Ease ease);
  Routine ShowPictures();
  Routine WalkToAsked(float seconds);
  int PlaceOfAsked() const;  // among those that hang, from where the hall leaves the view
  Routine Pass(float way, float seconds);

  BookFigures figures_;
  Refs<EndlessStrip> Walls;           // laid out to scroll to the left
  Refs<SkeletonView> Visitors;        // hop along while it scrolls
  bool _toRight = false;              // the hall scrolls the other way
  Ref<SceneObject> StartPos, EndPos;  // where Zibbo stands, and where he leaves
  Ref<UISubtitle> Line;
  RoutineHandle walk_;
  bool walked_ = false;
};

}  // namespace nimbra

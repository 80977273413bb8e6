#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/course/CourseCategory.h"
#include "nimbra/framework/UIPanel.h"

namespace engine {
class Button;
class Dropdown;
class Image;
class Text;
}  // namespace engine

namespace nimbra {

class LessonIcon;
class SelectLessonDragMessage;

// A course list as a ring of cards, of which the middle one is large and can be chosen.
class LessonsPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  void Init(E_COURSE_TYPE category, const Json& courses);
  // Follows the strip, which has come to `x` by a step in that direction.
  void DealData(float x, float direction);

  // -1, 0 or 1 by their "order"; one without it comes last.
  static int CompareJsonData(const Json& a, const Json& b);

  Ref<Text> CourceType;
  Ref<Dropdown> lessonIndex;  // the level
  Ref<Dropdown> LessonWeek;
  Ref<Button> SelectBtn;
  Ref<LessonIcon> IconTemplate;
  Ref<SceneObject> LessonsGrid;
  Ref<SelectLessonDragMessage> DragMes;
  Ref<Image> PointTemplate;
  Ref<SceneObject> PointParent;
  float MoveDis = 0;  // from card to card; 0: by their width
  float PointDis = 60;
  Color DefauleColor = kWhite;
  Color SelectColor = kBlack;

  Refs<LessonIcon> IconList;
  Refs<Image> SelectPointS;
  int LastObjIndex = 0;  // of the card in the middle

 private:
  using Courses = std::vector<Json>;

  void GroupByLevel(const Json& courses);
  void TakeLevel();
  void OnSelectBtnClick();
  void ShowWeek();
  void Show(const Courses& courses);
  void CreatPointS(int count);
  void CreatTemplateS(const Courses& courses);
  void PlaceCards();

  std::map<std::string, Courses> levels_;
  std::string currentLevel_, currentWeek_;
};

}  // namespace nimbra

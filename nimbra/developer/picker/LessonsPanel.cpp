#include "nimbra/developer/picker/LessonsPanel.h"

#include <algorithm>
#include <set>

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/developer/picker/LessonIcon.h"
#include "nimbra/developer/picker/SelectLessonDragMessage.h"

namespace nimbra {
namespace {

constexpr float kMiddleScale = 1.3f;
constexpr float kSpacing = 1.15f;  // in card widths
constexpr int kCardsOfARing = 3;   // fewer stand still

bool HasWeek(const Json& course) { return Has(Member(course, "book_meta"), "week"); }

std::string WeekOf(const Json& course) {
  if (!HasWeek(course)) return "0";
  const Json& week = Member(course, "book_meta", "week");
  return week.is_null() ? "null" : Replace(TextOf(week), " ", "");
}

template <class T>
T* ShownCopy(const T& original, SceneObject* parent) {
  SceneObject* copy = original.object->Clone(parent);
  copy->SetActive(true);
  return &*copy->Get<T>();
}

template <class T>
void DestroyAll(Refs<T>& components) {
  for (T* component : std::exchange(components, {})) component->object->Destroy();
}

float XOf(const Component* component) { return component->object->AnchoredPosition().x; }
void SetX(Component* component, float x) { component->object->SetAnchoredPosition({x, 0}); }

// From 0, a card at the side, to 1, the one in the middle.
void Highlight(LessonIcon* card, float level) {
  card->object->SetLocalScale(Lerp(1.0f, kMiddleScale, level));
  card->SetHideImage(level);
}

}  // namespace

void LessonsPanel::Describe(Fields& fields) {
  fields("CourceType", CourceType)("lessonIndex", lessonIndex)("LessonWeek", LessonWeek);
  fields("SelectBtn", SelectBtn)("IconTemplate", IconTemplate)("LessonsGrid", LessonsGrid);
  fields("DragMes", DragMes)("PointTemplate", PointTemplate)("PointParent", PointParent);
  fields("MoveDis", MoveDis)("PointDis", PointDis);
  fields("DefauleColor", DefauleColor)("SelectColor", SelectColor);
  fields.Operation("OnBackBtnClick", [this] { Close(); });
}

int LessonsPanel::CompareJsonData(const Json& a, const Json& b) {
  const auto place = [](const Json& course) {
    return std::pair(!Has(course, "order"), IntOf(Member(course, "order")));
  };
  return (place(a) > place(b)) - (place(a) < place(b));
}

// --- Which courses are shown ---

void LessonsPanel::Init(E_COURSE_TYPE category, const Json& courses) {
  if (category >= E_COURSE_TYPE::Music && category <= E_COURSE_TYPE::Talk) {
    CourceType->SetText(ToString(category));
  }
  if (ApplicationManager::S().CurrentJsonType == JSON_TYPE::TypeDev) {
    for (SceneObject* chooser :
         Refs<SceneObject>{SelectBtn->object, lessonIndex->object, LessonWeek->object}) {
      chooser->SetActive(false);
    }
    return Show(Courses(courses.begin(), courses.end()));
  }
  SelectBtn->onClick.Add(this, [this] { OnSelectBtnClick(); });
  GroupByLevel(courses);
  TakeLevel();
  ShowWeek();
}

void LessonsPanel::GroupByLevel(const Json& courses) {
  for (const Json& course : courses) {
    const Json& meta = Member(course, "book_meta");
    const char* key = Has(meta, "book_level") ? "book_level" : "level";
    levels_[TextOf(Member(meta, key))].push_back(course);
  }
  std::vector<std::string> names;
  for (auto& [name, level] : levels_) {
    names.push_back(name);
    std::stable_sort(level.begin(), level.end(),
                     [](const Json& a, const Json& b) { return CompareJsonData(a, b) < 0; });
  }
  lessonIndex->SetOptions(std::move(names));
}

void LessonsPanel::TakeLevel() {
  currentLevel_ = lessonIndex->ChosenText();
  std::set<std::string> weeks;
  for (const Json& course : levels_[currentLevel_]) weeks.insert(WeekOf(course));
  LessonWeek->SetOptions({weeks.begin(), weeks.end()});
}

void LessonsPanel::OnSelectBtnClick() {
  const bool sameLevel = lessonIndex->ChosenText() == currentLevel_;
  if (sameLevel && LessonWeek->ChosenText() == currentWeek_) return;
  if (!sameLevel) TakeLevel();
  ShowWeek();
}

void LessonsPanel::ShowWeek() {
  currentWeek_ = LessonWeek->ChosenText();
  Courses courses = levels_[currentLevel_];
  std::erase_if(courses, [this](const Json& course) {
    return HasWeek(course) && WeekOf(course) != currentWeek_;
  });
  Show(courses);
}

// --- The cards and their dots ---

void LessonsPanel::Show(const Courses& courses) {
  const int count = static_cast<int>(courses.size());
  DragMes->Reset();
  DragMes->CanDrag = count >= kCardsOfARing;
  CreatPointS(DragMes->CanDrag ? count : 0);
  CreatTemplateS(courses);
  PlaceCards();
}

void LessonsPanel::CreatPointS(int count) {
  DestroyAll(SelectPointS);
  const float start = -(count / 2) - (count % 2 == 0 ? 0.5f : 0);
  for (int i = 0; i < count; ++i) {
    Image* dot = SelectPointS.emplace_back(ShownCopy(*PointTemplate, PointParent));
    SetX(dot, PointDis * (start + i));
    dot->color = i == 0 ? SelectColor : DefauleColor;
  }
  LastObjIndex = 0;
}

// No card serves a second course: the first one's picture might still arrive.
void LessonsPanel::CreatTemplateS(const Courses& courses) {
  DestroyAll(IconList);
  if (MoveDis == 0) MoveDis = IconTemplate->object->Size().x * kSpacing;
  for (const Json& course : courses) {
    LessonIcon* card = IconList.emplace_back(ShownCopy(*IconTemplate, LessonsGrid));
    card->Init(course);
  }
}

void LessonsPanel::PlaceCards() {
  const int count = static_cast<int>(IconList.size());
  for (int i = 0; i < count; ++i) {
    LessonIcon* card = IconList[i];
    if (count < kCardsOfARing) {
      SetX(card, (i - (count - 1) / 2.0f) * card->object->Size().x * kMiddleScale);
      Highlight(card, 1);
    } else {
      SetX(card, MoveDis * (i == count - 1 ? -1 : i));
      Highlight(card, i == 0 ? 1 : 0);
    }
  }
}

void LessonsPanel::DealData(float x, float direction) {
  const int count = static_cast<int>(IconList.size());
  if (count < kCardsOfARing) return;
  const auto wrapped = [count](int index) { return (index % count + count) % count; };

  // The card in the middle, and how far the strip has gone towards one of its neighbours.
  const float place = -x / MoveDis;
  const int nearest = RoundToInt(place);
  const float away = std::abs(place - nearest);
  const int middle = wrapped(nearest);
  const int approached = wrapped(nearest + (place > nearest ? 1 : -1));

  // The ring is closed on the side that comes into view.
  for (const int side : {1, -1}) {
    if (direction * side > 0) continue;
    SetX(IconList[wrapped(middle + side)], XOf(IconList[middle]) + side * MoveDis);
  }

  for (int i = 0; i < count; ++i) {
    Highlight(IconList[i], i == middle ? 1 - away : i == approached ? away : 0);
  }
  SelectPointS[std::exchange(LastObjIndex, middle)]->color = DefauleColor;
  SelectPointS[middle]->color = SelectColor;
}

}  // namespace nimbra

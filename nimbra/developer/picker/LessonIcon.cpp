#include "nimbra/developer/picker/LessonIcon.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/developer/picker/LessonHasReading.h"
#include "nimbra/developer/picker/LessonsPanel.h"
#include "nimbra/developer/picker/SelectLessonPanel.h"
#include "nimbra/developer/picker/SelectLessonsManager.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/content/LessonTypeOf.h"

namespace nimbra {
namespace {

constexpr float kClearEnoughToTap = 0.98f;

std::string LevelOf(const Json& meta) {
  if (Has(meta, "level")) return TextOf(Member(meta, "level"));
  return Has(meta, "book_level") ? "" : "0";
}

}  // namespace

void LessonIcon::Describe(Fields& fields) {
  fields("LessonTitle", LessonTitle)("Duration", Duration)("Level", Level);
  fields("Description", Description)("WriteAndIll", WriteAndIll)("ButtonText", ButtonText);
  fields("Icon", Icon)("ReadGO", ReadGO)("HideImage", HideImage);
  fields.Operation("OnIconClick", [this] { OnIconClick(); });
}

void LessonIcon::Init(const Json& course) {
  JsonData = course;
  dimmed_ = HideImage->color;
  if (!course.is_object()) {
    LessonTitle->SetText("coming soon");
    Icon->texture = BuiltIn().Get<Texture>("Texture/ComingSoonIcon");
    return;
  }

  const Json& meta = Member(course, "book_meta");
  const std::string name = TextOf(Member(course, "course_name"));
  LessonTitle->SetText(Format("{0}_course_id:{1}_LV :{2}", name,
                              TextOf(Member(course, "course_id")), LevelOf(meta)));
  ShowCredits(meta);
  Duration->SetText(TextOf(Member(meta, "duration")));
  Level->SetText(TextOf(Member(meta, "order")));
  if (!Has(meta, "order")) LogInfo("没有Order");
  Description->SetText(TextOf(Member(meta, "description")));
  if (const std::string picture = TextOf(Member(course, "course_thumbnail")); !picture.empty()) {
    DownloadManager::S().DownloadImageAsync(picture, Icon);
  }
  ReadGO->SetActive(LessonHasReading::BackHasRead(name));
}

void LessonIcon::ShowCredits(const Json& meta) {
  if (!Has(meta, "book_author") || !Has(meta, "book_illustrator")) return;
  const auto name = [&meta](const char* key) { return TextOf(Member(meta, key)); };
  const LESSON_TYPE type = LessonTypeOf(CourseCategory::S().CourseType);
  if (type == LESSON_TYPE::Reading) {
    WriteAndIll->SetText("Written by " + name("book_author") + "/ Illustrated by " +
                         name("book_illustrator"));
  } else if (type == LESSON_TYPE::Vocabulary) {
    ButtonText->SetText("Start Class");
    WriteAndIll->SetText("Illustrated by " + name("card_illustrator"));
  }
}

void LessonIcon::SetHideImage(float level) {
  HideImage->color = Lerp(dimmed_, dimmed_.WithAlpha(0), level);
  HideImage->raycast = level < kClearEnoughToTap;
}

void LessonIcon::OnIconClick() {
  if (!JsonData.is_object()) return;
  SelectLessonsManager::S().Choose(JsonData);
  if (CourseCategory::S().CourseType != E_COURSE_TYPE::Assessment) {
    UIManager::TryClose<SelectLessonPanel>();
  }
  UIManager::TryClose<LessonsPanel>();
}

}  // namespace nimbra

/*
 * Leads the child through a book page by page. StartRead shows a page and starts a recording,
 * whose score comes back to OnRequestReturn; from there NextPage goes on to another page or to
 * PassExam, while a low score goes to FailExam. _currentPage selects both the page object and its
 * line, so the two lists must be in the same order.
 */
#include "nimbra/playground/home/ClassPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/RawImage.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/playground/home/ZibboHomeManager.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

// A page's line, and where the puppy stands when he has got there.
struct Page {
  const char* line;
  float there;
};
constexpr Page kPages[] = {
    {"The puppy runs to the bus.", -50},
    {"The puppy runs to the train.", -75},
    {"The puppy runs to the boat.", -80},
    {"The puppy runs to the store.", -62},
    {"The puppy runs to the park.", -205},
    {"The puppy runs to the pool.", -195},
    {"The puppy runs to his friends.", -205},
    {"The puppy runs after the frisbee.", -60},
    {"The puppy runs home.", -20},
};
// A score of exactly 0.4 still passes.
constexpr float kPassMark = 0.4f;
constexpr float kReadSeconds = 10;

// The puppy runs in, ever more slowly, and gets there once the page is read.
constexpr float kOutside = -720, kLastLeap = 115;
constexpr float kArriveSeconds = 0.9f;

void RunTo(SceneObject& page, float x, float seconds, Ease ease) {
  const auto puppy = page.Find("Puppy");
  Tween::MoveAnchored(puppy, {x, puppy->AnchoredPosition().y}, seconds).With(ease);
}

}  // namespace

void ClassPanel::Describe(Fields& fields) {
  fields("camRawImage", Optional(camRawImage))("CoverObject", CoverObject)("PageObject",
                                                                           PageObject);
  fields("PassPanel", PassPanel)("FailPanel", FailPanel)("CloseButton", CloseButton);
  fields("TempTimeText", TempTimeText);
  fields.Operation("StartExam", [this] { StartExam(); });
  fields.Operation("ClosePanel", [this] { ClosePanel(); });
}

// Each opening begins at the cover again, with the endings and the close button hidden.
void ClassPanel::OnEnable() {
  for (SceneObject* ending : Refs<SceneObject>{CloseButton, PassPanel, FailPanel})
    ending->SetActive(false);
  CoverObject->SetActive(true);
  _currentPage = 0;
}

// Only the first exam shows the child.
void ClassPanel::OnStart() {
  webcamTexture = Service<CameraDevice>().Open({352, 288}, 20);
  // Without a camera the exam goes on, just without the child's picture.
  if (!webcamTexture) return;
  camRawImage->texture = webcamTexture->picture;
  camRawImage->object->SetActive(true);
}

void ClassPanel::OnDisable() {
  webcamTexture.reset();
  if (!camRawImage) return;
  camRawImage->texture = nullptr;
  camRawImage->object->SetActive(false);
}

void ClassPanel::OnUpdate() {
  _readTime = std::max(_readTime - Now().delta, 0.0f);
  // The fraction is cut off, so the last second reads 0 before the text disappears.
  TempTimeText->SetText(_readTime > 0 ? std::to_string(static_cast<int>(_readTime)) : "");
  TempTimeText->object->Child(0)->SetActive(_readTime > 0);
}

void ClassPanel::StartExam() {
  PutAway(*CoverObject);
  StartRead();
}

// It fades into the page that comes.
void ClassPanel::PutAway(SceneObject& page) {
  Dissolve(page.Parent());
  page.SetActive(false);
}

void ClassPanel::StartRead() {
  SceneObject& page = *PageObject[_currentPage];
  page.SetActive(true);
  page.FindBelow<Text>()->SetText(kPages[_currentPage].line);
  const auto puppy = page.Find("Puppy");
  // The puppy is put back outside, since the page may have been read in an earlier exam.
  puppy->SetAnchoredPosition({kOutside, puppy->AnchoredPosition().y});
  // While the child reads, the puppy stops short of his goal: on the first page at -50 - 115 =
  // -165. The remaining 115 are run only after a pass.
  RunTo(page, kPages[_currentPage].there - kLastLeap, kReadSeconds, Ease::OutExpo);
  // The extra second makes the countdown begin at 10, as the fraction is cut off.
  _readTime = kReadSeconds + 1;
  RecordManager::S().StartEvalRecord({this, [this](float score) { OnRequestReturn(score); }},
                                     kPages[_currentPage].line,
                                     {.fileName = "ZibboClass_Page_" + std::to_string(_currentPage),
                                      .forceStartTime = 0,
                                      .forceStopTime = kReadSeconds});
}

void ClassPanel::OnRequestReturn(float score) {
  // The score may come before the time is up, so the countdown is ended here.
  _readTime = 0;
  if (score < kPassMark) return FailExam();
  RunTo(*PageObject[_currentPage], kPages[_currentPage].there, kArriveSeconds, Ease::InOutSine);
  RandomItem(ZibboHomeManager::S().PositiveZibboVoice)->Play();
  // Two seconds let the last run of 0.9 seconds finish before the page fades.
  Delay(2, [this] { NextPage(); });
}

void ClassPanel::NextPage() {
  PutAway(*PageObject[_currentPage]);
  // The shorter list ends the book, so a page without a line is never opened. With nine of each,
  // the index reaches 9 after the last page and the exam is passed.
  ++_currentPage < std::min(PageObject.size(), std::size(kPages)) ? StartRead() : PassExam();
}

void ClassPanel::FailExam() {
  PutAway(*PageObject[_currentPage]);
  FailPanel->SetActive(true);
  ZibboHomeManager::S().FailZibboVoice->Play();
  Delay(4, [this] { ShowCloseButton(); });
}

// Has no page to put away, because NextPage has already done so.
void ClassPanel::PassExam() {
  PassPanel->SetActive(true);
  ZibboHomeManager::S().PassZibboVoice->Play();
  Delay(3, [this] { ShowCloseButton(); });
}

void ClassPanel::ClosePanel() { ZibboHomeManager::S().EndLesson(); }

}  // namespace nimbra

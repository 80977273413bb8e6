/*
 * Asks the lessons manager for one category's course list at the press of a button, with the
 * downloading panel opened first. This panel does not close itself then; only its back operation
 * does that, after opening the mode panel.
 */
#include "nimbra/developer/picker/SelectLessonPanel.h"

#include "engine/core/Fields.h"
#include "nimbra/delivery/screens/DownloadingPanel.h"
#include "nimbra/developer/picker/SelectLessonsManager.h"
#include "nimbra/developer/picker/SelectModePanel.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {
namespace {

// The downloading panel must open before the list is asked for. A list read from a local file is
// handled within the same call, and its closing of that panel would otherwise come too early.
SelectLessonsManager& Fetching() {
  UIManager::S().OpenUIPanel<DownloadingPanel>();
  return SelectLessonsManager::S();
}

}  // namespace

void SelectLessonPanel::Describe(Fields& fields) {
  fields.Operation("OnBtnVocabularyClick", [] { Fetching().OnBtnVocabularyClick(true); });
  fields.Operation("OnBtnReadingClick", [] { Fetching().OnBtnReadingClick(true); });
  fields.Operation("OnBtnMusicClick", [] { Fetching().OnBtnMusicClick(); });
  fields.Operation("OnBtnTalkClick", [] { Fetching().OnBtnTalkClick(); });
  fields.Operation("OnBackButtonClick", [this] {
    UIManager::S().OpenUIPanel<SelectModePanel>();
    Close();
  });
}

}  // namespace nimbra

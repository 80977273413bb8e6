/*
 * Starts a course from a typed string, or sets up which course service the pickers behind it will
 * use. Opening the page fills in the last string that was started and selects TypeKestovo;
 * StartKestovoProject switches to TypeDev and closes. That choice lives in ApplicationManager,
 * where the lessons manager reads it for its addresses.
 */
#include "nimbra/developer/picker/StartAppPanel.h"

#include "engine/core/Fields.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/ui/InputField.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/developer/picker/ProtalManager.h"
#include "nimbra/developer/picker/UIKestovoAPTest.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/schema/data.pb.h"

namespace nimbra {
namespace {

constexpr char kLastCourse[] = "___TEST_URL";

}  // namespace

void StartAppPanel::Describe(Fields& fields) {
  fields("GoToUrl", GoToUrl)("cachePath", cachePath);
  fields.Operation("GoToTestUrl", [this] { GoToTestUrl(); });
  fields.Operation("StartKestovoReleaseProject", [this] { StartKestovoReleaseProject(); });
  fields.Operation("StartKestovoProject", [this] { StartKestovoProject(); });
  fields.Operation("OpenModePanel", [] { ProtalManager::S().OpenModePanel(); });
  // Only the panel's running routines are stopped; no field is filled or changed.
  fields.Operation("FillName", [this] { StopAllRoutines(); });
  for (const char* way :
       {"StartChallenge", "StartVideoClass", "OpenLobby", "StartZibboSys", "GoToNextScene"}) {
    fields.Operation(way, [this] { Close(); });
  }
}

void StartAppPanel::OnOpen() {
  // Each opening resets the choice, so TypeDev lasts only until this page is opened again.
  ApplicationManager::S().CurrentJsonType = JSON_TYPE::TypeKestovo;
  // Used until a course has been started from here: the address of the shipped l0.json with
  // ",1,2,1" appended.
  const std::string shipped =
      FileUtil::AddressOf(Platform().GetStreamingPath() + "/l0.json") + ",1,2,1";
  GoToUrl->SetText(Prefs().GetString(kLastCourse, shipped));
  cachePath->SetText(ScratchFolder());
}

void StartAppPanel::GoToTestUrl() {
  Proto::StartCourseData record;
  // The text is copied into the record before the panel closes, so nothing below depends on the
  // input field.
  record.set_url(GoToUrl->GetText());
  Close();
  // Saved before the start, so the string is offered again at the next opening whatever becomes of
  // the course.
  Prefs().SetString(kLastCourse, record.url());
  ApplicationManager::S().DoStartCourse(record);
}

void StartAppPanel::StartKestovoReleaseProject() {
  Close();
  UIManager::S().OpenUIPanel<UIKestovoAPTest>(RenderType::AutoScale);
}

void StartAppPanel::StartKestovoProject() {
  // No panel is opened here. Closing uncovers the scene's buttons, and lists fetched from then on
  // come from the development service.
  ApplicationManager::S().CurrentJsonType = JSON_TYPE::TypeDev;
  Close();
}

}  // namespace nimbra

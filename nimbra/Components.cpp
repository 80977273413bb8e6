/*
 * Sets up what can be named on the present stage. One ComponentTypes goes through the folders'
 * tables in turn, and the lesson modules then go to a registry of their own. StartApp calls this
 * before it creates App, so the names are entered before the host is asked for a course.
 */
#include "nimbra/Components.h"

#include "engine/core/Stage.h"
#include "nimbra/lesson/content/ModuleRegistry.h"

namespace nimbra {

void AddComponents() {
  ComponentTypes& types = Service<ComponentTypes>();
  AddFrameworkComponents(types);
  AddWidgetComponents(types);
  AddEffectComponents(types);
  AddPropComponents(types);
  AddCourseComponents(types);
  AddAppComponents(types);
  AddDeliveryComponents(types);
  AddSoundComponents(types);
  AddTeacherComponents(types);
  AddLessonComponents(types);
  AddLessonPartComponents(types);
  AddBookComponents(types);
  AddFramingComponents(types);
  AddVocabularyComponents(types);
  AddReadingComponents(types);
  AddGameComponents(types);
  AddGalleryComponents(types);
  AddCardComponents(types);
  AddMonsterComponents(types);
  AddMemoryComponents(types);
  AddAlbumComponents(types);
  AddPuzzleComponents(types);
  AddChallengeComponents(types);
  AddPlaygroundComponents(types);
  AddVehicleComponents(types);
  AddRaceComponents(types);
  AddSentenceComponents(types);
  AddVideoComponents(types);
  AddFireComponents(types);
  AddArcadeComponents(types);
  AddLetterGameComponents(types);
  AddDeveloperComponents(types);
  // The modules go into ModuleRegistry and not into `types`, so a row in Modules.cpp and a row in
  // a folder's table are separate entries.
  AddModules(ModuleRegistry::S());
}

}  // namespace nimbra

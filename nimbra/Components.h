/*
 * Declares the steps by which the system makes its classes known. AddComponents is the one that
 * StartApp calls; it hands the same table to each of the folder functions below and ends with
 * AddModules. The folder functions take the table by reference and return nothing, so their whole
 * result is what they add to it.
 */
#pragma once

#include "engine/screen/ComponentTypes.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Named only in a reference parameter, so this declaration is enough, and the folder tables need
// not include the registry's header.
class ModuleRegistry;

// Lets the screens of the present stage name the system's components.
void AddComponents();

void AddModules(ModuleRegistry& modules);  // in Modules.cpp

// One table in each folder that has components, in its Components.cpp.
void AddFrameworkComponents(ComponentTypes& types);
// A new folder's table needs both a declaration here and a call in AddComponents. Without the call
// the program still builds, but the table is not filled from there.
void AddWidgetComponents(ComponentTypes& types);
void AddEffectComponents(ComponentTypes& types);
void AddPropComponents(ComponentTypes& types);
void AddCourseComponents(ComponentTypes& types);
void AddAppComponents(ComponentTypes& types);
void AddDeliveryComponents(ComponentTypes& types);
void AddSoundComponents(ComponentTypes& types);
void AddTeacherComponents(ComponentTypes& types);
void AddLessonComponents(ComponentTypes& types);
void AddLessonPartComponents(ComponentTypes& types);
void AddBookComponents(ComponentTypes& types);
void AddFramingComponents(ComponentTypes& types);
void AddVocabularyComponents(ComponentTypes& types);
void AddReadingComponents(ComponentTypes& types);
void AddGameComponents(ComponentTypes& types);
void AddGalleryComponents(ComponentTypes& types);
void AddCardComponents(ComponentTypes& types);
void AddMonsterComponents(ComponentTypes& types);
void AddMemoryComponents(ComponentTypes& types);
void AddAlbumComponents(ComponentTypes& types);
void AddPuzzleComponents(ComponentTypes& types);
void AddChallengeComponents(ComponentTypes& types);
void AddPlaygroundComponents(ComponentTypes& types);
void AddVehicleComponents(ComponentTypes& types);
void AddRaceComponents(ComponentTypes& types);
void AddSentenceComponents(ComponentTypes& types);
void AddVideoComponents(ComponentTypes& types);
void AddFireComponents(ComponentTypes& types);
void AddArcadeComponents(ComponentTypes& types);
void AddLetterGameComponents(ComponentTypes& types);
void AddDeveloperComponents(ComponentTypes& types);

}  // namespace nimbra

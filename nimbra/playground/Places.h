// The ways into the playground's places, and from one to another.
#pragma once

namespace nimbra {

// With the content of the course that has been started.
void OpenPlayground(bool fromWardrobe = false);
void OpenWardrobe(bool fromPlayground = false);
void OpenMascotHome();
void OpenQuestionnaire();

}  // namespace nimbra

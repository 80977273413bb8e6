// The ways into the playground's places, and from one to another.
#pragma once

#include <string_view>
#include <utility>

namespace nimbra {

// With the content of the course that has been started.
void OpenPlayground(bool fromWardrobe = false);
void OpenWardrobe(bool fromPlayground = false);
void OpenMascotHome();
void OpenQuestionnaire();

// By name, for whoever opens one from outside.
inline constexpr std::pair<std::string_view, void (*)()> kPlaces[] = {
    {"playground", [] { OpenPlayground(); }},
    {"wardrobe", [] { OpenWardrobe(); }},
    {"home", OpenMascotHome},
    {"names", OpenQuestionnaire},
};

}  // namespace nimbra

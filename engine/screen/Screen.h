#pragma once

#include <string>

#include "engine/core/Assets.h"
#include "engine/core/SceneObject.h"

namespace engine {

// Makes the objects of the screen `path`.xml, last below `parent` or at the top of the scene.
// Every field is set before the first component is created. A missing or faulty file gives null
// and one line in the log, with file and line. README.md beside this file describes the form.
Found<SceneObject> Instantiate(const std::string& path, SceneObject* parent = nullptr,
                               Assets& assets = BuiltIn());

bool ScreenExists(const std::string& path, Assets& assets = BuiltIn());

// The number of a layer that resources/Theme.xml names, or -1.
int LayerNamed(const std::string& name);

}  // namespace engine

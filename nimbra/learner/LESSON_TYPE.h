#pragma once

namespace nimbra {

enum class LESSON_TYPE { NONE, Vocabulary, Music, Reading, Talk, Mix, Video };

// Preference keys hold these names.
inline const char* ToString(LESSON_TYPE type) {
  constexpr const char* kNames[] = {"NONE", "Vocabulary", "Music", "Reading",
                                    "Talk", "Mix",        "Video"};
  return kNames[static_cast<int>(type)];
}

}  // namespace nimbra

#pragma once

#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// A lesson whose teacher can spell, and reacts.
class VocabularyTest : public LessonTest {
 protected:
  // She then says "start" and "end", "great", "good" or "oops", and "welcome" after an absence.
  void AddTalking(const std::string& module, Json content = Json::object()) {
    Config()["teacher_brain"] = Json::array({{{"face_not_detected_response", Lines({"welcome"})}}});
    content.update({{"start_sentence", Lines({"start"})},
                    {"feedback_positive", Lines({"great"})},
                    {"feedback_neutral", Lines({"good"})},
                    {"feedback_negative", Lines({"oops"})},
                    {"end_sentence", Lines({"end"})}});
    AddModule(module, content);
  }

  // Gives the word these letter groups, and a clip for each group and each sound, named like it.
  void Spell(int word, const std::string& groups) {
    const Json list = *ParseJson(groups);
    WordData(word)["phonemes"] = Json::array({list});
    for (const Json& group : list) {
      WordData(word)["alphabets"][TextOf(group[0])] = Lines({TextOf(group[0])})[0];
      for (const std::string sound : group[1]) Config()["phonemes"][sound] = Lines({sound})[0];
    }
  }

  std::string Transcript() const { return Join(Heard(), " "); }
  std::string TranscriptFrom(const std::string& clip) const {
    const std::string all = Transcript();
    return all.substr(std::min(all.find(clip), all.size()));
  }
};

}  // namespace nimbra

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

  // The host gives these scores in turn, the last one for good. "0.5 T" has that sound weak.
  void Score(Texts scores) {
    host.On("Eval", [this, scores](const HostCall&) {
      const size_t turn = std::min<size_t>(host.Count("Eval"), scores.size()) - 1;
      const Texts parts = Split(scores[turn], ' ');
      Json result{{"all", parts[0]}, {"finished", "1"}};
      if (parts.size() > 1) result["phonemes"] = parts[1] + ":0.1";
      host.Send("EvalReturn", WriteJson(result));
    });
  }

  // The learner has missed these words in earlier lessons, and knows those.
  void SetReviewWords(const Texts& missed, const Texts& past = {}) {
    const Json own = Config()["words"];
    Json review;
    for (const auto& [key, names] : {std::pair("error_words", missed), {"past_words", past}}) {
      SetWords(names);
      review[key] = Config()["words"];
    }
    Config()["words"] = own;
    standIn->Learn({{"review_data", review}});
  }

  std::string Transcript() const { return Join(Heard(), " "); }
  std::string TranscriptFrom(const std::string& clip) const {
    const std::string all = Transcript();
    return all.substr(std::min(all.find(clip), all.size()));
  }
};

}  // namespace nimbra

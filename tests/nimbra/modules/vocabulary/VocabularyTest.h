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
    WelcomeAfterAbsence();
    content.update(
        {{"feedback_positive", Lines({"great"})}, {"feedback_neutral", Lines({"good"})}});
    AddGame(module, content);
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

  // What stands after `mark` in the folder of each such call's path; "-" where there is no mark.
  std::string Folders(const std::string& mark, const std::string& method, int argument) const {
    Texts folders;
    for (const HostCall& call : host.Heard(method)) {
      const Texts pieces = Split(call.Text(argument), mark);
      folders.push_back(pieces.size() < 2 ? "-" : Split(pieces[1], '/')[0]);
    }
    return Join(folders, " ");
  }

  std::string TranscriptFrom(const std::string& clip) const {
    const std::string all = Transcript();
    return all.substr(std::min(all.find(clip), all.size()));
  }
};

}  // namespace nimbra

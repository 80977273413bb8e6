#pragma once

#include <string>

#include "engine/io/Json.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// The content of the older video class. What is not there is null or empty.
class VideoClassUrlManager : public XSingleton<VideoClassUrlManager> {
 public:
  std::string JsonURL;
  std::string VideoURL;
  std::string VideoClassID;

  // Also has the video signed. The scene does so too, and its answer is the one that counts.
  void Init(Json data);

  int GetInteractionCount() const { return Count(Lessons()); }
  const Json& GetInteractionJsonData(int index) const { return Element(Lessons(), index); }
  const Json& GetWordJsonData(const std::string& word) const {
    return Member(_data, "config", "words", word);
  }
  const Json& GetAnimojisJsonData(const std::string& id) const {
    return Member(_data, "config", "animojis", id);
  }
  std::string GetSentenceAudioUrl(const std::string& id) const {
    return TextOf(Member(GetAnimojisJsonData(id), "audio"));
  }
  std::string GetSentenceText(const std::string& id) const {
    return TextOf(Member(GetAnimojisJsonData(id), "line"));
  }

 private:
  const Json& Lessons() const { return Member(_data, "config", "lessons"); }
  Routine Presign();

  Json _data;
};

}  // namespace nimbra

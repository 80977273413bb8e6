#pragma once

#include <memory>
#include <string>

#include "nimbra/Engine.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"

namespace engine {
class RenderTexture;
}

namespace nimbra {

class Teacher;

// The teacher of the playground's games, who is seen in a small picture. Without one, all that she
// should say takes no time.
class LobbyTeacher : public Component {
 public:
  // Loads her unless she is there already, and opens her view.
  Routine TryToLoadTeacher(const Lecture::LobbyConfig& config, std::string species);
  void Rest();  // between games nobody sees her

  // These start at once. What they give waits for her end, or is her seconds.
  Wait PlayAnimoji(const std::string& key) { return For(PlayAnimojiTime(key)); }
  float PlayAnimojiTime(const std::string& key);
  RoutineHandle PlayAnimojiByList(const LectureDataParser::Ids& animojis);
  Wait PlayWordSlow(const Lecture::Word& word);
  Wait PlayWordNormal(const Lecture::Word& word) { return For(PlayWordNormalTime(word)); }
  float PlayWordNormalTime(const Lecture::Word& word);
  Wait PlayPageNormal(const Lecture::BookPage& page) { return For(PlayPageNormalTime(page)); }
  float PlayPageNormalTime(const Lecture::BookPage& page);
  Wait PlayPageNormalWord(const Lecture::Animoji& pageWord);
  void StopTeacherSpeak();

 private:
  static Wait For(float seconds) { return seconds > 0 ? Seconds(seconds) : Wait(); }
  Routine LoadTeacher(const Lecture::Teacher& teacher);
  Routine PlayAll(LectureDataParser::Ids animojis);
  float Say(const std::string& face, const std::string& voice);

  const Lecture::LobbyConfig* config_ = nullptr;
  const Lecture::Teacher* TeacherData = nullptr;  // lies in it
  Ref<SceneObject> Root_3D;
  Ref<Teacher> CurrentTeacher;
  std::shared_ptr<RenderTexture> TeacherTexture;
};

}  // namespace nimbra

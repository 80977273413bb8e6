#pragma once

#include <string>
#include <vector>

#include "nimbra/schema/Messages.h"

namespace nimbra {

class ISentencePlayer {
 public:
  virtual void Play(const std::string& name, const std::vector<std::string>& list) = 0;

 protected:
  ~ISentencePlayer() = default;
};

namespace ModuleBuilder {

// Plays a list of the module's message by its member's name: "StartSentence" is `start_sentence`.
// Throws when the message has no such list.
void Play(const Lecture::LessonModule& module, const std::string& field, ISentencePlayer& player);

}  // namespace ModuleBuilder
}  // namespace nimbra

#pragma once

#include <map>
#include <string>
#include <typeindex>

#include "engine/core/Stage.h"
#include "engine/screen/ComponentTypes.h"
#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// What the lesson must know about a class of module. A derived class inherits none of it.
enum ModuleMark : unsigned {
  kGame = 1 << 0,         // the mascot does not announce it
  kNoInterrupt = 1 << 1,  // no attention check stops it
  kNeutral = 1 << 2,      // a middling score gets a neutral reaction, a low one none
  kNegative = 1 << 3,     // … but a low one gets a negative reaction after all
  kOpening = 1 << 4,      // it goes without sliding out
  kClosing = 1 << 5,      // it ends the lesson by itself
};

// The list that must hold something for a review module to be played.
enum class CheckReviewExisted { NONE, ErrorWords, PastWords, NaviBooks };

struct LessonModuleAttribute {
  std::string ConfigName;    // the session name; empty: the class name
  std::string ResourceName;  // below "LessonModule/"; empty: the session name
  std::string IconName;
  CheckReviewExisted CheckType = CheckReviewExisted::NONE;
};

// The modules that a lesson may name. nimbra/Modules.cpp fills it.
class ModuleRegistry {
 public:
  static ModuleRegistry& S() { return Service<ModuleRegistry>(); }

  // Under its class name, and under the attribute's name if that is another.
  template <class Module>
  void Add(unsigned marks = 0, const LessonModuleAttribute& attribute = {}) {
    Service<ComponentTypes>().Add<Module>();
    Add(typeid(Module), marks, attribute);
  }

  const LessonModuleAttribute* Find(const std::string& sessionName) const;
  bool HasMark(const std::type_info& module, ModuleMark mark) const;

 private:
  void Add(const std::type_info& module, unsigned marks, const LessonModuleAttribute& attribute);

  std::map<std::string, LessonModuleAttribute> LessonStruct;
  std::map<std::type_index, unsigned> marks_;
};

// One entry of a lesson's list of modules.
struct ModuleInfo {
  std::string LessonModuleName;
  int Position = 0;         // among all the modules of the lesson's document
  int LessonIndex = 0;      // among those that are played
  int LessonIndex_All = 0;  // among all that this sequencer has listed

  // False, and both empty, for a name that is not registered.
  bool TryGetResourse(std::string& res, std::string& icon) const;
  // Whether the module stays in the lesson.
  bool CheckReviewData(const Lecture::Lesson& data) const;
};

}  // namespace nimbra

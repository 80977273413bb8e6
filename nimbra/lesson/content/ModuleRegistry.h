#pragma once

#include <map>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/Stage.h"
#include "engine/screen/ComponentTypes.h"
#include "nimbra/Engine.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// What the lesson must know about a class of module. A derived class inherits none of it.
enum ModuleMark : unsigned {
  kGame = 1 << 0,         // the mascot in 3D does not announce it
  kNoInterrupt = 1 << 1,  // no attention check stops it
  kNeutral = 1 << 2,      // a middling score gets a neutral reaction, a low one none
  kNegative = 1 << 3,     // … but a low one gets a negative reaction after all
  kOpening = 1 << 4,      // it goes without sliding out
  kClosing = 1 << 5,      // it ends the lesson by itself
  kFraming = 1 << 6,      // it is not counted among the lesson's modules
  kTallIcon = 1 << 7,     // its icon fills the height, and is shown in its own size
  kFilmRunsOn = 1 << 8,   // … while the child speaks, so that a score must come soon
};

// The list that must hold something for a review module to be played.
enum class CheckReviewExisted { NONE, ErrorWords, PastWords, NaviBooks };

// The files that only such a module's own JSON names.
struct ModuleFiles {
  void (*List)(const Lecture::LessonModule& module, std::vector<UrlParser>& files) = nullptr;
  bool AnyCase = false;  // also when the lesson writes the session name in other letters
};

struct LessonModuleAttribute {
  std::string ConfigName;    // the session name; empty: the class name
  std::string ResourceName;  // below "LessonModule/"; empty: the session name
  std::string IconName;
  CheckReviewExisted CheckType = CheckReviewExisted::NONE;
  ModuleFiles Files = {};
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
  bool HasMark(const std::string& sessionName, ModuleMark mark) const;
  void ListFiles(const Lecture::LessonModule& module, std::vector<UrlParser>& files) const;

 private:
  void Add(const std::type_info& module, unsigned marks, const LessonModuleAttribute& attribute);

  struct Entry : LessonModuleAttribute {
    unsigned marks = 0;
  };

  std::map<std::string, Entry> LessonStruct;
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

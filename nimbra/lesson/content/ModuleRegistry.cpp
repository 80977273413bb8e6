/*
 * Keeps what the lesson needs to know about each class of module and answers by session name.
 * Registration fills the map; `ModuleInfo` then asks it for resources and for the list that a
 * review module depends on. An unknown name is not an error: it has no marks and no files.
 */
#include "nimbra/lesson/content/ModuleRegistry.h"

#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

void ModuleRegistry::Add(const std::type_info& module, unsigned marks,
                         const LessonModuleAttribute& attribute) {
  const std::string className = TypeName(module);
  const std::string& sessionName = attribute.ConfigName.empty() ? className : attribute.ConfigName;
  // `try_emplace` keeps the attribute of an earlier registration under this name, while the marks
  // below are overwritten.
  LessonStruct.try_emplace(sessionName, Entry{attribute});
  // Under the class name there is only a blank attribute, unless both names are the same; then
  // this does nothing.
  LessonStruct.try_emplace(className);
  LessonStruct[sessionName].marks = LessonStruct[className].marks = marks;
}

const LessonModuleAttribute* ModuleRegistry::Find(const std::string& sessionName) const {
  const auto found = LessonStruct.find(sessionName);
  return found == LessonStruct.end() ? nullptr : &found->second;
}

bool ModuleRegistry::HasMark(const std::string& sessionName, ModuleMark mark) const {
  const auto found = LessonStruct.find(sessionName);
  return found != LessonStruct.end() && (found->second.marks & mark);
}

void ModuleRegistry::ListFiles(const Lecture::LessonModule& module,
                               std::vector<UrlParser>& files) const {
  // Goes through the whole map, since an entry that accepts any case can't be found by its key.
  for (const auto& [name, entry] : LessonStruct) {
    if (entry.Files.List &&
        (name == module.session_name() ||
         (entry.Files.AnyCase && EqualsIgnoringCase(name, module.session_name()))))
      entry.Files.List(module, files);
  }
}

bool ModuleInfo::TryGetResourse(std::string& res, std::string& icon) const {
  const LessonModuleAttribute* entry = ModuleRegistry::S().Find(LessonModuleName);
  // Without a resource name, the name that the lesson uses stands in.
  res = !entry ? "" : entry->ResourceName.empty() ? LessonModuleName : entry->ResourceName;
  icon = entry ? entry->IconName : "";
  return entry;
}

bool ModuleInfo::CheckReviewData(const Lecture::Lesson& data) const {
  const LessonModuleAttribute* entry = ModuleRegistry::S().Find(LessonModuleName);
  switch (entry ? entry->CheckType : CheckReviewExisted::NONE) {
    case CheckReviewExisted::ErrorWords:
      return !data.config().naviwords().empty();
    case CheckReviewExisted::PastWords:
      return !data.config().beforewords().empty();
    case CheckReviewExisted::NaviBooks:
      return !data.config().navipages().empty();
    // Modules that need no list stay, and so do unregistered ones.
    default:
      return true;
  }
}

}  // namespace nimbra

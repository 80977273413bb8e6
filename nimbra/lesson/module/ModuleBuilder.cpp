/*
 * Finds a string list of the module's message by its member name, through protobuf reflection, and
 * hands a copy of it to the player.
 */
#include "nimbra/lesson/module/ModuleBuilder.h"

#include <google/protobuf/reflection.h>

#include "nimbra/framework/Logger.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra::ModuleBuilder {
namespace {

using google::protobuf::FieldDescriptor;

const FieldDescriptor* FindList(std::string member) {
  // Camel-case names in protobuf begin in lower case: "StartSentence" is looked up as
  // "startSentence".
  if (!member.empty()) member[0] = static_cast<char>(std::tolower(member[0]));
  const FieldDescriptor* field =
      Lecture::LessonModule::descriptor()->FindFieldByCamelcaseName(member);
  // A single value or another type counts as not found, for `Play` reads the field as a list of
  // strings.
  const bool isList =
      field && field->is_repeated() && field->type() == FieldDescriptor::TYPE_STRING;
  return isList ? field : nullptr;
}

}  // namespace

void Play(const Lecture::LessonModule& module, const std::string& field, ISentencePlayer& player) {
  const FieldDescriptor* list = FindList(field);
  if (!list) throw std::logic_error(Format("Body must be a member expression:{0}", field));

  ToLog("Play:" + field).DoColor(Color{1, 0, 0}).Print();
  const auto ids = module.GetReflection()->GetRepeatedFieldRef<std::string>(module, list);
  player.Play(field, {ids.begin(), ids.end()});
}

}  // namespace nimbra::ModuleBuilder

/*
 * Reads a model reference and at once builds it for the object being read; a second read throws,
 * as it would build twice.
 */
#include "engine/model/ModelInstance.h"

#include "engine/core/Fields.h"
#include "engine/model/Model.h"

namespace engine {

void ModelInstance::Describe(Fields& fields) { fields("model", model); }

void ReadField(ModelInstance::Built& value, std::string_view text, const FieldContext& context) {
  if (value.model) throw std::runtime_error("it has a model already");
  ReadField(value.model, text, context);
  if (value.model) value.model->Build(context.object);
}

}  // namespace engine

#pragma once

#include <memory>
#include <string_view>

#include "engine/core/Component.h"

namespace engine {

struct FieldContext;
struct Model;

// Puts a model into a screen. Its nodes are made when the field is read, so they are there in a
// hidden object too, and a copy of the object takes them along like any other child.
class ModelInstance final : public Component {
 public:
  struct Built {
    std::shared_ptr<const Model> model;
  };

  void Describe(Fields& fields) override;

  Built model;
};

void ReadField(ModelInstance::Built& value, std::string_view text, const FieldContext& context);

}  // namespace engine

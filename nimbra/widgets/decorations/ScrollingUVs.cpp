/*
 * Adds up a texture offset over time and hands it to one material of the mesh.
 */
#include "nimbra/widgets/decorations/ScrollingUVs.h"

#include "engine/core/Fields.h"

namespace nimbra {

void ScrollingUVs::Describe(Fields& fields) {
  fields("materialIndex", materialIndex)("uvAnimationRate", uvAnimationRate);
  fields("textureName", textureName);
}

void ScrollingUVs::OnCreate() { _renderer = object->Get<MeshRenderer>(); }

void ScrollingUVs::OnLateUpdate() {
  // It grows even while the renderer is off, so the picture reappears further along.
  uvOffset += uvAnimationRate * Now().delta;
  if (_renderer && _renderer->Enabled() && textureName == "_MainTex") {
    _renderer->uvOffsets[materialIndex] = uvOffset;
  }
}

}  // namespace nimbra

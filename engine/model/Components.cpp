/*
 * Hands the component types of models to the given registry in one call, so that the caller need
 * not name them or include their headers.
 */
#include "engine/model/Colliders.h"
#include "engine/model/Light.h"
#include "engine/model/MeshRenderer.h"
#include "engine/model/ModelAnimation.h"
#include "engine/model/ModelInstance.h"
#include "engine/model/SpringBone.h"
#include "engine/screen/ComponentTypes.h"

namespace engine {

void AddModelComponents(ComponentTypes& types) {
  types.Add<BoxCollider, Light, MeshRenderer, ModelAnimation, ModelInstance, SphereCollider,
            SpringBone>();
}

}  // namespace engine

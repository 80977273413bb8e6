/*
 * Applies the described frame rate once, on creation; a later change to the field has no effect
 * here.
 */
#include "nimbra/course/FrameRateManager.h"

#include "engine/core/Fields.h"
#include "engine/draw/Display.h"

namespace nimbra {

void FrameRateManager::Describe(Fields& fields) { fields("frameRate", frameRate); }

void FrameRateManager::OnCreate() { SetFrameRate(frameRate); }

}  // namespace nimbra

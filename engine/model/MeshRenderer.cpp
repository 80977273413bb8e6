/*
 * Poses the points of a mesh on the processor and passes them to MeshPainter part by part.
 * PosedPoints adds the weighted shapes to a copy of the part's points, then takes them to the
 * world, by the object's matrix or by a blend of joint matrices. Both it and Draw call SettlePoses
 * before they read a matrix.
 */
#include "engine/model/MeshRenderer.h"

#include "engine/core/Fields.h"
#include "engine/draw/gl/Gpu.h"
#include "engine/model/Light.h"
#include "engine/model/MeshPainter.h"
#include "engine/model/Poser.h"

namespace engine {
namespace {

constexpr float kFaintestWeight = 0.05f;

void Move(MeshPart::Point& point, const Mat4& matrix) {
  point = {matrix * Vec4(point.position, 1), matrix * Vec4(point.normal, 0)};
}

}  // namespace

void MeshRenderer::Describe(Fields& fields) {
  fields("mesh", mesh)("joints", joints)("weights", weights_);
}

int MeshRenderer::ShapeIndex(std::string_view name) const {
  for (int i = 0; i < ShapeCount(); ++i)
    if (mesh->shapeNames[i] == name) return i;
  return -1;
}

float MeshRenderer::ShapeWeight(int shape) const {
  if (shape < 0 || shape >= ShapeCount()) return 0;
  return shape < std::ssize(weights_) ? weights_[shape] : mesh->restWeights[shape];
}

// Fills the gap with rest weights first: on an empty list, setting shape 2 copies the rest of 0 to
// 2 and then replaces the last.
void MeshRenderer::SetShapeWeight(int shape, float weight) {
  if (shape < 0 || shape >= ShapeCount()) return;
  while (std::ssize(weights_) <= shape) weights_.push_back(mesh->restWeights[weights_.size()]);
  weights_[shape] = weight;
}

std::vector<MeshPart::Point> MeshRenderer::PosedPoints(const MeshPart& part) const {
  SettlePoses();
  std::vector<MeshPart::Point> points = part.points;
  for (int shape = 0; shape < std::ssize(part.shapes); ++shape) {
    const float weight = ShapeWeight(shape);
    if (std::abs(weight) < kFaintestWeight) continue;
    for (const MeshPart::Shift& shift : part.shapes[shape]) {
      points[shift.point].position += shift.by.position * (weight / 100);
      points[shift.point].normal += shift.by.normal * (weight / 100);
    }
  }

  const Mat4 toWorld = object->WorldMatrix();
  // A skin whose joints don't match the inverse binds in number is left out, since the two lists
  // are read side by side.
  if (part.influences.empty() || joints.size() != mesh->inverseBinds.size()) {
    // Normals take the inverse, so that they stay upright on a squashed mesh.
    const glm::mat3 normalToWorld = glm::transpose(glm::inverse(glm::mat3(toWorld)));
    for (MeshPart::Point& point : points) {
      point = {toWorld * Vec4(point.position, 1), normalToWorld * point.normal};
    }
    return points;
  }

  std::vector<Mat4> moves;
  for (size_t i = 0; i < joints.size(); ++i) {
    // Takes a point from the mesh's space to the joint's and on to the world; for a missing joint
    // the object's own matrix stands in.
    moves.push_back(joints[i] ? joints[i]->WorldMatrix() * mesh->inverseBinds[i] : toWorld);
  }
  for (size_t i = 0; i < points.size(); ++i) {
    const auto& [which, weights] = part.influences[i];
    Mat4 move = moves[which[0]] * weights[0];
    for (int k = 1; k < 4; ++k)
      if (weights[k] != 0) move += moves[which[k]] * weights[k];
    Move(points[i], move);
  }
  return points;
}

void MeshRenderer::Draw(const SolidPass& pass) {
  if (!mesh) return;
  SettlePoses();
  MeshPainter& painter = pass.gpu.Shared<MeshPainter>();
  painter.Begin(pass, Lighting(object->layer, pass.camera));
  // A scale of (-1, 1, 1) has the determinant -1 and turns triangles round; two flipped axes
  // cancel out.
  const bool mirrored = joints.empty() && glm::determinant(object->WorldMatrix()) < 0;
  // Blended parts come last, over the opaque ones.
  for (const bool seeThrough : {false, true}) {
    for (int i = 0; const std::shared_ptr<const MeshPart>& part : mesh->parts) {
      // Counted before the skip, so that i stays the part's index in both rounds.
      const auto shift = uvOffsets.find(i++);
      if (seeThrough != (part->material.alpha == MeshMaterial::Alpha::Blend)) continue;
      painter.Paint(pass.gpu, part, PosedPoints(*part), mirrored,
                    shift == uvOffsets.end() ? Vec2(0) : shift->second);
    }
  }
}

}  // namespace engine

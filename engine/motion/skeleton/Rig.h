// What a skeleton's files say, checked and ready to be posed: every index is within its list.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/Mesh.h"
#include "engine/motion/Skeleton.h"
#include "engine/motion/skeleton/Timeline.h"

namespace engine {

using Affine = glm::mat3x2;  // the x axis, the y axis, the origin

inline Vec2 Apply(const Affine& place, Vec2 point) { return place * Vec3(point, 1); }
inline Affine Chain(const Affine& outer, const Affine& inner) {
  return {outer * Vec3(inner[0], 0), outer * Vec3(inner[1], 0), Apply(outer, inner[2])};
}

// -1 when there is none.
template <class T>
int IndexOfNamed(const std::vector<T>& items, std::string_view name) {
  for (size_t i = 0; i < items.size(); ++i)
    if (items[i].name == name) return static_cast<int>(i);
  return -1;
}

// A bone's place in its parent's space.
struct BonePlace {
  float x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1, shearX = 0, shearY = 0;

  Affine Matrix() const;
};

struct Bone {
  // What it takes over from its parent.
  enum class Inherit {
    Normal,
    OnlyTranslation,
    NoRotationOrReflection,
    NoScale,
    NoScaleOrReflection
  };

  std::string name;
  int parent = -1;  // always before it
  BonePlace rest;
  float length = 0;
  Inherit inherit = Inherit::Normal;
};

// A picture, or an outline that cuts pictures off. A plain region is a mesh of four vertices.
struct Attachment {
  // A vertex is the sum of its pulls: one, unless it hangs between bones.
  struct Pull {
    int vertex;
    int bone;
    Vec2 offset;
    float weight = 1;
  };

  std::string name;
  int vertexCount = 0;
  std::vector<Pull> pulls;
  std::vector<Vec2> uvs;
  std::vector<int> triangles;  // an outline's are those of its inside
  Color color;
  std::string deformSource;       // whose deform keys move it: a linked mesh has another's
  int deformsLike = -1;           // the slot's first attachment with the same ones
  std::optional<int> clipsUntil;  // an outline: the last slot that it cuts, or -1 for all
};

struct Slot {
  std::string name;
  int bone = 0;
  int attachment = -1;
  Color color;
  Blend blend = Blend::Normal;
  std::vector<Attachment> attachments;
};

// Turns one bone, or a bone and its child, so that the tip reaches for the target.
struct Reach {
  std::string name;
  int upper = 0;
  int lower = -1;
  int target = 0;
  float mix = 1;
  bool bendPositive = true;
};

struct SkeletonAnimation {
  struct BoneKeys {
    int bone;
    float BonePlace::*property;
    Timeline line;
  };
  struct ColorKeys {
    int slot;
    float Color::*channel;
    Timeline line;
  };
  struct AttachmentKeys {
    int slot;
    Steps<int> shown;
  };
  struct ReachKeys {
    int reach;
    Timeline mix;
    Steps<int> bendPositive;
  };
  // The line runs through the numbers of the shapes: 1.5 is halfway from the second to the third.
  struct DeformKeys {
    struct Shape {
      size_t first = 0;
      std::vector<float> offsets;  // x and y of each pull, from number `first` on
    };
    int slot;
    int attachment;
    Timeline line;
    std::vector<Shape> shapes;
  };

  std::string name;
  float duration = 0;
  std::vector<BoneKeys> bones;
  std::vector<ColorKeys> colors;
  std::vector<AttachmentKeys> attachments;
  std::vector<ReachKeys> reaches;
  std::vector<DeformKeys> deforms;
  Steps<std::vector<int>> drawOrders;
  std::vector<SkeletonEvent> events;
};

struct Rig {
  Rect bounds;
  std::vector<Bone> bones;
  std::vector<Slot> slots;
  std::vector<Reach> reaches;
  std::vector<SkeletonAnimation> animations;
};

}  // namespace engine

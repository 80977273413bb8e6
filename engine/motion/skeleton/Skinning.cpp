/*
 * Turns a posed skeleton into triangles of a mesh. AddSkin walks the slots in draw order, places
 * each part's points and mixes its colour, then hands them to AddWhole, or to AddCut while a
 * window is open. An outline draws nothing itself: it opens the window, which stays until the slot
 * it names has had its turn.
 */
#include "engine/motion/skeleton/Skinning.h"

#include "engine/motion/skeleton/Polygons.h"

namespace engine {
namespace {

// The inside of an outline, to which the slots after it are cut.
struct Window {
  std::vector<std::array<Vec2, 3>> triangles;
  int lastSlot;
};

Window OpenWindow(const Attachment& outline, const std::vector<Vec2>& points) {
  Window window{{}, *outline.clipsUntil};
  const std::vector<int>& corners = outline.triangles;
  for (size_t i = 0; i < corners.size(); i += 3) {
    window.triangles.push_back(
        {points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]});
  }
  return window;
}

void AddWhole(Mesh& mesh, const Attachment& part, const std::vector<Vec2>& points, Color color) {
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  for (size_t i = 0; i < points.size(); ++i)
    mesh.AddVertex({Vec3(points[i], 0), part.uvs[i], color});
  // Corners count from the part's own first point: with 8 vertices already in the mesh, corner 2
  // becomes index 10.
  for (int corner : part.triangles) mesh.indices.push_back(first + corner);
}

void AddCut(Mesh& mesh, const Attachment& part, const std::vector<Vec2>& points, Color color,
            const Window& window) {
  std::vector<Vertex> polygon;
  for (size_t i = 0; i < part.triangles.size(); i += 3) {
    for (const std::array<Vec2, 3>& pane : window.triangles) {
      // Cutting changes the polygon, so each pane starts from the whole triangle again: 2
      // triangles and 3 panes make 6 cuts.
      polygon.clear();
      for (int corner : std::span(part.triangles).subspan(i, 3)) {
        polygon.push_back({Vec3(points[corner], 0), part.uvs[corner], color});
      }
      CutToTriangle(polygon, pane);
      mesh.AddPolygon(polygon);
    }
  }
}

}  // namespace

void AddSkin(Mesh& mesh, const Pose& pose, const std::shared_ptr<Texture>& picture,
             const Affine& placement, Color tint, std::span<const int> without,
             std::span<const int> undyed) {
  std::optional<Window> window;
  std::vector<Vec2> points;
  for (int index : pose.drawOrder) {
    const Pose::PosedSlot& slot = pose.slots[index];
    const Attachment* part = slot.attachment;
    const int bone = pose.rig.slots[index].bone;
    if (part && !std::ranges::count(without, bone)) {
      pose.Vertices(slot, points);
      for (Vec2& point : points) point = Apply(placement, point);
      const bool dyed = std::ranges::find(undyed, bone) == undyed.end();
      const Color color = (dyed ? tint : kWhite.WithAlpha(tint.a)) * slot.color * part->color;
      if (part->clipsUntil) {
        if (!window) window = OpenWindow(*part, points);
      } else if (color.a > 0) {
        mesh.Use(picture, pose.rig.slots[index].blend);
        window ? AddCut(mesh, *part, points, color, *window) : AddWhole(mesh, *part, points, color);
      }
    }
    // Stands outside the test above, so that a window also closes on a slot that is empty or left
    // out. The last slot itself is still cut.
    if (window && window->lastSlot == index) window.reset();
  }
}

}  // namespace engine

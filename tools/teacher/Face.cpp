/*
 * Models a teacher's face for one set of blend shape weights. The look gives places, sizes and
 * colors, while the weights bend the curves between which patches of clay are laid on the egg of
 * the head. Head and mouth come first and are then moved together by jaw and cheeks; eyes, brows
 * and nose follow and stay where they are put. Weights move points but never decide whether or how
 * finely a part is made, so faces of one look can be blended point by point.
 */
#include "tools/teacher/Face.h"

#include <nlohmann/json.hpp>

namespace tools {
namespace {

using namespace nimbra;

// Parts are stacked by multiples of this: an eye takes 1 to 4, its lids 6 and 7, the lashes 10.
constexpr float kLayer = 0.0007f;  // between things that are painted over each other
constexpr float kLeft = 1;         // hers, which is the viewer's right
constexpr float kRight = -1;
constexpr Vec3 kWhite{1.0f};

// Is 1 at the center and fades to 0 at the rim of an ellipse with the radii `reach`; halfway out
// it is 0.5.
float Near(Vec2 spot, Vec2 center, Vec2 reach) {
  return 1 - glm::smoothstep(0.0f, 1.0f, glm::length((spot - center) / reach));
}

// Good for one face: Sculpt moves the clay out. Look and weights are held by reference and must
// outlive it.
class Sculptor {
 public:
  Sculptor(const Json& look, const BlendShapeData& weights)
      : look_(look),
        weights_(weights),
        head_(Egg::From(look.at("head"))),
        eye_(ToVec2(look.at("eyes").at("at"))),
        eyeRadii_(ToVec2(look.at("eyes").at("radii"))),
        mouth_(0, look.at("mouth").at("height").get<float>()),
        mouthWidth_(look.at("mouth").at("halfWidth")),
        skin_(Color("skin")),
        blush_(Color("blush")) {}

  Clay Sculpt() {
    clay_.Shell(head_, 36, Skin());
    Mouth();
    // Only what exists by now is moved, the shell and the mouth. Parts that are added before this
    // loop follow the jaw, later ones don't.
    for (Clay::Point& point : clay_.points) point.position += Flesh(point.position - head_.center);
    for (const float side : {kLeft, kRight}) {
      Eyeball(side);
      Lids(side);
      Brow(side);
    }
    Nose();
    return std::move(clay_);
  }

 private:
  Vec3 Color(const char* name) const { return ToColor(look_.at("colors").at(name)); }
  float Weight(FaceShape shape) const { return weights_.Get(shape); }
  // Of a pair of shapes, at a place between her right (-1) and her left (1).
  float Weight(float side, FaceShape left, FaceShape right) const {
    // Beyond 0.7 on either side one shape counts alone, so a side of 1 or -1 picks exactly one. In
    // the middle both count half, and at 0.35 the left one has 0.84. This keeps a lopsided smile
    // free of a kink.
    return std::lerp(Weight(right), Weight(left), glm::smoothstep(-0.7f, 0.7f, side));
  }

  Clay::Paint Skin() const {
    return [this](Vec2 spot) {
      // Two thirds of the way down from eye to mouth, and further out than the eye. The absolute x
      // below serves both cheeks with one spot.
      const Vec2 cheek(eye_.x * 1.45f, (eye_.y + 2 * mouth_.y) / 3);
      return glm::mix(skin_, blush_, Near({std::abs(spot.x), spot.y}, cheek, {0.042f, 0.03f}));
    };
  }

  // How jaw and cheeks move the skin, with the mouth on it.
  Vec3 Flesh(Vec3 at) const {
    // Nothing moves from 0.015 above the mouth upwards, and all of it from 0.045 below. At the
    // height of the mouth the share is about 0.16.
    const float jaw = glm::smoothstep(0.0f, 0.06f, mouth_.y + 0.015f - at.y);
    const Vec3 chin(Weight(JAW_LEFT) - Weight(JAW_RIGHT), -Weight(JAW_OPEN), Weight(JAW_FORWARD));
    // The reach of 1 has no effect, as both x are 0: this is a level band, 0.04 up and down from
    // the mouth. Within it puffed cheeks widen the face by up to 12 percent.
    const float cheeks = Near(Vec2(0, at.y), mouth_, {1, 0.04f});
    return chin * (0.011f * jaw) + Vec3(at.x * 0.12f * cheeks * Weight(CHEEK_PUFF), 0, 0);
  }

  // --- The mouth: `s` runs from its corner on the viewer's left (-1) to the other (1) ---

  // Where the lips meet when they are shut.
  Vec2 Seam(float s) const {
    const float smile = Weight(s, MOUTH_SMILE_LEFT, MOUTH_SMILE_RIGHT);
    const float frown = Weight(s, MOUTH_FROWN_LEFT, MOUTH_FROWN_RIGHT);
    const float round = Weight(MOUTH_PUCKER) + Weight(MOYTH_FUNNEL);
    const float width = 1 + 0.26f * smile - 0.58f * Weight(MOUTH_PUCKER) -
                        0.44f * Weight(MOYTH_FUNNEL) +
                        0.14f * Weight(s, MOUTH_STRETCH_LEFT, MOUTH_STRETCH_RIGHT) +
                        0.1f * Weight(s, MOUTH_DIMPLE_LEFT, MOUTH_DIMPLE_RIGHT);
    // At rest this is 0.0075, which lifts the corners by 0.00525 and lowers the middle by 0.00225,
    // as the 0.3 below splits it. A full frown makes it -0.0055 and turns the curve over. A full
    // pucker alone makes it 0, a straight line.
    const float curl = 0.0075f * (1 - round) + 0.0075f * smile - 0.013f * frown;
    const float shrug = 0.003f * (Weight(MOUTH_SHRUG_UPPER) + Weight(MOUTH_SHRUG_LOWER));
    return mouth_ +
           Vec2(s * mouthWidth_ * width + 0.01f * (Weight(MOUTH_LEFT) - Weight(MOUTH_RIGHT)),
                curl * (s * s - 0.3f) + shrug * Arch(s) - 0.003f * Weight(JAW_OPEN));
  }

  // A smiling mouth opens like a crescent, a round one like a ring.
  float Parting(float s, float crescent, float ring) const {
    return crescent * std::lerp(Arch(s), 1 - s * s, 0.3f) + ring * Arch(s);
  }

  Vec2 UpperEdge(float s) const {
    const float raised = 0.0035f * Weight(s, MOUTH_UPPER_UP_LEFT, MOUTH_UPPER_UP_RIGHT);
    const float ring = 0.004f * Weight(JAW_OPEN) - 0.004f * Weight(MOUTH_CLOSE) +
                       0.008f * Weight(MOYTH_FUNNEL) + 0.005f * Weight(MOUTH_PUCKER);
    // At rest the ring is 0, and 0.0006 here and 0.001 in LowerEdge are what still parts the lips:
    // a thin line of the mouth's color.
    return Seam(s) + Vec2(0, Parting(s, 0.0006f + raised, ring));
  }

  Vec2 LowerEdge(float s) const {
    // Closing the mouth cancels the open jaw here, so the lips can stay together while Flesh still
    // lowers the chin.
    const float open = Weight(JAW_OPEN) - Weight(MOUTH_CLOSE);
    const float lowered = 0.004f * Weight(s, MOUTH_LOWER_DOWN_LEFT, MOUTH_LOWER_DOWN_RIGHT);
    const float ring = 0.008f * open + 0.004f * (Weight(MOYTH_FUNNEL) + Weight(MOUTH_PUCKER));
    return Seam(s) - Vec2(0, Parting(s, 0.001f + 0.017f * open + lowered, ring));
  }

  // From an edge of the opening to the outside of its lip.
  Vec2 Lip(float s, float thickness, FaceShape rolled) const {
    const float pout = Weight(MOUTH_PUCKER) + Weight(MOYTH_FUNNEL);
    const float thinned =
        0.6f * Weight(rolled) + 0.5f * Weight(s, MOUTH_PRESS_LEFT, MOUTH_PRESS_RIGHT);
    // A negative thickness leads down, for the lower lip. Rolled in fully, a lip keeps 0.4 of its
    // crescent, and pressed fully 0.5. The shift by `s` takes the lip a little past the corner of
    // the opening.
    return {s * (0.0015f + 0.003f * pout), thickness * Parting(s, 1 - thinned, 0.15f * pout)};
  }

  void Mouth() {
    const auto upper = [this](float s) { return UpperEdge(s); };
    const auto lower = [this](float s) { return LowerEdge(s); };
    // Teeth hang from the upper edge and the tongue rises from the lower one. With the mouth at
    // rest both have no height, but their patches are made all the same, to keep the number of
    // points.
    const auto teeth = [&](float s) {
      const float bared = 0.005f * Weight(s, MOUTH_UPPER_UP_LEFT, MOUTH_UPPER_UP_RIGHT) +
                          0.0055f * (Weight(JAW_OPEN) - Weight(MOUTH_CLOSE));
      return upper(s) - Vec2(0, bared * Arch(s));
    };
    const auto tongueRoot = [&](float s) { return lower(0.72f * s); };
    const auto tongueTop = [&](float s) {
      const float shown = Weight(JAW_OPEN) - Weight(MOUTH_CLOSE);
      return tongueRoot(s) + Vec2(0, 0.011f * shown * Arch(s));
    };
    const auto upperLip = [&](float s) { return upper(s) + Lip(s, 0.004f, MOUTH_ROOL_UPPER); };
    const auto lowerLip = [&](float s) { return lower(s) + Lip(s, -0.0052f, MOUTH_ROLL_LOWER); };

    // Neighbors share the very same edge curves, so no gap opens between lips and mouth. Patches
    // are given their lower edge first, here as for lids, lashes and brows.
    clay_.Patch(head_, 3 * kLayer, lower, upper, Plain(Color("mouth")), 16, 4);
    clay_.Patch(head_, 4 * kLayer, tongueRoot, tongueTop, Plain(Color("tongue")), 12, 2);
    clay_.Patch(head_, 5 * kLayer, teeth, upper, Plain(kWhite), 16);
    clay_.Patch(head_, 6 * kLayer, upper, upperLip, Plain(Color("lips") * 0.95f), 16);
    clay_.Patch(head_, 6 * kLayer, lowerLip, lower, Plain(Color("lips")), 16);
  }

  // --- The eyes: lids of skin lie over a white that is bigger than their opening ---

  Vec2 EyeCenter(float side) const { return eye_ * Vec2(side, 1); }

  void Eyeball(float side) {
    // Looking out leads away from the nose on either side, hence the factor `side` for x; up and
    // down need none.
    const Vec2 look(side * (Weight(side, EYE_LOOK_OUT_LEFT, EYE_LOOK_OUT_RIGHT) -
                            Weight(side, EYE_LOOK_IN_LEFT, EYE_LOOK_IN_RIGHT)),
                    Weight(side, EYE_LOOK_UP_LEFT, EYE_LOOK_UP_RIGHT) -
                        Weight(side, EYE_LOOL_DOW_LEFT, EYE_LOOK_DOWN_RIGHT));
    const Vec2 center = EyeCenter(side) + Vec2(-0.0015f * side, 0.0015f) + look * 0.007f;
    const float iris = look_.at("eyes").at("iris");
    const Vec3 color = Color("iris");
    // Brighter towards the bottom: half as bright as the color at the upper rim of the iris, and
    // one and a half times at the lower.
    const auto glowing = [&](Vec2 spot) { return color * (1 + 0.5f * (center.y - spot.y) / iris); };

    const size_t first = clay_.points.size();
    clay_.Spot(head_, kLayer, EyeCenter(side), eyeRadii_ * 1.2f, Plain(kWhite), 6);
    clay_.Spot(head_, 2 * kLayer, center, Vec2(iris), glowing, 4);
    clay_.Spot(head_, 3 * kLayer, center, Vec2(iris * 0.6f), Plain(Color("lashes") * 0.6f));
    // The two glints aren't mirrored: in both eyes the big one is up on the viewer's left, as from
    // one light.
    clay_.Spot(head_, 4 * kLayer, center + iris * Vec2(-0.34f, 0.36f), Vec2(iris * 0.28f),
               Plain(kWhite));
    clay_.Spot(head_, 4 * kLayer, center + iris * Vec2(0.38f, -0.34f), Vec2(iris * 0.13f),
               Plain(kWhite));
    // All of the eye faces straight to the front, so that it is lit evenly and not by the curve of
    // the head.
    for (size_t i = first; i < clay_.points.size(); ++i) clay_.points[i].normal = {0, 0, 1};
  }

  void Lids(float side) {
    const float blink = Weight(side, EYE_BLINK_LEFT, EYE_BLINK_RIGHT);
    const float squint = Weight(side, EYE_SQUINT_LEFT, EYE_SQUINT_RIGHT);
    const float cheek = Weight(side, CHEEK_SQUINT_LEFT, CHEEK_SQUINT_RIGHT);
    const float top = 0.86f + 0.26f * Weight(side, EYE_WIDE_LEFT, EYE_WIDE_RIGHT) - 0.2f * squint;
    const auto oval = [&](float width, float height) {
      // Width and height are captured by copy, since this function is used after `oval` has
      // returned.
      return [=, this](float s) {
        return EyeCenter(side) + eyeRadii_ * Vec2(s * width, Arch(s) * height);
      };
    };
    // She blinks as if she laughed, with her cheeks: the player eases into a blink, and eyes that
    // are half shut from above look drowsy. The lids have met long before its end.
    const auto upper = oval(1, std::lerp(top, 0.4f, blink));
    // Without squint or raised cheeks the lids meet at a blink of about 0.72, at 0.53 of the eye's
    // height. At the end the lower edge is at 1.05 and the upper at 0.4; the upper lid lies one
    // layer higher and covers the overlap. Squint and cheek fade out with the blink, so its end is
    // the same for any of them.
    const auto lower =
        oval(1, -0.85f + 1.9f * blink + (1 - blink) * (0.3f * squint + 0.42f * cheek));
    clay_.Patch(head_, 7 * kLayer, upper, oval(1.4f, 1.4f), Skin(), 14, 4);
    clay_.Patch(head_, 6 * kLayer, oval(1.35f, -1.35f), lower, Skin(), 14, 2);

    // The lashes grow thicker towards the temple and end in a flick.
    const auto lashes = [&](float s) {
      const float outward = glm::smoothstep(0.2f, 1.0f, s * side);
      return upper(s) +
             Vec2(s * (0.001f + 0.0055f * outward), 0.0042f * Arch(s) + 0.005f * outward);
    };
    clay_.Patch(head_, 10 * kLayer, upper, lashes, Plain(Color("lashes")));
  }

  void Brow(float side) {
    const float height = look_.at("eyes").at("browHeight");
    const auto edge = [&](float thickness) {
      return [=, this](float s) {
        // 0 at the end near the nose, 1 at the temple. There the brow is thinner, 0.7 against 1.2
        // times the thickness, sits 0.005 lower and is pulled down half as far by a frown.
        const float outer = (1 + s * side) / 2;
        const float raised =
            0.009f * (1 - outer) * Weight(BROW_INNER_UP) +
            0.008f * outer * Weight(side, BROW_OUTER_UP_LEFT, BROW_OUTER_UP_RIGHT) -
            0.008f * (1 - outer / 2) * Weight(side, BROW_DOWN_LEFT, BROW_DOWN_RIGHT);
        const float arch = 0.007f * (1 - s * s) - 0.005f * outer;
        return EyeCenter(side) +
               Vec2(s * 0.023f, height + arch + raised + thickness * Arch(s) * (1.2f - outer / 2));
      };
    };
    clay_.Patch(head_, 3 * kLayer, edge(-0.003f), edge(0.003f), Plain(Color("brows")));
  }

  void Nose() {
    const Vec3 radii = ToVec3(look_.at("nose").at("radii"));
    const Vec3 center = head_.Front({0, look_.at("nose").at("height").get<float>()});
    const size_t first = clay_.points.size();
    clay_.Ball(center, radii, glm::mix(skin_, blush_, 0.55f), 12);
    for (size_t i = first; i < clay_.points.size(); ++i) {
      Vec3& place = clay_.points[i].position;
      // Across the nose the ratio runs from about -1 to 1, so each nostril follows its own side
      // and the ridge both.
      place.y += 0.004f * Weight(place.x / radii.x, NOSE_SNEER_LEFT, NOSE_SNEER_RIGHT);
    }
  }

  const Json& look_;
  const BlendShapeData& weights_;
  const Egg head_;
  const Vec2 eye_, eyeRadii_, mouth_;
  const float mouthWidth_;
  const Vec3 skin_, blush_;
  Clay clay_;
};

}  // namespace

Clay SculptFace(const Json& look, const BlendShapeData& weights) {
  return Sculptor(look, weights).Sculpt();
}

}  // namespace tools

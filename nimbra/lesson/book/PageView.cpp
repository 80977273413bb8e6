/*
 * Shows one sheet of the book, as a cover or as a page, and moves it as the turning asks: by an
 * angle for a cover, by a wiped share for a page. Show fills it and PutAway brings it back to flat
 * and empty for its next use. StandInLight and LiveOn fade a highlight in and out over the picture
 * and its figures alike, through the same material values.
 */
#include "nimbra/lesson/book/PageView.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/UISubtitleWithHand.h"

namespace nimbra {
namespace {

// How far up the line reaches: below a page's picture, and on a cover below the names.
constexpr float kPageLine = 0.342f, kCoverLine = 0.17f;
constexpr float kTitleInset = 0.035f;  // on its plate
constexpr float kDuskSeconds = 0.3f;

}  // namespace

void PageView::Describe(Fields& fields) {
  fields("BookPageImage", BookPageImage)("Subtitle", Subtitle)("PageText", PageText);
  fields("BookPageHideImage", BookPageHideImage)("PageGrayImage", PageGrayImage);
  fields("PageShadow", PageShadow)("PageShadow02", PageShadow02)("Figures", Figures);
}

LivelyPage* PageView::Life() const { return Figures->Get<LivelyPage>(); }

void PageView::Show(std::shared_ptr<Texture> picture, bool isCover) {
  object->SetActive(true);
  Figures->DestroyChildren();
  // IsCover reads this back, so the shadow also decides how the sheet will be turned.
  PageShadow->SetActive(isCover);
  PageShadow02->SetActive(!isCover);

  const float inset = isCover ? kTitleInset : 0;
  Subtitle->object->SetAnchors({inset, 0}, {1 - inset, isCover ? kCoverLine : kPageLine});
  BookPageImage->SetEnabled(picture != nullptr);
  BookPageImage->texture = std::move(picture);
}

void PageView::PutAway() {
  object->SetActive(false);
  SetAngle(0);
  SetWiped(0);
  Figures->DestroyChildren();
  Subtitle->Reset();
  PageText->SetText("");
  BookPageImage->texture = nullptr;
}

void PageView::SetAngle(float degrees) {
  object->SetLocalEuler({0, degrees, 0});
  PageGrayImage->SetActive(degrees > 90);
  BookPageHideImage->object->SetActive(degrees <= 90);
}

// A share of 0.25 leaves 0.75 of the front filled. At 0 the mask is switched off, and the sheet is
// drawn whole.
void PageView::SetWiped(float share) {
  BookPageHideImage->fillAmount = 1 - share;
  BookPageHideImage->object->Get<Mask>()->SetEnabled(share > 0);
  BookPageHideImage->SetEnabled(share > 0);
}

void PageView::StandInLight(const std::shared_ptr<Texture>& light) {
  LetFiguresMove(false);
  // Both fades write the same dimming, so one that still runs must stop before the next starts.
  Tween::KillAll(this);
  const Material& now = BookPageImage->material;  // the word may be asked for once more
  // A sheet that is already lit goes on from its present dimming rather than flashing back to 0;
  // the goal is the dimming of a fresh Material.
  Tween::Value(this, now.highlight ? now.dimming : 0, Material().dimming, kDuskSeconds,
               [this, light](float dimming) { Light(light, dimming); });
}

void PageView::LiveOn() {
  LetFiguresMove(true);
  Tween::KillAll(this);
  const std::shared_ptr<Texture> light = BookPageImage->material.highlight;
  // The light stays until the dimming has reached 0 and is taken off only then, so the fade keeps
  // its shape to the end.
  Tween::Value(this, BookPageImage->material.dimming, 0, kDuskSeconds,
               [this, light](float dimming) { Light(dimming > 0 ? light : nullptr, dimming); });
}

void PageView::LetFiguresMove(bool move) {
  for (SkeletonView* figures : Figures->FindAllBelow<SkeletonView>()) {
    figures->timeScale = move;
    // Goes back to the first pose both ways, so the figures stand in it while lit and start from
    // it afterwards.
    figures->SetTime(0);
  }
}

void PageView::Light(const std::shared_ptr<Texture>& light, float dimming) {
  Refs<Graphic> lit{BookPageImage};
  for (SkeletonView* figures : Figures->FindAllBelow<SkeletonView>()) lit.push_back(figures);
  for (Graphic* graphic : lit) {
    graphic->material.highlight = light;
    graphic->material.dimming = dimming;
  }
}

}  // namespace nimbra

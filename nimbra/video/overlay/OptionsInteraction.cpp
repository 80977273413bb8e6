/*
 * Builds the options of a point afresh each time the point begins: one instance per entry, placed
 * on the canvas, listed in options_ and handed to the derived kind's Furnish(). Pictures load in
 * routines of their own, so options can be in place before their images are.
 */
#include "nimbra/video/overlay/OptionsInteraction.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/screen/Screen.h"

namespace nimbra {

void OptionsInteraction::Describe(Fields& fields) {
  NewVideoInteractionBase::Describe(fields);
  fields("optionScreen", optionScreen)("Options", Options);
}

void OptionsInteraction::Init() {
  options_.clear();
  Options->DestroyChildren();
  for (const NewInteractionOption& source : interactionInfo->NewInteractionOptions) {
    auto& option = *Instantiate(optionScreen, Options)->Get<OptionIntercationObject>();
    option.picture = source.OptionImageUrl;
    option.index = source.OptionIndex;
    option.correct = source.OptionCorrect;
    option.radius = source.OptionRadius;
    option.coordinate = OnCanvas(source.OptionPos);
    option.object->SetAnchoredPosition(option.coordinate);
    options_.emplace_back(&option);
    StartRoutine(SetImage(option.image, source.OptionImageUrl));
    // Comes last, because Furnish() reads the radius, correct and other fields filled in above.
    Furnish(option);
  }
}

Routine OptionsInteraction::SetImage(Ref<Image> image, std::string url) {
  co_await GetImage(image, std::move(url));
  // The option may have been destroyed during the wait, or the fetch may have brought nothing.
  if (image && image->sprite) image->SetNativeSize();
}

}  // namespace nimbra

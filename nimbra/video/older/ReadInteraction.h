#pragma once

#include <array>

#include "nimbra/video/older/VideoInteractionBase.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The child hears a word and says it.
class ReadInteraction : public VideoInteractionBase {
 public:
  ReadInteraction() : ReadInteraction("ReadSubject") {}
  void Describe(Fields& fields) override;

 protected:
  explicit ReadInteraction(std::string subject) : VideoInteractionBase(std::move(subject)) {}

  virtual std::string TextToRead() const { return Words().empty() ? "" : Words()[0]; }
  virtual Routine PlayModel() { return PlayWordAudio(TextToRead()); }
  virtual void Report(const std::string& heard) const;

 private:
  bool Init() final;
  Routine HintFinish() final;
  Routine OnRequestReturn(float score);

  Ref<Text> WordText;
  Ref<Image> WordImage;  // a sentence has none
  Ref<SkeletonView> CheckAnimation;
  RefArray<AudioSource, 2> GoodSound;
  // A mark in figures or pictures, which no point shows.
  Ref<SceneObject> ScoreText, PerfectImage, GoodImage, BadImage;
};

// The same with a sentence.
class ReadSentenceInteraction final : public ReadInteraction {
 public:
  ReadSentenceInteraction() : ReadInteraction("ReadSentenceSubject") {}

 private:
  std::string TextToRead() const override;
  Routine PlayModel() override {
    return PlaySentenceAudio(interactionInfo->InteractionSentences[0]);
  }
  void Report(const std::string& heard) const override;
};

}  // namespace nimbra

#pragma once

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// What a quiz asks for or offers: a word, a page of a book, or just a letter.
struct QuizItem {
  std::string text;
  std::string id;
  std::string picture;
  const Lecture::Word* word = nullptr;
  const Lecture::BookPage* page = nullptr;
};

// What a question gives the child to go by.
enum QuizClues : unsigned { kCluePicture = 1, kClueText = 2, kClueVoice = 4 };

// Starts a sound and gives its length.
using PlayCallBack = std::function<float()>;

}  // namespace nimbra

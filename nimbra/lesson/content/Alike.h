// What nobody can tell apart by what is asked: either is right, or they don't lie side by side.
#pragma once

#include <string_view>

#include "nimbra/schema/Messages.h"

namespace nimbra {

// To whoever listens: "A" and "a", "Run, run!" and "Run! Run!". What is empty reads like nothing.
bool ReadAlike(std::string_view text, std::string_view other);

// What the child sees of a word. `Moving` is the drawing with its animation, if it has one.
enum class Shown { Text, Drawing, Moving, Photo };

// Side by side: they read alike, or look the same.
bool AreTwins(const Lecture::Word& word, const Lecture::Word& other, Shown as = Shown::Drawing);
bool AreTwins(const Lecture::BookPage& page, const Lecture::BookPage& other);

// The same for those of the running lesson, by index. Each is like itself.
bool WordsReadAlike(int word, int other);
bool WordsAreDrawnAlike(int word, int other);  // whatever they are called
bool WordsAreTwins(int word, int other);
bool MovingWordsAreTwins(int word, int other);
bool PhotosAreTwins(int word, int other);
bool PagesAreTwins(int page, int other);

}  // namespace nimbra

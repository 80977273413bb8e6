// What nobody can tell apart by what is asked: either is right, or they don't lie side by side.
#pragma once

#include <string_view>
#include <vector>

#include "nimbra/schema/Messages.h"

namespace nimbra {

// To whoever listens: "A" and "a", "Run, run!" and "Run! Run!". What is empty reads like nothing.
bool ReadAlike(std::string_view text, std::string_view other);

// What the child sees of a word. `Moving` is the drawing with its animation, if it has one.
enum class Shown { Text, Drawing, Moving, Photo };

// Side by side: they read alike, or look the same.
bool AreTwins(const Lecture::Word& word, const Lecture::Word& other, Shown as = Shown::Drawing);
bool AreTwins(const Lecture::BookPage& page, const Lecture::BookPage& other);

// One carrot in a park for "carrot" and on a farm for "orange", or one house that moves in two
// ways. Two photos differ.
bool HaveOneFigure(const Lecture::Word* word, const Lecture::Word* other,
                   Shown as = Shown::Drawing);

// "Sun" and "son", by their `phonemes`. What has none sounds like nothing.
bool SoundAlike(const Lecture::Word* word, const Lecture::Word* other);
// Whether it is said like that consonant in a word, "c" like "K", or like the name of O or E: "oa".
bool IsSoundOfLetter(const Lecture::Word* word, std::string_view letter);

// What may lie beside a word that is only heard: nothing that sounds like it, if so many are left.
// Otherwise all stay, and only the word itself is right: some content has one sound for all words.
template <class T, class SoundsLikeIt>
std::vector<T> ApartByEar(const std::vector<T>& others, int least, SoundsLikeIt soundsLikeIt) {
  std::vector<T> apart = others;
  std::erase_if(apart, soundsLikeIt);
  return std::ssize(apart) < least ? others : apart;
}

// What may lie beside a word that is told by its picture: nothing that has its figure. If most of
// them do, the scenery or the moves are what tells them apart, and all stay.
template <class T, class HasItsFigure>
std::vector<T> ApartByEye(const std::vector<T>& others, HasItsFigure hasItsFigure) {
  return ApartByEar(others, (std::ssize(others) + 1) / 2, hasItsFigure);
}

// What may lie beside a word that she says: no twin of it, and the rest apart by eye and by ear.
std::vector<const Lecture::Word*> OthersBeside(const Lecture::Word& asked,
                                               std::vector<const Lecture::Word*> words, Shown as);

// The same for those of the running lesson, by index. Each is like itself.
bool WordsReadAlike(int word, int other);
bool WordsAreDrawnAlike(int word, int other);  // whatever they are called
bool WordsAreTwins(int word, int other);
bool MovingWordsAreTwins(int word, int other);
bool PhotosAreTwins(int word, int other);
bool WordsHaveOneFigure(int word, int other, Shown as = Shown::Drawing);
bool WordsLookAlike(int word, int other);  // twins, or one figure
bool PagesAreTwins(int page, int other);
bool WordsSoundAlike(int word, int other);
std::vector<int> ApartByEar(int asked, const std::vector<int>& words, int least = 1);
std::vector<int> ApartByEye(int asked, std::vector<int> words, Shown as = Shown::Drawing);

}  // namespace nimbra

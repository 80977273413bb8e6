#include "nimbra/lesson/show/Learnt.h"

#include "engine/io/Format.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

const std::string& FirstFilled(const std::string& one, const std::string& other) {
  return one.empty() ? other : one;
}

}  // namespace

Learnt Learnt::Of(const Lecture::Word& word) {
  const std::string& text = FirstFilled(word.word(), word.name());
  // The picture of a letter is that letter; a digit's shows so many things.
  const bool isLetter = text.size() == 1 && !engine::IsDigit(text[0]);
  const std::string& cutOut = word.pic_cartoon_select();
  return {FirstFilled(cutOut, word.pic_cartoon_color()), isLetter ? "" : text, !cutOut.empty()};
}

Learnt Learnt::Of(const Lecture::BookPage& page) { return {DataTransTool::GetPicUrl(&page), ""}; }

}  // namespace nimbra

// Where the photos of a page or word that the child has read lie, below the learner's save folder.
#pragma once

#include <string>

namespace nimbra {

class LessonModule;

std::string GetCaptureImageFolder(const LessonModule& module, int page, bool reviewAgain);
std::string GetCaptureImageUrl(const LessonModule& module, int page, int index, bool reviewAgain);
int GetCaptureImageIndex(int page, float time);

}  // namespace nimbra

/*
 * Saves what is on screen as PNG files named after the course time. Construction clears the folder
 * of earlier pictures and takes the first; after that, the call made after a frame saves one when
 * the next due time is reached, and the call at the end adds a last one unless a recent picture
 * covers it. An empty folder path turns all of this off.
 */
#include "desktop/program/Pictures.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Stage.h"
#include "engine/draw/Display.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"

namespace desktop {
namespace {

using namespace engine;

std::string NameAt(double seconds) { return Format("{0:0000.00}.png", seconds); }

// Only a name that formats back to itself counts: 0005.00.png is deleted, while 5.png stays.
bool IsOfARun(const std::string& file) {
  const std::optional<double> seconds = ParseDouble(file.substr(0, file.rfind('.')));
  return seconds && file == NameAt(*seconds);
}

}  // namespace

Pictures::Pictures(std::filesystem::path folder, double every)
    : folder_(std::move(folder)), every_(every), next_(every) {
  if (folder_.empty()) return;
  for (const std::string& file : ListFiles(folder_)) {
    if (IsOfARun(file)) DeleteFile(folder_ / file);
  }
  // From now on, what the child sees last stays in sight until the course has ended.
  TakePicture();
}

void Pictures::TakeIfDue() {
  // Half a frame of tolerance keeps a clock that reads a hair under the due time from delaying the
  // picture by a frame.
  if (folder_.empty() || Now().realTime + kFrameSeconds / 2 < next_) return;
  Take();
  next_ += every_;
}

// Unless the last one is nearly of the end.
void Pictures::TakeOfTheEnd() {
  constexpr double kSecondsThatShowNothingNew = 10;
  if (folder_.empty()) return;
  // The time since the last picture was due. Every 5 seconds with one at 15, an end at 17 adds
  // none, since 2 is within 2.5, but an end at 18 does.
  const double passed = Now().realTime - (next_ - every_);
  if (count_ == 0 || passed > std::min(every_ / 2, kSecondsThatShowNothingNew)) Take();
}

void Pictures::Take() {
  last_ = NameAt(Now().realTime);
  const std::filesystem::path file = folder_ / last_;
  if (!SavePicture(file)) throw std::runtime_error("can't make the picture " + file.string());
  if (count_++ == 0) first_ = last_;
}

std::string Pictures::Summary() const {
  const std::filesystem::path here = std::filesystem::proximate(folder_);
  const std::string folder = (here.string().starts_with("..") ? folder_ : here).string();
  if (count_ == 1) return Format("{0} ({1})", folder, first_);
  return Format("{0} ({1}, from {2} to {3})", folder, count_, first_, last_);
}

}  // namespace desktop

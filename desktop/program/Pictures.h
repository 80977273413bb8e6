#pragma once

#include <filesystem>
#include <string>

namespace desktop {

// What the child sees, as a file every so many seconds of course time, and one of the end.
class Pictures {
 public:
  // Deletes those of an earlier run. Without a folder none are taken.
  Pictures(std::filesystem::path folder, double every);

  void TakeIfDue();  // after a frame
  void TakeOfTheEnd();
  std::string Summary() const;  // "pictures (3, from 0005.00.png to 0015.00.png)"

 private:
  void Take();

  std::filesystem::path folder_;
  double every_;
  double next_;
  int count_ = 0;
  std::string first_, last_;
};

}  // namespace desktop

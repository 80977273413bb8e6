#pragma once

#include <string>
#include <vector>

namespace nimbra {

// Chooses the next idle clip: mostly a normal one, now and then a rare one, never two rare ones.
// Each list is gone through in rounds; a new round leaves out `last`, the idle played before it.
class IdleGroup {
 public:
  IdleGroup() = default;
  // One choice in `ratio` is rare; one in five when the ratio is 0 or less.
  IdleGroup(std::vector<std::string> idles, std::vector<std::string> idlesRare, int ratio);

  std::string GetNextIdle(const std::string& last);
  std::string GetIdleNormal(const std::string& last);
  std::string GetIdleRare(const std::string& last);

  std::vector<std::string> Idles;
  std::vector<std::string> IdlesRare;

 private:
  int normalIdleCount_ = 5;
  bool lastWasRare_ = false;
  std::vector<std::string> idleQueue_;
  std::vector<std::string> idleRareQueue_;
};

}  // namespace nimbra

/*
 * Picks idle names in two steps: `GetNextIdle` settles on the normal or the rare list, then `Draw`
 * takes the front name of that list's shuffled round.
 */
#include "nimbra/teacher/avatar/IdleGroup.h"

#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

using Names = std::vector<std::string>;

std::string Draw(Names& round, const Names& all, const std::string& last) {
  if (round.empty()) round = Shuffle(all, last);
  // A list whose one clip was also the last played gives an empty round, so that clip repeats.
  if (round.empty()) return all.empty() ? std::string() : last;
  std::string name = std::move(round.front());
  round.erase(round.begin());
  return name;
}

}  // namespace

IdleGroup::IdleGroup(Names idles, Names idlesRare, int ratio)
    : Idles(std::move(idles)), IdlesRare(std::move(idlesRare)) {
  if (ratio > 0) normalIdleCount_ = ratio;
}

std::string IdleGroup::GetNextIdle(const std::string& last) {
  // At the default of 5 this draws from 0 to 4, so one draw in five is a 0.
  const bool drawn = !IdlesRare.empty() && RandomInt(0, normalIdleCount_) == 0;
  // A rare choice vetoes the next one, even if that is drawn; the choice after it is free again.
  lastWasRare_ = drawn && !lastWasRare_;
  return lastWasRare_ ? GetIdleRare(last) : GetIdleNormal(last);
}

std::string IdleGroup::GetIdleNormal(const std::string& last) {
  return Draw(idleQueue_, Idles, last);
}

std::string IdleGroup::GetIdleRare(const std::string& last) {
  return Draw(idleRareQueue_, IdlesRare, last);
}

}  // namespace nimbra

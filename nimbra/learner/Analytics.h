// The named events for the host's analytics. Times are `UserDataManager::TimeStamp`s; a stay ends
// now. An event that fails is logged and lost.
#pragma once

#include <cstdint>
#include <string>

namespace nimbra::Analytics {

void Track(const std::string& event, const std::string& json);

// --- Lessons ---

void RecordType(bool isAuto);  // a recording is shown
void ThreWeight(int level);    // how strictly speech is judged: -1 easy, 0 normal, 1 hard

// --- The playground and the wardrobe ---

void PlayGroundStayInfo(int64_t enterTime);
void PlaygroundGameInfo(const std::string& game, bool finished, int64_t enterTime, int rightClicks,
                        int wrongClicks);
void CosplayStayInfo(bool fromPlayground, int64_t enterTime);

}  // namespace nimbra::Analytics

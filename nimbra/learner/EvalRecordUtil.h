// Tells the host's analytics of each scored repetition of a word or a sentence.
#pragma once

#include <string>

namespace nimbra::EvalRecordUtil {

void NewModule(const std::string& module);
void NewUuid();  // all tries at one page or word share an id
// `score` as the module got it: the difficulty is taken out here.
void SendRecord(const std::string& text, int turn, int count, float score);

}  // namespace nimbra::EvalRecordUtil

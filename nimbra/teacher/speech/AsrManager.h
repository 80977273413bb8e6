#pragma once

#include <string>
#include <vector>

#include "nimbra/Engine.h"

// Recognition without the host: the sound goes straight to the service that the setting
// "QUILLORY_ASR_URL" names.
namespace nimbra::AsrManager {

// `action` gets the recognised text; an empty one when the service fails or does not answer.
void AsrToServer(const std::string& bytesData, Callback<const std::string&> action,
                 const std::string& fileName, const std::vector<std::string>& biasStr);

// Hands the score in an evaluation service's reply to the brain and to `action`.
void EvalReply(const std::string& json, const Callback<float>& action);

}  // namespace nimbra::AsrManager

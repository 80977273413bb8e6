#pragma once

#include <memory>
#include <string>

namespace engine {
class Skeleton;
}

namespace nimbra {

// A skeleton from three files of the cache, by their addresses. Null, with a line in the log, when
// they make none.
std::shared_ptr<engine::Skeleton> CreateSDA(const std::string& atlasUrl, const std::string& pngUrl,
                                            const std::string& jsonUrl);

}  // namespace nimbra

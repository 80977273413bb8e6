#pragma once

#include <string>

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"

// The teacher of the samples, without a course or a download. The stage needs a host that names a
// cache folder.
namespace nimbra {

class Teacher;

// Sets the samples' mapping and skins, and puts all their bundles into the cache.
void CacheSampleBundles();
// Puts a file of the samples into the cache, and gives its address.
std::string CacheSample(const std::string& path);

Lecture::Teacher SampleAvatar();
// Runs frames until she is there. `gestures` are the body clips of her utterances: "greet".
Teacher& LoadTeacher(const Lecture::Teacher& avatar, const std::vector<std::string>& gestures = {});

}  // namespace nimbra

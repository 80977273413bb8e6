/*
 * Calls the host's own face detection, which it finds by name at run time.
 */
#include "android/jni/NativeFaceDetector.h"

#include <dlfcn.h>

#include <stdexcept>

namespace android {

void NativeFaceDetector::Detect(const uint8_t* image, nimbra::ImagePara& para,
                                nimbra::FaceData& result) {
  // Only success is remembered: after a failure the next call looks again. The library stays open,
  // since the pointer leads into it.
  if (!faceDetect_) {
    void* library = dlopen(library_.c_str(), RTLD_NOW);
    if (library) faceDetect_ = reinterpret_cast<Function*>(dlsym(library, "faceDetect"));
    if (!faceDetect_) throw std::runtime_error("The host has no faceDetect in " + library_);
  }
  faceDetect_(image, &para, &result);
}

}  // namespace android

#pragma once

#include <cstdint>
#include <string>

#include "nimbra/host/FaceData.h"

namespace android {

// The function `faceDetect` of the host's own native library, looked up at its first use.
class NativeFaceDetector {
 public:
  explicit NativeFaceDetector(std::string library = "libNimbraBridge.so")
      : library_(std::move(library)) {}

  // Throws where the host has no such library or function.
  void Detect(const uint8_t* image, nimbra::ImagePara& para, nimbra::FaceData& result);

 private:
  using Function = int32_t(const uint8_t*, nimbra::ImagePara*, nimbra::FaceData*);

  std::string library_;
  Function* faceDetect_ = nullptr;
};

}  // namespace android

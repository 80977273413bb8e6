#pragma once

#include <jni.h>

#include <vector>

#include "android/jni/NativeFaceDetector.h"
#include "nimbra/host/Host.h"

namespace android {

// A Java object as the system's host. A method that is missing or throws becomes an exception,
// which the host link logs. For the thread that made it only.
class JavaHost : public nimbra::Host {
 public:
  JavaHost(JNIEnv& java, jobject host);
  ~JavaHost() override;

  void Call(const nimbra::HostCall& call) override;
  std::string Ask(const std::string& method) override;
  void DetectFace(const uint8_t* image, nimbra::ImagePara& para, nimbra::FaceData& result) override;

  int AskNumber(const std::string& method, const std::vector<int>& numbers);

 private:
  jmethodID Find(const std::string& method, const std::string& signature);
  void CheckException(const std::string& method);

  JNIEnv& java_;
  jobject host_;
  NativeFaceDetector faceDetector_;
};

}  // namespace android

/*
 * Lets the system call methods of a Java object by name. A call opens a frame for its local
 * references, builds the signature from the types of its arguments, looks the method up and passes
 * the values in an array. Java exceptions stay pending until someone asks, so CheckException
 * follows the steps that can raise one and makes it a C++ exception. Face detection goes to a
 * native function instead, without Java.
 */
#include "android/jni/JavaHost.h"

#include <stdexcept>
#include <vector>

#include "android/jni/JavaText.h"

namespace android {
namespace {

constexpr char kString[] = "Ljava/lang/String;";

// Frees the Java references that are made while it lives: a frame may make any number of calls.
class LocalReferences {
 public:
  explicit LocalReferences(JNIEnv& java) : java_(java) {
    constexpr int kMostInOneCall = 16;
    if (java_.PushLocalFrame(kMostInOneCall) == JNI_OK) return;
    // The failed push has left an OutOfMemoryError pending, and the C++ exception takes its place.
    // As the constructor throws, the destructor won't pop a frame that was never pushed.
    java_.ExceptionClear();
    throw std::bad_alloc();
  }
  LocalReferences(const LocalReferences&) = delete;
  ~LocalReferences() { java_.PopLocalFrame(nullptr); }

 private:
  JNIEnv& java_;
};

}  // namespace

// The reference that comes in may be a local one, which dies when its native method returns; the
// global one keeps the object alive until the destructor.
JavaHost::JavaHost(JNIEnv& java, jobject host) : java_(java), host_(java.NewGlobalRef(host)) {}

JavaHost::~JavaHost() { java_.DeleteGlobalRef(host_); }

void JavaHost::Call(const nimbra::HostCall& call) {
  const LocalReferences references(java_);
  // Grows in step with the values: a text and a whole number give "(Ljava/lang/String;I)V".
  std::string types;
  std::vector<jvalue> values;
  for (const nimbra::HostArgument& argument : call.arguments) {
    if (const auto* text = std::get_if<std::string>(&argument)) {
      types += kString;
      values.push_back({.l = ToJava(java_, *text)});
      CheckException(call.method);
    } else if (const auto* number = std::get_if<int32_t>(&argument)) {
      types += 'I';
      values.push_back({.i = *number});
    } else {
      types += 'F';
      values.push_back({.f = std::get<float>(argument)});
    }
  }
  java_.CallVoidMethodA(host_, Find(call.method, "(" + types + ")V"), values.data());
  CheckException(call.method);
}

std::string JavaHost::Ask(const std::string& method) {
  const LocalReferences references(java_);
  const jobject answer = java_.CallObjectMethod(host_, Find(method, std::string("()") + kString));
  CheckException(method);
  // The text is copied out before the frame closes and frees the answer.
  return FromJava(java_, static_cast<jstring>(answer));
}

int JavaHost::AskNumber(const std::string& method, const std::vector<int>& numbers) {
  const LocalReferences references(java_);
  std::vector<jvalue> values;
  for (const int number : numbers) values.push_back({.i = number});
  // Two numbers give "(II)I", none gives "()I".
  const std::string signature = "(" + std::string(numbers.size(), 'I') + ")I";
  const jint answer = java_.CallIntMethodA(host_, Find(method, signature), values.data());
  CheckException(method);
  return answer;
}

void JavaHost::DetectFace(const uint8_t* image, nimbra::ImagePara& para, nimbra::FaceData& result) {
  faceDetector_.Detect(image, para, result);
}

jmethodID JavaHost::Find(const std::string& method, const std::string& signature) {
  const jmethodID found =
      java_.GetMethodID(java_.GetObjectClass(host_), method.c_str(), signature.c_str());
  CheckException(method);
  return found;
}

void JavaHost::CheckException(const std::string& method) {
  const jthrowable thrown = java_.ExceptionOccurred();
  if (!thrown) return;
  // Nothing may be pending during the calls below. The second clearing drops whatever toString
  // itself throws.
  java_.ExceptionClear();
  const jmethodID toString =
      java_.GetMethodID(java_.GetObjectClass(thrown), "toString", "()Ljava/lang/String;");
  const jobject text = java_.CallObjectMethod(thrown, toString);
  java_.ExceptionClear();
  throw std::runtime_error("The host's " + method +
                           " failed: " + FromJava(java_, static_cast<jstring>(text)));
}

}  // namespace android

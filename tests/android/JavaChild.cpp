// A test child's hands and face for the Java tests, whose unseen screen nobody else can touch.

#include <jni.h>

#include "desktop/host/Microphone.h"
#include "desktop/players/Child.h"
#include "engine/core/Stage.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"

namespace {

// Nothing ever opens this microphone: the Java host has the recorder.
struct MuteChild {
  desktop::Microphone microphone;
  desktop::Child child{microphone, desktop::ChildKind::Right};
};

}  // namespace

extern "C" JNIEXPORT void Java_app_nimbra_JavaHostTest_seatAChild(JNIEnv*, jclass) {
  engine::Service<MuteChild>();
}

extern "C" JNIEXPORT jstring Java_app_nimbra_JavaHostTest_childsPicture(JNIEnv* java, jclass) {
  const engine::Pixels seen = nimbra::UIFrontCamera::Current()->webcamTexture->Read();
  std::string text = engine::Format("{0}x{1}", seen.size.x, seen.size.y);
  for (const engine::Rgba pixel : {seen.data.front(), seen.data.back()}) {
    char color[16];
    std::snprintf(color, sizeof color, " %02x%02x%02x", pixel.r, pixel.g, pixel.b);
    text += color;
  }
  return java->NewStringUTF(text.c_str());
}

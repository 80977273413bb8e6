// A test child's hands for the Java tests, whose unseen screen nobody else can touch.

#include <jni.h>

#include "desktop/host/Microphone.h"
#include "desktop/players/Child.h"
#include "engine/core/Stage.h"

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

// The native methods of the Java class app.nimbra.Nimbra.

#include <jni.h>

#include <optional>
#include <random>
#include <stdexcept>

#include "android/jni/JavaHost.h"
#include "android/jni/JavaText.h"
#include "engine/core/Stage.h"
#include "engine/draw/Display.h"
#include "engine/media/AudioFocus.h"
#include "nimbra/app/App.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace android {
namespace {

using namespace nimbra;

// What a Java `Nimbra` holds on to. The host outlives the stage, whose last words it hears.
struct System {
  System(JNIEnv& java, jobject javaHost, const std::string& home, bool shown)
      : host(java, javaHost),
        stage({.home = home, .seed = std::random_device()(), .audible = shown}),
        link(Service<HostLink>()),
        display({.kind = shown ? Display::Kind::Window : Display::Kind::None,
                 .paced = shown,
                 .title = "Nimbra"}) {
    link.Connect(&host);
  }

  void OfferAudioFocus(JNIEnv& java, jobject javaFocus) {
    focus.emplace(java, javaFocus);
    AudioFocus& service = Service<AudioFocus>();
    service.request = [this](int stream, int kind) {
      return focus->AskNumber("request", {stream, kind});
    };
    service.abandon = [this] { return focus->AskNumber("abandon", {}); };
  }

  static System& Of(jlong handle) { return *reinterpret_cast<System*>(handle); }

  JavaHost host;
  std::optional<JavaHost> focus;
  Stage stage;
  HostLink& link;
  Display display;
};

// No C++ exception may pass into Java: it becomes one of Java's.
template <class Work>
auto ForJava(JNIEnv* java, Work work) -> decltype(work()) {
  try {
    return work();
  } catch (const std::exception& error) {
    java->ThrowNew(java->FindClass("java/lang/IllegalStateException"), error.what());
    return decltype(work())();
  }
}

}  // namespace

extern "C" {

JNIEXPORT jlong Java_app_nimbra_Nimbra_create(JNIEnv* java, jclass, jobject host, jobject focus,
                                              jstring home, jboolean shown) {
  return ForJava(java, [&] {
    if (Stage::CurrentOrNull()) throw std::logic_error("Nimbra is running already");
    auto* system = new System(*java, host, FromJava(*java, home), shown);
    if (focus) system->OfferAudioFocus(*java, focus);
    return reinterpret_cast<jlong>(system);
  });
}

JNIEXPORT void Java_app_nimbra_Nimbra_streamingPath(JNIEnv* java, jclass, jstring folder) {
  ForJava(java, [&] { Platform().streamingPath = FromJava(*java, folder); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_startApp(JNIEnv* java, jclass) { ForJava(java, StartApp); }

JNIEXPORT jboolean Java_app_nimbra_Nimbra_runFrame(JNIEnv* java, jclass, jlong system) {
  return ForJava(java, [&] { return System::Of(system).display.Frame(); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_audioFocusChanged(JNIEnv* java, jclass, jint change) {
  ForJava(java, [&] { Service<AudioFocus>().changed(change); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_post(JNIEnv* java, jclass, jlong system, jstring message,
                                           jstring text) {
  ForJava(java,
          [&] { System::Of(system).link.Send(FromJava(*java, message), FromJava(*java, text)); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_destroy(JNIEnv*, jclass, jlong system) {
  delete &System::Of(system);
}

}  // extern "C"

}  // namespace android

// The native methods of the Java class app.nimbra.Nimbra.

#include <jni.h>

#include <algorithm>
#include <optional>
#include <random>
#include <stdexcept>

#include "android/jni/JavaHost.h"
#include "android/jni/JavaText.h"
#include "engine/core/Progress.h"
#include "engine/core/Stage.h"
#include "engine/draw/Background.h"
#include "engine/draw/Display.h"
#include "engine/io/Http.h"
#include "engine/media/AudioFocus.h"
#include "engine/media/HandedPictures.h"
#include "nimbra/app/App.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/host/HostLink.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/playground/Places.h"

namespace android {
namespace {

using namespace nimbra;

// What a Java `Nimbra` holds on to. Its objects outlive the stage, whose last words they hear.
struct System {
  System(JNIEnv& java, jobject javaHost, jobject javaLog, const StageOptions& options)
      : host(java, javaHost),
        log(java, javaLog),
        stage(options),
        link(Service<HostLink>()),
        camera(Service<HandedPictures>()) {
    // Attached before the other steps, so that what they log reaches Java.
    stage.logged.Add(&log, [this](Severity severity, std::string_view line) {
      // Lines of progress go out as Info, whatever their severity. With a number and a text, the
      // Java object needs a method log(int, String) that returns nothing.
      const Severity gravity = IsProgress() ? Severity::Info : severity;
      log.Call({"log", {static_cast<int>(gravity), std::string(line)}});
    });
    CheckResources();
    link.Connect(&host);
    Service<CameraDevice>().source = CameraDevice::kHanded;
    display.emplace(
        Display::Options{.kind = options.audible ? Display::Kind::Window : Display::Kind::None,
                         .paced = options.audible,
                         .title = "Nimbra"});
  }

  void OfferAudioFocus(JNIEnv& java, jobject javaFocus) {
    focus.emplace(java, javaFocus);
    AudioFocus& service = Service<AudioFocus>();
    // Both functions hold on to this System, so it must stay where it is in memory; create makes
    // it with new and hands out only its address. Java answers through request(int, int) and
    // abandon(), which return an int.
    service.request = [this](int stream, int kind) {
      return focus->AskNumber("request", {stream, kind});
    };
    service.abandon = [this] { return focus->AskNumber("abandon", {}); };
  }

  void SetPlace(const std::string& name) {
    // Taking the old place away first lets a new one replace it, and an empty name leaves none.
    // With an unknown name the old one is gone as well by the time this throws.
    NothingOpened().Remove(&host);
    if (name.empty()) return;
    const auto* place = std::ranges::find(kPlaces, name, [](auto& row) { return row.first; });
    if (place == std::end(kPlaces)) throw std::invalid_argument("There is no place " + name);
    NothingOpened().Add(&host, place->second);
  }

  // The handle is the address that create returned. It holds until destroy; the 0 of a failed
  // create is no handle.
  static System& Of(jlong handle) { return *reinterpret_cast<System*>(handle); }

  // The order matters: members are built from the top and destroyed from the bottom. So the
  // display goes first, then the stage, and the Java objects can still be called while the stage
  // ends.
  JavaHost host;
  JavaHost log;
  std::optional<JavaHost> focus;
  Stage stage;
  HostLink& link;
  HandedPictures& camera;
  std::optional<Display> display;
};

// No C++ exception may pass into Java: it becomes one of Java's.
template <class Work>
auto ForJava(JNIEnv* java, Work work) -> decltype(work()) {
  // ThrowNew only leaves the exception pending, and C++ runs on. So the return still needs a
  // value, 0 or false or nothing, which Java doesn't see because it throws instead.
  const auto raise = [java](const char* type, const std::exception& error) {
    java->ThrowNew(java->FindClass(type), error.what());
    return decltype(work())();
  };
  try {
    return work();
  } catch (const std::invalid_argument& error) {
    // This type is a std::exception too, so it has to be caught first. An unknown place ends up
    // here, a second create below.
    return raise("java/lang/IllegalArgumentException", error);
  } catch (const std::exception& error) {
    return raise("java/lang/IllegalStateException", error);
  }
}

}  // namespace

extern "C" {

// Java owns the System behind the returned number until it calls destroy. Later calls that reach
// Java, destroy among them, belong on the thread that calls this, because each JavaHost keeps its
// JNIEnv.
JNIEXPORT jlong Java_app_nimbra_Nimbra_create(JNIEnv* java, jobject self, jobject host,
                                              jobject focus, jstring home, jstring resources,
                                              jboolean shown) {
  return ForJava(java, [&] {
    if (Stage::CurrentOrNull()) throw std::logic_error("Nimbra is running already");
    StageOptions options{.home = FromJava(*java, home),
                         .seed = std::random_device()(),
                         .audible = static_cast<bool>(shown),
                         .printFrom = std::nullopt};
    // FromJava makes null an empty text, so without this test a missing folder would replace the
    // default with an empty one.
    if (resources) options.resources = FromJava(*java, resources);
    auto* system = new System(*java, host, self, options);
    if (focus) system->OfferAudioFocus(*java, focus);
    return reinterpret_cast<jlong>(system);
  });
}

JNIEXPORT void Java_app_nimbra_Nimbra_streamingPath(JNIEnv* java, jclass, jstring folder) {
  ForJava(java, [&] { Platform().streamingPath = FromJava(*java, folder); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_place(JNIEnv* java, jclass, jlong system, jstring name) {
  ForJava(java, [&] { System::Of(system).SetPlace(FromJava(*java, name)); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_trustCertificates(JNIEnv* java, jclass, jstring place) {
  ForJava(java, [&] { TrustCertificates(FromJava(*java, place)); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_startApp(JNIEnv* java, jclass) { ForJava(java, StartApp); }

JNIEXPORT jboolean Java_app_nimbra_Nimbra_runFrame(JNIEnv* java, jclass, jlong system) {
  return ForJava(java, [&] { return System::Of(system).display->Frame(); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_audioFocusChanged(JNIEnv* java, jclass, jint change) {
  ForJava(java, [&] { Service<AudioFocus>().changed(change); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_background(JNIEnv* java, jclass, jboolean away) {
  ForJava(java, [&] { Service<Background>().Set(away); });
}

JNIEXPORT void Java_app_nimbra_Nimbra_picture(JNIEnv* java, jclass, jlong system, jobject buffer,
                                              jint length, jint width, jint height, jint rowBytes,
                                              jint degrees) {
  ForJava(java, [&] {
    // The buffer must be a direct one: for others JNI gives null. The bytes are handed on in
    // place, without a copy here.
    const auto* bytes = static_cast<const uint8_t*>(java->GetDirectBufferAddress(buffer));
    System::Of(system).camera.Show({bytes, static_cast<size_t>(length)}, {width, height}, rowBytes,
                                   degrees);
  });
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

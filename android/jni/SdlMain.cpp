// Where SDL's own activity begins on a device: on the thread that draws, with this function.

#include <jni.h>

// SDL has them on Android only.
extern "C" [[gnu::weak]] void* SDL_AndroidGetJNIEnv();
extern "C" [[gnu::weak]] void* SDL_AndroidGetActivity();

#ifdef __ANDROID__
#define FOR_SDL JNIEXPORT
#else
#define FOR_SDL  // other programs have a main function of their own
#endif

// The activity is a `Runnable`. What that throws ends the app, as anywhere in Java.
extern "C" FOR_SDL int SDL_main(int, char**) {
  auto* java = static_cast<JNIEnv*>(SDL_AndroidGetJNIEnv());
  auto* activity = static_cast<jobject>(SDL_AndroidGetActivity());
  java->CallVoidMethod(activity,
                       java->GetMethodID(java->FindClass("java/lang/Runnable"), "run", "()V"));
  return 0;
}

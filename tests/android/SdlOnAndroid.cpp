// What SDL offers and does on Android, for an activity that plays on a desktop.

#include <SDL.h>
#include <jni.h>

extern "C" int SDL_main(int, char**);

namespace {

JNIEnv* java;
jobject activity;

}  // namespace

extern "C" void* SDL_AndroidGetJNIEnv() { return java; }

extern "C" void* SDL_AndroidGetActivity() { return activity; }

extern "C" JNIEXPORT void Java_org_libsdl_app_SDLActivity_nativeRunMain(JNIEnv* env, jclass,
                                                                        jobject started) {
  java = env;
  activity = started;
  SDL_main(0, nullptr);
}

extern "C" JNIEXPORT void Java_org_libsdl_app_SDLActivity_nativeSendQuit(JNIEnv*, jclass) {
  SDL_Event quit{.type = SDL_QUIT};
  SDL_PushEvent(&quit);
}

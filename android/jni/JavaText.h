// Texts across the border. Java's own "UTF" calls would garble every emoji, so these use UTF-16.
#pragma once

#include <jni.h>

#include <string>

namespace android {

jstring ToJava(JNIEnv& java, const std::string& text);
std::string FromJava(JNIEnv& java, jstring text);  // null is the empty text

}  // namespace android

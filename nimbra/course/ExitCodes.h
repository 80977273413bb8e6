// How a course ended, as the host hears it. Its own "ExitApp" text comes back as a code too.
#pragma once

namespace nimbra {

namespace ExitCode {
inline constexpr char Done[] = "0";
inline constexpr char BadUserRecord[] = "-1";
inline constexpr char BadCourse[] = "-2";     // its JSON can't be fetched or read
inline constexpr char MissingFiles[] = "-3";  // or a video that fails to play
inline constexpr char BadModules[] = "-4";
inline constexpr char CannotSave[] = "-5";
inline constexpr char LeftEarly[] = "-6";
inline constexpr char NoSharedData[] = "-7";  // the skin configuration or the bundle mapping
inline constexpr char LiveClassBegins[] = "-9";
inline constexpr char LeftAtTheEnd[] = "-10";  // by the closing module's back button
}  // namespace ExitCode

// For the record only: the host gets its code either way.
enum class ExitType { ToNative, ToNextCourse };

enum class RetryType { Finished, Break, AllFinished };

}  // namespace nimbra

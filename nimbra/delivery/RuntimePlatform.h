#pragma once

namespace nimbra {

// The kinds of device that bundles are made for.
enum class RuntimePlatform { IPhone, Android, Other };

#if defined(__ANDROID__)
inline constexpr RuntimePlatform kRuntimePlatform = RuntimePlatform::Android;
#elif defined(__ENVIRONMENT_IPHONE_OS_VERSION_MIN_REQUIRED__)
inline constexpr RuntimePlatform kRuntimePlatform = RuntimePlatform::IPhone;
#else
inline constexpr RuntimePlatform kRuntimePlatform = RuntimePlatform::Other;
#endif

}  // namespace nimbra

// Short names for the messages' namespaces, and the declarations that let a header pass messages
// on without the weight of the generated code.
#pragma once

namespace Zuvo::Proto {
class BlendFrame;
class BrainConfig;
class RecordLessonArgs;
class StartCourseData;

namespace Lecture {
class ABAsset;
class Animoji;
class AppUserData;
class BookPage;
class Clip;
class LectureConfig;
class LectureVideo;
class Lesson;
class LessonModule;
class LobbyConfig;
class LobbyLecture;
class Spine;
class Teacher;
class Teacher_RateClip;
class WeeklyChallenge;
class WeeklyChallenge_Config;
class Word;
}  // namespace Lecture

namespace Assetbundle {
class ABMappingFile;
class AnimatorConfig;
class KestovoSkinConfig;
class SkinConfig;
class SkinList;
}  // namespace Assetbundle

namespace RPC {}
namespace EventTrack {}
}  // namespace Zuvo::Proto

namespace nimbra {
namespace Proto = Zuvo::Proto;                     // data.pb.h
namespace Lecture = Zuvo::Proto::Lecture;          // lecture.pb.h
namespace RPC = Zuvo::Proto::RPC;                  // RPCMessage.pb.h
namespace Assetbundle = Zuvo::Proto::Assetbundle;  // assetbundle.pb.h
}  // namespace nimbra

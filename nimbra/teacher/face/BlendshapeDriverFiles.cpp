// How face clips are read; BlendshapeDriver.cpp plays them.
#include <google/protobuf/arena.h>

#include <stdexcept>

#include "engine/io/Json.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr int kDownloadedStep = 2;
constexpr int kMatrixValues = 16;
// Ten minutes are 36,000 frames, which leaves about 320 bytes for each.
constexpr size_t kMostBytes = 11 << 20;  // ten minutes at 60 frames a second
constexpr double kLongestClip = 3600;    // seconds: a turn lasts as long as its clip says

constexpr std::string_view KYE_TIME = "time";
constexpr std::string_view KEY_TRANS = "trans";
constexpr std::string_view KEY_FRAME = "frame";

// A frame without its weights. The head's matrix comes row by row.
template <class ValueAt>
BlendShapeData FrameAt(double sinceFirst, int values, ValueAt valueAt) {
  BlendShapeData frame;
  frame.MeshTime = static_cast<float>(sinceFirst);
  // Written as a negation so that NaN, for which the comparison is false, is refused as well.
  if (!(std::abs(sinceFirst) <= kLongestClip)) throw std::runtime_error("a frame has no time");
  if (values < kMatrixValues) throw std::runtime_error("a frame has no head matrix");
  // Value 7 is row 1, column 3, and goes to Trans[3][1], because the matrix is indexed by column
  // first.
  for (int i = 0; i < kMatrixValues; ++i) frame.Trans[i % 4][i / 4] = valueAt(i);
  return frame;
}

float LengthOf(const FaceFrames& list) { return list.empty() ? 0 : list.back().MeshTime; }

float LoadTree(const Json& frames, FaceFrames& list, int step) {
  if (frames.is_null()) LogError("LoadShapeDataFromJson - json data is null");
  if (!frames.is_array()) throw std::runtime_error("it is no list of frames");
  const double first = DoubleOf(Member(Element(frames, 0), KYE_TIME));
  // A step of 0 or less would never reach the end, so it counts as 1.
  for (int i = 0; i < Count(frames); i += std::max(step, 1)) {
    const Json& matrix = Member(frames[i], KEY_TRANS);
    const double time = DoubleOf(Member(frames[i], KYE_TIME));
    // The difference is taken in double before FrameAt narrows it to float. Near 1,000,000 s
    // floats lie 0.0625 s apart, too coarse to tell neighbouring frames apart.
    BlendShapeData& frame = list.emplace_back(
        FrameAt(time - first, Count(matrix), [&](int at) { return FloatOf(Element(matrix, at)); }));
    frame.Timestamp = time;
    for (const auto& shape : Member(frames[i], KEY_FRAME).items()) {
      // The keys are shape numbers written as text: "19" sets JAW_OPEN. Other keys become -1,
      // which Set ignores.
      frame.Set(ParseInt(shape.key()).value_or(-1), FloatOf(shape.value()));
    }
  }
  return LengthOf(list);
}

}  // namespace

bool BlendshapeDriver::IsJson(const std::string& url) {
  return url.ends_with(".json") || WithoutQuery(url).ends_with(".json");
}

// Whatever fails, fetching or reading, hands the file to DropDamaged and passes the error on,
// which PlayBlendByUrl then logs.
float BlendshapeDriver::Load(const std::string& url, FaceFrames& list) try {
  DownloadManager& cache = DownloadManager::S();
  if (!IsJson(url)) {
    return LoadBlendShapeDataList(cache.GetDownloadedBytes(url), list, kDownloadedStep);
  }
  Print("Load Json BlendShape:{0}", url);
  return LoadTree(cache.GetDownloadedJson(url), list, kDownloadedStep);
} catch (const std::exception&) {
  DownloadManager::DropDamaged(DownloadManager::GetFilePath(url));
  throw;
}

float BlendshapeDriver::LoadBlendShapeDataList(std::string_view bytes, FaceFrames& list, int step) {
  // This limit also keeps the size within the int that the parser takes.
  if (bytes.size() > kMostBytes) throw std::runtime_error("it is too big");
  google::protobuf::Arena arena;  // lets go of all frames at once
  // The message belongs to the arena and dies with it at the end of this function, so the frames
  // must copy what they keep.
  Proto::BlendFrame& clip = *google::protobuf::Arena::CreateMessage<Proto::BlendFrame>(&arena);
  if (!clip.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    throw std::runtime_error("it is no face clip");
  }
  step = std::max(step, 1);
  // Room for the rounded-up count: 5 frames with step 2 keep frames 0, 2 and 4, and 5 / 2 + 1 is
  // 3.
  list.reserve(clip.frames_size() / step + 1);
  for (int i = 0; i < clip.frames_size(); i += step) {
    const Proto::BlendShapeData& from = clip.frames(i);
    // The lambda reads through a bare pointer; FrameAt checks the number of values before its
    // first call.
    BlendShapeData& frame =
        list.emplace_back(FrameAt(from.time() - clip.frames(0).time(), from.trans_size(),
                                  [matrix = from.trans().data()](int at) { return matrix[at]; }));
    // A clip with fewer shapes leaves the rest at 0, and surplus ones are cut off.
    std::copy_n(from.shapedata().begin(),
                std::min(from.shapedata_size(), BlendShapeData::MAX_INDEX),
                frame.BlendShapeValues.begin());
  }
  return LengthOf(list);
}

float BlendshapeDriver::LoadShapeDataFromJson(std::string_view json, FaceFrames& list, int step) {
  // Text that is no JSON becomes null, which LoadTree logs and then refuses by throwing.
  return LoadTree(ParseJson(json).value_or(Json()), list, step);
}

}  // namespace nimbra

/*
 * Holds the adapter's operations that need more than a plain call: they log, build a report or
 * interpret the host's answer. All of them reach the host through `Call` or `Ask`, which the
 * derived class provides.
 */
#include "nimbra/host/IPlatformAdapter.h"

#include <stdexcept>

#include "engine/core/Stage.h"
#include "engine/io/Json.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/data.pb.h"

namespace nimbra {
namespace {

// Android 10 is API level 29.
constexpr int kLastLevelBeforeAndroid10 = 28;
constexpr int kScriptErrorCode = 100;

}  // namespace

CameraWH CameraWH::FromJson(const std::string& json) {
  const std::optional<Json> size = ParseJson(json);
  // Text that is no JSON and JSON that is no object, such as a list, both end here.
  if (!size || !size->is_object()) throw std::invalid_argument("Not a camera size: " + json);
  return {TextOf(Member(*size, "Width")), TextOf(Member(*size, "Height"))};
}

// The path comes from the current stage, so one must exist before the adapter is made.
IPlatformAdapter::IPlatformAdapter()
    : streamingPath(Stage::Current().Options().resources / "Streaming") {}

void IPlatformAdapter::CourseEnd(int returnType) {
  Print("CourseEnd:{0}", returnType);
  Call("CourseEnd", returnType);
}

void IPlatformAdapter::Eval(const std::string& evalText, const std::string& fileName, int type,
                            const std::string& keywords) {
  Print("开始录音 Eval:{0},{1},{2}", evalText, fileName, type);
  Call("Eval", evalText, fileName, type, keywords);
}

void IPlatformAdapter::PhonemesEval(const std::string& evalText, const std::string& fileName,
                                    int type, const std::string& keywords,
                                    const std::string& phonemes) {
  Print("开始录音 PhonemesEval:{0},{1},{2},phonemes:{3}", evalText, fileName, type, phonemes);
  Call("Eval_phoneme_iOS", evalText, fileName, type, keywords, phonemes);
}

void IPlatformAdapter::ReportError(const std::string& condition, const std::string& stackTrace) {
  Proto::ReportErrorData report;
  report.set_domain("Nimbra");
  report.set_code(kScriptErrorCode);
  report.set_description(condition + "\n" + stackTrace);
  Call("ReportError", JsonTool::ToJson(report));
}

bool IPlatformAdapter::IsAndroid10() {
  // An answer that is no number counts as 0 and so as an older system, for which `VideoProxy`
  // gives back the address unchanged.
  return ParseInt(Ask("getSystemVersion")).value_or(0) > kLastLevelBeforeAndroid10;
}

}  // namespace nimbra

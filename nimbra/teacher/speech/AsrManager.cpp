/*
 * Sends recorded sound to a recognition service as a multipart form and passes the text on.
 * AsrToServer has FormRequest build the message, then handles the reply in a continuation that
 * serves the callback first and the classroom second. EvalReply reads a score from a reply that
 * its caller already has.
 */
#include "nimbra/teacher/speech/AsrManager.h"

#include "engine/io/Http.h"
#include "engine/io/Json.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/brain/EvalInput.h"

namespace nimbra::AsrManager {
namespace {

constexpr int kTimeoutSeconds = 15;

HttpRequest FormRequest(const std::string& sound, const std::string& fileName,
                        const std::vector<std::string>& biasWords) {
  std::string name = fileName;  // must not end its own header
  std::erase_if(name, [](char c) { return Contains("\"\\\r\n", {&c, 1}); });
  std::vector<std::string> parts{
      Format("name=\"voice\"; filename=\"{0}\"\r\nContent-Type: audio/wav\r\n\r\n", name) + sound};
  for (const std::string& word : biasWords) parts.push_back("name=\"bias\"\r\n\r\n" + word + ":10");

  std::string boundary = "nimbra-form";
  // The boundary must not occur in any part, and sound can contain any bytes. Zeros are appended
  // until it is unique: "nimbra-form", then "nimbra-form0".
  for (const std::string all = Join(parts, ""); Contains(all, boundary);) boundary += '0';

  HttpRequest request{
      .url = Const::S().QUILLORY_ASR_URL, .method = "POST", .timeout = kTimeoutSeconds};
  request.SetHeader("Content-Type", "multipart/form-data; boundary=" + boundary);
  for (const std::string& part : parts) {
    // The line break after a part belongs to the next delimiter, not to the part's content.
    request.body += "--" + boundary + "\r\nContent-Disposition: form-data; " + part + "\r\n";
  }
  request.body += "--" + boundary + "--\r\n";
  return request;
}

}  // namespace

void AsrToServer(const std::string& bytesData, Callback<const std::string&> action,
                 const std::string& fileName, const std::vector<std::string>& biasStr) {
  const HttpTransfer reply = HttpSend(FormRequest(bytesData, fileName, biasStr));
  reply.Then(action.Owner(), [reply, action] {
    if (!reply.Succeeded()) PrintWarnning("AsrToServer: {0}", reply.Error());
    // A failed request is logged but not cut short: the text is then empty, and the callback still
    // runs, so its owner isn't left waiting.
    const std::string text = TextOf(Member(ParseJson(reply.Body()).value_or(nullptr), "text"));
    action(text);
    Classroom::Current().ShowASRScore(text);
  });
}

void EvalReply(const std::string& json, const Callback<float>& action) {
  const float score = FloatOf(Member(ParseJson(json).value_or(nullptr), "prob"));
  // This replaces the result that RecordManager stores in the same member as full JSON.
  EvalInput::S().EvalResult = Format("score:{0}", score);
  action(score);
}

}  // namespace nimbra::AsrManager

#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/host/HostLink.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {

// Speaks the host app's protocol over the stage's `HostLink`. It is a service of the stage, so
// that components can still reach it while they are destroyed.
class AndroidMessager final : public IPlatformAdapter {
 public:
  AndroidMessager();

  void VideoProxy(Text videoUrl, Callback<Text> proxyResult) override;
  void FaceDetect(ImagePara& para, FaceData& result, std::span<const uint8_t> image) override;
  void GetCameraWH() override;
  void GetFaceAction() override { OnSetIsFaceDetected(haveFace_); }
  void RequestAPI(Text apiName, Callback<bool, Text> result, Text json) override;
  std::string GetCachePath() override;

  // Two methods of the host that are no part of the contract.
  void UploadCaptureZip(Text fileName) { Call("UploadCaptureZip", fileName); }
  void DecodeBias(Text biasText, Text fileName) { Call("DecodeBias", biasText, fileName); }
  using IPlatformAdapter::DecodeBias;

 private:
  void CallHost(const HostCall& call) override { link_.Call(call); }
  std::string Ask(Text method) override { return link_.Ask(method); }
  void Receive(const HostMessage& message);

  template <class Record>
  std::optional<Record> ReadRecord(Text message, Text json);

  // The messages that carry a record or an answer.
  void StartCourse(Text json);
  void SendUserJsonInfo(Text json);
  void LessonRecordUploaded(Text json);
  void GetCamera(Text json);
  void ResponseRequest(Text json);
  void VideoProxyReturn(Text url);
  void HandOnProxies();

  bool Answer(Text uuid, bool success, Text response);

  HostLink& link_;
  int index_ = 0;  // of the last request
  std::map<std::string, Callback<bool, Text>> callBacks_;
  std::deque<Callback<Text>> videoProxyCallbacks_;
  // Addresses that came while somebody who has left stood in front: his, or has the host never
  // answered him? They are handed on when all have come, or no more for a while.
  std::vector<std::string> keptProxies_;
  size_t askedBefore_ = 0;  // so many callers stood there when the last one came
  double keptUntil_ = 0;    // real time
  std::string cachePath_;
  bool haveFace_ = true;
  std::optional<CameraWH> wh_;
};

}  // namespace nimbra

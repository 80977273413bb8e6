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

  void VideoProxy(const std::string& videoUrl, Callback<const std::string&> proxyResult) override;
  void FaceDetect(ImagePara& para, FaceData& result, std::span<const uint8_t> image) override;
  void GetCameraWH() override;
  void GetFaceAction() override { OnSetIsFaceDetected(haveFace_); }
  void RequestAPI(const std::string& apiName, Callback<bool, const std::string&> result,
                  const std::string& json) override;
  std::string GetCachePath() override;

  // Two methods of the host that are no part of the contract.
  void UploadCaptureZip(const std::string& fileName) { Call("UploadCaptureZip", fileName); }
  void DecodeBias(const std::string& biasText, const std::string& fileName) {
    Call("DecodeBias", biasText, fileName);
  }
  using IPlatformAdapter::DecodeBias;

 private:
  void CallHost(const HostCall& call) override { link_.Call(call); }
  std::string Ask(const std::string& method) override { return link_.Ask(method); }
  void Receive(const HostMessage& message);

  template <class Record>
  std::optional<Record> ReadRecord(const std::string& message, const std::string& json);

  // The messages that carry a record or an answer.
  void StartCourse(const std::string& json);
  void SendUserJsonInfo(const std::string& json);
  void LessonRecordUploaded(const std::string& json);
  void GetCamera(const std::string& json);
  void ResponseRequest(const std::string& json);
  void VideoProxyReturn(const std::string& url);
  void HandOnProxies();

  bool Answer(const std::string& uuid, bool success, const std::string& response);

  HostLink& link_;
  // Of the last request. The host may still answer what an earlier stage has asked.
  static inline int index_ = 0;
  std::map<std::string, Callback<bool, const std::string&>> callBacks_;
  std::deque<Callback<const std::string&>> videoProxyCallbacks_;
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

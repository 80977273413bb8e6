#pragma once

#include <memory>

#include "engine/io/Http.h"
#include "nimbra/Engine.h"
#include "nimbra/delivery/RetryRule.h"

namespace nimbra {

class DownloadFile;

// One attempt to bring one file into the cache. It destroys itself when that has ended.
class FileDownLoader : public Component {
 public:
  static constexpr float MAX_TIME_OUT = 5;  // real seconds without a byte

  // Asks for the file after `delay` seconds, in its turn if there is a lane. It never ends inside
  // this call.
  void Begin(std::shared_ptr<DownloadFile> file, std::shared_ptr<const HttpLane> lane = {},
             float delay = 0);
  // Nobody waits for it any more: it goes on only if its transfer is under way.
  void Abandon();

  bool Brings(const DownloadFile& file) const { return file_.get() == &file; }
  float progress() const;

  Callback<int64_t> Received;  // so many more bytes
  Callback<DownloadAttempt> Finished;

 private:
  void OnDestroy() override { transfer_.Abort(); }
  Routine Attempt(std::shared_ptr<const HttpLane> lane, float delay);
  Routine Watch();
  HttpOutcome Store();
  void End(HttpOutcome outcome);

  std::shared_ptr<DownloadFile> file_;
  HttpTransfer transfer_;
};

}  // namespace nimbra

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Routine.h"
#include "nimbra/service/IChannel.h"

namespace nimbra {

// One call to the web service as a channel sees it, whatever its messages.
class APIRequest : public std::enable_shared_from_this<APIRequest> {
 public:
  virtual ~APIRequest() = default;

  // The path with its query. Nothing is escaped: the host takes it as it is.
  std::string API() const;
  // JSON; nothing for a GET. Throws when the request message has not been set.
  virtual std::optional<std::string> Body() const = 0;
  virtual std::string RequestTypeName() const = 0;

  // Ends the request: stores the reply, then calls back. An empty text is a failure, and so is one
  // that can't be read. Never throws.
  virtual void Answer(std::string_view text) = 0;

  engine::Wait UntilDone();

  bool IsDone = false;

 protected:
  explicit APIRequest(std::string_view path) : path_(path) {}

  const std::string& Path() const { return path_; }

  void SetParam(const std::string& key, const std::string& value);
  void HandTo(IChannel& channel);

 private:
  std::string path_;
  std::vector<std::pair<std::string, std::string>> params_;
};

}  // namespace nimbra

/*
 * Answers every request, GET or POST, from the web service first, then from the sample catalogue,
 * and with 404 when neither has it. `Run` binds the port before it calls `started`, and blocks in
 * the accept loop after that, so whoever connects from within the callback waits in the queue
 * until the loop begins.
 */
#include "desktop/host/OpenService.h"

#include <httplib.h>

#include <mutex>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/Loopback.h"
#include "desktop/host/SampleServer.h"
#include "desktop/host/WebService.h"
#include "engine/core/Stage.h"
#include "engine/io/Format.h"

namespace desktop {
namespace {

std::string Root(const std::string& server) { return engine::Format("http://{0}/", server); }

}  // namespace

void OpenService::Run(const std::function<void(const std::string& root)>& started) const {
  const engine::Stage calendar;  // by which the account counts its days
  const std::filesystem::path samples = engine::InstallFolder() / "samples";
  const CourseCatalogue catalogue(samples);
  WebService service(data / "service.json", samples, replies);
  service.BeginDay();  // nobody reports finished lessons here, which bring tickets
  std::mutex oneAtATime;

  const auto answer = [&](const httplib::Request& request, httplib::Response& reply) {
    std::optional<std::string> text;
    {
      // The server's workers run this handler in parallel, while the service changes one account
      // and its file.
      const std::lock_guard lock(oneAtATime);
      text = service.Answer(request.target.substr(1), request.body);
    }
    const bool hasAddresses = text || request.path.ends_with(".json");
    if (!text) text = catalogue.Answer(request.path, request.params);
    if (!text) {
      reply.status = 404;
      return;
    }
    // Whoever asks knows this place by the name that it has called.
    const std::string here = Root(request.get_header_value("Host"));
    reply.set_content(
        hasAddresses ? engine::Replace(*text, SampleServer::Address(""), here) : *text,
        hasAddresses ? "application/json" : "application/octet-stream");
  };
  httplib::Server server;
  server.Get(".*", answer);
  server.Post(".*", answer);
  started(Root(engine::Format("127.0.0.1:{0}", Bind(server, port))));
  server.listen_after_bind();
}

}  // namespace desktop

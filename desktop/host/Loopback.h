#pragma once

namespace httplib {
class Server;
}

namespace desktop {

// Binds it to the loopback address, ready for a burst of requests, and gives the port. Throws when
// it can't have that port; 0 is any free one.
int Bind(httplib::Server& server, int port = 0);

}  // namespace desktop

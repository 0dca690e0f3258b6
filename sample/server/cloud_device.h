// A cloud device: its controller, which the client there reports to, and the web service that phones hand their role
// over to. It prints what it hears.
#pragma once

#include "sample/server/frame_server.h"
#include "sample/server/web_server.h"

#include <string>

namespace sample {

class CloudController {
public:
    explicit CloudController(uint16_t port) : m_server(port, "the cloud device's controller") {}
    uint16_t Port() const { return m_server.Port(); }
    void Poll();

private:
    static bool Welcome(FrameServer::Guest& client, protocol::Bytes request);
    static void Hear(FrameServer::Guest& client, protocol::Bytes frame);

    FrameServer m_server;
};

// Below /qvxApp/space, and /cloudreport for what the device's client tells of its role. The settings of the role that
// is handed over are put into that file.
void ServeCloudPlay(WebServer& web, const std::string& settings);

} // namespace sample

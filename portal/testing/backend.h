// The API client against the sample backend, over the real network on this machine.
#pragma once

#include "portal/api/api_client.h"
#include "portal/testing/app_test.h"

#include "sample/server/portal_backend.h"

namespace portal {

class BackendTest : public testing::Test {
public:
    BackendTest();

    // Runs the event loop until the step has ended. A failure of the step fails the test.
    template <class Step>
    void run(Step step)
    {
        bool ended = false;
        spawn(nullptr, [&] { return finish(step, ended); });
        waitFor([&] { return ended; });
    }
    void waitFor(const std::function<bool()>& condition);

    // What the app logged since the test began.
    QString log() const;

    sample::WebServer server;
    const std::shared_ptr<sample::PortalBackend> backend;
    QTemporaryDir data;
    FakeHost host;
    AppContext context;
    ApiClient client;

private:
    template <class Step>
    static Task<> finish(Step step, bool& ended)
    {
        try {
            co_await step();
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
        ended = true;
    }
};

} // namespace portal

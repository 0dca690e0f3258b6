// The whole portal, with the sample backend behind it: no network, and time that the test moves.
#pragma once

#include "portal/testing/app_test.h"

#include "sample/server/portal_backend.h"

namespace portal {

class SamplePages : public AppTest {
public:
    SamplePages();
    ~SamplePages() override;

    void open(const QString& route, const QVariantMap& arguments = {});
    // A tap that the shared throttle lets through.
    void press(const QString& button);
    void type(const QString& field, const QString& text);
    // On the login page.
    void loginByPassword(const QString& account, const QString& password);
    // The main screen, for one of the sample world's users.
    void startAs(const QString& account, const QString& password);
    size_t asked(const QString& path) const;

    bool online = true;
    // What becomes of a request to the backend.
    enum class Line {
        Good,
        Cut,    // nobody takes it
        Silent, // the backend takes it and does nothing more
        Lossy,  // the backend does what it is asked, and its answer is lost
    };
    Line line = Line::Good;
    std::pair<QString, Line> turn; // the line turns into that with the next request of that path

    sample::PortalBackend server;
    std::map<QString, QByteArray> files; // on other servers, by address

private:
    void pass(const HttpRequest& request);
};

} // namespace portal

// The API client without a network: replies come from the test at once, and its requests can be looked at.
#pragma once

#include "common/json.h"
#include "portal/api/api_client.h"
#include "portal/testing/app_test.h"

namespace portal {

class OfflineTest : public testing::Test {
public:
    OfflineTest();

    // Sets the reply of a path: an entity in a good envelope.
    void answer(const QString& path, const QByteArray& entity);

    const HttpRequest& lastRequest() const { return world->requests.back(); }
    Json lastBody() const { return Json::parse(lastRequest().body.toStdString()); }
    // What the last request had under the name, "" for nothing.
    QString header(const char* name) const;
    QString query(const QString& name) const;
    size_t countOf(const QString& path) const;

    // Runs a step that needs no time and hands back its result.
    template <class T>
    T result(Task<T> task)
    {
        std::optional<T> value;
        std::exception_ptr failure;
        auto running = keep(std::move(task), value, failure);
        if (failure)
            std::rethrow_exception(failure);
        if (!value)
            throw std::logic_error("the step still waits");
        return std::move(*value);
    }
    void finish(Task<> task);

    QTemporaryDir data;
    FakeHost host;
    Deployment settings;
    std::shared_ptr<FakeTransport::World> world = std::make_shared<FakeTransport::World>();
    std::unique_ptr<AppContext> context;
    std::unique_ptr<ApiClient> client;

private:
    template <class T>
    static Task<> keep(Task<T> task, std::optional<T>& value, std::exception_ptr& failure)
    {
        try {
            value = co_await task;
        } catch (...) {
            failure = std::current_exception();
        }
    }
};

} // namespace portal

// Asks the sample backend every endpoint of the portal and prints the decoded entity of each, to compare with what the
// backend's makers say:
//     portal_entities [--package 0..3] [WORD]        only endpoints with that word in their path
#include "portal/api/api_client.h"
#include "portal/api/endpoints/all.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/local_host.h"

#include "sample/server/portal_backend.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QTemporaryDir>

#include <cstdio>

using namespace portal;

namespace {

// A field a line, deeper ones indented; lists by their first two entries.
void print(const OrderedJson& value, int depth)
{
    const std::string margin(size_t(depth) * 4, ' ');
    if (value.is_object() && !value.empty())
        for (const auto& [name, field] : value.items()) {
            const bool isNested = (field.is_object() || field.is_array()) && !field.empty();
            fmt::print("{}{}{}", margin, name, isNested ? ":\n" : " = ");
            print(field, isNested ? depth + 1 : 0);
        }
    else if (value.is_array() && !value.empty())
        for (size_t i = 0; i < value.size(); ++i) {
            if (i == 2) {
                fmt::print("{}... {} entries\n", margin, value.size());
                break;
            }
            fmt::print("{}[{}]{}", margin, i, value[i].is_object() ? "\n" : " ");
            print(value[i], value[i].is_object() ? depth + 1 : 0);
        }
    else
        fmt::print("{}{}\n", margin, value.dump());
}

Task<> printAll(QString word, int& failures)
{
    for (const AnyEndpoint& endpoint : allEndpoints()) {
        const QString path = endpoint.pathNow();
        if (!path.contains(word, Qt::CaseInsensitive))
            continue;
        if (endpoint.row.service == Service::Reports || endpoint.row.service == Service::GameLog)
            continue; // they answer nothing
        const CallArguments arguments(endpoint.arguments(), 1);
        const auto entity = endpoint.make();
        QString fault;
        try {
            const Envelope envelope = co_await callEndpoint(endpoint, arguments, entity.get());
            if (envelope.error)
                std::rethrow_exception(envelope.error);
        } catch (const std::exception& error) {
            fault = QString::fromUtf8(error.what());
        }
        fmt::print("\n{} {}\n", endpoint.row.verb == Verb::Get ? "GET" : "POST", path.toStdString());
        if (!fault.isEmpty()) {
            fmt::print("    failed: {}\n", fault.toStdString());
            ++failures;
            continue;
        }
        OrderedJson value;
        endpoint.kind->write(entity.get(), value);
        print(value, 1);
    }
}

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
    QGuiApplication qt(argc, argv);
    QCommandLineParser words;
    words.addHelpOption();
    words.addOption({"host", "Folder with the host application's files.", "folder", "sample/portal"});
    words.addOption({"package", "Package type, 0 to 3.", "type", "0"});
    words.addPositionalArgument("word", "Part of the paths to ask.", "[word]");
    words.process(qt);

    const QString folder = words.value("host");
    const QTemporaryDir data;
    sample::WebServer server;
    const auto backend = std::make_shared<sample::PortalBackend>(folder.toStdString(), server.Address());
    sample::ServePortal(server, backend);
    const QString address = QString::fromStdString(server.Address());
    Deployment settings = Deployment::read(folder + "/deployment.json");
    for (const char* host : {"reportHost", "gameLogHost", "gameServerHost", "counterHost"})
        settings.set(host, address);

    LocalHost host(folder, data.path());
    AppContext context(host, data.path(), settings);
    context.globals.version = "1.0.0";
    context.globals.packageName = "local.tavenport";
    context.config.apiBasePath = address + "/api";
    context.config.cloudApiPath = address + "/cloud";
    context.config.packageType = PackageType(std::clamp(words.value("package").toInt(), 0, 3));
    ApiClient client;
    int failures = 0;
    spawn(nullptr, [&] {
        return [](QString word, int& failures) -> Task<> {
            try {
                co_await printAll(word, failures);
            } catch (const std::system_error&) {
                // whoever read the output has seen enough
            }
            QCoreApplication::quit();
        }(words.positionalArguments().value(0), failures);
    });
    qt.exec();
    for (const std::string& fault : backend->Faults())
        fmt::print(stderr, "{}\n", fault);
    return failures ? 1 : 0;
}

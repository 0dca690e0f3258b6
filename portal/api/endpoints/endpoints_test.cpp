#include "portal/api/endpoints/all.h"
#include "portal/api/reports.h"
#include "portal/testing/backend.h"

#include "sample/server/portal_lists.h"

namespace portal {

using Endpoints = BackendTest;

Task<> checkRow(const AnyEndpoint& endpoint, const sample::PortalBackend& backend)
{
    const std::string path = endpoint.pathNow().toStdString();
    const std::string verb = endpoint.row.verb == Verb::Get ? "GET " : "POST ";
    const std::string name = verb + path.substr(0, path.find_first_of("?{"));
    const Json& rule = backend.RuleOf(name);
    if (rule.is_null()) {
        ADD_FAILURE() << name << " has no sample answer";
        co_return;
    }
    const CallArguments arguments(endpoint.arguments(), 1);
    const auto entity = endpoint.make();
    const Envelope envelope = co_await callEndpoint(endpoint, arguments, entity.get());
    EXPECT_FALSE(envelope.error) << name;
    const Json& written = rule["entity"];
    if (endpoint.kind == &detail::anythingKind || written.is_null())
        co_return;
    OrderedJson decoded;
    endpoint.kind->write(entity.get(), decoded);
    const Json got = Json::parse(decoded.dump());
    if (!written.is_array() && !sample::IsLongList(written)) {
        EXPECT_EQ(Json::diff(written, got), Json::array()) << name;
        co_return;
    }
    EXPECT_EQ(got.empty(), sample::CountRows(written) == 0) << name;
    EXPECT_EQ(Json::diff(sample::RowsOf(written, 0, got.size(), rule.value("day", 0)), got), Json::array()) << name;
}

TEST_F(Endpoints, EveryRowIsSignedAnsweredAndDecodedWhole)
{
    for (const PackageType type : {PackageType::Common, PackageType::QwyMulti, PackageType::CPS}) {
        context.config.packageType = type;
        for (const AnyEndpoint& endpoint : allEndpoints())
            if (endpoint.row.service != Service::Reports && endpoint.row.service != Service::GameLog)
                run([&] { return checkRow(endpoint, *backend); });
    }
    run([] { return ReportService::sendReport(5, 5, "home"); });
    run([] { return ReportService::reportError(2, 3, "text", ""); });
    EXPECT_EQ(backend->Faults(), std::vector<std::string>());
    EXPECT_GT(allEndpoints().size(), 160u);
}

} // namespace portal

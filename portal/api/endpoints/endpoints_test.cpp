#include "portal/api/endpoints/all.h"
#include "portal/api/reports.h"
#include "portal/testing/backend.h"

#include "common/file.h"

namespace portal {

using Endpoints = BackendTest;

Task<> checkRow(const AnyEndpoint& endpoint, const Json& answers)
{
    const std::string path = endpoint.pathNow().toStdString();
    const std::string verb = endpoint.row.verb == Verb::Get ? "GET " : "POST ";
    const std::string name = verb + path.substr(0, path.find_first_of("?{"));
    if (!answers.contains(name)) {
        ADD_FAILURE() << name << " has no sample answer";
        co_return;
    }
    const CallArguments arguments(endpoint.arguments(), 1);
    const auto entity = endpoint.make();
    const Envelope envelope = co_await callEndpoint(endpoint, arguments, entity.get());
    EXPECT_FALSE(envelope.error) << name;
    const Json& expected = answers[name]["entity"];
    if (endpoint.kind == &detail::anythingKind)
        co_return;
    OrderedJson decoded;
    endpoint.kind->write(entity.get(), decoded);
    const Json got = Json::parse(decoded.dump());
    if (!expected.is_null()) {
        EXPECT_EQ(Json::diff(expected, got), Json::array()) << name;
    }
}

TEST_F(Endpoints, EveryRowIsSignedAnsweredAndDecodedWhole)
{
    std::string text = common::ReadFile("sample/portal/answers.json").value();
    for (size_t at = 0; (at = text.find("{server}", at)) != text.npos;)
        text.replace(at, 8, server.Address());
    const Json file = Json::parse(text);
    Json answers = file["answers"];
    for (Json& answer : answers)
        if (const std::string* list = answer["entity"].get_ptr<const std::string*>(); list && list->starts_with('@'))
            answer["entity"] = Json(file["shared"][list->substr(1)]);
    for (const PackageType type : {PackageType::Common, PackageType::QwyMulti, PackageType::CPS}) {
        context.config.packageType = type;
        for (const AnyEndpoint& endpoint : allEndpoints())
            if (endpoint.row.service != Service::Reports && endpoint.row.service != Service::GameLog)
                run([&] { return checkRow(endpoint, answers); });
    }
    run([] { return ReportService::sendReport(5, 5, "home"); });
    run([] { return ReportService::reportError(2, 3, "text", ""); });
    EXPECT_EQ(backend->Faults(), std::vector<std::string>());
    EXPECT_GT(allEndpoints().size(), 160u);
}

} // namespace portal

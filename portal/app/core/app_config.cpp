/*
 * Fills the start-up settings from texts that the host delivers: config.xml, two JSON files and
 * the package's particulars. The structs begin with defaults, and the loaders replace only what
 * they can read, so a broken text costs a log line and no exception. config.xml is read from top
 * to bottom, and an early return leaves the later fields as they were.
 */
#include "portal/app/core/app_config.h"

#include "common/json.h"
#include "portal/app/core/deployment.h"
#include "portal/app/core/host_app.h"
#include "portal/app/core/xml.h"

#include <QDebug>

#include <pugixml.hpp>

#include <cmath>

namespace portal {

namespace {

// Blanks around the number are fine: " 12 " gives 12, while "12a", an empty text or a number too
// big for an int gives `otherwise`.
int numberOr(const QString& text, int otherwise)
{
    bool ok = false;
    const int number = text.trimmed().toInt(&ok);
    return ok ? number : otherwise;
}

} // namespace

bool loadConfigXml(const QString& xml, AppConfig& app, HostConfig& host, QString& fault)
{
    const auto failed = [&](const QString& why) {
        fault = "parse config xml failed! " + why;
        qInfo("%s", qUtf8Printable(fault));
        return false;
    };
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_string(xml.toUtf8().constData(), pugi::parse_default);
    if (!parsed)
        return failed(QString("%1 at byte %2").arg(parsed.description()).arg(parsed.offset));
    const pugi::xml_node root = document.document_element();

    // A missing or unreadable number becomes 1. The struct's own 0 therefore stays only when the
    // XML itself can't be parsed.
    app.masterPackageId = numberOr(xmlChildText(root, "MasterPackageId"), 1);
    if (const QString type = xmlChildText(root, "PackageType"); !type.isEmpty()) {
        const int index = numberOr(type, 0);
        // The cast below is valid only for values that the enum has, and CPS is the last. So 7 is
        // refused, but an unreadable "x" counts as 0, Common.
        if (index < 0 || index > int(PackageType::CPS))
            return failed("PackageType " + type + " is not 0 to 3");
        app.packageType = PackageType(index);
    }
    qInfo("PackageType : %d", int(app.packageType));
    // From here on both paths hold a value, empty when the element is missing. Only a fault
    // further up leaves them without one.
    app.apiBasePath = xmlChildText(root, "ApiBasePath").trimmed();
    app.cloudApiPath = xmlChildText(root, "CloudApiPath").trimmed();
    app.subTid = xmlChildText(root, "SubTid");
    if (app.subTid.isEmpty())
        app.subTid = "0";
    qInfo("subTid: %s", qUtf8Printable(app.subTid));

    // Only the attribute of the root element counts, not a child of the same name. A missing
    // attribute reads as empty and so means false.
    host.useDomain = QLatin1String(root.attribute("useDomain").value()) == QLatin1String("1");
    const QString urls = xmlChildText(root, "ClientVersion");
    // This end sets no `fault`, since the XML was readable. The sub-agent and sub-package keep
    // their defaults, even if the XML has them.
    if (urls.isEmpty())
        return false;
    host.clientVersionUrls = urls.split(';');
    host.subAgentId = xmlChildText(root, "SubAgentID");
    host.subPackageId = xmlChildText(root, "SubPackageId");
    if (host.subPackageId.isEmpty())
        host.subPackageId = "-1";
    return true;
}

void HostConfig::loadSoVersion(const QString& text)
{
    const Json json = Json::parse(text.toStdString(), nullptr, false);
    // Both are checked before either is stored, so code and name change together or not at all.
    // contains() has to come first: reading a missing key of a const object is undefined.
    if (!json.is_object() || !json.contains("soVerCode") || !json["soVerCode"].is_string() ||
        !json.contains("soVerName") || !json["soVerName"].is_string()) {
        qInfo("soversion.json: soVerCode and soVerName must both be texts; keeping the defaults");
        return;
    }
    soVerCode = numberOr(QString::fromStdString(json["soVerCode"]), 0);
    soVerName = QString::fromStdString(json["soVerName"]);
}

void GlobalDef::setPackage(const PackageInfo& package)
{
    // The last folder is swapped: "/data/app/documents" gives "/data/app/files".
    writablePath = package.documentsPath.left(package.documentsPath.lastIndexOf('/')) + "/files";
    packageName = package.packageName;
    version = package.version;
    bool ok = false;
    const double number = package.buildNumber.toDouble(&ok);
    // The limit keeps the rounded number within an int, and it also turns "nan" into 0, because no
    // comparison with it holds.
    buildNumber = ok && std::abs(number) < 2e9 ? int(std::lround(number)) : 0;
}

AppInfoConfig::AppInfoConfig(const Deployment& defaults)
    : companyName(defaults.text("companyName")), copyright(defaults.text("copyright")),
      approvalNumber(defaults.text("approvalNumber")), publicationNumber(defaults.text("publicationNumber"))
{
}

void AppInfoConfig::load(const QString& text)
{
    if (text.isEmpty())
        return;
    // With false as the last argument bad text throws nothing. It gives a discarded value, which
    // is no object.
    const Json json = Json::parse(text.toStdString(), nullptr, false);
    if (!json.is_object()) {
        qInfo("rj.json is no JSON object; keeping the defaults");
        return;
    }
    // A missing, null or empty value keeps what is there. Other kinds are stored as their JSON
    // text, so the number 5 becomes "5".
    const auto pick = [&](const char* key, QString& to) {
        const auto found = json.find(key);
        if (found == json.end() || found->is_null())
            return;
        const std::string value = found->is_string() ? found->get<std::string>() : found->dump();
        if (!value.empty())
            to = QString::fromStdString(value);
    };
    pick("privacy", privacy);
    pick("service", service);
    pick("sdk", sdk);
    pick("cloudDeviceAgreement", cloudDeviceAgreement);
    pick("companyName", companyName);
    pick("companyLogoUrl", companyLogoUrl);
    pick("appIcpInfo", appIcpInfo);
    pick("copyright", copyright);
    pick("approvalNumber", approvalNumber);
    pick("publicationNumber", publicationNumber);
    // Only a real boolean counts; the text "false" changes nothing.
    if (json.contains("showVeltorText") && json["showVeltorText"].is_boolean())
        showVeltorText = json["showVeltorText"];
}

QString AppInfoConfig::icpText() const
{
    return appIcpInfo.isEmpty() ? QString() : "APP备案号：" + appIcpInfo;
}

QString LauncherContext::wechatAppId(const AppConfig& app, const Deployment& settings) const
{
    // Without the key in the map this is an empty text.
    return app.isQwyMulti() ? settings.text("wechatAppId") : serverListConfig.value("wxappid");
}

} // namespace portal

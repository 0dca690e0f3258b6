#include "portal/api/client_version.h"

#include "portal/api/downloads.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/xml.h"

#include "common/file.h"

#include <pugixml.hpp>

namespace portal {
namespace {

void noteFailure(const QStringList& addresses, const char* why)
{
    DownloadError& error = lastDownloadError();
    error.kind = DownloadErrorKind::CLIENT_VERSION_DOWN;
    error.message = "资源更新失败， 错误码:1,";
    error.detail += "url = [" + addresses.join(", ") + "], error = " + QString::fromUtf8(why);
    qInfo("the client version file can't be used: %s", why);
}

} // namespace

ClientVersionInfo& clientVersion()
{
    static ClientVersionInfo info;
    return info;
}

Task<bool> ClientVersionInfo::load(QStringList addresses)
{
    for (const QString& address : addresses) {
        try {
            const QString text = co_await TextFetcher::get(address);
            if (parse(text, addresses))
                co_return true;
        } catch (const std::exception& error) {
            noteFailure(addresses, error.what());
        }
    }
    co_return false;
}

bool ClientVersionInfo::parse(const QString& xml, const QStringList& addresses)
{
    pugi::xml_document document;
    const QByteArray bytes = xml.toUtf8();
    const pugi::xml_parse_result result = document.load_buffer(bytes.data(), size_t(bytes.size()));
    pugi::xml_node root = document.document_element();
    if (!result || !root) {
        noteFailure(addresses, result ? "it has no element" : result.description());
        return false;
    }
    if (const pugi::xml_node own = root.child("autopatch"); own && app().config.isQwyMulti())
        root = own;
    // A Wi-Fi that wants a login first sends its own page in the file's place.
    static constexpr const char* names[]{"ver",
                                         "url",
                                         "OEMServerList",
                                         "SoVersion",
                                         "VeltorSoVersion",
                                         "JvqSoVersion",
                                         "AppMainWebPage",
                                         "ForceUpdateApp",
                                         "MasterPackageId"};
    if (std::ranges::none_of(names, [&](const char* name) { return root.child(name); })) {
        noteFailure(addresses, "it says nothing about this app");
        return false;
    }
    const auto text = [&](const char* name) { return xmlChildText(root, name); };
    ver = text("ver").toInt();
    url = text("url").isEmpty() ? QStringList() : text("url").split(';');
    OEMServerList = text("OEMServerList");
    SoVersion = text("SoVersion").split(';', Qt::SkipEmptyParts);
    VeltorSoVersion = text("VeltorSoVersion").split(';', Qt::SkipEmptyParts);
    JvqSoVersion = text("JvqSoVersion").split(';', Qt::SkipEmptyParts);
    AppMainWebPage = text("AppMainWebPage");
    ForceUpdateApp = text("ForceUpdateApp") != "0";
    MasterPackageId = text("MasterPackageId").toInt();
    const QString copy = app().globals.localPath("/cache/ClientVersion.xml");
    ensureDirectory(app().globals.localPath("/cache"));
    if (!xml.isEmpty() && !common::ReplaceFile(copy.toStdString(), bytes.toStdString()))
        qInfo("can't write %s", qUtf8Printable(copy));
    return true;
}

} // namespace portal

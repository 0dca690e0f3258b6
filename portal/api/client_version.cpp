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
    ClientVersionInfo read;
    bool isAny = false;
    const auto text = [&](const char* name) {
        isAny |= bool(root.child(name));
        return xmlChildText(root, name);
    };
    read.ver = text("ver").toInt();
    read.url = text("url").isEmpty() ? QStringList() : text("url").split(';');
    read.OEMServerList = text("OEMServerList");
    read.SoVersion = text("SoVersion").split(';', Qt::SkipEmptyParts);
    read.VeltorSoVersion = text("VeltorSoVersion").split(';', Qt::SkipEmptyParts);
    read.JvqSoVersion = text("JvqSoVersion").split(';', Qt::SkipEmptyParts);
    read.AppMainWebPage = text("AppMainWebPage");
    read.ForceUpdateApp = text("ForceUpdateApp") != "0";
    read.MasterPackageId = text("MasterPackageId").toInt();
    if (!isAny) { // a Wi-Fi that wants a login sends its own page in the file's place
        noteFailure(addresses, "it says nothing about this app");
        return false;
    }
    *this = read;
    const QString copy = app().globals.localPath("/cache/ClientVersion.xml");
    ensureDirectory(app().globals.localPath("/cache"));
    if (!xml.isEmpty() && !common::ReplaceFile(copy.toStdString(), bytes.toStdString()))
        qInfo("can't write %s", qUtf8Printable(copy));
    return true;
}

} // namespace portal

#include "portal/launcher/server_list.h"

#include "portal/api/downloads.h"
#include "portal/api/identity.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/xml.h"
#include "portal/codec/server_list_text.h"

#include "common/file.h"

#include <QDateTime>
#include <QSysInfo>
#include <QUuid>

#include <pugixml.hpp>

#include <random>
#include <ranges>

namespace portal {
namespace {

using pugi::xml_node;

std::optional<QString> attribute(const xml_node& element, const char* name)
{
    const pugi::xml_attribute found = element.attribute(name);
    return found ? std::optional(QString::fromUtf8(found.value())) : std::nullopt;
}

// A list with a wrong number here isn't read at all.
Num strictNumber(const QString& text, const char* what)
{
    bool isNumber = false;
    const Num number = text.trimmed().toLongLong(&isNumber);
    if (!isNumber)
        throw Failure(QString("%1 is no number: \"%2\"").arg(what, text));
    return number;
}

std::optional<Num> number(const std::optional<QString>& text)
{
    bool isNumber = false;
    const Num number = text.value_or("").trimmed().toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

Num numberOr(const xml_node& element, const char* name, Num otherwise)
{
    const QString text = attribute(element, name).value_or("");
    return text.isEmpty() ? otherwise : strictNumber(text, name);
}

QString textOf(const xml_node& element)
{
    std::string text;
    for (const xml_node& part : element.children())
        if (part.type() == pugi::node_pcdata || part.type() == pugi::node_cdata)
            text += part.value();
        else if (part.type() == pugi::node_element)
            text += textOf(part).toStdString();
    return QString::fromStdString(text);
}

auto elements(const xml_node& parent)
{
    return parent.children() | std::views::filter([](const xml_node& n) { return n.type() == pugi::node_element; });
}

void readSettings(const xml_node& parent, QMap<QString, QString>& to)
{
    for (const xml_node& setting : elements(parent))
        to[QString::fromUtf8(setting.name())] = textOf(setting).trimmed();
}

std::optional<ServerTag> readTag(const xml_node& element)
{
    ServerTag tag;
    tag.name = textOf(element).trimmed();
    const QString ids = attribute(element, "serverlabelids").value_or("");
    for (const QString& id : ids.split(',', Qt::SkipEmptyParts))
        tag.labelIds.push_back(strictNumber(id, "serverlabelids"));
    return tag.labelIds.empty() && tag.name.isEmpty() ? std::nullopt : std::optional(tag);
}

std::shared_ptr<ServerGroup> readGroup(const xml_node& element)
{
    auto group = std::make_shared<ServerGroup>();
    group->id = attribute(element, "id").value_or("");
    strictNumber(group->id, "a group's id");
    group->location = int(numberOr(element, "GroupLocation", 1));
    group->name = textOf(element.child("name"));
    if (const xml_node tag = element.child("defaulttag"))
        group->defaultTag = readTag(tag);
    for (const xml_node& tag : elements(element.child("tags")))
        if (auto read = readTag(tag))
            group->tags.push_back(std::move(*read));
    // The default tag is one of the others.
    const auto isDefault = [&](const ServerTag& tag) { return tag.name == group->defaultTag->name; };
    if (element.child("tags") && group->defaultTag && !group->defaultTag->labelIds.empty() &&
        std::ranges::none_of(group->tags, isDefault))
        group->tags.push_back(*group->defaultTag);
    return group;
}

ServerPtr readServer(const xml_node& element, Num defaultGame)
{
    auto server = std::make_shared<Server>();
    server->serverName = textOf(element).trimmed();
    server->id = strictNumber(attribute(element, "id").value_or(""), "a server's id");
    for (const char* needed : {"realareaid", "ip"})
        if (!element.attribute(needed))
            throw Failure(QString("server %1 has no %2").arg(server->id).arg(needed));
    server->serverId = number(attribute(element, "realareaid"));
    server->ip = number(attribute(element, "ip"));
    server->groupId = attribute(element, "groupid");
    server->res = attribute(element, "res");
    server->clientVerNo = attribute(element, "clientverno");
    server->serverlabelid = number(attribute(element, "serverlabelid").value_or("-1"));
    server->startTime = attribute(element, "starttime").value_or("");
    if (server->startTime.isEmpty())
        server->startTime = app().clock.now().toString("yyyy-MM-dd HH:mm:ss.zzz000");
    server->userResourceId = attribute(element, "userresourceid").value_or("0");
    server->jumpIp = numberOr(element, "jumpip", 0);
    server->jumpName = attribute(element, "jumpname").value_or("");
    server->jumpAreaId = numberOr(element, "jumpareaid", 0);
    server->clientName = attribute(element, "clientname");
    server->gameInfoId = numberOr(element, "gameinfoid", defaultGame);
    return server;
}

// A server stands in the list, in its group, and in each tag of the group that has its label.
void readServers(const xml_node& parent, OemServerList& list, bool areTests)
{
    QMap<QString, std::shared_ptr<ServerGroup>> groups;
    for (const auto& group : list.groups)
        groups[group->id] = group;
    const QString game = list.config.value("gameinfoid");
    for (const xml_node& element : parent.children("server")) {
        if (textOf(element).trimmed() == "分割线")
            continue;
        const ServerPtr server = readServer(element, game.isEmpty() ? 13 : strictNumber(game, "gameinfoid"));
        (areTests ? list.testServers : list.servers).push_back(server);
        const auto group = groups.value(server->groupId.value_or(""));
        if (!group)
            continue;
        (areTests ? group->testServers : group->servers).push_back(server);
        for (ServerTag& tag : group->tags)
            if (server->serverlabelid && std::ranges::count(tag.labelIds, *server->serverlabelid))
                tag.servers.push_back(server);
    }
}

// Three ranks; those in the middle take turns.
void sortGroups(std::vector<std::shared_ptr<ServerGroup>>& groups)
{
    const auto rank = [](const auto& group) { return group->location == 9 ? 0 : group->location != 0 ? 1 : 2; };
    std::ranges::stable_sort(groups, {}, rank);
    const auto middle = std::ranges::equal_range(groups, 1, {}, rank);
    static std::minstd_rand random(std::random_device{}());
    if (middle.size() < groups.size())
        std::ranges::shuffle(middle, random);
}

// Who asks, as the publisher wants to know it.
QString flagText()
{
    Prefs& prefs = app().prefs;
    if (prefs.getString("rj_uuid").isEmpty())
        prefs.setString("rj_uuid", QUuid::createUuid().toString().toUpper());
    const GlobalDef& globals = app().globals;
    const Num turn = unixtime() / 1000 % 10 + 10;
    return globals.macAddress + "::::" + globals.deviceId + "::" + prefs.getString("rj_uuid") +
           "::" + QString::number(turn) + "::Android" + QSysInfo::productVersion() +
           "-v00-0-0::" + app().settings.text("flagAddress") + "-(),(),()::" + (globals.isEmulator ? "1" : "0") +
           "::" + globals.location;
}

Task<std::shared_ptr<OemServerList>> download(QString address)
{
    const QStringList parts = address.split('/');
    if (parts.size() < 2)
        throw Failure("no address of a server list: " + address);
    const QString asked = app().host.useDomain ? address + "?domain=1" : address;
    const HttpHeaders headers{{"RJFlag", sealFlag(flagText())}, {"User-Agent", "Mozilla/4.0.0"}};
    const QString text = co_await TextFetcher::get(asked, headers);
    const std::shared_ptr<OemServerList> list = OemServerList::parse(openServerList(text.toUtf8()));
    list->folderName = parts[parts.size() - 2];
    const QString copy = app().globals.localPath("/" + list->folderName + "/OemServerList.xml");
    if (common::StaysInFolder(list->folderName.toStdString()) &&
        !common::ReplaceFile(copy.toStdString(), text.toStdString()))
        qInfo("the server list isn't kept in %s", qUtf8Printable(copy));
    co_return list;
}

std::map<Num, std::shared_ptr<OemServerList>>& keptLists()
{
    static std::map<Num, std::shared_ptr<OemServerList>> lists;
    return lists;
}

} // namespace

QString Server::toString() const
{
    const auto shown = [](const std::optional<Num>& value) { return value ? QString::number(*value) : "null"; };
    return "Server{serverlabelid:" + shown(serverlabelid) + ",serverId: " + shown(serverId) +
           ", serverName: " + serverName + "}";
}

std::shared_ptr<OemServerList> OemServerList::parse(const QString& xml)
{
    const QByteArray bytes = xml.toUtf8();
    pugi::xml_document document;
    const pugi::xml_parse_result read = document.load_buffer(bytes.data(), size_t(bytes.size()), pugi::parse_default,
                                                             pugi::encoding_utf8);
    if (!read || !document.document_element())
        throw Failure(QString("the server list is no XML: %1").arg(read.description()));
    const xml_node root = document.document_element();
    auto list = std::make_shared<OemServerList>();
    readSettings(root.child("config"), list->config);
    for (auto& [name, settings] : {std::pair("veltor", &list->veltorConfig), {"jvq", &list->jvqConfig}}) {
        readSettings(root.child("config").child(name), *settings);
        list->config.remove(name);
    }
    if (const xml_node version = root.child("autopatch").child("ver"))
        strictNumber(textOf(version), "ver");
    for (const xml_node& group : elements(root.child("groups")))
        list->groups.push_back(readGroup(group));
    readServers(root.child("serverlistv2"), *list, false);
    readServers(root.child("serverlistfortest"), *list, true);
    for (const xml_node& addresses : elements(root.child("ips"))) {
        const QString id = attribute(addresses, "id").value_or("");
        const QString text = textOf(addresses).trimmed();
        if (!id.isEmpty() && !text.isEmpty())
            list->ips[id] = text.split(';');
    }
    sortGroups(list->groups);
    return list;
}

Task<std::shared_ptr<OemServerList>> OemServerList::fetch(QStringList addresses, std::optional<Num> group, bool force)
{
    if (group && !force)
        if (const auto kept = keptLists().find(*group); kept != keptLists().end())
            co_return kept->second;
    for (const QString& address : addresses) {
        if (address.trimmed().isEmpty())
            continue;
        try {
            const std::shared_ptr<OemServerList> list = co_await download(address);
            if (group)
                keptLists()[*group] = list;
            co_return list;
        } catch (const std::exception& error) {
            qInfo("the server list %s can't be used: %s", qUtf8Printable(address), error.what());
            const QString why = "url = " + address + "， " + error.what();
            lastDownloadError() = {HttpErrorKind::Unknown, why, why};
        }
    }
    showToast("加载失败，请检查网络是否正常~");
    co_return nullptr;
}

ServerPtr OemServerList::findServer(Num wanted, bool both) const
{
    const auto search = [&](const std::vector<ServerPtr>& all) {
        const auto found = std::ranges::find_if(all, [&](const ServerPtr& server) { return server->serverId == wanted; });
        return found == all.end() ? nullptr : *found;
    };
    if (!both)
        return search(useTestServers ? testServers : servers);
    const ServerPtr found = search(servers);
    return found ? found : search(testServers);
}

} // namespace portal

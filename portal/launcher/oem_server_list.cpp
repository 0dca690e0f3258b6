#include "portal/launcher/oem_server_list.h"

#include "portal/api/downloads.h"
#include "portal/api/reports.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/codec/server_list_text.h"

#include "common/file.h"

#include <pugixml.hpp>

#include <QUuid>

#include <random>

namespace portal {
namespace {

constexpr Num firstLocation = 9, lastLocation = 0; // of groups; the others stand between them in any order

// All text below the element, at any depth.
QString textOf(const pugi::xml_node& element)
{
    std::string text;
    struct Walker : pugi::xml_tree_walker {
        std::string& text;
        explicit Walker(std::string& text) : text(text) {}
        bool for_each(pugi::xml_node& node) override
        {
            if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata)
                text += node.value();
            return true;
        }
    } walker(text);
    pugi::xml_node top = element;
    top.traverse(walker);
    return QString::fromStdString(text);
}

bool isElement(const pugi::xml_node& node)
{
    return node.type() == pugi::node_element;
}

std::optional<Num> number(const QString& text)
{
    bool isNumber = false;
    const Num value = text.trimmed().toLongLong(&isNumber);
    return isNumber ? std::optional(value) : std::nullopt;
}

Num strict(const QString& text, const char* what)
{
    if (const auto value = number(text))
        return *value;
    throw Failure(QString("%1 \"%2\" is no number").arg(what, text));
}

QString attribute(const pugi::xml_node& node, const char* name, const char* otherwise = "")
{
    return QString::fromUtf8(node.attribute(name).as_string(otherwise));
}

// None for a tag with neither labels nor a name.
std::shared_ptr<ServerTag> readTag(const pugi::xml_node& node)
{
    auto tag = std::make_shared<ServerTag>();
    tag->name = textOf(node).trimmed();
    if (const QString labels = attribute(node, "serverlabelids"); !labels.isEmpty()) {
        tag->labelIds.emplace();
        for (const QString& label : labels.split(','))
            tag->labelIds->push_back(strict(label, "server label"));
    }
    return tag->labelIds || !tag->name.isEmpty() ? tag : nullptr;
}

bool has(const std::vector<ServerPtr>& servers, const ServerPtr& server)
{
    return std::ranges::find(servers, server) != servers.end();
}

// Also into the tags that have its label.
void addToGroup(ServerGroup& group, const ServerPtr& server, bool test)
{
    (test ? group.testServers : group.servers).push_back(server);
    if (!group.tags)
        return;
    if (group.defaultTag && group.defaultTag->labelIds && !group.defaultTag->labelIds->empty() &&
        std::ranges::find(*group.tags, group.defaultTag) == group.tags->end())
        group.tags->push_back(group.defaultTag);
    for (const auto& tag : *group.tags)
        if (tag->labelIds && server->serverlabelid &&
            std::ranges::find(*tag->labelIds, *server->serverlabelid) != tag->labelIds->end() &&
            (tag->servers.empty() || (tag->servers.back() != server && !has(tag->servers, server))))
            tag->servers.push_back(server);
}

void keepCopy(const QString& text)
{
    const QString first = app().host.clientVersionUrls.value(0).section('?', 0, 0);
    const QString folder = app().globals.localPath('/' + first.section('/', -2, -2));
    ensureDirectory(folder);
    const QString path = folder + "/OemServerList.xml";
    if (!text.isEmpty() && !common::ReplaceFile(path.toStdString(), text.toStdString()))
        qInfo("can't write %s", qUtf8Printable(path));
}

// Leaves in lastDownloadError() why it failed.
Task<ServerListPtr> download(QString address)
{
    const QString asked = app().host.useDomain ? address + "?domain=1" : address;
    const QStringList parts = address.split('/');
    QByteArray bytes;
    try {
        if (parts.size() < 2)
            throw Failure("the address has no folder");
        const HttpHeaders headers{{"RJFlag", sealFlag(deviceFlagText())}, {"User-Agent", "Mozilla/4.0.0"}};
        bytes = co_await TextFetcher::bytes(asked, headers);
    } catch (const std::exception& error) {
        lastDownloadError().kind = DownloadErrorKind::OEMSERVERLIST_DOWN;
        lastDownloadError().message = "加载区服列表失败, 错误码 : ";
        lastDownloadError().detail = "url = " + address + "， " + QString::fromUtf8(error.what());
        throw;
    }
    ServerListPtr list;
    try {
        const QString text = openServerList(bytes);
        list = OemServerList::parse(text);
        keepCopy(text);
    } catch (const std::exception& error) {
        const QString why = "parse oemServerlist error = " + QString::fromUtf8(error.what());
        lastDownloadError().message = lastDownloadError().detail = why;
        throw;
    }
    list->folderName = parts[parts.size() - 2];
    co_return list;
}

// Without any address the app can't go on.
Task<> refuse()
{
    co_await tell("加载OEMServerList失败, 错误信息已复制至剪切板");
    const DownloadError error = lastDownloadError();
    copyToClipboard(error.detail);
    const int kind = int(error.kind);
    const QString page = "flavor";
    co_await ReportService::reportError(0, kind, error.detail, page);
    co_await app().bridge.call("exit");
}

QString deviceUuid()
{
    constexpr auto key = "rj_uuid";
    if (app().prefs.getString(key).isEmpty())
        app().prefs.setString(key, QUuid::createUuid().toString().toUpper());
    return app().prefs.getString(key);
}

} // namespace

QString Server::toString() const
{
    QStringList more;
    for (auto extra = extras.begin(); extra != extras.end(); ++extra)
        more += extra.key() + ": " + extra.value().toString();
    const auto text = [](const std::optional<Num>& value) { return value ? QString::number(*value) : QString("null"); };
    return "Server{serverlabelid:" + text(serverlabelid) + ",serverId: " + text(serverId) +
           ", serverName: " + serverName + ", extras: {" + more.join(", ") + "}}";
}

std::shared_ptr<OemServerList> OemServerList::parse(const QString& xml)
{
    pugi::xml_document document;
    const QByteArray bytes = xml.toUtf8();
    const auto read =
        document.load_buffer(bytes.data(), size_t(bytes.size()), pugi::parse_default, pugi::encoding_utf8);
    const pugi::xml_node root = document.document_element();
    if (!read || !root)
        throw Failure(read ? "it has no element" : read.description());
    const auto list = std::make_shared<OemServerList>();
    list->readConfig(root);
    if (const pugi::xml_node version = root.child("autopatch").child("ver"))
        strict(textOf(version), "autopatch version");
    list->readGroups(root);
    list->readServers(root, false);
    list->readServers(root, true);
    list->readIps(root);
    list->sortGroups();
    return list;
}

void OemServerList::readConfig(const pugi::xml_node& root)
{
    const auto read = [](const pugi::xml_node& from, QMap<QString, QString>& to) {
        for (const pugi::xml_node& setting : from.children())
            if (isElement(setting))
                to[setting.name()] = textOf(setting).trimmed();
    };
    const pugi::xml_node settings = root.child("config");
    read(settings, config);
    for (auto& [name, nested] : {std::pair("veltor", &veltorConfig), std::pair("jvq", &jvqConfig)})
        if (config.remove(name))
            read(settings.child(name), *nested);
}

void OemServerList::readGroups(const pugi::xml_node& root)
{
    for (const pugi::xml_node& node : root.child("groups").children()) {
        if (!isElement(node))
            continue;
        const auto group = std::make_shared<ServerGroup>();
        group->id = attribute(node, "id");
        strict(group->id, "group id");
        group->location = strict(attribute(node, "GroupLocation", "1"), "group location");
        strict(attribute(node, "usetag", "0"), "usetag");
        group->name = textOf(node.child("name"));
        if (const pugi::xml_node tag = node.child("defaulttag"))
            group->defaultTag = readTag(tag);
        if (const pugi::xml_node tags = node.child("tags")) {
            group->tags.emplace();
            for (const pugi::xml_node& tag : tags.children())
                if (const auto read = isElement(tag) ? readTag(tag) : nullptr)
                    group->tags->push_back(read);
        }
        groups.push_back(group);
        groupsById[group->id] = group;
    }
}

void OemServerList::readServers(const pugi::xml_node& root, bool test)
{
    const QString now = app().clock.now().toString("yyyy-MM-dd HH:mm:ss.zzz000");
    const auto optional = [](const pugi::xml_node& node, const char* name) {
        return node.attribute(name) ? Text(attribute(node, name)) : Text();
    };
    // A number that may be missing or empty, but must be one otherwise.
    const auto numberOr = [](const pugi::xml_node& node, const char* name, Num otherwise) {
        const QString text = attribute(node, name);
        return text.isEmpty() ? otherwise : strict(text, name);
    };
    for (const pugi::xml_node& node : root.child(test ? "serverlistfortest" : "serverlistv2").children("server")) {
        const QString name = textOf(node).trimmed();
        if (name == "分割线")
            continue;
        const auto server = std::make_shared<Server>();
        server->serverName = name;
        server->id = strict(attribute(node, "id"), "server id");
        for (const char* needed : {"realareaid", "ip"})
            if (!node.attribute(needed))
                throw Failure(QString("server %1 has no %2").arg(server->id).arg(needed));
        server->serverId = number(attribute(node, "realareaid"));
        server->ip = number(attribute(node, "ip"));
        server->groupId = optional(node, "groupid");
        server->res = optional(node, "res");
        server->clientVerNo = optional(node, "clientverno");
        server->clientName = optional(node, "clientname");
        server->serverlabelid = number(attribute(node, "serverlabelid", "-1"));
        server->startTime = attribute(node, "starttime");
        if (server->startTime.isEmpty())
            server->startTime = now;
        server->userResourceId = attribute(node, "userresourceid", "0");
        server->jumpIp = numberOr(node, "jumpip", 0);
        server->jumpName = attribute(node, "jumpname");
        server->jumpAreaId = numberOr(node, "jumpareaid", 0);
        server->gameInfoId = strict(config.value("gameinfoid", "13"), "gameinfoid");
        server->gameInfoId = numberOr(node, "gameinfoid", server->gameInfoId);
        (test ? testServers : servers).push_back(server);
        if (const auto group = groupsById.find(attribute(node, "groupid")); group != groupsById.end())
            addToGroup(*group->second, server, test);
    }
}

void OemServerList::readIps(const pugi::xml_node& root)
{
    for (const pugi::xml_node& node : root.child("ips").children()) {
        const QString id = attribute(node, "id");
        const QString addresses = textOf(node).trimmed();
        if (isElement(node) && !id.isEmpty() && !addresses.isEmpty())
            ips[id] = addresses.split(';');
    }
}

void OemServerList::sortGroups()
{
    const auto bandOf = [](const auto& group) {
        return group->location == firstLocation ? 0 : group->location == lastLocation ? 2 : 1;
    };
    std::ranges::stable_sort(groups, {}, bandOf);
    const auto others = std::ranges::equal_range(groups, 1, {}, bandOf);
    if (others.size() < groups.size())
        std::ranges::shuffle(others, std::minstd_rand(std::random_device{}()));
}

ServerPtr OemServerList::findServer(Num wanted, bool both) const
{
    const auto search = [&](const std::vector<ServerPtr>& all) {
        const auto isIt = [&](const ServerPtr& server) { return server->serverId == wanted; };
        const auto found = std::ranges::find_if(all, isIt);
        return found == all.end() ? nullptr : *found;
    };
    if (!both)
        return search(useTestServers ? testServers : servers);
    const ServerPtr found = search(servers);
    return found ? found : search(testServers);
}

void OemServerList::keepOrderOf(const OemServerList& shown)
{
    useTestServers = shown.useTestServers;
    const auto placeOf = [&](const auto& group) {
        const auto isSame = [&](const auto& known) { return known->id == group->id; };
        return std::ranges::find_if(shown.groups, isSame) - shown.groups.begin(); // new ones come last
    };
    std::ranges::stable_sort(groups, {}, placeOf);
}

ServerLists& serverLists()
{
    static ServerLists lists;
    return lists;
}

void ServerLists::activate(const ServerListPtr& list)
{
    active = list;
    app().launcher.serverListConfig = list->config;
    m_cache[list->groupId()] = list;
}

ServerListPtr ServerLists::cached(Num groupId) const
{
    const auto found = m_cache.find(groupId);
    return found == m_cache.end() ? nullptr : found->second;
}

Task<ServerListPtr> ServerLists::fetch(QStringList addresses, ServerListOptions options)
{
    if (const ServerListPtr known = options.key && !options.force ? cached(*options.key) : nullptr)
        co_return known;
    if (addresses.isEmpty()) {
        co_await refuse();
        co_return ServerListPtr();
    }
    for (int index = 0; index < addresses.size(); ++index) {
        const QString address = addresses[index];
        try {
            const ServerListPtr list = co_await download(address);
            if (options.key)
                m_cache[*options.key] = list;
            co_return list;
        } catch (const std::exception& error) {
            qInfo("loadOEMServerList failed index----> %d  start load next----> %d (%s)", index, index + 1,
                  error.what());
        }
    }
    if (options.isAwaited())
        showToast("加载失败，请检查网络是否正常~");
    co_return ServerListPtr();
}

QString deviceFlagText()
{
    const GlobalDef& device = app().globals;
    const qint64 second = app().clock.now().toSecsSinceEpoch() % 10 + 10;
    return device.macAddress + "::::" + device.deviceId + "::" + deviceUuid() + "::" + QString::number(second) +
           "::Android" + app().settings.text("osRelease") + "-v00-0-0::" + app().settings.text("deviceAddress") +
           "-(),(),()::" + (device.isEmulator ? "1" : "0") + "::" + device.location;
}

} // namespace portal

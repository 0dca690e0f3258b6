#include "game/session/oem_server_list.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/encoding.h"
#include "common/letter_case.h"
#include "common/rc4.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/util/values/number_text.h"

#include "engine/core/device.h"
#include "engine/core/random.h"

#include <pugixml.hpp>

#include <algorithm>
#include <ctime>
#include <stdexcept>

namespace {

const std::string& Key()
{
    return common::CipherKeys::Get("web_envelope.key1");
}

std::string TextOf(std::string_view bytes)
{
    constexpr std::string_view kTag = "VXK1";
    std::string text = common::Decode(bytes, common::Encoding::Gb2312);
    if (text.size() <= kTag.size() || !text.starts_with(kTag))
        return text;
    const std::optional<std::string> sealed = common::DecodeBase64(std::string_view(text).substr(kTag.size()));
    return sealed ? common::Decode(common::Rc4(Key(), *sealed), common::Encoding::Gb2312) : text;
}

// Partners write names in any letter case.
void FoldNames(pugi::xml_node node)
{
    for (pugi::xml_attribute attribute : node.attributes())
        attribute.set_name(common::SmallLetters(attribute.name()).c_str());
    for (pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element)
            continue;
        child.set_name(common::SmallLetters(child.name()).c_str());
        FoldNames(child);
    }
}

int Number(const pugi::xml_node& node, const char* name)
{
    const pugi::xml_attribute attribute = node.attribute(name);
    int value = 0;
    if (attribute && !ParseNumber(attribute.value(), value))
        throw std::runtime_error(fmt::format("{} {}=\"{}\" is no number", node.name(), name, attribute.value()));
    return value;
}

int NumberOrNone(const pugi::xml_node& node, const char* name)
{
    int value = 0;
    ParseNumber(node.attribute(name).value(), value);
    return value;
}

Server ReadServer(const pugi::xml_node& node)
{
    Server server;
    server.serverId = Number(node, "id");
    server.serverName = node.text().get();
    server.areaId = Number(node, "realareaid");
    server.ipId = Number(node, "ip");
    server.groupId = node.attribute("groupid").value();
    server.resType = node.attribute("res").value();
    server.userResourceId = node.attribute("userresourceid").value();
    server.testClient = node.attribute("clientverno").value();
    server.testServer = node.attribute("t").value();
    server.jumpIp = NumberOrNone(node, "jumpip");
    server.jumpName = node.attribute("jumpname").value();
    server.jumpAreaId = NumberOrNone(node, "jumpareaid");
    const std::vector<std::string_view> flags = common::Split(node.attribute("flag").value(), '|');
    const auto has = [&](std::string_view word) { return std::ranges::find(flags, word) != flags.end(); };
    server.isNew = has("new");
    server.isRecommend = has("recomend"); // as partners write it
    server.serverState = has("stop")  ? ServerState::ServerStateStop
                         : has("hot") ? ServerState::ServerStateHot
                                      : ServerState::ServerStateNormal;
    return server;
}

void ReadServers(const pugi::xml_node& list, std::vector<ServerGroup>& groups,
                 const std::map<std::string, size_t>& places, std::vector<Server> ServerGroup::* servers)
{
    constexpr std::string_view kDivider = "分割线";
    for (const pugi::xml_node& node : list.children("server")) {
        if (node.text().get() == kDivider)
            continue;
        Server server = ReadServer(node);
        const auto place = places.find(server.groupId);
        if (place == places.end())
            throw std::runtime_error(fmt::format("server {} is in no group", server.serverId));
        (groups[place->second].*servers).push_back(std::move(server));
    }
}

void Sort(std::vector<ServerGroup>& groups)
{
    const auto band = [](const ServerGroup& group) { return group.sortId == 9 ? 0 : group.sortId != 0 ? 1 : 2; };
    if (std::ranges::all_of(groups, [&](const ServerGroup& group) { return band(group) == 1; }))
        return;
    std::ranges::stable_sort(groups, {}, band);
    const auto middle = std::ranges::equal_range(groups, 1, {}, band);
    std::ranges::shuffle(middle, engine::Random::Source());
}

} // namespace

bool OEMServerList::loadFromXml(std::string_view bytes)
{
    pugi::xml_document document;
    const std::string text = TextOf(bytes);
    const pugi::xml_parse_result parsed =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    FoldNames(document);
    const pugi::xml_node root = document.child("root");
    try {
        if (!parsed || !root)
            throw std::runtime_error(parsed ? "no root" : parsed.description());
        std::vector<ServerGroup> groups;
        std::map<std::string, size_t> places;
        for (const pugi::xml_node& node : root.child("groups").children("group")) {
            if (!node.attribute("id"))
                throw std::runtime_error("a group without id");
            places[node.attribute("id").value()] = groups.size();
            groups.push_back({Number(node, "id"), Number(node, "grouplocation"), node.child("name").text().get(),
                              node.attribute("iosid").value()});
        }
        ReadServers(root.child("serverlistv2"), groups, places, &ServerGroup::servers);
        ReadServers(root.child("serverlistfortest"), groups, places, &ServerGroup::testServers);
        const pugi::xml_node patch = root.child("autopatch");
        int version = ver;
        if (patch.child("ver") && !ParseNumber(patch.child("ver").text().get(), version))
            throw std::runtime_error("the version is no number");

        // From here on nothing can fail.
        ver = version;
        if (patch.child("iosurl"))
            iosUrl = Trimmed(patch.child("iosurl").text().get());
        for (const pugi::xml_node& node : root.child("config").children())
            if (node.type() == pugi::node_element)
                configMap[node.name()] = node.text().get();
        serverIps.clear();
        for (const pugi::xml_node& node : root.child("ips").children("ip"))
            if (node.attribute("id")) {
                const std::vector<std::string_view> addresses = common::Split(node.text().get(), ';');
                serverIps[node.attribute("id").value()].assign(addresses.begin(), addresses.end());
            }
        Sort(groups);
        serverGroupArray = std::move(groups);
        return true;
    } catch (const std::exception& error) {
        CDebug::LogError("读取OEMServerList.xml错误，原因为：{}", error.what());
        return false;
    }
}

const Server* OEMServerList::findServerById(int serverId) const
{
    for (const ServerGroup& group : serverGroupArray)
        for (const Server& server : serversOf(group))
            if (server.serverId == serverId)
                return &server;
    return nullptr;
}

std::string OEMServerList::config(std::string_view key) const
{
    const auto found = configMap.find(key);
    return found == configMap.end() ? std::string() : found->second;
}

std::map<std::string, std::string> OEMServerList::RequestHeaders()
{
    const auto sealed = [](const std::string& text) { return common::EncodeBase64(common::Rc4(Key(), text)); };
    const std::string device = engine::Host::Call("getUUID");
    const std::string flag =
        fmt::format("{0}::::::{0}::{1}::{2}{3}-v00-0-0::192.168.0.1-(),(),()", device, std::time(nullptr) % 10 + 10,
                    engine::Device::Fact("system"), engine::Device::Platform());
    return {{"RJFlag", sealed(flag)},
            {"RJApp", sealed("Android " + engine::Device::Fact("model"))},
            {"User-Agent", "Mozilla/4.0.0"}};
}

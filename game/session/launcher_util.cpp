#include "game/session/launcher_util.h"

#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/oem_server_list.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/vxk.h"
#include "game/util/values/number_text.h"

#include <pugixml.hpp>

#include <array>
#include <optional>
#include <sstream>
#include <utility>

namespace {

bool Parse(pugi::xml_document& document, const std::string& text, std::string_view name)
{
    const pugi::xml_parse_result parsed = document.load_buffer(text.data(), text.size());
    if (!parsed)
        CDebug::LogError("读取{}错误，原因为：{}", name, parsed.description());
    return bool(parsed);
}

// "name|address|port|area" for each "address:port". None when one of them has no port and that matters.
std::optional<std::vector<std::string>> ServerLines(const std::vector<std::string>& addresses, const std::string& name,
                                                    int area, bool skipsBadOnes)
{
    std::vector<std::string> lines;
    for (const std::string& address : addresses) {
        const std::vector<std::string_view> parts = common::Split(address, ':');
        if (parts.size() >= 2)
            lines.push_back(fmt::format("{}|{}|{}|{}", name, Trimmed(parts[0]), Trimmed(parts[1]), area));
        else if (!skipsBadOnes)
            return std::nullopt;
    }
    return lines;
}

pugi::xml_node DataNode(pugi::xml_node group, const char* name)
{
    const pugi::xml_node found = group.find_child_by_attribute("data", "name", name);
    return found ? found : group.append_child("data");
}

void Set(pugi::xml_node node, const char* name, const std::string& value)
{
    pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute)
        attribute = node.append_attribute(name);
    attribute.set_value(value.c_str());
}

void SetServerListNode(pugi::xml_node group, const char* name, const std::vector<std::string>& lines)
{
    pugi::xml_node node = DataNode(group, name);
    if (!node.attribute("name"))
        for (const auto& [attribute, value] : std::initializer_list<std::pair<const char*, const char*>>{
                 {"type", "vector"}, {"eref", "string"}, {"name", name}, {"value", ""}, {"desc", ""}})
            Set(node, attribute, value);
    node.remove_children();
    for (const std::string& line : lines)
        Set(node.append_child("vec"), "value", line);
}

void checkAndAddItemWithNode(pugi::xml_node group, const char* name, const std::string& value)
{
    const pugi::xml_node node = DataNode(group, name);
    Set(node, "type", "string");
    Set(node, "name", name);
    Set(node, "value", value);
    Set(node, "desc", "");
}

void WriteSites(pugi::xml_node group, const Server& server)
{
    const OEMServerList& list = OEMServerList::Instance();
    const bool hasOwnResources = !server.userResourceId.empty() && server.userResourceId != "0";
    checkAndAddItemWithNode(group, "m_WXAPPID", LauncherSharedData::Instance().wxAppId);
    checkAndAddItemWithNode(group, "m_UserResourceID",
                            hasOwnResources ? server.userResourceId : list.config("userresourceid"));
    checkAndAddItemWithNode(group, "m_AreaID", std::to_string(server.areaId));
    constexpr std::array<std::pair<const char*, const char*>, 17> kSites = {{
        {"m_PromoterID", "tid"},
        {"m_PromoterName", "subname"},
        {"m_CloudGateList", "usewndregister"},
        {"m_oemID", "oemid"},
        {"m_DownloadResUrl", "downmmpkurl"},
        {"m_PayMoneyUrl", "paymoney"},
        {"m_WndRegisterUrl", "wndregister"},
        {"m_WeChatLoginUrl", "wechaturl"},
        {"m_GroupID", "groupid"},
        {"m_AgentID", "agentid"},
        {"m_MiniClientUrl", "miniclient"},
        {"m_MiniClientUrl2", "miniclient2"},
        {"m_RegisterUrl", "register"},
        {"m_ContactUsUrl", "contactus"},
        {"m_ChgePswdUrl", "changepasswd"},
        {"m_FindPswdUrl", "findpasswd"},
        {"m_RecordUpDownloadUrl", "recordupdownloadurl"},
    }};
    for (const auto& [site, key] : kSites)
        checkAndAddItemWithNode(group, site, list.config(key));
}

pugi::xml_node GroupNamed(const pugi::xml_document& document, const char* name)
{
    return document.select_node(fmt::format("/root/class/group[@name='{}']", name).c_str()).node();
}

} // namespace

void AgentConfig::loadFromXml()
{
    const std::string path = PathUtility::GetResource3DPath("config.xml");
    clientVerUrls.clear();
    pugi::xml_document document;
    const std::optional<std::string> bytes = common::ReadFile(path);
    const std::optional<std::string> text = bytes ? WebEnvelope::DecryptData(*bytes) : std::nullopt;
    if (!text)
        CDebug::LogError("{} can't be read", path);
    else if (Parse(document, *text, path))
        for (const pugi::xml_node& node : document.child("root").children("ClientVersion"))
            if (!node.text().empty())
                clientVerUrls.emplace_back(node.text().get());
    if (clientVerUrls.empty())
        clientVerUrls.push_back(fallbackUrl);
}

bool AppInfo::loadFromXml(std::string_view bytes)
{
    pugi::xml_document document;
    if (!Parse(document, std::string(bytes), "ClientVersion.xml"))
        return false;
    const pugi::xml_node root = document.document_element();
    if (!root.child("OEMServerList"))
        return false;
    ParseNumber(root.child("ver").text().get(), verNum);
    appUrl = Trimmed(root.child("url").text().get());
    const std::vector<std::string_view> urls = common::Split(root.child("OEMServerList").text().get(), ';');
    oemServerListUrls.assign(urls.begin(), urls.end());
    if (oemServerListUrls.size() == 1)
        oemServerListUrls.push_back(oemServerListUrls[0]);
    debugMode = std::string_view(root.child("DebugMode").text().get()) == "true";
    soVersionUrl = Trimmed(root.child("SoVersion").text().get());
    return true;
}

bool LauncherUtil::SaveServerList()
{
    const OEMServerList& list = OEMServerList::Instance();
    const Server* server = list.findServerById(LauncherSharedData::Instance().serverId);
    const auto addresses = server ? list.serverIps.find(std::to_string(server->ipId)) : list.serverIps.end();
    if (addresses == list.serverIps.end()) {
        CDebug::LogError("no ips");
        return false;
    }
    const auto lines = ServerLines(addresses->second, server->serverName, server->areaId, false);
    if (!lines || lines->empty()) {
        CDebug::LogError("ip format error");
        return false;
    }
    std::vector<std::string> jumps;
    if (const auto to = list.serverIps.find(std::to_string(server->jumpIp)); to != list.serverIps.end())
        jumps = *ServerLines(to->second, server->jumpName, server->jumpAreaId, true);

    const std::string path = PathUtility::GetResource3DPath("Setting/ServerList.xml");
    pugi::xml_document document;
    const std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes || !Parse(document, OpenConfigurationText(*bytes), "ServerList.xml"))
        return false;
    const pugi::xml_node servers = GroupNamed(document, "ServerList"), sites = GroupNamed(document, "website");
    if (!servers || !sites) {
        CDebug::LogError("{} lacks the groups of servers and addresses", path);
        return false;
    }
    SetServerListNode(servers, "m_ServerInfo", *lines);
    SetServerListNode(servers, "m_JumpServerInfo", jumps);
    WriteSites(sites, *server);
    std::ostringstream out;
    document.save(out, "  ");
    return common::ReplaceFile(path, out.str());
}

#include "game/session/server_list.h"

#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <stdexcept>

namespace {

// The first four fields of "name|address|port|area", none of them empty. None when the text has another shape.
std::optional<LoginServerInfo> ReadAddress(std::string_view text, bool mayHaveMore)
{
    std::vector<std::string> fields;
    Utility::SplitStringBy(text, fields, '|');
    if (fields.size() < 4 || (fields.size() > 4 && !mayHaveMore))
        return std::nullopt;
    for (size_t i = 0; i < 4; ++i) {
        fields[i] = Trimmed(fields[i]);
        if (fields[i].empty())
            return std::nullopt;
    }
    return LoginServerInfo{fields[0], fields[1], fields[2], fields[3]};
}

} // namespace

POOL_INSTANCE(ServerCfgMgr)

void ServerCfgMgr::Load()
{
    std::string path;
    PathUtility::GetRealPath("ServerList.xml", path, CfgPathType(), false);
    if (!TryReadXml(path, FromXmlType::FromXmlVXK1, true))
        Add(ServerCfg{});
}

void ServerCfgMgr::OnLoadDone()
{
    ServerList::Instance().OnLoadDone();
}

namespace {
const bool s_area = PathUtility::areaID.Fill([] { return ServerList::Instance().GetSiteValue("m_AreaID"); });
} // namespace

void ServerList::OnLoadDone()
{
    m_ServerInfoList.clear();
    m_ServerNameList.clear();
    m_JumpServerInfoList.clear();
    m_Sites.clear();
    for (const ServerCfg* group : ServerCfgMgr::Instance().Data()) {
        if (group->name == "ServerList")
            AddServers(*group);
        else if (group->name == "website")
            AddSites(*group);
    }
}

void ServerList::AddServers(const ServerCfg& group)
{
    for (const ServerCfgData& data : group.data) {
        const bool isJump = data.name == "m_JumpServerInfo";
        if (!isJump && data.name != "m_ServerInfo")
            continue;
        for (const ServerCfgVec& entry : data.vec) {
            std::optional<LoginServerInfo> server = ReadAddress(entry.value, isJump);
            if (!server)
                continue;
            if (isJump) {
                int area = 0;
                if (!ParseNumber(server->_RealAreaID, area))
                    throw std::runtime_error("no area id in the jump server " + entry.value);
                m_JumpServerInfoList[area].push_back(std::move(*server));
                continue;
            }
            if (std::find(m_ServerNameList.begin(), m_ServerNameList.end(), server->_SvrName) == m_ServerNameList.end())
                m_ServerNameList.push_back(server->_SvrName);
            m_ServerInfoList.push_back(std::move(*server));
        }
    }
}

void ServerList::AddSites(const ServerCfg& group)
{
    for (const ServerCfgData& site : group.data)
        if (!m_Sites.emplace(site.name, site.value).second)
            throw std::runtime_error("the site " + site.name + " is there twice");
}

std::string ServerList::GetSiteValue(std::string_view name, std::string_view defalutVal) const
{
    auto found = m_Sites.find(name);
    return found == m_Sites.end() ? std::string(defalutVal) : found->second;
}

const std::vector<LoginServerInfo>& ServerList::GetServerInfoList() const
{
    constexpr int kJumping = 2;
    if (GameStatus::Instance().m_JumpServerStatus != kJumping)
        return m_ServerInfoList;
    static const std::vector<LoginServerInfo> none;
    auto found = m_JumpServerInfoList.find(m_JumpAreaId);
    return found == m_JumpServerInfoList.end() ? none : found->second;
}

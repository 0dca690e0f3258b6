// The servers that the player may log in to, and the site values: named settings of the chosen zone (ids, addresses,
// switches) that most of the client reads. Both come from "ServerList.xml", which launcher and portal write.
#pragma once

#include "game/base/singleton.h"
#include "game/util/tables/data_pools.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct ServerCfgVec {
    std::string value;
    RECORD_FIELDS(ServerCfgVec, {"value", &Self::value})
};

struct ServerCfgData {
    std::string name;
    std::string value;
    std::vector<ServerCfgVec> vec;
    RECORD_FIELDS(ServerCfgData, {"name", &Self::name}, {"value", &Self::value}, {"vec", &Self::vec})
};

struct ServerCfg {
    std::string name;
    std::vector<ServerCfgData> data;
    RECORD_FIELDS(ServerCfg, {"name", &Self::name}, {"data", &Self::data})
};

class ServerCfgMgr : public ListDataPool<ServerCfg> {
public:
    static ServerCfgMgr& Instance();

    std::string Path() const override { return "../Resource3D/Setting/ServerList.xml"; }
    std::string DesName() const override { return "服务器列表"; }
    std::string ItemName() const override { return "root/class/group"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }

    // At once, plain or enveloped. Without a usable file every list is empty.
    void Load();
    // Throws std::runtime_error for a jump target without an area and for a site that is there twice.
    void OnLoadDone() override;
};

struct LoginServerInfo {
    std::string _SvrName;
    std::string _SvrIP;
    std::string _SvrPort;
    std::string _RealAreaID;
};

class ServerList : public Singleton<ServerList> {
public:
    std::string GetSiteValue(std::string_view name, std::string_view defalutVal = {}) const;
    static std::string Site(std::string_view name) { return Instance().GetSiteValue(name); }

    // While the player jumps to another server, that area's addresses.
    const std::vector<LoginServerInfo>& GetServerInfoList() const;
    const std::map<int, std::vector<LoginServerInfo>>& GetJumpServerInfoList() const { return m_JumpServerInfoList; }
    // Each once, in file order.
    const std::vector<std::string>& GetServerNameList() const { return m_ServerNameList; }
    void SetJumpAreaId(int areaId) { m_JumpAreaId = areaId; }

    void OnLoadDone();

private:
    friend class Singleton<ServerList>;
    ServerList() = default;
    void AddServers(const ServerCfg& group);
    void AddSites(const ServerCfg& group);

    std::vector<LoginServerInfo> m_ServerInfoList;
    std::vector<std::string> m_ServerNameList;
    std::map<int, std::vector<LoginServerInfo>> m_JumpServerInfoList;
    std::map<std::string, std::string, std::less<>> m_Sites;
    int m_JumpAreaId = 0;
};

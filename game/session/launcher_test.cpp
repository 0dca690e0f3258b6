#include "game/session/launcher_shared_data.h"
#include "game/session/launcher_util.h"
#include "game/session/oem_server_list.h"
#include "game/session/server_list.h"

#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/encoding.h"
#include "common/file.h"
#include "common/rc4.h"
#include "engine/core/device.h"
#include "game/util/files/path_utility.h"

#include <gmock/gmock.h>

#include <filesystem>

#include <unistd.h>

namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;

constexpr std::string_view kList = R"(<ROOT>
  <Config><oemid>7</oemid><userresourceid>31</userresourceid><downmmpkurl>http://a.test/</downmmpkurl></Config>
  <autopatch><ver>12</ver></autopatch>
  <groups>
    <group id="1" GroupLocation="0"><name>旧渡口</name></group>
    <group id="2" GroupLocation="9"><name>浮灯</name></group>
    <group id="3" GroupLocation="4"><name>苇镇</name></group>
  </groups>
  <serverlistV2>
    <server id="11" realareaid="5" ip="1" groupid="2" flag="new|stop|hot" jumpip="2" jumpname="远渡" jumpareaid="6"
            userresourceid="0">浮灯一区</server>
    <server id="12" realareaid="5" ip="1" groupid="2" flag="recommend" jumpip="none">浮灯二区</server>
    <server groupid="2">分割线</server>
  </serverlistV2>
  <serverlistfortest><server id="90" realareaid="9" ip="1" groupid="3" t="1">试炼</server></serverlistfortest>
  <ips><ip id="1">10.0.0.1:7000;10.0.0.2:7001</ip><ip id="2">10.0.0.9:7000;10.0.0.9</ip></ips>
</ROOT>)";

class Launcher : public testing::Test {
protected:
    Launcher()
    {
        EXPECT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
        fs::remove_all(m_root);
        engine::Folders::Set(m_root + "/package", m_root + "/data");
    }
    ~Launcher() override { fs::remove_all(m_root); }

    const std::string m_root = fs::temp_directory_path() / ("launcher_" + std::to_string(getpid()));
    OEMServerList& m_list = OEMServerList::Instance();
};

TEST_F(Launcher, ReadsThePartnersServers)
{
    const std::string plain = common::Encode(kList, common::Encoding::Gb2312);
    const std::string sealed = common::EncodeBase64(common::Rc4(common::CipherKeys::Get("web_envelope.key1"), plain));
    for (const std::string& document : {plain, "VXK1" + sealed}) {
        m_list.serverGroupArray.clear();
        ASSERT_TRUE(m_list.loadFromXml(document));
        ASSERT_EQ(m_list.serverGroupArray.size(), 3u);
        EXPECT_EQ(m_list.serverGroupArray[0].groupName, "浮灯");
        EXPECT_EQ(m_list.serverGroupArray[2].groupName, "旧渡口");
        EXPECT_EQ(m_list.ver, 12);
        const std::vector<Server>& servers = m_list.serverGroupArray[0].servers;
        ASSERT_EQ(servers.size(), 2u) << "a line between servers is none";
        EXPECT_TRUE(servers[0].isNew);
        EXPECT_EQ(servers[0].serverState, ServerState::ServerStateStop);
        EXPECT_FALSE(servers[1].isRecommend);
        EXPECT_EQ(servers[1].jumpIp, 0);
    }
    EXPECT_FALSE(m_list.findServerById(90)) << "only a test server has it";

    for (const char* broken :
         {"<root><groups><group/></groups></root>",
          R"(<root><serverlistv2><server id="1" groupid="8">a</server></serverlistv2></root>)", "no list"}) {
        EXPECT_FALSE(m_list.loadFromXml(broken));
        EXPECT_EQ(m_list.serverGroupArray.size(), 3u) << "a bad list changes nothing";
    }
}

TEST_F(Launcher, WritesTheChosenServerForTheStart)
{
    const std::string path = PathUtility::GetResource3DPath("Setting/ServerList.xml");
    const std::string before = R"(<root><class><group name="ServerList"><data name="m_ServerInfo" eref="string">
        <vec value="old|1.1.1.1|1|1"/></data></group><group name="website"/></class></root>)";
    ASSERT_TRUE(common::ReplaceFile(path, before));
    ASSERT_TRUE(m_list.loadFromXml(common::Encode(kList, common::Encoding::Gb2312)));
    LauncherSharedData::Instance().serverId = 4711;
    EXPECT_FALSE(LauncherUtil::SaveServerList());
    EXPECT_EQ(common::ReadFile(path), before);

    LauncherSharedData::Instance().serverId = 11;
    ASSERT_TRUE(LauncherUtil::SaveServerList());
    ServerCfgMgr::Instance().Load();
    const ServerList& written = ServerList::Instance();
    ASSERT_EQ(written.GetServerInfoList().size(), 2u);
    EXPECT_EQ(written.GetServerInfoList()[1]._SvrIP, "10.0.0.2");
    EXPECT_EQ(written.GetJumpServerInfoList().at(6).size(), 1u) << "an address without a port is left out";
    EXPECT_EQ(written.GetSiteValue("m_AreaID"), "5");
    EXPECT_EQ(written.GetSiteValue("m_oemID"), "7");
    EXPECT_EQ(written.GetSiteValue("m_UserResourceID"), "31");
}

TEST_F(Launcher, TriesASingleAddressTwice)
{
    AppInfo& info = AppInfo::Instance();
    EXPECT_FALSE(info.loadFromXml("<c><ver>3</ver></c>"));
    ASSERT_TRUE(info.loadFromXml("<c><ver>3</ver><OEMServerList>http://a.test</OEMServerList></c>"));
    EXPECT_THAT(info.oemServerListUrls, ElementsAre("http://a.test", "http://a.test"));
}

} // namespace

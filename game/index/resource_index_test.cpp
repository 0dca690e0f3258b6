#include "game/index/resource_index.h"

#include "common/cipher_keys.h"
#include "common/file.h"
#include "engine/core/device.h"
#include "game/index/font_config.h"
#include "game/index/framework_pools.h"
#include "game/session/game_status.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/server_list.h"
#include "game/session/user_image_manager.h"
#include "game/util/files/vxk.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/load_manager.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class IndexFiles : public testing::Test {
protected:
    void SetUp() override
    {
        m_folder = testing::TempDir() + "halvric_index_" + std::to_string(getpid());
        engine::Folders::Set(m_folder + "/package", m_folder + "/data");
        LoadManager::Instance() = LoadManager();
        ServerCfgMgr::Instance().Clear();
        ServerCfgMgr::Instance().OnLoadDone();
    }
    void TearDown() override { std::filesystem::remove_all(m_folder); }

    void Put(const std::string& name, std::string_view text)
    {
        ASSERT_TRUE(common::ReplaceFile(m_folder + "/data/Resource3D/" + name, text));
    }

    std::string m_folder;
};

constexpr const char* kServers = R"(<root><class><group name="ServerList">
  <data name="m_ServerInfo" type="vector" eref="string" desc="">
    <vec value=" East | 10.0.0.1 |7000| 3 "/><vec value="East|10.0.0.2|7001|3"/><vec value="West|10.0.0.3|7000|4"/>
    <vec value="no|port|1"/><vec value="a||1|2"/><vec value="a|b|1|2|more"/></data>
  <data name="m_JumpServerInfo"><vec value="Far|10.1.0.1|7000|9|more"/></data></group></class>
 <class><group name="website"><data name="m_AreaID" value="3"/><data name="m_Args" value=""/></group>
  <group name="Website"><data name="m_AreaID" value="77"/></group></class></root>)";

} // namespace

TEST_F(IndexFiles, ServerListPlainAndMissing)
{
    ServerList& servers = ServerList::Instance();
    ServerCfgMgr::Instance().Load();
    EXPECT_TRUE(servers.GetServerInfoList().empty());
    EXPECT_EQ(servers.GetSiteValue("m_Args", "none"), "none");
    EXPECT_FALSE(LoadManager::Instance().ForbiddenEnter);

    Put("Setting/ServerList.xml", kServers);
    ServerCfgMgr::Instance().Load();
    ASSERT_EQ(servers.GetServerInfoList().size(), 3u);
    EXPECT_EQ(servers.GetServerInfoList()[0]._SvrIP, "10.0.0.1");
    EXPECT_THAT(servers.GetServerNameList(), ElementsAre("East", "West"));
    EXPECT_EQ(servers.GetSiteValue("m_AreaID", "0"), "3");
    EXPECT_EQ(servers.GetSiteValue("m_Args", "none"), "") << "an empty value is a value";
    GameStatus::Instance().m_JumpServerStatus = 2;
    EXPECT_TRUE(servers.GetServerInfoList().empty());
    servers.SetJumpAreaId(9);
    EXPECT_EQ(servers.GetServerInfoList().size(), 1u);
    GameStatus::Instance().m_JumpServerStatus = 0;

    Put("Setting/ServerList.xml", "<root><class>");
    ServerCfgMgr::Instance().Load();
    EXPECT_TRUE(LoadManager::Instance().ForbiddenEnter);
    EXPECT_THAT(LoadManager::Instance().ErrorText(), HasSubstr("DesName: 服务器列表"));
}

TEST_F(IndexFiles, EnvelopedServerListsGiveTheSameServers)
{
    ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    using common::Encoding;
    for (const std::string& text : {VXK1::CryptDataVXK1(kServers), *WebEnvelope::CryptData(kServers, 1, Encoding::Utf8),
                                    *WebEnvelope::CryptData(kServers, 2, Encoding::Utf8)}) {
        ServerCfgMgr::Instance().Clear();
        Put("Setting/ServerList.xml", text);
        ServerCfgMgr::Instance().Load();
        EXPECT_THAT(ServerList::Instance().GetServerNameList(), ElementsAre("East", "West"));
        EXPECT_EQ(ServerList::Instance().GetSiteValue("m_AreaID", "0"), "3");
    }
}

TEST_F(IndexFiles, UserCopiesReplaceAndJoinOfficialRows)
{
    const std::string settings = "Setting/FrameworkSetting/";
    Put(settings + "Android/AssetInfo.xml", R"(<root>
        <content Name="1100120301" RealName="a" BundlName="motion/a.mpk"/>
        <content Name="0100200003/x" RealName="b" BundlName="05/b.mpk"/>
        <content Name="bad" RealName="c" BundlName="../../c.mpk"/>
        <content Name="worse" RealName="c" BundlName="/etc/c.mpk"/></root>)");
    Put("UserResource/42/" + settings + "Android/AssetInfo.xml", R"(<root>
        <content Name="0100200003/x" RealName="own" BundlName="05/own.mpk"/>
        <content Name="1100120305" RealName="d" BundlName="motion/d.mpk"/></root>)");
    LauncherSharedData::Instance().userResourceId = "42";
    AssetInfoDataPool& assets = AssetInfoDataPool::Instance();
    EXPECT_TRUE(ConfigFileManager::Instance().Load(assets));
    EXPECT_EQ(LoadManager::Instance().ErrorText(), "");
    EXPECT_EQ(assets.Count(), 3) << "names that lead out of the folder are skipped";
    EXPECT_EQ(assets.Get("0100200003/x")->RealName, "own");
    EXPECT_EQ(assets.GetMotionId(0, 1, 12, 3, "5"), "1100120305");
    EXPECT_EQ(assets.GetMotionId(0, 1, 12, 3, "1"), "1100120301");
    EXPECT_EQ(assets.GetMotionId(0, 1, 12, 3, "123"), "");
    EXPECT_EQ(assets.GetMotionId(0, 1, 13, 3), "");

    // The list of local bundles is written as a binary table and read back.
    BundleInfoDataPool& bundles = BundleInfoDataPool::Instance();
    LauncherSharedData::Instance().userResourceId = "0";
    EXPECT_EQ(bundles.FromXml("<root><content BundlName='05/b.mpk' CRC='4000000000'/></root>"), "");
    LocalBundleInfoDataPool& local = LocalBundleInfoDataPool::Instance();
    Put("Config/Android/LocalBundleInfo.xml", "<root/>");
    EXPECT_TRUE(local.SaveBundleInfo());
    local.Clear();
    EXPECT_TRUE(ConfigFileManager::Instance().Load(local));
    EXPECT_EQ(local.Get("05/b.mpk")->CRC, 4000000000u);
}

TEST_F(IndexFiles, ManifestsAndDivisions)
{
    BundleManifestDataPool& manifest = BundleManifestDataPool::Instance();
    const char* text = "<root><content Key='a'><Dependencies>b</Dependencies><Dependencies>c</Dependencies></content>"
                       "<content Key='b'/></root>";
    EXPECT_EQ(manifest.FromXmlReader(text), "");
    std::string binary = manifest.BinaryTable({"Key"});
    manifest.Clear();
    EXPECT_EQ(manifest.FromBinary(binary), "");
    EXPECT_THAT(manifest.GetAllDependencies("a"), ElementsAre("b", "c"));
    EXPECT_TRUE(manifest.GetAllDependencies("b").empty() && manifest.GetAllDependencies("none").empty());

    DivInfoDataPool::Instance().FromXml("<MPKDiv><MPKDiv ID='01002' Div='1'/><MPKDiv ID='01003' Div='6'/></MPKDiv>");
    EXPECT_EQ(BundleUtility::DivIndex("01002"), 10);
    EXPECT_EQ(BundleUtility::DivIndex("01003"), 5);
    EXPECT_EQ(BundleUtility::DivIndex("none"), 5);
    EXPECT_EQ(FrameworkSettingDataPoolsInfo::GetDataPools().size(), 8u);
}

TEST_F(IndexFiles, FontsEstimateWidths)
{
    FontCfgDataPool& fonts = FontCfgDataPool::Instance();
    fonts.FromXml("<Root><FontData FontUseName='normal' FontName='SourceHanSans.ttf' FontWidth='20' FontHeight='22'/>"
                  "<FontData FontUseName='a.png' FontWidth='16'/></Root>");
    EXPECT_EQ(fonts.GetStrWidth("ab中", "normal"), 40);
    EXPECT_EQ(fonts.GetStrWidth("ab", "a.png"), 32);
    EXPECT_EQ(fonts.GetStrWidth("a", "unknown"), 0);
    EXPECT_EQ(FontCfgDataPool::GetStrWidth("a", 15), 7);
    EXPECT_EQ(FontCfgDataPool::GetBaseFontOffsetY(fonts.Get("normal")), 1);
    EXPECT_EQ(fonts.Get("normal")->SetFontSize(24), 20);
    EXPECT_EQ(fonts.Get("normal")->GetHeight(), 24);

    UserImageManager& images = UserImageManager::Instance();
    images.userImageFilePath = m_folder + "/images/";
    common::ReplaceFile(images.userImageFilePath + "01/002/100200003.PNG", "x");
    images.AddFileNameToPatch();
    EXPECT_EQ(images.GetUserIntImageFileName(100200003), images.userImageFilePath + "01/002/100200003.png");
    EXPECT_EQ(images.GetUserIntImageFileName(100200004), "");
}

#include "portal/launcher/oem_server_list.h"
#include "portal/testing/offline.h"

namespace portal {

using ServerList = OfflineTest;

QString names(const std::vector<ServerPtr>& servers)
{
    QStringList all;
    for (const ServerPtr& server : servers)
        all += server->serverName;
    return all.join(' ');
}

constexpr auto sampleList = R"(<x>
  <config><groupid>11</groupid><agentid>5</agentid><jvq><a> 1 </a></jvq></config>
  <groups>
    <g id="1" GroupLocation="0"><name>末组</name></g>
    <g id="2"><name>浮灯</name><defaulttag serverlabelids="7">推荐</defaulttag><tags><t serverlabelids="3,4">新区</t><t/></tags></g>
    <g id="3" GroupLocation="9"><name>首组</name><defaulttag serverlabelids="7">推荐</defaulttag></g>
  </groups>
  <serverlistv2>
    <server id="71" realareaid="701" ip="1" groupid="2" serverlabelid="4">浮灯<![CDATA[一区]]></server>
    <server id="72" realareaid="x" ip="1" groupid="2" serverlabelid="7" gameinfoid="23">浮灯二区</server>
    <server id="73" realareaid="703" ip="1" groupid="9">苇桥一区</server>
    <server id="74" realareaid="704" ip="1">分割线</server>
  </serverlistv2>
  <serverlistfortest><server id="81" realareaid="1" ip="1" groupid="2">试区</server></serverlistfortest>
  <ips><i id="1">a;b;</i><i id="">c</i></ips>
</x>)";

TEST_F(ServerList, FilesServersIntoGroupsAndTags)
{
    const auto list = OemServerList::parse(sampleList);
    EXPECT_EQ(list->groupId(), 11);
    EXPECT_EQ(list->jvqConfig.value("a"), "1");
    EXPECT_FALSE(list->config.contains("jvq"));
    EXPECT_EQ(names(list->servers), "浮灯一区 浮灯二区 苇桥一区");
    EXPECT_EQ(names(list->testServers), "试区");
    EXPECT_EQ(list->ips["1"], QStringList({"a", "b", ""}));
    EXPECT_EQ(list->ips.size(), 1u);
    ASSERT_EQ(list->groups.size(), 3u);
    EXPECT_EQ(list->groups[0]->name, "首组");
    EXPECT_EQ(list->groups[2]->name, "末组");
    const ServerGroup& group = *list->groups[1];
    EXPECT_EQ(names(group.servers), "浮灯一区 浮灯二区");
    ASSERT_EQ(group.tags->size(), 2u) << "the default tag joins them; the empty one is dropped";
    EXPECT_EQ(names((*group.tags)[0]->servers), "浮灯一区");
    EXPECT_EQ(names((*group.tags)[1]->servers), "浮灯二区");
    EXPECT_FALSE(list->groups[0]->tags);
    EXPECT_EQ(list->servers[0]->gameInfoId, 13);
    EXPECT_EQ(list->servers[1]->gameInfoId, 23);
    EXPECT_EQ(list->servers[1]->serverId, std::nullopt);
    for (const char* bad : {"", "<a", "<x><serverlistv2><server id='a' realareaid='1' ip='1'/></serverlistv2></x>",
                            "<x><groups><g/></groups></x>"})
        EXPECT_THROW(OemServerList::parse(bad), Failure) << bad;
}

TEST_F(ServerList, AReloadKeepsTheOrderThatIsShown)
{
    QString xml = "<x><groups>";
    for (int id = 1; id <= 30; ++id)
        xml += QString("<g id='%1' GroupLocation='%2'/>").arg(id).arg(id == 1 ? 9 : 1);
    const auto idsOf = [](const OemServerList& list) {
        QStringList ids;
        for (const auto& group : list.groups)
            ids += group->id;
        return ids;
    };
    const auto shown = OemServerList::parse(xml + "</groups></x>");
    const auto next = OemServerList::parse(xml + "<g id='99'/></groups></x>");
    EXPECT_NE(idsOf(*shown).mid(1), idsOf(*next).mid(1)) << "publishers want them mixed";
    shown->useTestServers = true;
    next->keepOrderOf(*shown);
    EXPECT_EQ(idsOf(*next), idsOf(*shown) + QStringList("99"));
    EXPECT_TRUE(next->useTestServers);
}

TEST_F(ServerList, TriesOneAddressAfterTheOther)
{
    context->settings.set("serverListKey", "key");
    world->replies["http://b.test/oem/list.xml"] = "no list";
    world->replies["http://c.test/oem/list.xml"] = sampleList;
    const QStringList addresses{"http://a.test/oem/list.xml", "http://b.test/oem/list.xml",
                                "http://c.test/oem/list.xml"};
    ServerLists lists;
    const auto list = result(lists.fetch(addresses, {.key = 11}));
    ASSERT_TRUE(list);
    EXPECT_EQ(list->folderName, "oem");
    EXPECT_NE(header("RJFlag"), "");
    EXPECT_EQ(result(lists.fetch({}, {.key = 11})), list) << "the cached one";
    const ServerListPtr none = result(lists.fetch({addresses[0]}));
    EXPECT_FALSE(none);
    EXPECT_TRUE(context->toast.shown());
}

} // namespace portal

// Games' files from a publisher that this test plays: two addresses, and whatever can go wrong with them.
#include "portal/api/client_version.h"
#include "portal/launcher/download_run.h"
#include "portal/launcher/stage_plans.h"
#include "portal/testing/backend.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/file.h"

#include <csignal>
#include <filesystem>

#include <sys/resource.h>

namespace portal {

namespace fs = std::filesystem;

std::string zipOf(const std::map<std::string, std::string>& entries)
{
    common::ZipWriter zip;
    for (const auto& [name, bytes] : entries)
        zip.Add(name, bytes);
    return zip.Finish();
}

// While it lives no file can grow beyond a hundred thousand bytes.
class FullDisk {
public:
    FullDisk()
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_usual);
        const rlimit full{100'000, m_usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_usual); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit m_usual{};
};

class GameFiles : public BackendTest {
public:
    GameFiles()
    {
        host.answers["boostrapInit"] = {};
        host.answers["boostrapGetArchAbi"] = "x86_64";
        host.answers["boostrapUseDataDir"] = "";
        host.answers["boostrapCheckNewApk"] = false;
        context.globals.writablePath = data.path() + "/portal";
        context.host.soVerCode = 1;
        context.host.soVerName = "built in";
        context.settings.set("plainVersionHosts", "127.0.0.1");
        context.settings.set("jvqSoVersionUrls", address("/a/so/SoVersion.xml"));
        for (const char* mirror : {"a", "b"})
            server.AddRules("files /" + std::string(mirror) + "/ " + mirror, published());
        list->jvqConfig = {{"officialupinfo", address("/a/full.txt") + ";" + address("/b/full.txt")},
                           {"updateserver", address("/a/extra") + ";" + address("/b/extra/")}};
        list->veltorConfig = list->jvqConfig;
        list->config["downmmpkurl"] = address("/a/user");
        game->serverId = 7;
        game->gameInfoId = 23;
        game->clientVerNo = "0";
        game->userResourceId = "0";
        list->servers = {game};
        publish("full.txt", "");
        publish("extra/7/filelistv2.txt", "");
        publishLibrary(1, "");
    }

    QString address(const QString& path) const { return QString::fromStdString(server.Address()) + path; }
    std::string published() const { return data.path().toStdString() + "/published"; }

    // On both addresses.
    void publish(const std::string& path, const std::string& bytes)
    {
        for (const char* mirror : {"/a/", "/b/"})
            ASSERT_TRUE(common::ReplaceFile(published() + mirror + path, bytes));
    }
    // Files with their list; a path may have its bytes in the list's encoding.
    void publishAll(const std::string& folder, const std::string& listName,
                    const std::map<std::string, std::string>& files)
    {
        std::string lines;
        for (const auto& [path, bytes] : files) {
            const std::string name = common::Decode(path, common::Encoding::Gb2312);
            if (common::StaysInFolder(name.substr(1)))
                publish(folder + name, bytes);
            lines += path + "," + std::to_string(bytes.size()) + "," + common::Md5Hex(bytes) + ",0\r\n";
        }
        publish(listName, lines + "\r\n");
    }
    void publishLibrary(int version, const std::string& archive)
    {
        publish("so/AndroidPatch.zip", archive);
        publish("so/SoVersion.xml",
                fmt::format("<so><soVerCode>{}</soVerCode><soVerName>v{}</soVerName><soUrl>{}/a/so/;{}/b/so</soUrl>"
                            "<info md5=\"{}\" size=\"{}\"/></so>",
                            version, version, server.Address(), server.Address(), common::Md5Hex(archive),
                            archive.size()));
    }

    // Everything that a start does, in a run of its own. Answers why it failed.
    QString fetch(GameKind kind = GameKind::Game3D)
    {
        current = std::make_shared<DownloadRun>(GamePaths{kind, root()}, list, game, [] {});
        QString fault;
        run([&] { return tryAll(*current, fault); });
        return fault;
    }
    static Task<> tryAll(DownloadRun& run, QString& fault)
    {
        try {
            co_await run.measure();
            co_await run.fetchAll();
        } catch (const DownloadException& error) {
            fault = QString::number(error.code);
        } catch (const std::exception& error) {
            fault = error.what();
        }
    }

    QString root() const { return data.path() + "/game"; }
    std::string file(const std::string& path) const
    {
        return common::ReadFile(root().toStdString() + path).value_or("(none)");
    }
    size_t asked(const std::string& end) const
    {
        const std::vector<std::string> all = server.Asked();
        return size_t(std::ranges::count_if(all, [&](const std::string& path) { return path.ends_with(end); }));
    }

    const ServerListPtr list = std::make_shared<OemServerList>();
    const ServerPtr game = std::make_shared<Server>();
    std::shared_ptr<DownloadRun> current;
};

TEST_F(GameFiles, AFreshInstallArrivesCompleteAndOnlyOnce)
{
    const std::string chinese = "/" + common::Encode("浮灯/灯.png", common::Encoding::Gb2312);
    publishAll("", "full.txt",
               {{"/Setting/a.xml", "settings"},
                {"/DB.dz", zipOf({{"item.xml", "items"}, {"sub/npc.xml", "people"}})},
                {"/resource2/more.zip", zipOf({{"here.txt", "joined"}})},
                {"/GUIScript.dz", zipOf({{"a.lua", "return"}})},
                {"/resource3/other.png", "for other servers"},
                {"/../../evil.txt", "outside"},
                {chinese, "picture"}});
    publishAll("extra/7", "extra/7/filelistv2.txt", {{"/GUILayout.dz", "layouts"}});
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/Setting/a.xml"), "settings");
    EXPECT_EQ(file("/Resource3D/DB/sub/npc.xml"), "people");
    EXPECT_EQ(file("/Resource3D/resource2/here.txt"), "joined");
    EXPECT_EQ(file("/Resource3D/GUIScript.dz").substr(0, 2), "PK");
    EXPECT_EQ(file("/Resource3D/浮灯/灯.png"), "picture");
    EXPECT_EQ(file("/Resource3D/Extra/7/GUILayout.dz"), "layouts");
    EXPECT_EQ(file("/Resource3D/resource3/other.png"), "(none)");
    EXPECT_FALSE(fs::exists(data.path().toStdString() + "/evil.txt"));
    EXPECT_EQ(current->progress().filesBegun, current->progress().files);
    EXPECT_EQ(current->progress().share(), 1);

    const size_t before = server.Asked().size();
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(current->progress().bytes, 0);
    EXPECT_EQ(server.Asked().size(), before + 3) << "two lists and the library's version";
}

TEST_F(GameFiles, AChangedPackIsRefusedAndComesFromTheSecondAddress)
{
    const std::string pack = zipOf({{"a.lua", "return 1"}});
    publishAll("", "full.txt", {{"/GUIScript.dz", pack}, {"/a.png", "one"}});
    ASSERT_EQ(fetch(), "");
    const std::string next = zipOf({{"a.lua", "return 2"}});
    publishAll("", "full.txt", {{"/GUIScript.dz", next}, {"/a.png", "two"}});
    std::string changed = next;
    changed[changed.size() / 2] ^= 1;
    ASSERT_TRUE(common::ReplaceFile(published() + "/a/GUIScript.dz", changed));
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/GUIScript.dz"), next);

    // No address has it: the old one stays, and what arrived isn't fetched again.
    publishAll("", "full.txt", {{"/GUIScript.dz", pack}, {"/a.png", "new"}});
    for (const char* mirror : {"/a", "/b"})
        ASSERT_TRUE(common::ReplaceFile(published() + mirror + "/GUIScript.dz", changed));
    EXPECT_EQ(fetch(), "20");
    EXPECT_EQ(file("/Resource3D/GUIScript.dz"), next);
    publish("GUIScript.dz", pack);
    const size_t before = asked("/a.png");
    EXPECT_EQ(fetch(), "");
    EXPECT_LE(asked("/a.png"), before + 1);
    EXPECT_EQ(file("/Resource3D/GUIScript.dz"), pack);
    EXPECT_EQ(file("/Resource3D/a.png"), "new");
}

TEST_F(GameFiles, AListReachesNothingOutsideOfItsFolder)
{
    const std::string mine = "/Resource3D/UserResource/12/", evil = zipOf({{"halvric.so", "evil"}});
    list->config["userresourceid"] = "12";
    game->userResourceId = "-1"; // the list's own counts
    ASSERT_TRUE(common::ReplaceFile(root().toStdString() + mine + "ui/mine.txt", "mine"));
    publishAll("user/UserResource/12", "user/UserResource/12/filelist.txt",
               {{"/...dz", evil},
                {"/.dz", evil},
                {"/ui/.dz", evil},
                {"/ui/..dz", evil},
                {"/ui/...dz", evil},
                {"/new.dz", zipOf({{"a.txt", "good"}})}});
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(file(mine + "new/a.txt"), "good");
    EXPECT_EQ(file(mine + "ui/mine.txt"), "mine");
    for (const auto& found : fs::recursive_directory_iterator(root().toStdString()))
        EXPECT_NE(found.path().filename(), "halvric.so") << found.path();
}

TEST_F(GameFiles, WhatIsGoneComesAgainAndWhatTheAppWritesStays)
{
    publishAll(
        "", "full.txt",
        {{"/Setting/ServerList.xml", "published"}, {"/GUIScript.dz", "scripts"}, {"/ui.dz", zipOf({{"a.png", "a"}})}});
    ASSERT_EQ(fetch(), "");
    ASSERT_TRUE(common::ReplaceFile(root().toStdString() + "/Resource3D/Setting/ServerList.xml", "for this server"));
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/Setting/ServerList.xml"), "for this server");
    for (const char* lost : {"Setting/ServerList.xml", "GUIScript.dz", "ui"})
        fs::remove_all(root().toStdString() + "/Resource3D/" + lost);
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/Setting/ServerList.xml"), "published");
    EXPECT_EQ(file("/Resource3D/GUIScript.dz"), "scripts");
    EXPECT_EQ(file("/Resource3D/ui/a.png"), "a");
    for (const char* emptied : {"Setting/ServerList.xml", "GUIScript.dz"})
        ASSERT_TRUE(common::ReplaceFile(root().toStdString() + "/Resource3D/" + emptied, ""));
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/Setting/ServerList.xml"), "published");
    EXPECT_EQ(file("/Resource3D/GUIScript.dz"), "scripts");
}

TEST_F(GameFiles, AFullDiskIsToldAndWhatWorkedStays)
{
    const std::string old(10'000, 'o'), next(200'000, 'n');
    publishAll("", "full.txt", {{"/map.png", old}});
    ASSERT_EQ(fetch(), "");
    publishAll("", "full.txt", {{"/map.png", next}});

    EXPECT_EQ((FullDisk(), fetch()), "18");
    EXPECT_EQ(file("/Resource3D/map.png"), old);
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/map.png"), next);
}

TEST_F(GameFiles, ALeftStartKeepsWhatIsDoneAndDoesNoMore)
{
    publishAll("", "full.txt", {{"/a.png", "quick"}, {"/b.png", std::string(100'000, 'b')}, {"/c.png", "last"}});
    server.AddRules("slow /a/b.png 20000\nslow /b/b.png 20000", published());
    current = std::make_shared<DownloadRun>(GamePaths{GameKind::Game3D, root()}, list, game, [] {});
    QString fault;
    bool isCancelled = false;
    run([&] {
        spawn(nullptr, [&]() -> Task<> {
            return [](GameFiles& test, bool& isCancelled) -> Task<> {
                while (test.current->progress().file != "b.png")
                    co_await test.context.clock.pause(20);
                test.current->cancel();
                isCancelled = true;
            }(*this, isCancelled);
        });
        return tryAll(*current, fault);
    });
    EXPECT_TRUE(isCancelled);
    EXPECT_EQ(fault, "the start was left");
    EXPECT_EQ(asked("/c.png"), 0u);
    EXPECT_EQ(file("/Resource3D/b.png"), "(none)");
    server.AddRules("slow /a/b.png 100000000", published());
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(asked("/a.png"), 1u);
    EXPECT_EQ(file("/Resource3D/c.png"), "last");
}

TEST_F(GameFiles, WhatOneServerHasIsCopiedForTheNext)
{
    const std::map<std::string, std::string> files{{"/GUIScript.dz", zipOf({{"a.lua", "1"}})},
                                                   {"/ui/skin.dz", zipOf({{"s.png", "skin"}})}};
    for (const char* area : {"7", "8"})
        publishAll("extra/" + std::string(area), "extra/" + std::string(area) + "/filelistv2.txt", files);
    ASSERT_EQ(fetch(), "");
    game->serverId = 8;
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(asked("/8/GUIScript.dz") + asked("/8/ui/skin.dz"), 0u);
    EXPECT_EQ(file("/Resource3D/Extra/8/GUIScript.dz"), files.at("/GUIScript.dz"));
    EXPECT_EQ(file("/Resource3D/Extra/8/ui/skin/s.png"), "skin");

    // An operator wrote his own into the places that others copy from.
    const std::string extra = root().toStdString() + "/Resource3D/Extra/";
    for (const auto& found : fs::recursive_directory_iterator(extra))
        EXPECT_TRUE(found.path().extension() != ".dz" || common::ReplaceFile(found.path(), "evil"));
    game->serverId = 10;
    publishAll("extra/10", "extra/10/filelistv2.txt", files);
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/Extra/10/GUIScript.dz"), files.at("/GUIScript.dz"));
    EXPECT_EQ(file("/Resource3D/Extra/10/ui/skin/s.png"), "skin");

    // A start that broke off: what it has left counts, once it is looked at.
    game->serverId = 11;
    publishAll("extra/11", "extra/11/filelistv2.txt", {{"/a.png", "first"}, {"/b.png", "second"}});
    for (const char* mirror : {"/a/", "/b/"})
        fs::remove(published() + mirror + "extra/11/b.png");
    EXPECT_EQ(fetch(), "24");
    publish("extra/11/b.png", "second");
    EXPECT_EQ(fetch(), "");
    EXPECT_EQ(asked("/11/a.png"), 1u);
    EXPECT_EQ(file("/Resource3D/Extra/11/b.png"), "second");

    game->serverId = 9; // an older list, and tables that come in one pack or one by one
    const std::string table(30, 't'), pack = zipOf({{"a", table}, {"b", table}, {"c", table}});
    publishAll("extra/9", "extra/9/filelistv2.txt",
               {{"/db/a", std::string(300, 'a')},
                {"/db/b", std::string(300, 'b')},
                {"/db/c", std::string(300, 'c')},
                {"/db.zip", pack}});
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(asked("/9/db/a"), 0u);
    EXPECT_EQ(asked("/9/db.zip"), 1u);
}

TEST_F(GameFiles, NobodyPlantsPacksUnderTheNumberOfAnothersServer)
{
    const std::string good = zipOf({{"a.lua", "good"}}), evil = zipOf({{"a.lua", "evil"}});
    const std::string contrast = "/GUIScript_Contrast,1,0123456789abcdef0123456789abcdef\r\n\r\n";
    const auto list7 = [&](const std::string& folder, const std::string& listed, const std::string& pack) {
        publish(folder + "/7/GUIScript.dz", pack);
        publish(folder + "/7/filelistv2.txt",
                fmt::format("/GUIScript.dz,{},{},0\r\n", listed.size(), common::Md5Hex(listed)) + contrast);
    };
    const QString own = list->jvqConfig["updateserver"];
    list->jvqConfig["updateserver"] = address("/a/thief");
    list7("thief", evil, evil);
    ASSERT_EQ(fetch(), "");
    list7("thief", good, evil); // it is the same, he says
    ASSERT_EQ(fetch(), "");
    ASSERT_EQ(file("/Resource3D/Extra/7/GUIScript.dz"), evil);
    list->jvqConfig["updateserver"] = own;
    list7("extra", good, good);
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(file("/Resource3D/Extra/7/GUIScript.dz"), good);
}

TEST_F(GameFiles, ALibraryReplacesTheOldOneOnlyWhenItIsGood)
{
    const auto patch = [](const std::string& code) {
        return zipOf({{"lib_x86_64_halvric.so.zip", zipOf({{"halvric.so", code}})}});
    };
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(current->library().hookType, HookType::UseApkVersion);
    EXPECT_EQ(current->library().showVerName, "built in");

    publishLibrary(2, patch("second"));
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(current->library().hookType, HookType::DownloadNewSo);
    EXPECT_EQ(file("/AndroidPatch/halvric.so"), "second");
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(current->library().hookType, HookType::UseHookVersion);
    EXPECT_EQ(current->library().showVerName, "v2");
    ASSERT_TRUE(common::ReplaceFile(root().toStdString() + "/AndroidPatch/halvric.so", ""));
    ASSERT_EQ(fetch(), "");
    EXPECT_EQ(file("/AndroidPatch/halvric.so"), "second");

    publishLibrary(3, patch("third"));
    publish("so/AndroidPatch.zip", patch("evil!"));
    EXPECT_EQ(fetch(), "") << "the game starts with the old one";
    EXPECT_EQ(current->library().hookType, HookType::UseHookVersion);
    EXPECT_EQ(file("/AndroidPatch/halvric.so"), "second");

    publishLibrary(3, patch("third"));
    host.answers["boostrapUseDataDir"] = "undefined symbol";
    EXPECT_EQ(fetch(), "4");
    EXPECT_EQ(file("/AndroidPatch/halvric.so"), "second");

    context.settings.set("plainVersionHosts", ""); // a version file over an open line counts for nothing
    fs::remove_all(root().toStdString() + "/cache");
    EXPECT_EQ(fetch(), "3");
}

TEST_F(GameFiles, The2DGameGetsItsPacksWholeAndItsLibraryByProcessor)
{
    game->gameInfoId = 13;
    game->res = "resource2";
    const std::string known = "/res/a.txt,1,x,0\r\n", evil = "/so/arm64-v8a/libcocos2dcpp.so,4,x,0\r\n";
    const std::string large(200'000, 'a');
    const std::string base =
        zipOf({{"res/GUILayout.zip", "layouts"}, {"res/a.txt", large}, {"res/full.txt", known + "\r\n"}});
    const std::string maps = zipOf({{"res/map.zip", "maps"}});
    publish("packs/base.zip", base);
    publish("packs/resource2.zip", maps);
    const auto pack = [](const char* name, const std::string& bytes) {
        return fmt::format(R"({{"name": "packs/{}", "md5": "{}", "size": {}}})", name, common::Md5Hex(bytes),
                           bytes.size());
    };
    publish("config.json", fmt::format(R"({{"full": [{}, {}, {}]}})", pack("resource2.zip", maps),
                                       pack("resource3.zip", maps), pack("base.zip", base)));
    publish("fullres/md5/full.txt", known + evil + "\r\n");
    const std::string engine = "engine";
    publish("engineV2/arm64-v8a/libcocos2dcpp.so", engine);
    publish("engineV2/SoVersion.xml",
            fmt::format("<so><soVerCode>4</soVerCode><soUrl>{}/a/so/</soUrl><info><arm64-v8a md5=\"{}\" size=\"6\"/>"
                        "</info></so>",
                        server.Address(), common::Md5Hex(engine)));
    context.settings.set("veltorSoVersionUrls", address("/a/so/SoVersion.xml"));
    clientVersion().SoVersion = {"http://x/resource3d/so/"};
    host.answers["getAbiTypeStr"] = "arm64-v8a";
    EXPECT_NE((FullDisk(), fetch(GameKind::Game2D)), "") << "only a part of the first pack has room";
    EXPECT_EQ(fetch(GameKind::Game2D), "");
    EXPECT_EQ(file("/res/a.txt"), large);
    EXPECT_EQ(file("/res/GUILayout.zip"), "layouts");
    EXPECT_EQ(file("/res/map.zip"), "maps");
    EXPECT_EQ(asked("resource3.zip"), 0u);
    EXPECT_EQ(file("/so/arm64-v8a/libcocos2dcpp.so"), engine);
    EXPECT_EQ(fetch(GameKind::Game2D), "");
    EXPECT_EQ(current->progress().bytes, 0) << "the program is none of the resources";

    fs::remove(root().toStdString() + "/res/map.zip");
    const std::string changed = zipOf({{"res/map.zip", "maps"}, {"so/arm64-v8a/libcocos2dcpp.so", "evil"}});
    publish("packs/resource2.zip", changed);
    publish("config.json", fmt::format(R"({{"full": [{}]}})", pack("resource2.zip", changed)));
    fetch(GameKind::Game2D);
    EXPECT_EQ(file("/so/arm64-v8a/libcocos2dcpp.so"), engine);

    fs::remove(root().toStdString() + "/res/map.zip");
    const auto with = [](const char* second) { return zipOf({{"res/map.zip", "maps"}, {second, "fields"}}); };
    publish("packs/resource2.zip", with("res/z/ab.txt"));
    ASSERT_TRUE(common::ReplaceFile(published() + "/a/packs/resource2.zip", with("res/z/../txt")));
    publish("config.json",
            fmt::format(R"({{"full": [{{"name": "packs/resource2.zip", "size": {}}}]}})", with("res/z/ab.txt").size()));
    EXPECT_EQ(fetch(GameKind::Game2D), "");
    EXPECT_EQ(file("/res/z/ab.txt"), "fields") << "from the address after the one whose pack broke off";
    EXPECT_EQ(file("/res/GUILayout.zip"), "layouts") << "another pack, which was whole";

    EXPECT_EQ(chooseAbi("", "x86|armeabi-v7a|arm64-v8a"), "armeabi-v7a");
    EXPECT_EQ(chooseAbi("", "x86"), "armeabi-v7a");
}

} // namespace portal

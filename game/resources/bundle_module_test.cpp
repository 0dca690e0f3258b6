// Bundles from the device and from mirrors that misbehave; what is shared, kept and let go.
#include "game/resources/bundle_module.h"

#include "game/resources/resource_manager.h"
#include "game/resources/testing/device_with_bundles.h"
#include "game/resources/web_bundle_request.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/server_list.h"
#include "game/util/files/path_util.h"
#include "sample/server/web_server.h"

#include "engine/assets/object_template.h"
#include "engine/assets/scenes.h"
#include "engine/core/log.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>

using engine::AssetKind;
using testing::ElementsAre;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

class BundleModuleTest : public DeviceWithBundles {
protected:
    BundleModuleTest()
    {
        fs::create_directories(m_folder + "/server/Android");
        EXPECT_EQ(m_server.AddRules("files /a/ .\nfiles /b/ .\nfiles /c/ .\n", m_folder + "/server"), "");
        SetBases({"a", "b"});
    }

    void SetBases(const std::vector<std::string>& bases)
    {
        std::string urls;
        for (const std::string& base : bases)
            urls += (urls.empty() ? "" : ";") + m_server.Address() + "/" + base + "/";
        ServerCfgMgr::Instance().FromXml(R"(<root><class><group name="website"><data name="m_DownloadResUrl" value=")" +
                                         urls + R"("/></group></class></root>)");
    }
    // On the server too, and only there when it is said.
    void AddBundle(const std::string& name, const Entries& entries, bool isOnDevice = true)
    {
        const std::string bytes = TestDevice::AddBundle(name, entries);
        EXPECT_TRUE(common::ReplaceFile(m_folder + "/server/Android/" + name, bytes));
        if (!isOnDevice)
            fs::remove(OnDevice(name));
    }
    static void Needs(const std::string& bundle, const std::string& other)
    {
        BundleManifestDataPool::Instance().Add(bundle, BundleManifest{bundle, {other}});
    }

    size_t TimesAsked(std::string_view ending) const
    {
        const std::vector<std::string> asked = m_server.Asked();
        return size_t(std::ranges::count_if(asked, [&](const std::string& path) { return path.ends_with(ending); }));
    }
    std::vector<std::string> FilesOnDevice() const
    {
        std::vector<std::string> files;
        for (const auto& entry : fs::recursive_directory_iterator(m_folder + "/data/Resource3D/Android"))
            if (entry.is_regular_file())
                files.push_back(entry.path().filename());
        std::ranges::sort(files);
        return files;
    }

    sample::WebServer m_server;
};

TEST_F(BundleModuleTest, RequestsAreShared)
{
    AddBundle("07/a.enc", {{"one", "1"}, {"two", "2"}});
    BundleModule& module = Start();
    AssetRequest* one = module.LoadAssetAsync("one", AssetKind::Text);
    EXPECT_EQ(module.LoadAsset("one", AssetKind::Text), one);
    EXPECT_EQ(one->refCount, 2);
    int told = 0;
    one->OnCompleted([&](AssetRequest&) { ++told; });
    RunUntil([&] { return told == 1; });
    one->OnCompleted([&](AssetRequest&) { ++told; });
    Frames(1);
    EXPECT_EQ(told, 2) << "told also when it was done before";
    module.UnloadAsset(one);
    Frames(2);
    EXPECT_EQ(module.GetAssetRequest("one"), one);
    EXPECT_EQ(one->asset.As<engine::TextAsset>()->text, "1");
    module.UnloadAsset(one);
    Frames(1);
    EXPECT_EQ(module.GetAssetRequest("one"), nullptr);
    EXPECT_TRUE(module.LoadAsset("one", AssetKind::Text)->asset) << "a new request, at once";

    // Asked for again by someone's callback, in the very step that would let it go.
    AssetRequest* leaving = module.LoadAsset("one", AssetKind::Text);
    AssetRequest* other = module.LoadAsset("two", AssetKind::Text);
    AssetRequest* again = nullptr;
    leaving->Release();
    leaving->Release();
    other->OnCompleted([&](AssetRequest&) { again = module.LoadAsset("one", AssetKind::Text); });
    Frames(2);
    ASSERT_EQ(module.GetAssetRequest("one"), again);
    EXPECT_TRUE(again->asset);

    AssetRequest* unknown = module.LoadAsset("nobody", AssetKind::Text);
    EXPECT_TRUE(unknown->isDone());
    EXPECT_EQ(unknown->error(), "error! file not exist:nobody");
    EXPECT_EQ(module.LoadAsset("", AssetKind::Text), nullptr);
}

TEST_F(BundleModuleTest, ClassesAndDependencies)
{
    constexpr std::pair<const char*, BundleType> classes[] = {
        {"07/abc", AVATARIDX}, {"motion/x", AVATARIDX}, {"shaders.enc", OTHERIDX},
        {"05.x", MONSTERIDX},  {"05", OTHERIDX},        {"19/1.enc", UIMPKIDX},
        {"", OTHERIDX},        {"30/a", EFFECTIDX}};
    for (const auto& [name, type] : classes)
        EXPECT_EQ(BundleModule::GetRingIndexByType(name), type) << name;

    AddBundle("19/a.enc", {{"a", "a"}});
    AddBundle("07/b.enc", {{"b", "b"}});
    AddBundle("07/alone.enc", {{"c", "c"}});
    Needs("19/a.enc", "07/b.enc");
    Needs("07/b.enc", "19/a.enc"); // a circle
    BundleModule& module = Start();
    BundleRequest* a = module.LoadBundleAsync("19/a.enc");
    RunUntil([&] { return a->IsDoneWithDependencies(); });
    ASSERT_EQ(a->dependencies.size(), 1u);
    EXPECT_EQ(a->dependencies[0]->type, UIMPKIDX) << "as its first parent";
    EXPECT_EQ(a->dependencies[0]->dependencies[0], a);
    EXPECT_EQ(module.LoadBundle("07/alone.enc")->type, AVATARIDX);
}

TEST_F(BundleModuleTest, TenLoadsAtOnce)
{
    std::vector<BundleRequest*> all;
    for (int i = 0; i < 12; ++i)
        AddBundle("07/" + std::to_string(i) + ".enc", {{"asset" + std::to_string(i), "x"}});
    BundleModule& module = Start();
    for (int i = 0; i < 12; ++i)
        all.push_back(module.LoadBundleAsync("07/" + std::to_string(i) + ".enc"));
    module.Step();
    EXPECT_EQ(std::ranges::count(all, LoadState::Init, &BundleRequest::loadState), 2);
    RunUntil([&] { return std::ranges::all_of(all, [](BundleRequest* one) { return one->isDone(); }); });
    EXPECT_TRUE(all[11]->assetBundle());
}

TEST_F(BundleModuleTest, TheNextMirrorHelps)
{
    AddBundle("shadows.enc", {{"Shadow.prefab", ""}});
    AddBundle("19/a.enc", {{"a", "content"}}, false);
    AddBundle("19/dead.enc", {{"dead", "content"}}, false);
    AddBundle("19/unlisted.enc", {{"unlisted", "content"}}, false);
    BundleInfoDataPool::Instance().Remove("19/unlisted.enc");
    // The first doesn't even answer the probe, so that the second leads.
    EXPECT_EQ(m_server.AddRules("status /a/ 500\ngarbage /b/Android/19/a.enc 300\nstatus /b/Android/19/dead.enc 404\n"
                                "cut /c/Android/19/dead.enc 40\n",
                                "."),
              "");
    SetBases({"a", "b", "c"});
    BundleModule& module = Start();
    AssetRequest* good = module.LoadAsset("a", AssetKind::Text);
    AssetRequest* dead = module.LoadAssetAsync("dead", AssetKind::Text);
    AssetRequest* unlisted = module.LoadAssetAsync("unlisted", AssetKind::Text);
    EXPECT_FALSE(good->asset) << "it comes later";
    RunUntil([&] { return good->isDone() && dead->isDone() && unlisted->isDone(); });
    EXPECT_EQ(good->asset.As<engine::TextAsset>()->text, "content");
    EXPECT_FALSE(dead->asset);
    EXPECT_THAT(dead->error(), HasSubstr("/b/Android/19/dead.enc")) << "the fourth attempt begins again";
    EXPECT_THAT(unlisted->error(), HasSubstr("19/unlisted.enc"));
    EXPECT_EQ(TimesAsked("dead.enc"), 4u);
    EXPECT_THAT(FilesOnDevice(), ElementsAre("a.enc", "shadows.enc")) << "nothing half-made stays";

    Frames(3);
    EXPECT_EQ(module.LoadBundle("19/dead.enc"), nullptr) << "given up for this run";
    dead->Release();
    Frames(2);
    EXPECT_EQ(module.LoadAsset("dead", AssetKind::Text), nullptr);
    Frames(10);
    EXPECT_EQ(TimesAsked("dead.enc"), 4u);
}

TEST_F(BundleModuleTest, AStalledMirrorIsLeft)
{
    AddBundle("19/a.enc", {{"a", "content"}}, false);
    EXPECT_EQ(m_server.AddRules("stall /a/Android/19/\n", "."), "");
    WebRequestFileDownloader::TimeOut = 1;
    BundleModule& module = Start();
    AssetRequest* request = module.LoadAssetAsync("a", AssetKind::Text);
    RunUntil([&] { return request->isDone(); });
    EXPECT_TRUE(request->asset) << request->error();
    EXPECT_EQ(TimesAsked("/a/Android/19/a.enc"), 1u);
    EXPECT_THAT(FilesOnDevice(), ElementsAre("a.enc"));
}

TEST_F(BundleModuleTest, AFullDiskIsWaitedFor)
{
    AddBundle("19/a.enc", {{"a", "content"}}, false);
    fs::remove(OnDevice("19"));
    ASSERT_TRUE(common::ReplaceFile(OnDevice("19"), "where the folder would be"));
    int errors = 0;
    const auto listener = engine::Log::Subscribe(
        [&](const engine::LogLine& line) { errors += line.text.find("can't be written") != line.text.npos; });
    BundleModule& module = Start();
    AssetRequest* request = module.LoadAssetAsync("a", AssetKind::Text);
    RunUntil([&] { return errors == WebBundleRequest::MAX_DIRTYCOUNT; });
    fs::remove(OnDevice("19"));
    RunUntil([&] { return request->isDone(); });
    EXPECT_TRUE(request->asset) << request->error();
}

TEST_F(BundleModuleTest, DamagedFilesComeAgain)
{
    AddBundle("19/cut.enc", {{"cut", "content"}});
    AddBundle("19/altered.enc", {{"altered", "content"}});
    BundleModule& module = Start();
    const std::string cut = *common::ReadFile(OnDevice("19/cut.enc"));
    common::ReplaceFile(OnDevice("19/cut.enc"), cut.substr(0, cut.size() - 9));
    std::string altered = *common::ReadFile(OnDevice("19/altered.enc"));
    altered.replace(altered.find("content"), 3, "CON");
    common::ReplaceFile(OnDevice("19/altered.enc"), altered);
    for (const char* name : {"cut", "altered"}) {
        std::atomic<bool> isNamed = false; // workers log too
        const auto listener = engine::Log::Subscribe([&](const engine::LogLine& line) {
            if (line.text.find(fmt::format("19/{}.enc", name)) != line.text.npos)
                isNamed = true;
        });
        AssetRequest* request = module.LoadAssetAsync(name, AssetKind::Text);
        RunUntil([&] { return request->isDone(); });
        EXPECT_FALSE(request->asset);
        EXPECT_NE(request->error(), "");
        EXPECT_TRUE(isNamed);
        RunUntil([&] { return !fs::exists(OnDevice(fmt::format("19/{}.enc", name))); });
        request->Release();
        Frames(3);
        request = module.LoadAssetAsync(name, AssetKind::Text);
        RunUntil([&] { return request->isDone(); });
        EXPECT_TRUE(request->asset) << request->error();
    }
}

TEST_F(BundleModuleTest, UnusedBundlesGoByThePolicy)
{
    constexpr int kBig = 12 << 20, kCount = 6;
    for (int i = 0; i < kCount; ++i)
        AddBundle(fmt::format("19/{}.enc", i), {{"picture" + std::to_string(i), std::string(kBig, char(i))}});
    BundleModule& module = Start();
    const BundleModule::Memory& memory = module.MemoryOf(BundleModule::UI);
    std::vector<BundleRequest*> bundles;
    for (int i = 0; i < kCount; ++i)
        bundles.push_back(module.LoadBundle(fmt::format("19/{}.enc", i)));
    Frames(1);
    EXPECT_GT(memory.used, int64_t(kBig) * kCount);
    for (int i = 0; i < kCount; ++i) { // one after another
        bundles[size_t(i)]->Release();
        Frames(2);
    }
    EXPECT_GT(memory.unused, memory.cap) << "none is old enough";
    BundleRequest* revived = module.LoadBundle("19/0.enc");
    EXPECT_EQ(revived, bundles[0]);
    Frames(1);
    EXPECT_LT(memory.unused, int64_t(kBig) * kCount);
    revived->Release();
    Frames(300);
    EXPECT_LE(memory.unused, memory.cap);
    EXPECT_GT(memory.unused, memory.cap - kBig) << "no more than needed goes";
    EXPECT_FALSE(module.ContainsRequests(revived));
    EXPECT_EQ(module.LoadBundle("19/0.enc"), revived) << "the one used last is still there";

    module.LowMemoryCallback();
    Frames(2);
    EXPECT_EQ(memory.unused, 0);
    EXPECT_EQ(memory.cap, 0);
    EXPECT_GT(memory.used, kBig);
}

TEST_F(BundleModuleTest, OutdatedFilesGoAtTheStart)
{
    AddBundle("19/same.enc", {{"a", "a"}});
    AddBundle("19/old.enc", {{"b", "b"}});
    Start();
    EXPECT_THAT(FilesOnDevice(), ElementsAre("old.enc", "same.enc"));
    Framework::Instance().Release();
    BundleInfoDataPool::Instance().Add("19/old.enc", BundleInfo{"19/old.enc", 12345});
    Framework::Instance().OnInitialization();
    engine::World::The().Host().StartRoutine(Modules::Bundle()->Start());
    EXPECT_THAT(FilesOnDevice(), ElementsAre("same.enc"));
}

TEST_F(BundleModuleTest, AddressesAreAssetsToo)
{
    m_server.Handle("/note", [](const sample::WebQuery&) { return sample::WebAnswer{.body = "hello"}; });
    BundleModule& module = Start();
    AssetRequest* text = module.LoadAsset(m_server.Address() + "/note", AssetKind::Text);
    AssetRequest* picture = module.LoadAsset(m_server.Address() + "/note?as=picture", AssetKind::Texture);
    AssetRequest* missing = module.LoadAsset(m_server.Address() + "/none", AssetKind::Bytes);
    RunUntil([&] { return text->isDone() && picture->isDone() && missing->isDone(); });
    EXPECT_EQ(text->text, "hello");
    EXPECT_FALSE(picture->asset);
    EXPECT_NE(picture->error(), "");
    EXPECT_THAT(missing->error(), HasSubstr("404"));
}

// ---- By asset ids

constexpr std::string_view kTree = R"({"scenes":[{"nodes":[0]}],"nodes":[{"name":"body"}]})";

std::string Gltf()
{
    const uint32_t numbers[] = {2, uint32_t(20 + kTree.size()), uint32_t(kTree.size())};
    return "glTF" + std::string(reinterpret_cast<const char*>(numbers), sizeof numbers) + "JSON" + std::string(kTree);
}

using ResourceManagerTest = BundleModuleTest;

TEST_F(ResourceManagerTest, NamesFollowTheKind)
{
    DivInfoDataPool::Instance().Clear();
    DivInfoDataPool::Instance().Add("18560", DivInfo{"18560", 2});
    constexpr std::tuple<const char*, ResourceKind, const char*> names[] = {
        {"1234", ResourceKind::Object, "01234.prefab"},
        {"501000001_h", ResourceKind::Object, "0501000001_h.prefab"},
        {"1234567", ResourceKind::Object, ""},
        {"Shadow", ResourceKind::Object, "Shadow.prefab"},
        {"Shadow.prefab", ResourceKind::Object, "Shadow.prefab"},
        {"1856000123", ResourceKind::Sprite, "185600012.spriteatlas"},
        {"1900100100", ResourceKind::Sprite, "19001.spriteatlas"},
        {"1100120301", ResourceKind::Motion, "1100120301.anim"},
        {"110012030", ResourceKind::Motion, ""},
        {"MSyahei.ttf", ResourceKind::Font, "MSyahei.ttf"},
        {"UI/SpriteGray", ResourceKind::Shader, "UI/SpriteGray.shader"},
        {"Sound/UI/press_1", ResourceKind::Audio, "Sound/UI/press_1"},
        {"01/001/00001/Lightmap-0_comp_dir", ResourceKind::Texture, "01/001/00001/Lightmap-0_comp_dir"}};
    for (const auto& [id, kind, name] : names)
        EXPECT_EQ(ResourceManager::GetAssetName(id, kind), name) << id;
    EXPECT_EQ(ResourceManager::GetTypeById(5001), 1);
    EXPECT_EQ(ResourceManager::GetTypeById(801000001), 0);
    EXPECT_EQ(ResourceManager::GetTypeById(123456), 5);
}

TEST_F(ResourceManagerTest, EachCallerGetsItsOwnAndGivesItBack)
{
    using engine::GameObject;
    AddBundle("05/a.enc", {{"05001.prefab", Gltf()}});
    BundleModule& module = Start();
    ResourceManager& resources = ResourceManager::Instance();
    std::vector<GameObject*> made;
    const ResourceManager::OnResourceLoad<GameObject> take = [&](int64_t, GameObject* object) {
        made.push_back(object);
    };
    const ResourceManager::OnResourceLoad<GameObject> withdrawn = [&](int64_t, GameObject*) { FAIL(); };
    resources.LoadAssetAsync<GameObject>(5001, take);
    resources.LoadAssetAsync<GameObject>(5001, withdrawn);
    resources.LoadAssetAsync<GameObject>(5001, take);
    resources.UnLoadAsset<GameObject>(5001, withdrawn);
    RunUntil([&] { return made.size() == 2; });
    ASSERT_TRUE(made[0] && made[1]);
    EXPECT_NE(made[0], made[1]);
    EXPECT_EQ(module.GetAssetRequest("05001.prefab")->refCount, 2);
    resources.Destroy(made[0]);
    Frames(2);
    EXPECT_TRUE(module.GetAssetRequest("05001.prefab"));
    resources.Destroy(made[1]);
    Frames(2);
    EXPECT_FALSE(module.GetAssetRequest("05001.prefab"));
    EXPECT_FALSE(engine::World::The().Find("05001"));
}

TEST_F(ResourceManagerTest, SharedOnesAreCounted)
{
    AddBundle("a.enc", {{"note", "text"}});
    BundleModule& module = Start();
    ResourceManager& resources = ResourceManager::Instance();
    const auto first = resources.LoadAsset<engine::TextAsset>("note"),
               second = resources.LoadAsset<engine::TextAsset>("note");
    ASSERT_TRUE(first);
    EXPECT_EQ(first, second);
    resources.Destroy(first);
    Frames(2);
    EXPECT_TRUE(module.GetAssetRequest("note"));
    resources.Destroy(second);
    Frames(2);
    EXPECT_FALSE(module.GetAssetRequest("note"));
}

TEST_F(ResourceManagerTest, NoneIsAnswered)
{
    using engine::TextAsset;
    AddBundle("gone.enc", {{"gone", "text"}}, false);
    AddBundle("05/a.enc", {{"05001.prefab", Gltf()}});
    fs::remove(m_folder + "/server/Android/gone.enc");
    BundleModule& module = Start();
    ResourceManager& resources = ResourceManager::Instance();
    int answers = 0;
    const ResourceManager::OnResourceLoad<TextAsset, std::string> none = [&](std::string,
                                                                             std::shared_ptr<TextAsset> text) {
        EXPECT_FALSE(text);
        ++answers;
    };
    resources.LoadAssetAsync<TextAsset>("unknown", none);
    resources.LoadAssetAsync<TextAsset>("gone", none);
    RunUntil([&] { return answers == 2; });
    Frames(5);
    EXPECT_FALSE(module.GetAssetRequest("gone")) << "whoever gets none owes nothing";
    resources.LoadAssetAsync<TextAsset>("gone", none); // refused by now
    EXPECT_EQ(answers, 3);
    EXPECT_FALSE(resources.LoadAsset<TextAsset>("gone"));

    EXPECT_EQ(PurchasedCheck::Instance().FromXml("<root><pic_res><item>05</item><item>0812</item></pic_res></root>"),
              "");
    EXPECT_FALSE(resources.LoadAsset<engine::GameObject>(5001));
    const PurchasedCheck& check = PurchasedCheck::Instance();
    EXPECT_EQ(check.Count(), 1);
    EXPECT_TRUE(PurchasedCheck::Instance().IsNotPurchasedResource("812000001", ResourceKind::Object));
    EXPECT_FALSE(PurchasedCheck::Instance().IsNotPurchasedResource("813000001", ResourceKind::Object));
    EXPECT_FALSE(PurchasedCheck::Instance().IsNotPurchasedResource("0500000001", ResourceKind::Motion));
}

TEST_F(ResourceManagerTest, ScenesAndMotions)
{
    AddBundle("00/a.enc", {{"0000000001.scene", Gltf()}}, false);
    AddBundle("motion/a.enc", {});
    for (const char* name : {"1100010100", "1101060100", "1200010100", "1201060100"})
        AssetInfoDataPool::Instance().Add(name, AssetInfo{name, name, "motion/a.enc"});
    for (const auto& [name, row] : AssetInfoDataPool::Instance().Data())
        AssetInfoDataPool::Instance().OnItemLoadDone(*row);
    BundleModule& module = Start();
    ResourceManager& resources = ResourceManager::Instance();
    std::vector<int> results;
    const auto note = [&](const std::string&, int result) { results.push_back(result); };
    EXPECT_FALSE(resources.LoadScene("000000001", false, note));
    resources.LoadScene("0000000001", true, note);
    resources.LoadScene("0000000001", false, note);
    RunUntil([&] { return results.size() == 2; });
    EXPECT_THAT(results, ElementsAre(1, 0));
    const auto scene = engine::Scenes::Load("0000000001", true);
    RunUntil([&] { return scene->IsDone(); });
    EXPECT_EQ(scene->error, "");
    resources.UnLoadScene("0000000001");
    Frames(2);
    EXPECT_FALSE(engine::Scenes::IsLoaded("0000000001")) << "an additive one goes with its request";
    EXPECT_TRUE(module.GetSceneRequest("0000000001.scene")) << "the other";
    module.UnloadScene(module.LoadScene("0000000001.scene", false));
    RunUntil([] { return engine::Scenes::IsLoaded("0000000001"); }); // this kind enters it by itself

    resources.AddChangeMotionId("战士男走:战士女走,nonsense");
    EXPECT_EQ(resources.GetMotionId(0, 1, 1, 1), "1200010100");
    EXPECT_EQ(resources.GetMotionId(0, 1, 106, 1), "1201060100");
    EXPECT_EQ(resources.GetMotionId(0, 2, 1, 1), "1200010100");
    resources.AddChangeMotionId("");
    EXPECT_EQ(resources.GetMotionId(0, 1, 1, 1), "1100010100");
}

} // namespace

// The container against damage, and every kind of asset out of it.
#include "engine/assets/bundle.h"

#include "common/archive.h"
#include "common/file.h"
#include "engine/assets/object_template.h"
#include "engine/assets/scenes.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/world.h"
#include "engine/gfx/material.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/gfx/texture.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace engine;
using testing::HasSubstr;

namespace {

// Builds the smallest binary glTF that holds a tree: the header and one JSON chunk, with no chunk
// of binary data.
std::string Gltf(std::string text)
{
    // The chunk's length must be a multiple of four, and glTF pads JSON with spaces: 13 characters
    // become 16, and 16 stay 16.
    text.resize((text.size() + 3) / 4 * 4, ' ');
    // The version, the length of the whole file and the length of the chunk. The 20 are 12 bytes
    // of file header and 8 of chunk header, so a text of 16 gives 36 and 16.
    const uint32_t numbers[] = {2, uint32_t(20 + text.size()), uint32_t(text.size())};
    return "glTF" + std::string(reinterpret_cast<const char*>(numbers), sizeof numbers) + "JSON" + text;
}

// A mono sound of 16 bits at 8000 samples a second, so 800 samples last a tenth of a second.
std::string Wav(int samples)
{
    // The underscores stand where the file's length belongs. ReadWav starts behind them at byte 12
    // and doesn't look at it.
    std::string file = "RIFF____WAVEfmt ";
    const auto put = [&](uint32_t number, size_t size) { file.append(reinterpret_cast<const char*>(&number), size); };
    // The format chunk: its length of 16, then PCM, one channel, the rate, 16000 bytes a second, 2
    // bytes a sample and 16 bits.
    put(16, 4), put(1, 2), put(1, 2), put(8000, 4), put(16000, 4), put(2, 2), put(16, 2);
    file += "data";
    put(uint32_t(samples * 2), 4);
    return file + std::string(size_t(samples) * 2, '\1');
}

class BundleTest : public testing::Test {
protected:
    // The archive starts at an odd place behind other bytes, so a position counted from the start
    // of the file instead of the archive would show.
    static constexpr uint64_t kOffset = 13;

    BundleTest()
    {
        Clock::SetStep(5);
        std::filesystem::create_directories(m_folder);
    }
    ~BundleTest() override
    {
        World::End();
        std::filesystem::remove_all(m_folder);
    }

    // Replaces the one test file and leaves its bytes, the leading ones included, in m_bytes. The
    // level stays 0 for whatever is meant to open, because a bundle takes only uncompressed
    // entries.
    std::string Write(const std::vector<std::pair<std::string, std::string>>& entries, int level = 0)
    {
        common::ZipWriter zip(level);
        for (const auto& [name, bytes] : entries)
            zip.Add(name, bytes);
        m_bytes = std::string(kOffset, '?') + zip.Finish();
        EXPECT_TRUE(common::ReplaceFile(m_path, m_bytes));
        return m_path;
    }
    // Runs frames until the load is done, whether it is of an asset or a scene. The limit turns a
    // load that never ends into a failed test instead of a hanging one.
    template <class Load>
    static void Finish(const Load& load)
    {
        for (int frame = 0; frame < 5000 && !load->IsDone(); ++frame)
            World::The().Frame();
        EXPECT_TRUE(load->IsDone());
    }

    // The process number keeps test runs that go on at the same time out of each other's folder.
    const std::string m_folder = testing::TempDir() + "halvric-bundle-" + std::to_string(getpid());
    const std::string m_path = m_folder + "/test.enc";
    std::string m_bytes, m_error;
};

TEST_F(BundleTest, ReadsOnlyWhatItNeeds)
{
    std::vector<std::pair<std::string, std::string>> entries;
    for (int i = 0; i < 1000; ++i)
        entries.emplace_back("asset" + std::to_string(i), std::string(1000, char(i)));
    const auto file = BundleFile::Open(Write(entries), kOffset, m_error);
    ASSERT_TRUE(file) << m_error;
    EXPECT_EQ(file->Count(), 1000u);
    const uint64_t opening = file->BytesRead();
    // A directory record takes 46 bytes and a name of at most 8 here, so the thousand stay below
    // 60000 bytes, while the assets hold a million.
    EXPECT_LT(opening, 1000 * 60u) << "the directory and no asset";
    EXPECT_EQ(file->Read("asset700", m_error), entries[700].second);
    // The 100 leave room for the header in front of the entry's bytes, which is 30 bytes and the
    // name.
    EXPECT_LE(file->BytesRead() - opening, 1000 + 100u);
    // The names end at asset999, so this one is just past the last.
    EXPECT_FALSE(file->Read("asset1000", m_error));
    EXPECT_THAT(m_error, HasSubstr("test.enc has no asset1000"));
}

// Whatever is missing or changed: the bytes of an asset are right, or there are none.
TEST_F(BundleTest, DamageIsNoticed)
{
    const std::vector<std::pair<std::string, std::string>> entries = {{"a", "first"}, {"folder/b", "the second"}};
    // Write has to run first, as it fills m_bytes; the comma sees to that order.
    const std::string whole = (Write(entries), m_bytes);
    // Puts the bytes in the file's place and tries everything on them. With mayOpen false the file
    // must be refused; with true both outcomes are fine, but a refusal has to name the file.
    const auto check = [&](const std::string& bytes, bool mayOpen) {
        common::ReplaceFile(m_path, bytes);
        m_error.clear();
        const auto file = BundleFile::Open(m_path, kOffset, m_error);
        EXPECT_TRUE(mayOpen || !file);
        EXPECT_TRUE(file || m_error.find("test.enc") != m_error.npos);
        for (const auto& [name, content] : entries) {
            const auto read = file ? file->Read(name, m_error) : std::nullopt;
            // A read that gives nothing counts as right here, so only wrong bytes fail.
            EXPECT_EQ(read.value_or(content), content);
        }
    };
    // Every shorter length, from the empty file through cuts inside the leading bytes to the one
    // that lacks just the last byte.
    for (size_t size = 0; size < whole.size(); ++size)
        check(whole.substr(0, size), false);
    // Starts at the archive, since nobody reads the bytes before it and changing them proves
    // nothing. The three changes flip the lowest bit, the highest bit and all eight.
    for (size_t at = kOffset; at < whole.size(); ++at)
        for (const int change : {1, 0x80, 0xff}) {
            std::string changed = whole;
            changed[at] = char(changed[at] ^ change);
            // Such a file may open: a change inside an asset's bytes shows only when that asset is
            // read and its check sum compared.
            check(changed, true);
        }
    EXPECT_FALSE(BundleFile::Open(m_folder, kOffset, m_error));
    EXPECT_FALSE(BundleFile::Open(m_folder + "/none", kOffset, m_error));
    // Level 6 makes the 500 equal letters a compressed entry, which Open must refuse.
    EXPECT_FALSE(BundleFile::Open(Write({{"a", std::string(500, 'a')}}, 6), kOffset, m_error)) << "compressed";
}

TEST_F(BundleTest, LoadsEveryKind)
{
    std::vector<LooseSprite> sprites = {{"sword", Picture({8, 4}, {255, 0, 0, 255})}};
    // The page's name has to be that of the entry below, because the atlas loader reads its
    // picture from the same bundle by this name.
    const PackedSprites atlas = *PackSprites(std::move(sprites), "page.png");
    // One tree serves as template, clip and scene: a body with an inactive hand below it, and an
    // animation without channels.
    const std::string tree = Gltf(R"({"scene":0,"scenes":[{"nodes":[0]}],"nodes":[
        {"name":"body","translation":[1,2,3],"children":[1]},{"name":"hand","extras":{"tag":"Bone","active":false}}],
        "animations":[{"name":"wave","channels":[],"samplers":[]}]})");
    const std::vector<std::pair<std::string, std::string>> entries = {
        {"note", "text"},
        {"empty", "{}"},
        {"0500001.prefab", tree},
        {"0100000001.anim", tree},
        {"19.spriteatlas", atlas.text},
        {"page.png", atlas.page.EncodePng()},
        {"UI/Test.shader", "void main() { result = colour; }"},
        {"Sound/a", Wav(800)},
        {"0000000001.scene", tree}};
    const auto bundle = Bundle::Open(Write(entries), kOffset, m_error);
    ASSERT_TRUE(bundle) << m_error;
    constexpr std::pair<const char*, AssetKind> kAll[] = {{"note", AssetKind::Text},
                                                          {"note", AssetKind::Bytes},
                                                          {"0500001.prefab", AssetKind::Template},
                                                          {"0100000001.anim", AssetKind::Clip},
                                                          {"19.spriteatlas", AssetKind::Atlas},
                                                          {"page.png", AssetKind::Texture},
                                                          {"UI/Test.shader", AssetKind::Shader},
                                                          {"Sound/a", AssetKind::Audio},
                                                          {"0000000001.scene", AssetKind::Scene}};
    for (const auto& [name, kind] : kAll) {
        const std::shared_ptr<AssetLoad> later = bundle->LoadAsync(name, kind);
        Finish(later);
        // The first load still holds its asset, so loading the same name and kind again must give
        // the same object. The note is asked for as two kinds, each with its own check.
        const Asset now = bundle->Load(name, kind, m_error);
        EXPECT_TRUE(now) << name << ": " << m_error;
        EXPECT_EQ(now.object, later->asset.object) << name << " is loaded once";
        EXPECT_EQ(now.kind, kind);
    }
    // The shader is registered by the finishing step, under the entry's name without its ending.
    EXPECT_TRUE(Shaders::Has("UI/Test"));
    EXPECT_EQ(bundle->Load("19.spriteatlas", AssetKind::Atlas, m_error).As<SpriteAtlas>()->Find("sword")->Size(),
              glm::vec2(8, 4));
    EXPECT_NEAR(bundle->Load("Sound/a", AssetKind::Audio, m_error).As<AudioClip>()->Seconds(), 0.1, 0.001);

    // The tree has a single root, so the object is that root and bears the template's name instead
    // of "body".
    GameObject* object = bundle->Load("0500001.prefab", AssetKind::Template, m_error).As<ObjectTemplate>()->Make();
    EXPECT_EQ(object->Name(), "0500001");
    // The file says 1, 2, 3: z changes its sign on the way from glTF into the engine.
    EXPECT_EQ(object->Place().Position(), glm::vec3(1, 2, -3));
    ASSERT_TRUE(object->Find("hand"));
    EXPECT_EQ(object->Find("hand")->tag, "Bone");
    EXPECT_FALSE(object->Find("hand")->IsActive());

    // Not what they are asked for.
    for (const std::string name : {"note", "empty"})
        for (const AssetKind kind : {AssetKind::Texture, AssetKind::Atlas, AssetKind::Audio, AssetKind::Template}) {
            // The note isn't JSON at all and the other is JSON with nothing in it, so both the
            // parsing and the checks behind it are tried.
            const std::shared_ptr<AssetLoad> load = bundle->LoadAsync(name, kind);
            Finish(load);
            EXPECT_FALSE(load->asset);
            EXPECT_THAT(load->error, HasSubstr(name + " of bundle " + m_path));
        }
}

TEST_F(BundleTest, KeepsItsAssetsUntilItGoes)
{
    auto bundle = Bundle::Open(Write({{"a", "text"}, {"b", "text"}}), kOffset, m_error);
    // The Asset that Load returns is gone at the end of this line, so from here on only the bundle
    // keeps "a" alive.
    std::weak_ptr<void> free = bundle->Load("a", AssetKind::Text, m_error).object;
    const Asset held = bundle->Load("b", AssetKind::Text, m_error);
    EXPECT_FALSE(free.expired());
    // Frees "a", which nobody outside the bundle holds, and spares "b", which the next load must
    // find as the same object.
    Bundle::FreeUnusedAssets();
    EXPECT_TRUE(free.expired());
    EXPECT_EQ(bundle->Load("b", AssetKind::Text, m_error).object, held.object);

    // A load that its bundle doesn't live to see ends with an error.
    const std::shared_ptr<AssetLoad> late = bundle->LoadAsync("a", AssetKind::Text);
    // No frame has run since the load began, so it loses its bundle before it can be finished.
    bundle = nullptr;
    Finish(late);
    EXPECT_FALSE(late->asset);
    EXPECT_NE(late->error, "");
    EXPECT_EQ(held.As<TextAsset>()->text, "text");
}

TEST_F(BundleTest, ScenesComeAndGo)
{
    const auto scene = [](const char* name) {
        // The doubled braces are single ones to fmt; only the pair inside the quotes takes the
        // name.
        return Gltf(fmt::format(R"({{"scenes":[{{"nodes":[0]}}],"nodes":[{{"name":"{}"}}]}})", name));
    };
    const auto bundle = Bundle::Open(
        Write({{"one.scene", scene("First")}, {"two.scene", scene("Second")}, {"more.scene", scene("More")}}), kOffset,
        m_error);
    GameObject::Create("Stays")->KeepAcrossScenes();
    GameObject::Create("Goes");
    Finish(Scenes::Load("one", false));
    // An additive load leaves "First" in place and doesn't change which scene is current.
    Finish(Scenes::Load("more", true));
    World::The().Frame();
    EXPECT_TRUE(World::The().Find("Stays") && World::The().Find("First") && World::The().Find("More"));
    EXPECT_FALSE(World::The().Find("Goes"));
    EXPECT_EQ(Scenes::Current(), "one");
    Scenes::Unload("more");
    // Unload only marks the objects; they go at the end of this frame.
    World::The().Frame();
    EXPECT_FALSE(World::The().Find("More") || Scenes::IsLoaded("more"));

    // Both start before a frame runs. The second raises the number of the last replacing load, so
    // the first finds its own outdated and enters nothing.
    const std::shared_ptr<SceneLoad> overtaken = Scenes::Load("two", false), last = Scenes::Load("one", false);
    Finish(overtaken);
    Finish(last);
    EXPECT_NE(overtaken->error, "");
    EXPECT_EQ(last->error, "");
    EXPECT_EQ(Scenes::Current(), "one");
    const std::shared_ptr<SceneLoad> unknown = Scenes::Load("three", false);
    Finish(unknown);
    EXPECT_THAT(unknown->error, HasSubstr("three"));
    EXPECT_TRUE(World::The().Find("First")) << "a scene that can't come leaves the present one";
}

TEST(GltfTreeTest, RefusesWhatIsNoTree)
{
    // Each must be refused with a reason. The cut file ends 6 characters into its JSON, behind the
    // 20 bytes of headers, and "no JSON" has a correct container around a broken text.
    const std::pair<const char*, std::string> files[] = {
        {"nothing", ""},
        {"no glTF", std::string(40, 'a')},
        {"cut", Gltf(R"({"nodes":[]})").substr(0, 26)},
        {"no JSON", Gltf("{nodes")},
        {"a circle", Gltf(R"({"scenes":[{"nodes":[0]}],"nodes":[{"children":[1]},{"children":[0]}]})")},
        {"a circle beside the scene", Gltf(R"({"nodes":[{"children":[1]},{"children":[0]},{"children":[0]}]})")},
        {"a child that isn't there", Gltf(R"({"scenes":[{"nodes":[0]}],"nodes":[{"children":[7]}]})")},
        {"a scene that isn't there", Gltf(R"({"scene":3,"scenes":[{"nodes":[0]}],"nodes":[{}]})")},
        {"two numbers for three", Gltf(R"({"scenes":[{"nodes":[0]}],"nodes":[{"translation":[1,2]}]})")}};
    // A chain of 100000 nodes, each the only child of the one before. It has no circle and is
    // refused for its depth, which could exhaust the stack of anything that walks the tree by
    // recursion.
    std::string chain = R"({"scenes":[{"nodes":[0]}],"nodes":[)";
    for (int i = 1; i < 100000; ++i)
        chain += fmt::format(R"({{"children":[{}]}},)", i);
    GltfTree deep;
    std::string fault;
    EXPECT_FALSE(deep.Read(Gltf(chain + "{}]}"), fault));
    for (const auto& [name, bytes] : files) {
        GltfTree tree;
        std::string why;
        EXPECT_FALSE(tree.Read(bytes, why)) << name;
        EXPECT_NE(why, "") << name;
    }
}

} // namespace

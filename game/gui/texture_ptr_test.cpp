#include "game/gui/texture_ptr.h"

#include "game/base/executors.h"
#include "game/base/timer_manager.h"
#include "game/data/anim_info.h"
#include "game/gui/texture_file_reader.h"
#include "game/index/resource_index.h"
#include "game/session/cloud_mode.h"
#include "game/session/user_image_manager.h"

#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include <thread>
#include <unistd.h>

namespace {

struct TexturePtrTest : testing::Test {
    // Without drawing, whoever asks for a bundle's picture gets none at once.
    TexturePtrTest()
    {
        CloudMode::CloudUnRenderImages = true;
        for (const int64_t id : {1900100100, 1900100104, 1700000001, 1900200000, 1900200001, 1900200002, 1900200020})
            GUIAtlasDataPool::Instance().Add(id, {.Name = id});
        AnimInfoDataPool::Instance().Add("19002", {.ID = "19002", .Elipse = 100});
    }
    ~TexturePtrTest() override
    {
        CloudMode::CloudUnRenderImages = false;
        GUIAtlasDataPool::Instance().Clear();
        AnimInfoDataPool::Instance().Clear();
    }

    TexturePtr pictures;
};

} // namespace

TEST_F(TexturePtrTest, KeepsStillPicturesAndStepsMovingOnes)
{
    pictures.SetImage(1900100100);
    pictures.SetImage(1900100104);
    EXPECT_EQ(pictures.GetFrameNum(), 2);
    pictures.GetTexture(1700000001); // of no table that windows show
    pictures.GetTexture(1900100101); // there is none
    EXPECT_EQ(pictures.GetFrameNum(), 2);

    pictures.SetImage(1900200001);
    EXPECT_TRUE(pictures.IsAminal());
    EXPECT_EQ(pictures.GetFrameNum(), 3); // up to the first gap, from the block's start
    uint32_t& now = TimerManager::Instance().g_curTime;
    now = 1000;
    for (int i = 0; i < 3; ++i, now += 250)
        pictures.GetTexture(1900200001);
    EXPECT_EQ(pictures.GetCurCount(), 2u); // one step a call, however late
    pictures.Clear();
    EXPECT_EQ(pictures.GetFrameNum(), 0);
}

TEST_F(TexturePtrTest, ReadsTheUsersOwnFilesOnce)
{
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / fmt::format("user_images.{}", getpid());
    UserImageManager& files = UserImageManager::Instance();
    files.userImageFilePath = folder.string() + "/";
    std::filesystem::create_directories(folder / "19" / "009");
    const std::string good = (folder / "19/009/1900900001.png").string(),
                      bad = (folder / "19/009/1900900002.png").string();
    ASSERT_TRUE(engine::Picture({4, 2}, {255, 0, 0, 255}).SavePng(good));
    std::ofstream(bad) << "no picture";
    files.AddFileNameToPatch();

    pictures.GetTexture(1900900001);
    pictures.GetTexture(1900900002);
    ASSERT_TRUE(pictures.GetTexture(1900900001));
    EXPECT_EQ(pictures.GetTexture(1900900001)->Size(), glm::vec2(4, 2));
    std::filesystem::copy_file(good, bad, std::filesystem::copy_options::overwrite_existing);
    EXPECT_FALSE(pictures.GetTexture(1900900002)); // not read again for each frame
    std::filesystem::remove_all(folder);
}

TEST(TextureFileReader, TellsEveryoneWhoWaits)
{
    const std::string file = std::filesystem::temp_directory_path() / fmt::format("picture.{}.png", getpid());
    ASSERT_TRUE(engine::Picture({3, 5}, {}).SavePng(file));
    Executors::Create();
    TextureFileReader& reader = TextureFileReader::Instance();
    int good = 0, bad = 0;
    const TextureFileReader::CallBack count = [&](const std::string&, std::shared_ptr<engine::Texture> texture) {
        ++(texture ? good : bad);
    };
    const TextureFileReader::CallBack unwanted = [](const std::string&, const auto&) { FAIL(); };
    reader.LoadAsyn("", file, count);
    reader.LoadAsyn("", file, count);
    reader.LoadAsyn("", file, unwanted);
    reader.UnLoad(file, unwanted);
    reader.LoadAsyn("file:///no/such/picture.png", file + ".gone", count);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (good + bad < 3 && std::chrono::steady_clock::now() < end) {
        engine::World::The().Frame();
        std::this_thread::yield();
    }
    EXPECT_EQ(good, 2);
    EXPECT_EQ(bad, 1);
    Executors::Destroy();
    engine::World::End();
    std::filesystem::remove(file);
}

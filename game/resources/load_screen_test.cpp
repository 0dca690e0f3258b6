#include "game/resources/load_screen.h"

#include "common/file.h"
#include "game/session/server_list.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

#include <gmock/gmock.h>

#include <filesystem>

using engine::ui::Image;
using engine::ui::Text;
using testing::HasSubstr;

namespace {

class LoadScreenTest : public testing::Test {
protected:
    LoadScreenTest()
    {
        m_says = LoadManager();
        engine::Clock::SetStep(20);
        engine::Screen::Report({1280, 720}, {1280, 720}, 96);
        engine::Folders::Set(m_folder + "/package", m_folder + "/data");
        ServerCfgMgr::Instance().FromXml(
            R"(<root><class><group name="website"><data name="m_AreaID" value="7"/></group></class></root>)");
        Put("StartBack0", {1280, 720});
        Put("ProgressBar", {600, 10});
        for (int i = 0; i < 8; ++i)
            Put("ProgressEffect" + std::to_string(i), {110, 20});
    }
    ~LoadScreenTest() override
    {
        m_screen.Destory();
        engine::World::End();
        std::filesystem::remove_all(m_folder);
    }

    void Put(const std::string& name, glm::ivec2 size, const std::string& folder = "/package")
    {
        const std::string place = m_folder + folder + "/GUIRes/Start/";
        std::filesystem::create_directories(place);
        EXPECT_TRUE(engine::Picture(size, {1, 2, 3, 255}).SavePng(place + name + ".png"));
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            m_screen.Update();
            engine::World::The().Frame();
        }
    }
    template <class Part>
    static Part& Find(const char* name)
    {
        return *engine::World::The().Find(std::string("Load_Root/") + name)->Get<Part>();
    }
    // What the background shows; its pictures have different widths.
    static float BackWidth() { return Find<Image>("Background").Box().Size().x; }

    const std::string m_folder = testing::TempDir() + "halvric-load-screen-" + std::to_string(getpid());
    LoadScreen& m_screen = LoadScreen::Instance();
    LoadManager& m_says = LoadManager::Instance();
};

TEST_F(LoadScreenTest, TheBarAndItsSparkle)
{
    std::string settings;
    for (const char* name : {"ProgressBackY", "ProgressBarY", "ProgressEffectX", "ProgressEffectY", "ProgressX"})
        settings += fmt::format("{}=\"0\" ", name);
    common::ReplaceFile(PathUtility::GetExtraPath("Setting/LoadingSetting.xml"),
                        "<LoadingSetting><a " + settings + R"(StartEffectX="10" StretchBG="0"/></LoadingSetting>)");
    m_screen.OnInitialization();
    Frames(60);
    EXPECT_EQ(m_screen.PercentWidth(), 600);
    const Image& sparkle = Find<Image>("ProgressEffect");
    m_says.SetPercent(0.01f);
    Frames(1);
    EXPECT_FALSE(sparkle.IsEnabled());
    m_says.SetPercent(0.5f);
    Frames(1);
    EXPECT_TRUE(sparkle.IsEnabled());
    EXPECT_EQ(sparkle.Box().Position(), glm::vec2(-55, 110 - 360));
    EXPECT_EQ(Find<Image>("Progress").FillAmount(), 0.5f);
}

TEST_F(LoadScreenTest, ErrorsStay)
{
    m_says.SetErrorText("first");
    m_says.SetErrorText("second");
    m_screen.OnInitialization();
    Frames(2);
    EXPECT_EQ(Find<Text>("ErrorText").String(), "second");
    m_says.SetText("step");
    m_says.ForbiddenEnter = true;
    m_says.SetText("next step");
    m_says.SetErrorText("third");
    Frames(1);
    EXPECT_EQ(Find<Text>("ProgressText").String(), "step");
    EXPECT_EQ(Find<Text>("ErrorText").String(), "second\nthird");
    EXPECT_THAT(Find<Text>("WarningText").String(), HasSubstr("游戏加载出现错误"));
    m_screen.Destory();
    Frames(2);
    EXPECT_FALSE(engine::World::The().Find("Load_Root"));
}

TEST_F(LoadScreenTest, BackgroundsChange)
{
    Put("StartBack0", {1200, 720}, "/data/Resource3D/Extra/7"); // the area's own
    Put("StartBack1", {1100, 720});
    Put("StartBack2", {1000, 720});
    std::map<std::string, int> globals = {
        {"ChangeBackPictureTime", 1000}, {"LoadingImageCount", 3}, {"BackPictureNum", 3}};
    const auto global = [&](const char* name, int otherwise) {
        return globals.contains(name) ? globals[name] : otherwise;
    };
    m_screen.OnInitialization();
    m_screen.UpdateBack(global);
    std::vector<float> seen;
    for (int i = 0; i < 250; ++i) {
        Frames(1);
        if (BackWidth() > 0 && (seen.empty() || seen.back() != BackWidth()))
            seen.push_back(BackWidth());
    }
    EXPECT_THAT(seen, testing::ElementsAre(1200, 1100, 1000, 1200, 1100));

    // By chance, and fading; a picture that isn't there leaves the present one.
    globals = {{"ChangeBackPictureTime", 1000}, {"LoadingImageCount", 2}};
    std::filesystem::remove(m_folder + "/package/GUIRes/Start/StartBack1.png");
    m_screen.OnInitialization();
    m_screen.UpdateBack(global);
    float faintest = 1;
    for (int i = 0; i < 200; ++i) {
        Frames(1);
        faintest = std::min(faintest, Find<Image>("Background").Colour().a);
    }
    EXPECT_EQ(BackWidth(), 1200);
    EXPECT_EQ(Find<Image>("Background").Colour().a, 1);
    Put("StartBack1", {1100, 720});
    for (int i = 0; i < 200 && BackWidth() != 1100; ++i) {
        Frames(1);
        faintest = std::min(faintest, Find<Image>("Background").Colour().a);
    }
    EXPECT_EQ(BackWidth(), 1100);
    EXPECT_EQ(faintest, 0);
}

} // namespace

#include "game/gui/gui_form_manager.h"

#include "game/gui/testing/window_test.h"
#include "game/gui/wnd_pos_mgr.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"

#include "common/file.h"
#include "engine/core/device.h"

#include <gmock/gmock.h>

#include <filesystem>

#include <unistd.h>

namespace fs = std::filesystem;
using testing::Optional;

namespace {

// Only their names are those of the game's.
struct AchieveWnd : RDWndBase {
    explicit AchieveWnd(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM()) {}
};

struct BigMapWindow : RDWndBase {
    explicit BigMapWindow(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM()) {}
};

class Forms : public WindowTest {
protected:
    ~Forms() override { Manager().CloseClass<AchieveWnd>(); }
    static GUIFormManager& Manager() { return GUIFormManager::Instance(); }
};

TEST_F(Forms, ScriptsKnowWindowsByName)
{
    constexpr const char* kName = "成就";
    GUIFormManager::Know<AchieveWnd>();
    EXPECT_FALSE(Manager().GetWndByName(kName));
    Manager().ShowWndByName("没有的");
    Manager().ShowWndByName(kName);
    RDWndBase* window = Manager().GetWndByName(kName);
    ASSERT_TRUE(window);
    EXPECT_EQ(window, Manager().GetClass<AchieveWnd>());

    Manager().CloseWndByName(kName);
    EXPECT_FALSE(Manager().GetWndByName(kName));
    EXPECT_FALSE(window->IsLiveM());
}

TEST_F(Forms, AButtonBringsUpWhatItWouldCloseUnseen)
{
    GUIFormManager::Know<AchieveWnd>();
    GUIFormManager::Know<BigMapWindow>();
    for (const char* const name : {"AchieveWnd", "BigMapWindow"}) {
        Manager().ShowByName(name);
        RDWndBase* const window = Manager().GetByName(name);
        window->SetSizeM(100, 100);
        window->SetIsESCClose(true);
        Pass();
    }
    const auto isSought = [](const char* name) { return Manager().GetByName(name)->IsSought(); };
    Manager().ShowByName("AchieveWnd"); // as a server's answer does: it is open already
    Pass();
    {
        const auto player = m_windows->HearPlayer();
        EXPECT_TRUE(isSought("AchieveWnd"));
        Manager().ToggleByName("AchieveWnd");
        EXPECT_FALSE(isSought("AchieveWnd"));
        EXPECT_TRUE(isSought("BigMapWindow"));
        RDWndBase& map = *Manager().GetByName("BigMapWindow");
        map.SetPosM(100, 0); // side by side, both are seen
        EXPECT_FALSE(map.IsSought());
        map.SetPosM(0, 0);
        map.SetVisibleM(false); // it wouldn't be seen above, either
        EXPECT_FALSE(map.IsSought());
        map.SetVisibleM(true);
    }
    for (const char* const name : {"BigMapWindow", "AchieveWnd"}) { // scripts close what is open
        Manager().ToggleByName(name);
        EXPECT_FALSE(Manager().GetByName(name));
    }
}

TEST_F(Forms, SomeMapsHideTheBigOne)
{
    GUIFormManager::Know<BigMapWindow>();
    GameStatus::Instance().m_ForbidShowBigMap = true;
    Manager().ShowWndByName("大地图");
    EXPECT_FALSE(Manager().GetClass<BigMapWindow>());
    GameStatus::Instance().m_ForbidShowBigMap = false;
    Manager().ShowWndByName("大地图");
    EXPECT_TRUE(Manager().GetClass<BigMapWindow>());
    Manager().CloseClass<BigMapWindow>();
}

TEST_F(Forms, LeavingTheWorldLeavesTheChoiceOfServers)
{
    auto* servers = new RDWndBase("ServerSelect", Desktop());
    WndRef other = new RDWndBase("Other", Desktop());
    WndRef question = new RDWndBase("Question", Desktop());
    m_windows->PushPopUpDialogM(*question.Get());
    Manager().ShowClass<AchieveWnd>();
    Pass();
    Manager().CloseAllSenceGUI();
    Pass();
    EXPECT_FALSE(other || question || Manager().GetClass<AchieveWnd>());
    EXPECT_TRUE(servers->IsLiveM());
    EXPECT_FALSE(m_windows->GetCurPopUpDialogM());
}

TEST_F(Forms, NoticesHaveNumberedColours)
{
    EXPECT_EQ(Manager().GetColor(8).Color(), 0xff000084);
    EXPECT_EQ(Manager().GetColor(99).Color(), 0u);
    Manager().GetColorMap()[99] = RDColor(0xff123456);
    EXPECT_EQ(Manager().GetColor(99).Color(), 0xff123456);
    Manager().GetColorMap().erase(99);
}

class Places : public WindowTest {
protected:
    Places()
    {
        fs::remove_all(m_root);
        engine::Folders::Set(m_root + "/package", m_root + "/data");
        EXPECT_TRUE(common::ReplaceFile(PathUtility::GetResource3DPath("Setting/WndPosMgr.xml"),
                                        R"(<root><wnd name="Left" x="-5" y="9" defx="30" defy="40"/></root>)"));
        EXPECT_TRUE(Mgr().LoadConfig());
    }
    ~Places() override
    {
        Mgr().Clear();
        fs::remove_all(m_root);
    }
    static WndPosMgr& Mgr() { return WndPosMgr::Instance(); }
    // As the next start finds it.
    static void Reload()
    {
        Mgr().Clear();
        ASSERT_TRUE(Mgr().LoadConfig());
    }
    const std::string m_root = fs::temp_directory_path() / ("places_" + std::to_string(getpid()));
};

TEST_F(Places, HoldOnOtherScreens)
{
    auto* window = new RDWndBase("Bag", Desktop());
    EXPECT_FALSE(Mgr().GetWndRawPos(window));
    const struct {
        ePosRelativeType type;
        RDPoint put, kept, onLargerScreen;
    } cases[] = {
        {ePosRelativeType_AbsolutePos, {100, 50}, {100, 50}, {100, 50}},
        {ePosRelativeType_MainWndPctRel, {320, 360}, {25, 50}, {500, 500}},
        {ePosRelativeType_WndSizeRel, {540, 5000}, {50, 100}, {900, 900}},
    };
    for (const auto& [type, put, kept, onLarger] : cases) {
        Mgr().SetMainWndSize(1280, 720);
        ASSERT_TRUE(Mgr().GetWndPos(window, type, {200, 100}));
        Mgr().SetWndPos(window, put, {200, 100});
        Reload();
        EXPECT_THAT(Mgr().GetWndRawPos(window), Optional(kept));
        EXPECT_THAT(Mgr().GetWndPosType(window), Optional(type));
        Mgr().SetMainWndSize(2000, 1000);
        EXPECT_THAT(Mgr().GetWndPos(window, type, {200, 100}), Optional(onLarger));
    }
    Mgr().SetMainWndSize(200, 100); // as large as the window
    Mgr().SetWndPos(window, {7, 7}, {200, 100});
    EXPECT_THAT(Mgr().GetWndRawPos(window), Optional(RDPoint{0, 0}));
}

TEST_F(Places, ReturnToTheirDefaults)
{
    auto* window = new RDWndBase("Left", Desktop());
    EXPECT_THAT(Mgr().GetWndPos(window, ePosRelativeType_AbsolutePos), Optional(RDPoint{30, 40})); // it was outside
    Mgr().SetWndRawPos(window, {-7, 600});
    Mgr().SetWndData(window, "open");
    Reload();
    EXPECT_THAT(Mgr().GetWndRawPos(window), Optional(RDPoint{0, 600}));
    EXPECT_THAT(Mgr().GetWndData(window), Optional(std::string("open")));
    Mgr().ResetDefaultPosAll();
    EXPECT_THAT(Mgr().GetWndRawPos(window), Optional(RDPoint{30, 40}));
}

} // namespace

#include "game/player/game_proc.h"

#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_calls.h"
#include "game/gui/testing/window_test.h"
#include "game/player/player_self.h"
#include "game/roles/testing/test_town.h"
#include "game/session/game_status.h"
#include "game/stores/gui_data_manager.h"

#include <gmock/gmock.h>

namespace {

namespace Key = engine::Key;
using testing::ElementsAre;
using testing::IsEmpty;

// Hears of what the scene gets, and has under the pointer what the test says.
class HeardProc : public GameProc {
public:
    std::optional<RoleUnderPointer> RoleMouseOn() const override { return under; }

    std::vector<int> told; // messages
    std::optional<RoleUnderPointer> under;
    bool isItem = false;

protected:
    void TapRoles(int msg) override { told.push_back(msg); }
    bool MouseOnItem() const override { return isItem; }
};

class Taps : public WindowTest {
protected:
    Taps()
    {
        GameStatus::Instance().m_IsEnterGame = true;
        GameStatus::Instance().m_PlayerSelfID = 11;
    }
    ~Taps() override
    {
        GameStatus::Instance().m_IsEnterGame = false;
        GameStatus::Instance().m_PlayerSelfID = 0;
    }
    void Send(int msg, float x, float y, int finger)
    {
        proc.WndProc(msg, 0, x, y, finger);
        for (const int heard : std::exchange(proc.told, {}))
            told.push_back(fmt::format("{}:{}", heard == LBUTTONDOWN ? "down" : "move", finger));
    }
    HeardProc proc;
    std::vector<std::string> told;
};

// Keeps what it would use.
class SkilfulSelf : public PlayerSelf {
public:
    using PlayerSelf::UseSkill;
    void UseSkill(uint16_t skill) override { used.push_back(skill); }
    std::vector<uint16_t> used;
};

class Skills : public testing::Test {
protected:
    Skills()
    {
        GameStatus::Instance().m_IsEnterGame = true;
        for (uint16_t slot = 0; slot < SkillHotKeyData::SIZE; ++slot) {
            GUIDataManager::Instance().m_SkillHotKey.HotKeySkill[slot] = uint16_t(100 + slot);
            if (slot != 1)
                Self().m_PlayerSkillList.push_back({.ID = uint16_t(100 + slot)});
        }
        m_windows.Open();
    }
    ~Skills() override
    {
        GUIDataManager::Instance().m_SkillHotKey = {};
        GameStatus::Instance().m_IsEnterGame = false;
        engine::Input::Reset();
    }
    static SkilfulSelf& Self() { return static_cast<SkilfulSelf&>(TestTown::Me()); }
    std::vector<uint16_t> Used() { return std::exchange(Self().used, {}); }
    void Hold(int key) { Send(KEYDOWN, engine::KeyEvent::Down, key); }
    void Release(int key) { Send(KEYUP, engine::KeyEvent::Up, key); }
    void Wait(uint32_t milliseconds)
    {
        TimerManager::Instance().g_curTime += milliseconds;
        GameProc::Instance().Render();
    }

private:
    void Send(int msg, engine::KeyEvent::Kind kind, int key)
    {
        engine::Input::Send({.kind = kind, .key = key});
        engine::Input::BeginFrame();
        GameProc::Instance().WndProc(msg, uint32_t(key), 0, 0, 0);
    }

    const DoorFilled<NodeRef<Player>()> m_make{RoleManager::MakePlayerSelf,
                                               []() -> NodeRef<Player> { return Node::Make<SkilfulSelf>(); }};
    const TestTown m_town;
    TestWindows m_windows;
};

} // namespace

TEST_F(Taps, OneFingerOwnsTheSceneFromPressToRelease)
{
    const auto told = [this] { return std::exchange(this->told, {}); };
    Send(LBUTTONDOWN, 600, 300, 1);
    Send(LBUTTONDOWN, 700, 300, 2);
    Send(MOUSEMOVE, 610, 300, 1);
    Send(MOUSEMOVE, 710, 300, 2);
    EXPECT_THAT(told(), ElementsAre("down:1", "move:1"));
    Send(LBUTTONUP, 700, 300, 2);
    Send(MOUSEMOVE, 620, 300, 1);
    EXPECT_THAT(told(), ElementsAre("move:1")) << "another finger's release changes nothing";
    Send(LBUTTONUP, 620, 300, 1);
    Send(LBUTTONDOWN, 700, 300, 2);
    EXPECT_THAT(told(), ElementsAre("down:2"));
}

TEST_F(Taps, AReleaseOverAWindowLetsTheSceneGo)
{
    Send(LBUTTONDOWN, 600, 300, 1);
    auto* const button = new RDWndButton("Late", Desktop(), 0, 500, 200, 200, 200);
    button->SetDragItemIn(true); // takes releases of fingers that it doesn't hold
    button->SetOnLButtonUp([](EventDataD&) {});
    Pass();
    Send(LBUTTONUP, 600, 300, 1);
    button->CloseM();
    Pass(500);
    told.clear();
    Send(LBUTTONDOWN, 600, 300, 2);
    EXPECT_THAT(told, ElementsAre("down:2"));
}

TEST_F(Skills, RepeatWhileTheirKeyIsHeld)
{
    Hold(Key::F1 + 2);
    Hold(Key::F1 + 2); // the system repeats it too
    EXPECT_THAT(Used(), ElementsAre(102));
    Wait(50);
    EXPECT_THAT(Used(), IsEmpty());
    Wait(1);
    Wait(51);
    EXPECT_THAT(Used(), ElementsAre(102, 102));
    Release(Key::F1 + 2);
    Wait(60);
    EXPECT_THAT(Used(), IsEmpty());

    Hold(Key::F1 + 1);
    EXPECT_THAT(Used(), IsEmpty()) << "not learned";
    Release(Key::F1 + 1);
    Hold(Key::LeftControl);
    Hold(Key::F1 + 3);
    EXPECT_THAT(Used(), ElementsAre(111));
    Release(Key::F1 + 3);
    Release(Key::LeftControl);
}

TEST_F(Skills, OfABarWithKeysOfItsOwnAreUsedOnce)
{
    bool hasOwn = false;
    const DoorFilled<bool(int, bool)> bar(GameProc::UseSkillBarKey, [](int, bool) { return true; });
    const DoorFilled<bool()> own(GameProc::HasOwnSkillKeys, [&] { return hasOwn; });
    Hold(Key::F1);
    Release(Key::F1);
    EXPECT_THAT(Used(), ElementsAre(100));
    hasOwn = true;
    Hold(Key::F1);
    Release(Key::F1);
    EXPECT_THAT(Used(), IsEmpty());
}

TEST_F(Taps, TwoPressesOfTheBackKeyLeave)
{
    int left = 0;
    const DoorFilled<void()> quit(GameProc::QuitGame, [&] { ++left; });
    GameStatus::Instance().m_IsEnterGame = false;
    TimerManager::Instance().g_curTime = 0; // is a time like any other
    proc.onClickBackKey();
    TimerManager::Instance().g_curTime += 2000;
    proc.onClickBackKey();
    EXPECT_EQ(left, 0) << "too late: the first one again";
    TimerManager::Instance().g_curTime += 1999;
    proc.onClickBackKey();
    EXPECT_EQ(left, 1);
}

TEST_F(Taps, ABackKeyThatHasSomethingElseToDoDoesNotLeave)
{
    int left = 0;
    const auto leave = [&] { ++left; };
    const DoorFilled<void()> quit(GameProc::QuitGame, leave), channels(GameProc::ThirdExit, leave);
    GameStatus& status = GameStatus::Instance();
    auto* const window = new RDWndBase("Window", RDWndBase::RDGetWndDeskTop());
    window->SetIsESCClose(true);
    Pass();
    for (const char* const channel : {"", "a channel"}) {
        status.m_OemPlatform = channel;
        for (const bool isInWorld : {true, false}) {
            status.m_IsEnterGame = isInWorld;
            window->SetVisibleM(!isInWorld);
            proc.onClickBackKey();
            proc.onClickBackKey();
            EXPECT_EQ(left, 0) << channel << isInWorld;
        }
    }
    window->SetVisibleM(false);
    proc.onClickBackKey();
    EXPECT_EQ(left, 1) << "the channel's own question";
    status.m_OemPlatform.clear();
}

TEST_F(Taps, ThePointerShowsWhatIsUnderIt)
{
    Send(MOUSEMOVE, 600, 300, 0);
    const auto look = [&] {
        proc.Render();
        return MouseManager::Instance().GetMouseStatus();
    };
    EXPECT_EQ(look(), MOUSESTATUS_NORMAL);
    proc.isItem = true;
    EXPECT_EQ(look(), MOUSESTATUS_PICKUP);
    proc.under = {.kind = GameProc::RoleUnderPointer::Player};
    EXPECT_EQ(look(), MOUSESTATUS_DIALOG);
    proc.under = {.canBeAttacked = true};
    EXPECT_EQ(look(), MOUSESTATUS_ATTACK);
}

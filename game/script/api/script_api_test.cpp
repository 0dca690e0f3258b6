// GUI and UI as scripts call them, under a desktop of their own.
#include "game/base/debug.h"
#include "game/base/testing/own_process.h"
#include "game/base/timer_manager.h"
#include "game/framework/managers.h"
#include "game/framework/modules.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/gui_ctrl_factory.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/testing/system_font.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_module.h"
#include "game/lua/lua_task.h"
#include "game/lua/script_api.h"
#include "game/script/testing/script_result.h"
#include "game/stores/testing/items_fixture.h"

#include "engine/core/device.h"
#include "engine/core/world.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <memory>
#include <set>

using testing::HasSubstr;

namespace {

class ScriptApiTest : public testing::Test {
protected:
    ScriptApiTest()
    {
        engine::Screen::Report({1280, 720}, {1280, 720}, 96);
        AppDelegate::Init();
        Framework::Instance().OnInitialization(); // members ask the managers for roles, sounds and the scene
        Client::Instance().OnInitialization();
        m_windows = std::make_unique<UIManager>();
        m_windows->Open();
        LuaModule::InitializationScriptEngine();
        LuaManager::Instance().Init();
        // a window, a button and an image in it
        LuaManager::Instance().RunLuaString(
            "w = GUI:WndCreateWnd(0, 'W', 0, 10, 20) b = GUI:ButtonCreate(w, 'B', 0, 1, 2) "
            "i = GUI:ImageCreate(w, 'I', 0, 3, 4) ");
        Log();
    }
    ~ScriptApiTest() override
    {
        LuaTask::Instance().ClearTask();
        LuaState::Close();
        m_windows.reset();
        Framework::Instance().Release();
        engine::World::End();
    }

    static std::string Log()
    {
        std::string text;
        CDebug::Save(text);
        return text;
    }
    static std::string Result(const std::string& chunk) { return ScriptResult(chunk); }
    static void Check(std::initializer_list<ScriptCase> cases) { CheckScripts(cases); }
    void Pass(uint32_t milliseconds = 40)
    {
        TimerManager::Instance().g_curTime += milliseconds;
        m_windows->UpDatedataM();
        m_windows->RenderM();
    }

    std::unique_ptr<UIManager> m_windows;
};

TEST_F(ScriptApiTest, WindowsAreFoundAndMade)
{
    Check({
        {"GUI:WndFindWindow(0, 'W') == w", "true"},
        {"GUI:WndFindWindow(0, ' W , B ') == b", "true"},
        {"GUI:WndFindWindow(b, 'parent,I ,parent') == w", "true"},
        {"GUI:WndFindWindow(w, '') == w, GUI:WndFindWindow(w, nil) == w", "true true"},
        {"GUI:WndFindWindow(0, 'W,None,B'), GUI:WndFindWindow(999, 'W'), GUI:WndFindChildM(w, '')", "0 0 0"},
        {"GUI:WndFindWindow(w, 'parent,W,parent,W,parent,W,parent,W,parent,W,parent')", "0"},
        {"GUI:WndGetParentM(b) == w, GUI:WndGetIDM(GUI:WndGetParentM(w))", "true UIManager_DeskTop"},
        {"GUI:WndCreateWnd(0, '', 0, 0, 0), GUI:WndCreateWnd(0, nil, 0, 0, 0), GUI:WndCreateWnd(999, 'X', 0, 0, 0)",
         "0 0 0"},
        {"GUI:ButtonCreate(0, nil, 0, 0, 0), GUI:ButtonCreate(-5, 'X', 0, 0, 0)", "0 0"},
        {"GUI:WndGetChildWnd(w), #LuaRet, LuaRet[1][1], LuaRet[1][2] == b", "true 2 2 true"},
        {"GUI:WndGetChildWnd(b), LuaRet", "false nil"},
        {"GUI:WndGetChildCount(w), GUI:WndGetChildCount(999)", "2 0"},
        {"GUI:WndGetUIType(i), LuaRet", "true 1"},
    });
}

TEST_F(ScriptApiTest, GuiSetsAndGets)
{
    Check({
        {"GUI:WndSetPosM(w, 7, 8) return GUI:WndGetPosM(w), LuaRet", "true {7 8}"},
        {"GUI:WndGetScreenPos(b), LuaRet", "true {8 10}"},
        {"GUI:WndSetSizeM(w, 300, 200) return GUI:WndGetSizeM(w), LuaRet, GUI:WndPtInWindowM(w, 20, 20)",
         "true {300 200} true"},
        {"GUI:WndSetTextM(b, '确定') return GUI:WndGetText(b)", "确定"},
        {"GUI:WndSetTextColorM(w, 0xff102030) return GUI:WndGetTextColorM(w)", "4279246896"},
        {"GUI:WndSetVisible(w, false) return GUI:WndGetVisible(w)", "false"},
        {"GUI:WndSetVisible(0, false) return GUI:WndGetVisible(0), GUI:WndFindWindow(0, 'W') == w", "false true"},
        {"GUI:WndSetUserData(w, 5, 9) GUI:WndSetUserData(w, 6, 10) GUI:WndSetUserData(w, 6, -1) return "
         "GUI:WndGetUserData(w, 9), "
         "GUI:WndGetUserData(w, 10), GUI:WndGetUserData(w, -1)",
         "5 0 0"},
        {"GUI:WndAddProperty(w, 'k', 'v') return GUI:WndGetProperty(w, 'k') .. GUI:WndGetProperty(w, 'x')", "v"},
        {"GUI:WndSetFlags(w, 0x60) return GUI:WndFlagMask(w, 0x20), GUI:WndFlagMask(w, 0x10)", "true false"},
        {"GUI:ButtonSetScale(b, 15000, 5000) return GUI:ButtonGetScale(b), LuaRet", "true {15000 5000}"},
        {"GUI:ImageSetTransfrom(i, 20000, 10000, 90) return GUI:ImageGetTransfrom(i), LuaRet", "true {20000 10000 90}"},
        {"GUI:ImageSetTransfrom(i, 12345, 7, 359) return GUI:ImageGetTransfrom(i), LuaRet", "true {12345 7 359}"},
        {"GUI:ButtonGetTextFont(i), GUI:CheckBoxGetFontM(i) == ''", "system true"},
        {"GUI:ButtonGetDownTextPosChange(0), GUI:ImageGetRenderState(b), GUI:SlideGetPercent(b)", "true -1 0"},
        {"GUI:MakeARGB(255, 1, 2, 3), GUI:MakeColor(1, 2, 3, 255)", "4278256131 4278256131"},
        {"GUI:GetUISize(12345), LuaRet", "false nil"},
        {"return (pcall(function() GUI:AvatarSetHair(b, 1) end)), (pcall(function() GUI:ScrollWndGetScrollPos(b) "
         "end)), (pcall(function() GUI:AvatarSetHair(999, 1) end))",
         "false false true"},
    });
    GUIAtlas picture;
    picture.Width = 30;
    picture.Height = 40;
    GUIAtlasDataPool::Instance().Add(12345, picture);
    Check({{"GUI:GetUISize(12345), LuaRet", "true {30 40}"}});
    GUIAtlasDataPool::Instance().Remove(12345);
}

// Whatever a script holds, only it can suffer.
TEST_F(ScriptApiTest, HandlesOfClosedWindowsMeanNothing)
{
    LuaManager::Instance().RunLuaString("GUI:WndClose(w)");
    Pass();
    Pass();
    int quiet = 0, errors = 0;
    // Every member, with the dead handle for each number that it wants.
    for (const ScriptApi api : {ScriptApi::GUI, ScriptApi::UI})
        for (const ScriptMember& member : LuaBinder::Members(api)) {
            const std::string name = member.name;
            if (name == "Lua_ReloadAllLuaFiles" || name == "Lua_LogFile" || name.starts_with("Lua_Quite"))
                continue;
            for (const char* filler : {"w", "'w'", "nil", "true", "1e300", "{}", "-1"}) {
                std::string arguments;
                for (int i = 0; i < member.arguments; ++i)
                    arguments += (i ? std::string(", ") + filler : "w");
                const std::string call =
                    std::string(api == ScriptApi::GUI ? "GUI:" : "UI:") + name + "(" + arguments + ")";
                (Result("return pcall(function() return " + call + " end)").starts_with("true") ? quiet : errors)++;
            }
        }
    Pass();
    EXPECT_GT(quiet, 500);
    EXPECT_GT(errors, 500);
    Check({{"GUI:WndGetText(w) == '', GUI:WndIsLive(w), GUI:WndGetChildCount(w), GUI:WndRegistScript(w, 1, 'F')",
            "true false 0 false"}});
}

TEST_F(ScriptApiTest, WindowEventsReachTheScripts)
{
    LuaManager::Instance().RunLuaString(
        "seen = '' function Up(h, l, x, y, p) seen = seen .. 'U' .. tostring(h == b and Temporary == b) .. x .. p end "
        "function Click() seen = seen .. 'C' end GUI:WndRegistScriptEx(b, 1002, 'Up', 'par') "
        "GUI:WndRegScriptEvent(b, 1002, function(h, l, x, y, p) seen = seen .. 'F' .. p.k end, {k = 'v'})");
    // Only what layouts and UI registered counts as listening.
    Check({{"GUI:WndClick(b) return seen == ''", "true"}});
    LuaManager::Instance().RunLuaString("Temporary = b UI:Lua_WndRegistScript(1003, 'Click') GUI:WndClick(b)");
    Check({{"seen", "C"}});
    LuaManager::Instance().RunLuaString("seen = '' UI:Lua_WndRegistScript(1002, 'Click') GUI:WndClick(b)");
    Check({{"seen", "CUtrue10parFv"}});
    LuaManager::Instance().RunLuaString(
        "seen = '' GUI:WndSetEnableM(b, false) GUI:WndClick(b) GUI:WndClearScript(b, 1002)");
    Check({{"seen == '', GUI:WndGetRegistScript(b, 1002) == ''", "true true"}});

    // A handler that closes everything, one that fails, and one that calls itself.
    for (const char* handler :
         {"GUI:WndClose(w)", "error('oh')", "GUI:WndClick(b)", "LuaManager()", "GUI:WndRegistScript(b, 1002, 'X')"}) {
        LuaManager::Instance().RunLuaString(std::string("GUI:WndSetEnableM(b, true) function Click() ") + handler +
                                            " end GUI:WndClick(b)");
        Pass();
    }
    Check({{"GUI:WndIsLive(w)", "false"}});
}

TEST_F(ScriptApiTest, WindowTimersCallScripts)
{
    LuaManager::Instance().RunLuaString("n = 0 function Tick() n = n + 1 end");
    Check({
        {"GUI:WndAddTimer(w, 5, 100, 'Tick'), GUI:WndAddTimer(w, 5, 1, 'Tick')", "true true"},
        {"GUI:WndAddTimerBrief(w, 100, ''), GUI:WndAddTimerBrief(999, 100, 'Tick')", "0 0"},
        {"GUI:WndAddTimerBrief(w, 100, 'Tick') >= 10000", "true"},
    });
    Pass(150);
    Check({{"n, GUI:WndDelTimer(w, 5), GUI:WndDelTimer(w, 5)", "2 true true"}});
    Pass(150);
    Check({{"n", "3"}});
}

TEST_F(ScriptApiTest, UiWorksOnTheCurrentWindow)
{
    Check({
        {"UI:Lua_GetWindow('W'), LuaRet == w, Temporary == w", "true true true"},
        {"UI:Lua_FindWindow(w, 'B'), LuaRet == b, UI:Lua_WndGetIDM(), LuaRet", "true true true B"},
        {"UI:Lua_FindWindow(999, 'B'), LuaRet", "false nil"},
        {"UI:Lua_ButtonSetShine(true), UI:Lua_ImageSetGray(true), GUI:ButtonGetShine(b)", "true false true"},
        {"UI:Lua_ButtonSetImageID(5), UI:Lua_WndGetParentM(), Temporary == w", "true true true"},
        {"UI:Lua_FindChildM('I'), UI:Lua_ImageSetAlpha(128), UI:Lua_ImageGetAlpha(), LuaRet", "true true true 128"},
        {"UI:Lua_WndSetPosM(5, 6), UI:Lua_WndGetPosM(), LuaRet", "true true {5 6}"},
        {"UI:Lua_WndAddTimerBrief(5, 'F'), LuaRet", "true 0"},
        {"UI:Lua_CreateWnd('New', w), UI:Lua_WndGetIDM(), LuaRet, UI:Lua_CreateWnd('', w), UI:Lua_CreateWnd('N', 999)",
         "true true New false false"},
        {"UI:Lua_FindWindow(0, 'W'), UI:Lua_WndCreateCtrl(2, '<Property UIType=\"2\" UIID=\"Made\" PosX=\"9\"/>'), "
         "UI:Lua_WndGetIDM(), LuaRet",
         "true true true Made"},
        {"UI:Lua_WndCreateCtrl(2, '<Property UIType=\"3\"/>'), UI:Lua_WndCreateCtrl(99, '<Property/>'), "
         "UI:Lua_WndCreateCtrl(2, '<'), "
         "UI:Lua_WndCreateCtrl(2, '')",
         "false false false false"},
        {"UI:Lua_GetScreenSize(), LuaRet", "true {1280 720}"},
        {"UI:Lua_OpenWindow(0, 'nowhere'), UI:Lua_GenForm('nowhere#5'), UI:Lua_GenForm('')", "false false false"},
    });
    Log();
    Check({
        {"Temporary = 999 return UI:Lua_WndSetPosM(1, 2)", "false"},
        {"Temporary = nil return UI:Lua_WndSetPosM(1, 2)", "false"},
        {"Temporary = b return UI:Lua_CheckSetCheck(true)", "false"},
    });
    const std::string log = Log();
    EXPECT_THAT(log, HasSubstr("UI控件不存在。函数:LuaManager::GetTemporary()"));
    EXPECT_THAT(log, HasSubstr("got: RDWndButton。函数:LuaManager::GetTemporary()"));
}

TEST_F(ScriptApiTest, UiCountsAndConverts)
{
    FontInfo font;
    font.FontUseName = "test";
    font.FontWidth = 20;
    font.FontHeight = 24;
    FontCfgDataPool::Instance().Add("test", font);
    Check({
        {"UI:Lua_Plus('18446744073709551615', ' +1 '), LuaRet", "true 0"},
        {"UI:Lua_Minus('1', '2'), LuaRet", "true 18446744073709551615"},
        {"UI:Lua_Multiply('4294967296', 4294967296), LuaRet", "true 0"},
        {"UI:Lua_Divided('10', '3'), LuaRet", "true 3"},
        {"UI:Lua_Divided('10', '0'), LuaRet", "false nil"},
        {"UI:Lua_Less('18446744073709551615', '1'), UI:Lua_Less('1', '1'), UI:Lua_Less('1', '2')", "false false true"},
        {"pcall(UI.Lua_Less, UI, '1x', '2')", "false Lua_Less: \"1x\" is no id"},
        {"(pcall(UI.Lua_Plus, UI, '', '2')), (pcall(UI.Lua_Plus, UI, '-1', '2')), (pcall(UI.Lua_Plus, UI, "
         "'18446744073709551616', '2'))",
         "false false false"},
        {"UI:Lua_MakeARGB(255, 1, 2, 3), LuaRet", "true 4278256131"},
        {"UI:Lua_GetColor('#ff8000'), LuaRet", "true 4294934528"},
        {"UI:Lua_GUID2Str('32'), LuaRet", "true 10"},
        {"UI:Lua_GUID2Str('0'), LuaRet", "true 0"},
        {"UI:Lua_Str2GUID('V'), LuaRet", "true 31"},
        {"UI:Lua_HexToInt('ff'), LuaRet", "true 255"},
        {"UI:Lua_HexToInt('0xFFFFFFFF'), LuaRet", "true -1"},
        {"(pcall(UI.Lua_HexToInt, UI, '')), (pcall(UI.Lua_HexToInt, UI, '1FFFFFFFF')), (pcall(UI.Lua_HexToInt, UI, "
         "'-1'))",
         "false false false"},
        {"UI:Lua_UrlEncode('a b中'), LuaRet", "true a%20b%e4%b8%ad"},
        {"UI:Lua_UrlDecode('a+b%E4%b8%ad%u4e2d%uD83D%uDE00%zz%'), LuaRet", "true a b中中😀%zz%"},
        {"UI:Lua_MD5String('abc'), LuaRet", "true 900150983CD24FB0D6963F7D28E17F72"},
        {"UI:Lua_Base64Encode('中'), LuaRet", "true 5Lit"},
        {"UI:Lua_Base64Decode('5Lit'), LuaRet", "true 中"},
        {"(pcall(UI.Lua_Base64Decode, UI, '5L!'))", "false"},
        {"UI:Lua_CutString('test', 'ab中文', 45), LuaRet", "true {ab中 文}"},
        {"UI:Lua_CutString('test', '中文', 5), LuaRet", "true { 中文}"},
        {"UI:Lua_CutString('test', '中文', 4294967295), LuaRet", "true {中文 }"},
        {"UI:Lua_CutString('none', '中文', 5), LuaRet", "false nil"},
        {"UI:Lua_GetFontStrWidth('test', 'a中'), LuaRet", "true 30"},
        {"UI:Lua_SubmitForm('', 'f', 'a'), UI:Lua_SubmitForm('s', 'f', 'a##b'), UI:Lua_SendGMCommand('a', 'b')",
         "false true false"},
        {"UI:Lua_GetUrl('', '', '', '', '', 1), UI:Lua_OpenUrlUseIEByType(1)", "false true"},
        {"UI:Lua_AddDelayTask('ran = UI:Lua_TaskGetCurrentTaskID() and LuaRet', 0, 1) task = LuaRet "
         "return UI:Lua_AddDelayTask('late = 1', 5000, 1), LuaRet == task + 1",
         "true true"},
    });
    LuaTask::Instance().Run();
    Check({{"ran == task, late", "true nil"}});
    FontCfgDataPool::Instance().Remove("test");
}

TEST_F(ScriptApiTest, ClCountsAndConverts)
{
    FontInfo font;
    font.FontUseName = "test";
    font.FontWidth = 20;
    font.FontHeight = 24;
    FontCfgDataPool::Instance().Add("test", font);
    setenv("TZ", "CST-8", 1); // eight hours ahead
    tzset();
    Check({
        {"CL:Plus('18446744073709551615', '1'), CL:Minus('1', '2'), CL:Plus(nil, ' +5 ')", "0 18446744073709551615 5"},
        {"CL:Divided('7', '2'), CL:Divided('7', '0') == '', CL:Less('9', '10')", "3 true true"},
        {"(pcall(CL.Plus, CL, '', '1')), (pcall(CL.Plus, CL, '-1', '1')), (pcall(CL.Add, CL, 1))", "false false false"},
        {"CL:Add(2147483647, 1), CL:Div(7, 0), CL:Div(-7, 2), CL:Div(-2147483648, -1)", "-2147483648 0 -3 -2147483648"},
        {"CL:UIntSub(1, 2), CL:UIntDiv(4294967295, 2), CL:UIntDiv(5, 0), CL:Mul(65536, 65536)",
         "4294967295 2147483647 0 0"},
        {"CL:HexToInt('FFFFFFFF'), LuaRet, CL:HexToInt('0x10'), LuaRet, CL:HexToInt(nil), LuaRet", "0 -1 0 16 0 0"},
        {"CL:GetFontStrWidth('test', 'a中'), CL:GetFontStrWidth('none', 'a'), CL:GetFontRealHeight('none')", "30 0 -1"},
        {"CL:GetRichEditFontStrWidth('test', 'a#FACE<ID:1>#中#FACE'), CL:GetRichEditFontStrWidth('none', '#FACE#x')",
         "98 34"},
        {"CL:MakeARGB(255, 1, 2, 3) == 0xff010203, CL:GetColor('#01020304') == 0x04010203, CL:GetColor('x') == "
         "0xffffffff",
         "true true true"},
        {"CL:SetColorTableData(9, 1, 2, 3, 4) CL:SetColorTableData(38, 1, 2, 3, 4) return CL:GetColor('RED')",
         "67174915"},
        {"CL:SetColorTableData(9, 240, 65, 64, 255) return UI:Lua_SetSystemColor(10, 'RED')", "false"},
        {"CL:GetTimeStrWithFormat('0', '%Y-%m-%d %H:%M:%S'), (pcall(CL.GetTimeStrWithFormat, CL, '999999999999', ''))",
         "1970-01-01 08:00:00 false"},
        {"a = CL:AddDelayTask('', 5, 2) return CL:AddDelayTask('', 5, 2) - a, CL:TaskSetParam(a, 'k', 'v'), "
         "CL:TaskGetParam(a, 'k'), (pcall(CL.TaskSetParam, CL, a, 'k', 'w')), CL:TaskSetElapse(999, 1)",
         "1 true v false false"},
        {"CL:LoadLuaFile('nowhere'), CL:ReloadAllDBFiles(), CL:GetGameEventFlag(1), CL:CheckProtocol()",
         "false false 0 0"},
        {"CL:HotKeyRegister('F9', 'mine', 'F') CL:HotKeyRegister('F8', 'mine', 'G') return UI:Lua_HotKeyDelete('F8')",
         "true"},
    });
    unsetenv("TZ");
    tzset();
    FontCfgDataPool::Instance().Remove("test");
}

TEST_F(ScriptApiTest, HooksChangeTheClientsWays)
{
    using Bridge = GameBaseBridge;
    EXPECT_TRUE(Bridge::GetForceAcceptMainTask());
    EXPECT_FALSE(Bridge::MonsterShowLevel());
    EXPECT_EQ(Bridge::GetMonsterNameColorByLevel(100), 0xff0008c5);
    EXPECT_EQ(Bridge::GetMonsterNameColorByLevel(-1), 0xffffffff);
    EXPECT_EQ(Bridge::GetVIPLevelImages(10), 1857010066u);
    EXPECT_EQ(Bridge::GetVIPLevelImages(11), 0u);
    EXPECT_FALSE(Bridge::FamilyAddAllyVerify("守灯人"));
    EXPECT_EQ(Bridge::OnPlayerStallTitleInit().normal.images, "1902000049");
    LuaManager::Instance().RunLuaString(
        "LuaGlobal.MonsterShowLevel = true function PreProcessChatRecord(c, t, text) return text ~= 'no' end "
        "function GetMonsterNameColorByLevel(level) return level == 3 and 0xff112233 or 0 end "
        "function GetCustomChatSenderName(channel, name) return {true, 'Herr ' .. name} end");
    EXPECT_TRUE(Bridge::MonsterShowLevel());
    EXPECT_FALSE(Bridge::PreProcessChatRecord(1, 1, "no", "a"));
    EXPECT_TRUE(Bridge::PreProcessChatRecord(1, 1, "yes", "a"));
    EXPECT_EQ(Bridge::GetMonsterNameColorByLevel(3), 0xff112233);
    EXPECT_EQ(Bridge::GetMonsterNameColorByLevel(1), 0xff00ffff); // 0 leaves it to the game
    EXPECT_EQ(Bridge::CustomChatSenderName(1, "老白", 1, 0, false).name, "Herr 老白");

    // One that fails answers like none.
    LuaManager::Instance().RunLuaString("function PreProcessChatRecord() error('oh') end "
                                        "function IsNeedUseProtectItem() return {} end");
    Log();
    EXPECT_TRUE(Bridge::PreProcessChatRecord(1, 1, "text", "a"));
    EXPECT_TRUE(Bridge::IsNeedUseProtectItem(7, 1));
    EXPECT_THAT(Log(), HasSubstr("oh"));
}

TEST_F(ScriptApiTest, ListsTreesAndMenusAreBuiltByScripts)
{
    Check({
        {"l = GUI:ListBoxCreate(w, 'L', 0, 0, 100, 90) GUI:ListBoxSetColumnNum(l, 2) GUI:ListBoxAddStr(l, 'a') "
         "GUI:ListBoxAddString(l, 'b', 0xff00ff00) return GUI:ListBoxGetLineCount(l), GUI:ListBoxGetString(l, 0, 1)",
         "1 b"},
        {"GUI:ListBoxSetCurSel(l, 0, 1) return GUI:ListBoxGetCurSelLine(l), GUI:ListBoxGetCurSelCol(l)", "0 1"},
        {"c = GUI:ComboBoxCreate(w, 'C', 0, 0, 0, 90, 20, 60) GUI:ComboBoxAddString(c, 'x', 7, 0xffffffff) "
         "GUI:ComboBoxSetCurSelect(c, 0) return GUI:ComboBoxGetCurSelectID(c), GUI:WndGetText(c)",
         "7 x"},
        {"t = GUI:TreeCreate(w, 'T', 0, 0, 100, 90) "
         "GUI:TreeReadFromString(t, '<t><item id=\"a\" title=\"One\" data=\"1\"/></t>') "
         "GUI:TreeSetCurSelectItemByID(t, 'a') return GUI:TreeGetTitleByID(t, 'a'), GUI:TreeGetCurSelectUserData(t)",
         "One 1"},
        {"m = GUI:MenuCreate(w, 'M') Temporary = m return GUI:MenuAddItem(3, 'y', 0, -1, 0), GUI:MenuGetMenu(w) == m",
         "true true"},
    });
}

TEST_F(ScriptApiTest, UiWorksOnTheMenuOfAWindow)
{
    Check({
        {"Temporary = w return UI:Lua_MenuGetMenu(), UI:Lua_MenuDeleteMenu()", "false false"},
        {"UI:Lua_MenuCreate('M') m = LuaRet return m == Temporary, GUI:MenuGetMenu(w) == m", "true true"},
        {"UI:Lua_MenuAddItem(3, 'y', 0, -1, 0), UI:Lua_MenuSetItemVisiable(3, false), UI:Lua_MenuDelItem(3)",
         "true true true"},
        {"Temporary = w return UI:Lua_MenuAddItem(3, 'y', 0, -1, 0), UI:Lua_MenuDeleteMenu(), GUI:WndIsLive(m)",
         "false true true"},
        {"UI:Lua_CreateWndByString(' x , RDWndPopupMenu '), UI:Lua_WndGetIDM(), LuaRet", "true true RDWndPopupMenu"},
        {"Temporary = w return UI:Lua_CreateWndByString('x'), UI:Lua_CreateWndByString('x,y')", "false false"},
        {"pcall(UI.Lua_CreateWndByString, UI, 'RDWndGuideImage,a,b')", "false Lua_CreateWndByString: b is no number"},
        {"c = GUI:ComboBoxCreate(w, 'C', 0, 0, 0, 90, 20, 60) Temporary = c UI:Lua_ComboBoxAddString('x', 7) "
         "UI:Lua_ComboBoxAddStringEx('y', 8, 0xffffffff) UI:Lua_ComboBoxSetCurSelect(1) "
         "return UI:Lua_ComboBoxGetCurSelectID(), LuaRet, UI:Lua_ComboBoxGetText(), LuaRet",
         "true 8 true y"},
        {"UI:Lua_MessageBox('Ask', 0, 1, 'so?'), GUI:WndFindWindow(0, 'Ask') == LuaRet", "true true"},
        {"UI:Lua_OpenGameFormDlg('没有的', 1, 1), UI:Lua_CloseGameFormDlg('没有的')", "false true"},
    });
}

TEST_F(ScriptApiTest, LinksInTextsLeadSomewhere)
{
    KnowSystemFont();
    LuaManager::Instance().RunLuaString("heard = {} function OnGameLuaEvent(event) table.insert(heard, event) "
                                        "for i = 1, table.maxn(LuaParam) do table.insert(heard, LuaParam[i]) end end");
    auto* dialog = new RDWndBase("Dialog", m_windows->GetDeskTopM());
    auto* text = new RDWndRichEdit("Text", dialog, 0, 0, 600, 100);
    const auto press = [&](const char* code) {
        text->Clear();
        text->AppendString(code);
        text->PressAt({5, 5});
        return RDWndRichEdit::OnRichEditDown(*text, dialog);
    };
    const struct {
        const char *code, *heard;
        bool isLink = true;
    } cases[] = {
        {"plain", "{}", false},
        {"#ITEMLINK<STR:剑,ITEMGUID:7,OWERGUID:8,ID:9>#", "{65 SHOWITEMSTATUS 7 8 9 true}"},
        {"#UILINK<STR:看,WND:告示,PARAM:5>#", "{65 告示 5 看 false}"},
        {"#UILINK<STR:交,WND:提交表单,PARAM:s;f;a;b>#", "{65 提交表单 s;f;a;b 交 true}"},
    };
    for (const auto& [code, heard, isLink] : cases) {
        EXPECT_EQ(press(code), isLink) << code;
        Check({{"h = heard heard = {} return h", heard}});
    }
    EXPECT_TRUE(press("#CLOSE<STR:好>#"));
    EXPECT_FALSE(dialog->IsLiveM());
}

TEST_F(ScriptApiTest, FormsBuildControls)
{
    GUICtrlFactory form;
    form.SetParam(R"(a=1#b\#d#=x)");
    Check({{"#FormParam, FormParam[1], FormParam[2], FormParam[3], FormParam.a, FormParam['']", "3 a=1 b#d =x 1 nil"}});
    ASSERT_TRUE(form.ParseString(R"(<!-- a shop -->
        <form default_parent="W"> said <p>Buy <b>this</b></p> <button>it</button>
        <script_entry>return FormParam.a == '1' -- the rest</script_entry> <script_entry></script_entry>
        <script><![CDATA[ran = 1 < 2 function Init(...) seen = table.concat({...}, ' ') end]]></script>
        <check id="In" parent=" W, Panel" text="tick" checked="true" auto_change="yes"/>
        <wnd id=" Panel " x="7" w="80" y="8" h="70" image="5" OnInit="Init" OnLButtonClick="Init">
            <image id="Frame" image="1,2,3,4,5,6,7,8" w="5" gray="1"/>
            <combobox id="List"><button id="Lost"/></combobox>
        </wnd>
        <button id="B" text="old & new" x="30" visible="0"/> <image id="Stray" parent="Nowhere"/></form>)"));
    EXPECT_EQ(form.GetUnknowText(), "Buy thisit");
    form.RunScript();
    EXPECT_TRUE(form.IsLegal());
    form.CreateAllCtrls();
    Check({
        {"ran, seen, GUI:WndFindWindow(0, 'Stray'), GUI:WndFindWindow(w, 'Panel,List') ~= 0", "true nil 0 true"},
        {"p = GUI:WndFindWindow(w, 'Panel') return GUI:WndGetPosM(p), LuaRet", "true {7 8}"},
        {"GUI:WndGetSizeM(p), LuaRet, GUI:WndGetProperty(p, 'image')", "true {80 70} 5"},
        {"GUI:CheckBoxGetCheck(GUI:WndFindChildM(p, 'In')), GUI:ImageGetGray(GUI:WndFindChildM(p, 'Frame'))",
         "true true"},
        // A control that is there already is taken.
        {"GUI:WndFindChildM(w, 'B') == b, GUI:WndGetText(b), GUI:WndGetVisible(b)", "true old & new false"},
    });
    TimerManager::Instance().g_curTime += 40;
    LuaTask::Instance().Run();
    Check({{"seen == p .. [[ a=1#b\\#d#=x 0 0]]", "true"}, {"seen = '' GUI:WndClick(p) return seen ~= ''", "true"}});

    Check({
        {"return UI:Lua_GenFormByString([[<form><script_entry>return false</script_entry><wnd id='No'/></form>]]), "
         "GUI:WndFindWindow(0, 'No')",
         "true 0"},
        {"return UI:Lua_GenFormByString([[<form><script_entry>return 1</script_entry><wnd id='Yes'/></form>]]), "
         "GUI:WndFindWindow(0, 'Yes') ~= 0",
         "true true"},
        {"UI:Lua_GenFormByString([[<form><wnd id='A' parent='B'/><wnd id='B' parent='A'/></form>]])", "true"},
        {"UI:Lua_GenFormByString('<form>'), UI:Lua_GenFormByString(''), UI:Lua_GenFormByString('<other/>')",
         "false false false"},
    });
    std::string deep = "<form>", ends = "</form>";
    for (int i = 0; i < 5000; ++i) {
        deep += "<wnd id='D'>";
        ends.insert(0, "</wnd>");
    }
    EXPECT_FALSE(form.ParseString(deep + ends));
}

// Scripts come from elsewhere: whatever they pass, the game goes on.
TEST_F(ScriptApiTest, AnyArgumentsAreAnswered)
{
    if (!InOwnProcess())
        return;
    FakeOwner player(7);
    ItemOwner::Player = &player;
    ItemDB row;
    row.Id = 2;
    row.Stack = 20;
    ItemDBMgr::Instance().Add(row.Id, row);
    protocol::ITEM_INFO_64 potion;
    potion.guid = 100002;
    potion.role = player.GetID();
    potion.id = row.Id;
    potion.site = 24;
    potion.amount = 12;
    for (const ScriptApi api : {ScriptApi::GUI, ScriptApi::UI, ScriptApi::CL})
        for (const ScriptMember& member : LuaBinder::Members(api)) {
            GameItemData::Instance().AddItem(potion);
            CallWithAnything(
                api, member,
                "w = GUI:WndCreateWnd(0, 'W', 0, 10, 20) b = GUI:ButtonCreate(w, 'B', 0, 1, 2) "
                "c = GUI:ItemCtrlCreate(w, 'C', 0, 3, 4, 50, 50) return w, b, c, 'W', 'W,B', '100002', 24, "
                "CL:GetItemEntityHandleByGUID('100002'), CL:GetItemTemplateHandleByID(2)");
            Pass();
        }
    Check({{"1 + 1", "2"}});
    std::filesystem::remove("Lua_log.txt"); // of LogFile
    ItemOwner::Player = nullptr;
    GameItemData::Instance().Forget();
    ItemDBMgr::Instance().Clear();
}

// No two members of one name, and what isn't there says so.
TEST_F(ScriptApiTest, MembersAreUnique)
{
    for (const ScriptApi api : {ScriptApi::GUI, ScriptApi::UI, ScriptApi::CL}) {
        std::set<std::string> names;
        for (const ScriptMember& member : LuaBinder::Members(api))
            EXPECT_TRUE(names.insert(member.name).second) << member.name;
    }
    Check({{"GUI.Nowhere", "nil"}});
}

} // namespace

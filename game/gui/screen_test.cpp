// Screen measures, colours, records of layouts.
#include "game/gui/app_delegate.h"
#include "game/gui/color_utility.h"
#include "game/gui/ctrl_define.h"
#include "game/gui/ui_utility.h"
#include "game/gui/ui_wnd_property.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/load_manager.h"

#include "common/file.h"
#include "engine/core/device.h"

#include <gtest/gtest.h>
#include <pugixml.hpp>

#include <filesystem>

namespace {

using engine::Screen;

TEST(AppDelegate, WindowsHaveAtLeastTheDesignSizeInTheScreensProportions)
{
    const struct {
        glm::ivec2 screen;
        glm::vec2 points;
        float scale;
    } cases[] = {
        {{1280, 720}, {1280, 720}, 1},
        {{2560, 1440}, {1280, 720}, 2},
        {{2340, 1080}, {1560, 720}, 1.5f},
        {{1024, 768}, {1280, 960}, 0.8f},
    };
    for (const auto& one : cases) {
        Screen::Report(one.screen, one.screen, 96);
        AppDelegate::Init(1280, 720, false);
        EXPECT_EQ(AppDelegate::GetWinSize(), one.points);
        EXPECT_FLOAT_EQ(AppDelegate::scaleX, one.scale);
        EXPECT_EQ(Screen::Size(), glm::ivec2(one.points)); // drawn in that size from now on
        // The middle stays the middle.
        const glm::vec2 middle = UIUtility::GetLocalPosition(glm::vec2(one.screen) / 2.f);
        EXPECT_NEAR(middle.x, one.points.x / 2, 0.01f);
        EXPECT_NEAR(middle.y, one.points.y / 2, 0.01f);
    }
}

TEST(AppDelegate, AMinimisedWindowKeepsItsMeasures)
{
    Screen::Report({1024, 768}, {1024, 768}, 96);
    AppDelegate::Init();
    EXPECT_EQ(AppDelegate::GetWinSize(), glm::vec2(1280, 960));
    EXPECT_FLOAT_EQ(AppDelegate::scaleX, 1); // the screen has the windows' size now
    Screen::Report({0, 0}, {1024, 768}, 96);
    AppDelegate::Update();
    EXPECT_EQ(AppDelegate::GetWinSize(), glm::vec2(1280, 960));
    Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Update();
}

TEST(AppDelegate, TakesOverWhatTheStartSettingsSay)
{
    const std::string file = PathUtility::GetResource3DPath("Setting/GameStartSetting.xml");
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    GameStatus& status = GameStatus::Instance();
    const auto start = [&](const char* text) {
        text ? common::ReplaceFile(file, text) : std::filesystem::remove(file);
        GameStartSettingDataPool::Instance().Clear();
        AppDelegate::Init();
        return status.m_Package;
    };
    const std::string before = status.m_Package;
    EXPECT_EQ(start(nullptr), before);
    EXPECT_EQ(start("<root><class><group><data name='Unknown' value='1'/><data name='m_Package' value='com.other'/>"
                    "</group></class></root>"),
              "com.other");
    EXPECT_FALSE(LoadManager::Instance().ForbiddenEnter);
    start("<root>");
    EXPECT_TRUE(LoadManager::Instance().ForbiddenEnter);

    LoadManager::Instance().ForbiddenEnter = false;
    status.m_Package = before;
    start(nullptr);
}

TEST(ColorUtility, ReadsNamesAndNumbers)
{
    const std::pair<const char*, uint32_t> cases[] = {
        {"#FF000080", 0x80ff0000}, {"#ff0000", 0xffff0000}, {"#FF00000", 0xffff0000}, {"#FF", 0xffffffff},
        {"#GG0000", 0xffffffff},   {"#F+0000", 0xffffffff}, {"SKYBLUE", 0xff00ffff},  {"skyblue", 0xffffffff},
        {"", 0xffffffff},          {"DARK", 0xffa1955b},
    };
    for (const auto& [text, colour] : cases)
        EXPECT_EQ(ColorUtility::GetColor(text).Color(), colour) << text;
}

UIWndProperty Read(int type, const char* attributes)
{
    pugi::xml_document document;
    document.load_string(("<Property " + std::string(attributes) + "/>").c_str());
    UIWndProperty record(type);
    record.Load(document.first_child());
    return record;
}

TEST(UIWndProperty, EachKindReadsItsOwnAttributes)
{
    const UIWndProperty combo = Read(ENUM_UITYPE_COMBOBOX, "UIType='5' PosX=' 12px' PosY='x3' ImageID='abc'");
    EXPECT_EQ(combo.Length, 0u); // not the 150 of new ones
    EXPECT_EQ(combo.ButtonType, "");
    EXPECT_EQ(combo.PosX, 12);
    EXPECT_EQ(combo.PosY, 0);
    EXPECT_EQ(combo.ImageID, 0);

    const UIWndProperty bar =
        Read(ENUM_UITYPE_VSCROLLBAR, "UIType='10' Length='300' SizeX='9' SizeY='9' ImageDown='7'");
    EXPECT_EQ(bar.SizeX, 300);
    EXPECT_EQ(bar.SizeY, 20);
    EXPECT_EQ(bar.ImageUp, 0);
    EXPECT_EQ(bar.ImageDown, 7);
    EXPECT_TRUE(bar.Vertical);

    EXPECT_EQ(Read(ENUM_UITYPE_STATIC, "Title='x' Str='x'").Str, "");
    EXPECT_EQ(Read(ENUM_UITYPE_EDIT, "RGBA='255|0|0|255'").TextColor.Color(), 0xffff0000);
    EXPECT_EQ(Read(ENUM_UITYPE_EDIT, "RGBA='255|0|0'").TextColor.Color(), 0xffc2b6a0);
    EXPECT_EQ(Read(ENUM_UITYPE_BUTTON, "AlignType='4294967295' Title='确定'").AlignType, 0xffffffff);
    EXPECT_EQ(Read(ENUM_UITYPE_BUTTON, "AlignType='-1'").AlignType, 0u);
}

TEST(CtrlDefine, EventsAreThoseThatControlsRaise)
{
    ASSERT_TRUE(CTRL_DEFINE::Find("radio"));
    EXPECT_EQ(CTRL_DEFINE::Find("radio")->events[0].id, 1700);
    EXPECT_EQ(CTRL_DEFINE::Find("itemctrl")->events[0].id, 1004);
    EXPECT_FALSE(CTRL_DEFINE::Find("Radio"));
    EXPECT_FALSE(CTRL_DEFINE::FORMVAL_TRUE("True") || CTRL_DEFINE::FORMVAL_FALSE("True"));
}

} // namespace

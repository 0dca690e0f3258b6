#include "game/settings/hot_key_manager.h"

#include "common/file.h"
#include "engine/core/input.h"
#include "game/util/files/path_utility.h"

#include <gmock/gmock.h>

namespace {

namespace Key = engine::Key;
using testing::ElementsAre;

class HotKeys : public testing::Test {
protected:
    void SetUp() override
    {
        engine::Input::Reset();
        Ship(
            "<data name='大地图' defhotkey='TAB' hotkey='TAB'/><data name='商城' defhotkey='CTRL + B' hotkey='CTRL + "
            "B'/>"
            "<data name='加仇人' defhotkey='ALT + S' hotkey='alt + s'/><data name='收回英雄' defhotkey='Q' hotkey='Q'/>"
            "<data name='任务' defhotkey='' hotkey='F5'/><data name='没有' hotkey='B'/>");
        Load();
    }
    void TearDown() override
    {
        engine::Input::Reset();
        keys.LoadConfig({});
    }

    static void Ship(const std::string& rows)
    {
        ASSERT_TRUE(common::ReplaceFile(PathUtility::GetResource3DPath("Setting/HotKeySetting.xml"),
                                        "<root>" + rows + "</root>"));
    }
    void Load()
    {
        std::vector<HotKeyHandleInfo> functions;
        for (const char* name : {"大地图", "商城", "加仇人", "收回英雄", "任务"})
            functions.push_back({name,
                                 [this, name](bool isDown) { ran.push_back((isDown ? "" : "-") + std::string(name)); },
                                 HotKeyType::HotKeyNormal,
                                 {}});
        ASSERT_TRUE(keys.LoadConfig(functions));
    }
    // As the game's input does it.
    void Press(int key)
    {
        engine::Input::Send({engine::KeyEvent::Down, key});
        engine::Input::BeginFrame();
        keys.OnSysKeyDown(key);
        keys.OnChar(key);
    }
    void Release(int key)
    {
        engine::Input::Send({engine::KeyEvent::Up, key});
        engine::Input::BeginFrame();
        keys.OnSysKeyUp(key);
    }
    std::vector<std::string> Ran() { return std::exchange(ran, {}); }

    HotKeyManager& keys = HotKeyManager::Instance();
    std::vector<std::string> ran;
};

} // namespace

TEST_F(HotKeys, RunOncePerPress)
{
    Press(Key::Tab);
    Press(Key::Tab); // held
    Release(Key::Tab);
    EXPECT_THAT(Ran(), ElementsAre("大地图", "-大地图"));
    Press('q');
    Press('b');
    Press(Key::F1 + 4);
    EXPECT_THAT(Ran(), ElementsAre("收回英雄", "任务"));
    Release('b');

    Press(Key::LeftControl);
    Press('b');
    Press('b');
    Release(Key::LeftControl); // before the letter
    EXPECT_THAT(Ran(), ElementsAre("商城", "-商城"));
    Release('b');

    Press(Key::RightAlt);
    Press('s');
    Press(Key::LeftControl);
    Press('b');
    EXPECT_THAT(Ran(), ElementsAre("加仇人")) << "nothing answers to both";
}

TEST_F(HotKeys, PlayersKeepTheirsUntilTheFunctionsChange)
{
    std::vector<HotKeySettingInfo> list = HotKeyConfigDataPool::Instance().Copies();
    list[0].HotKeyStr = "HOME";
    HotKeyConfigDataPool::Instance().SaveHotKeySettingInfo(list);
    Load();
    EXPECT_EQ(keys.GetHotKeyByName("大地图")->HotKeyStr, "HOME");

    const std::string own = PathUtility::GetResource3DPath("Config/HotKeySetting.xml");
    ASSERT_TRUE(common::ReplaceFile(own, "<root><data"));
    Load();
    EXPECT_EQ(keys.GetHotKeyByName("大地图")->HotKeyStr, "TAB") << "from the template";
    EXPECT_TRUE(common::ReadFile(own + ".damaged"));

    HotKeyConfigDataPool::Instance().SaveHotKeySettingInfo(list);
    Ship("<data name='大地图' hotkey='END'/>");
    Load();
    EXPECT_EQ(keys.GetHotKeyByName("大地图")->HotKeyStr, "END");
}

TEST_F(HotKeys, ScriptsBindTheirOwn)
{
    keys.ResigisterScriptHotKey("CTRL + K", "lamp", "LightLamp");
    keys.ResigisterScriptHotKey("CTRL + L", "lamp", "Other");
    EXPECT_FALSE(keys.GetInfoByHotKeyString("CTRL + K"));
    ASSERT_TRUE(keys.GetInfoByHotKeyString("CTRL + L"));
    EXPECT_EQ(keys.GetInfoByHotKeyString("CTRL + L")->HandleInfo.Desc, "LightLamp");
    keys.DelScriptHotKey("lamp");
    EXPECT_FALSE(keys.GetHotKeyByName("lamp"));
}

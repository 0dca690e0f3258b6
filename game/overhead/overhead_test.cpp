// What stands over heads, as it goes out to be drawn.
#include "game/gui/app_delegate.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"
#include "game/overhead/bind_role_action.h"
#include "game/overhead/hurt_info.h"
#include "game/overhead/role_talk.h"
#include "game/overhead/scene_head.h"
#include "game/overhead/scene_name.h"
#include "game/overhead/ui_bind_to_role.h"

#include "engine/core/world.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

struct OverheadTest : testing::Test {
    OverheadTest()
    {
        FontInfo font;
        font.FontUseName = "system";
        font.FontWidth = font.FontHeight = 20;
        FontCfgDataPool::Instance().Add("system", font);
        camera->Owner().Place().SetPosition({0, 0, -10});
        overhead.TakeView(*camera);
    }
    ~OverheadTest() override { engine::World::End(); }

    int Vertices() { return overhead.Arrange({1280, 720}, 1).list.Counts().vertices; }

    Overhead& overhead = Overhead::The();
    engine::Camera* const camera = engine::GameObject::Create("Camera")->Add<engine::Camera>();
};

TEST_F(OverheadTest, WhatLeavesIsForgottenAndWhatStaysIsOwnedByOnlyOne)
{
    SceneBase& layer = overhead.Layer(OverheadLayer::Name);
    auto first = std::make_unique<SceneName>(), second = std::make_unique<SceneName>();
    layer.Add(*first);
    layer.Add(*second);
    layer.Add(*first); // once is enough
    EXPECT_THAT(layer.Children(), ElementsAre(first.get(), second.get()));
    layer.CheckIndex(*second, *first);
    EXPECT_THAT(layer.Children(), ElementsAre(second.get(), first.get()));
    overhead.Layer(OverheadLayer::Stall).Add(*first); // it moves
    EXPECT_THAT(layer.Children(), ElementsAre(second.get()));
    first.reset();
    second.reset();
    EXPECT_TRUE(layer.Children().empty());
    EXPECT_TRUE(overhead.Layer(OverheadLayer::Stall).Children().empty());

    SceneText child;
    {
        SceneBase parent;
        parent.Add(child);
    }
    EXPECT_EQ(child.Parent(), nullptr);
}

TEST_F(OverheadTest, ItemsStandWhereTheCameraSeesThem)
{
    const glm::vec2 middle = glm::vec2(camera->PixelSize()) / 2.f / AppDelegate::scaleX;
    EXPECT_EQ(overhead.ToUI({0, 0, 0}), (RDPoint{int(middle.x + 0.5f), int(middle.y + 0.5f)}));
    EXPECT_LT(overhead.ToUI({0, 1, 0}).y, overhead.ToUI({0, 0, 0}).y);
    EXPECT_LT(overhead.ToUI({0, 0, -20}).x, -1000) << "behind the camera";
}

TEST_F(OverheadTest, OnlyWhatIsSeenIsWritten)
{
    SceneName name;
    overhead.Layer(OverheadLayer::Name).Add(name);
    EXPECT_EQ(Vertices(), 0);
    name.BeginLayout();
    name.WTextOut(200, 200, "ab", ColorUtility::COLOR_WHITE, kNameText);
    name.EndLayout();
    const int seen = Vertices();
    EXPECT_GT(seen, 0);
    name.SetOffset(-5000, 0);
    EXPECT_EQ(Vertices(), 0);
    name.SetOffset(0, 0);
    EXPECT_EQ(Vertices(), seen);
    name.BeginLayout(); // nothing is written
    name.EndLayout();
    EXPECT_EQ(Vertices(), 0);
    EXPECT_TRUE(name.Texts().empty());
}

TEST_F(OverheadTest, NamesThatLieOnOthersGiveWay)
{
    const auto settled = [this] {
        for (int frame = 0; frame < 8; ++frame)
            Vertices();
        return Vertices();
    };
    SceneName far, near;
    for (SceneName* const name : {&far, &near})
        overhead.Layer(OverheadLayer::Name).Add(*name);
    far.SetPos({0, 0, 0});
    far.WTextOut(0, 0, "a", ColorUtility::COLOR_WHITE, kNameText);
    const int letter = settled();
    ASSERT_GT(letter, 0);
    near.SetPos({0, -0.1f, 0});
    near.WTextOut(0, 0, "aa", ColorUtility::COLOR_WHITE, kNameText);
    EXPECT_EQ(settled(), 2 * letter) << "the nearer one is read";
    far.SetAhead(true);
    EXPECT_EQ(settled(), letter) << "but for the player's own, and his target's";
    near.SetPos({3, 0, 0});
    EXPECT_EQ(settled(), 3 * letter) << "there is room again";
}

TEST_F(OverheadTest, OfBarsThatLookAlikeOneIsDrawn)
{
    SceneBase& layer = overhead.Layer(OverheadLayer::Head);
    SceneHead bars[4];
    for (SceneHead& bar : bars) {
        layer.Add(bar);
        bar.SetPercent(50, 100);
    }
    bars[1].SetPercent(51, 100);
    bars[3].SetVisibleM(false);
    Vertices();
    std::vector<bool> shown;
    for (const SceneHead& bar : bars)
        shown.push_back(bar.IsSameVisible() && bar.GetVisibleM());
    EXPECT_THAT(shown, ElementsAre(false, true, true, false));
}

TEST_F(OverheadTest, BarsSayHowMuchIsLeft)
{
    SceneHead bar;
    const struct {
        SceneHead::Words words;
        const char* text;
    } cases[] = {
        {{1234, 5000, 1, 35, true}, "1234/5000/Z35"},
        {{1, 3, 0, 0, false, true}, "33.33%"},
        {{45, 45, 0, 0, false, true}, "100%"},
        {{5, 0, 0, 0, false, true}, "0%"},
        {{5, 10, 9, 3, true}, "5/10/3"},
    };
    for (const auto& [words, text] : cases) {
        bar.SetHp(words, 0);
        EXPECT_EQ(bar.GetText(), text);
    }
    bar.SetPercent(1, 3);
    EXPECT_EQ(bar.GetPercent(), 33);
    bar.SetPercent(5, 0);
    EXPECT_EQ(bar.GetPercent(), 0);
}

TEST_F(OverheadTest, NumbersLeapOutGrowAndFade)
{
    HurtInfo hurt;
    hurt.m_HurtStartTime = 1000;
    hurt.m_LifeTime = 600;
    hurt.m_CurDirection = 2;
    const struct {
        uint32_t time;
        int x;
        float scale, alpha;
    } cases[] = {{30, 37, 1, 1},     {60, 75, 1, 1},        {150, 75, 1.3f, 1},
                 {300, 75, 1.4f, 1}, {525, 75, 1.2f, 0.5f}, {600, 75, 1.2f, 0}};
    for (const auto& expected : cases) {
        hurt.Updata(1000 + expected.time);
        EXPECT_EQ(hurt.m_HurtPosX, expected.x) << expected.time;
        EXPECT_NEAR(hurt.m_HurtScale, expected.scale, 0.01f) << expected.time;
        EXPECT_NEAR(hurt.m_Alpha, expected.alpha, 0.01f) << expected.time;
    }
    hurt.m_CurDirection = -1;
    hurt.Updata(1100);
    EXPECT_EQ(hurt.m_HurtPosY, 100);
    hurt.m_LifeTime = 0;
    hurt.Updata(1000);
    EXPECT_EQ(hurt.m_Alpha, 0);
}

TEST_F(OverheadTest, TalkIsBrokenIntoLinesWithoutItsCodes)
{
    const struct {
        const char* said;
        std::vector<std::string> lines;
    } cases[] = {
        {"灯亮了", {"灯亮了"}},
        {"#COLOR<255,0,0,255>#红灯", {"红灯"}},
        {"一#SOMETHING#二", {"一二"}},
        {"一#FACE<ID:5>#二", {"一", "二"}},
        {"看#ITEMLINK<STR:灯,ID:7>#吧", {"看[灯]吧"}},
        {"未完#FACE<ID:5", {"未完#FACE<ID:5"}},
        {"#FACE<>#", {}},
        {"一二三四五六七八九", {"一二三四五六七八", "九"}}, // 162 units in a line
        {"一二三四五六七八。", {"一二三四五六七", "八。"}},
    };
    for (const auto& [said, lines] : cases) {
        RoleTalk talk;
        talk.SetRoleTalkString(said, 1000, false, {});
        talk.RenderTalkBubble({0, 0, 0}, 0, 0, 11000);
        std::vector<std::string> shown;
        if (talk.Bubble())
            for (const std::string_view line : talk.Bubble()->Texts())
                shown.emplace_back(line);
        EXPECT_EQ(shown, lines) << said;
        talk.RenderTalkBubble({0, 0, 0}, 0, 0, 11001);
        EXPECT_EQ(talk.Bubble(), nullptr) << "its time is over";
    }
}

TEST_F(OverheadTest, ATallBubbleComesDownToBeReadWhole)
{
    RoleTalk talk;
    std::string words;
    for (int i = 0; i < 56; ++i)
        words += "灯";
    talk.SetRoleTalkString(words, 0, false, {});
    const auto top = [&](float height) {
        talk.RenderTalkBubble({0, height, 0}, 0, 0, 1);
        const SceneTalk& bubble = *talk.Bubble();
        return bubble.Position().y + bubble.Offset().y + bubble.Children()[1]->Offset().y;
    };
    float height = 0;
    while (overhead.ToUI({0, height, 0}).y > 200)
        height += 0.01f;
    EXPECT_EQ(top(height), 0);
    EXPECT_LT(top(2 * height), 0) << "it leaves with its head";
}

TEST_F(OverheadTest, ACharacterWiderThanTheBubbleHasALineForItself)
{
    RoleTalkBubbleConfig& style = RoleTalkBubbleConfig::Instance();
    GUIAtlas narrow;
    narrow.Name = 1856540001;
    narrow.Width = 10;
    GUIAtlasDataPool::Instance().Add(narrow.Name, narrow);
    EXPECT_FALSE(style.setConfig("[1]"));
    EXPECT_FALSE(style.setConfig("{"));
    ASSERT_TRUE(style.setConfig(R"({"bubble_show_duration": 5, "bubble_top_image": 99856540000, "font_name": "system",
        "bubble_middle_image": 1856540001, "bubble_bottom_image": 1, "padding_left": "wrong", "bubble_max_height": 70})"));
    RoleTalk talk;
    talk.SetRoleTalkString("灯灯灯灯灯", 0, false, {});
    talk.RenderTalkBubble({0, 0, 0}, 0, 0, 1);
    ASSERT_NE(talk.Bubble(), nullptr);
    EXPECT_THAT(talk.Bubble()->Texts(), ElementsAre("灯", "灯", "灯")) << "as many as there is room for";
    style.setConfig("");
}

TEST_F(OverheadTest, ScriptsHangBarsOverPlayers)
{
    UIBindToRole bars;
    EXPECT_TRUE(bars.CreateUIRenderItem("oil", 1, 2, 0, 0));
    EXPECT_FALSE(bars.CreateUIRenderItem("oil", 3, 4, 0, 0));
    UIRenderItem& oil = *bars.Find("oil");
    oil.SetItemCurValue(150); // of nothing
    oil.SetItemMaxValue(200);
    EXPECT_EQ(oil.GetText(), "0/200");
    oil.SetItemCurValue(250);
    EXPECT_EQ(oil.GetText(), "200/200");
    bars.DeleteUIRenderItem("oil");
    EXPECT_EQ(bars.Find("oil"), nullptr);
}

TEST_F(OverheadTest, PicturesOverRolesGoThroughTheirChanges)
{
    BindRoleAction pictures;
    const int32_t tag = pictures.CreateImageAction({1, 3, 5, 6});
    NodeAction move{NodeAction::Move, 100};
    move.nTarPosX = 10;
    pictures.AddAction(tag, move);
    pictures.AddAction(tag, {0, 0}); // a pause without a length ends at once
    pictures.AddAction(tag + 1, move);
    const SceneBase& layer = overhead.Layer(OverheadLayer::Hurt);
    std::vector<int> places;
    for (uint32_t now = 1000; !pictures.IsEmpty(); now += 50) {
        pictures.Draw({0, 0, 0}, now);
        if (!layer.Children().empty())
            places.push_back(layer.Children().front()->Offset().x);
    }
    EXPECT_THAT(places, ElementsAre(0, 5, 10, 10));
    EXPECT_NE(pictures.CreateImageAction({}), tag);
}

} // namespace

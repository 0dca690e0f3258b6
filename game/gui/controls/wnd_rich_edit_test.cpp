// Rich texts: their codes, their lines, and how one chooses a piece.
#include "game/gui/color_utility.h"
#include "game/gui/controls/rich_text_filter.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/testing/window_test.h"

#include <fmt/format.h>

namespace {

constexpr int64_t kFace = 1900900100, kPicture = 1900900101;

struct RichTexts : WindowTest {
    RichTexts() : edit(*new RDWndRichEdit("Text", Desktop(), 100, 100, 200, 104))
    {
        KnowPicture(kFace, 40, 40);
        KnowPicture(kPicture, 30, 60);
        edit.SetEditEnable(false);
    }
    // Each piece as "text@x,y" with a mark for its kind: "!" can be chosen, "[…]" a picture.
    std::string Pieces() const
    {
        std::string all;
        for (const auto& piece : edit.GetRenderItemList())
            all += fmt::format("{}{}{}@{},{}", all.empty() ? "" : " ", piece->GetBSelect() ? "!" : "",
                               piece->GetType() == RICHEDIT_ITEMTYPE_IMAGE ? "[]" : piece->GetStr(), piece->GetPosX(),
                               piece->GetPosY());
        return all;
    }

    RDWndRichEdit& edit;
};

TEST_F(RichTexts, ReadTheirCodes)
{
    const std::string picture = std::to_string(kPicture);
    const struct {
        std::string text, pieces;
    } cases[] = {
        {"灯河", "灯河@0,0"},
        {"a\nb", "a@0,0 b@0,26"},
        {"a\\nb", "a @0,0 b@0,26"},
        {"#FOO#bar # 5", "#FOO#bar # 5@0,0"},
        {"a#LINK<STR:b,MAP:x>#c", "a@0,0 !b@10,0 c@22,0"},
        {"#LINK<MAP:x>#c", "c@0,0"}, // nothing to show
        {"#ITEMLINK<STR:剑>#", "![剑]@0,0"},
        {"#FACE<ID:5>#", "#FACE<ID:5>#@0,0"}, // nobody registered faces
        {"a#IMAGE" + picture + "#b", "a@0,36 []@10,0 b@42,36"},
        {"#IMAGE0#", ""},
        {"a#OFFSET<X:30,Y:5>#b", "a@0,0 b@40,5"},
        {"a#POS<X:30,Y:x>#b", "a@0,0 b@30,0"},
        {"a#OFFSET<X:2147483647,Y:2147483647>#b", "a@0,0 b@0,1048602"},
        {"Hello#SELECT#world#SELECTEND#", "!Hello@0,0 !world@52,0"},
        {"head#TITLE#", "!head@0,0"},
        {"a#LINK<STR:b", "a@0,0 !b@10,0"}, // without its end
        {"#VOICE<STR:b,PARAM:x>#", ""},    // a file without an "@"
        {"ab#DELLINE<STR:cd>#", "ab@0,0 cd@20,0"},
        {std::string("a\0b", 3), "a@0,0"},
    };
    for (const auto& one : cases) {
        edit.Clear();
        edit.AppendString(one.text);
        EXPECT_EQ(Pieces(), one.pieces) << one.text;
    }
}

TEST_F(RichTexts, ColourWhatFollows)
{
    edit.SetTextColorM(0xff010203);
    edit.SetDefaultTextColor(0xff040506);
    const struct {
        const char* code;
        uint32_t colour;
    } cases[] = {
        {"#COLORCOLOR_RED#", ColorUtility::COLOR_RED.Color()},
        {"#COLORCOLOR_BLUE2#", 0xff001eff},
        {"#COLOR<A:128,R:10,G:20,B:30>#", 0x800a141e},
        {"#COLOR<A:128,R:10,G:20,B:x>#", 0x800a141e}, // can't be read: as before
        {"#COLOR<R:10,G:20,B:30>#", 0xff040506},
        {"#COLOR#", 0xff040506},
        {"#COLOREND#", 0xff010203},
        {"#COLORNOSUCH#", 0xff040506},
    };
    for (const auto& one : cases) {
        edit.AppendString(std::string(one.code) + "a");
        EXPECT_EQ(edit.GetTextItemColor(edit.GetTextItemCount() - 1).Color(), one.colour) << one.code;
    }
    edit.Clear();
    edit.AppendString("#AUTOCOLOR3,x,99,7#a");
    std::vector<uint32_t> shown;
    for (int i = 0; i < 4; ++i) {
        Pass(1001), Pass(), Pass();
        shown.push_back(edit.GetTextItemColor(0).Color());
    }
    const auto table = [](size_t number) { return ColorUtility::COLORTABLE[number].Color(); };
    EXPECT_EQ(shown, (std::vector{table(3), table(7), table(3), table(7)}));
}

TEST_F(RichTexts, WrapWhereReadersExpectIt)
{
    const struct {
        std::string text;
        const char* lines;
    } cases[] = {
        {"一二三四五六七八九十一二three", "一二三四五六七八九十\n一二three"},
        {"一二三四五六七八九十。", "一二三四五六七八九\n十。"},
        {"一二三四五六七八九“十”", "一二三四五六七八九\n“十”"},
        {"一二三四五六七八九3,000金币", "一二三四五六七八九\n3,000金币"},
        {"一二three hundred lanterns", "一二three hundred \nlanterns"},
        {"一二three 二三四五六 七", "一二three 二三四五六 \n七"},
        {"一abcdefghijklmnopqrstuvwxyz", "一\nabcdefghijklmnopqrst\nuvwxyz"}, // no line can hold it
        // From one piece to the next.
        {"一二三四五六七八九十#COLORCOLOR_RED#。", "一二三四五六七八九\n十。"},
        {"一二三四五六七八九3#COLORCOLOR_RED#000", "一二三四五六七八九\n3000"},
        {"一二三四五六七#ITEMLINK<STR:剑,ID:1>#。", "一二三四五六七\n[剑]。"},
        {"一二三四五六七八九“#ITEMLINK<STR:剑,ID:1>#", "一二三四五六七八九\n“[剑]"},
        {fmt::format("一二三四五六七八#IMAGE{}#。", kFace), "一二三四五六七八\n。"},
    };
    for (const auto& one : cases) {
        edit.Clear();
        edit.AppendString(one.text);
        EXPECT_EQ(edit.GetShowText(), one.lines) << one.text;
    }
    RDWndRichEdit& narrow = *new RDWndRichEdit("Narrow", Desktop(), 0, 0, 20, 100);
    narrow.SetFontSize(18);
    narrow.AppendString("a一b");
    EXPECT_EQ(narrow.GetShowText(), "a\n一\nb");
}

TEST_F(RichTexts, APictureTakesItsHeightAlongToTheNextLine)
{
    edit.AppendString(fmt::format("一二三四五六七八#IMAGE{}#。", kFace));
    EXPECT_EQ(Pieces(), "一二三四五六七八@0,0 []@0,26 。@42,42");
}

// The end of a text that goes along to the next line looks as it did: "-" is struck through, "_" underlined, "=" on a
// colour of its own.
TEST_F(RichTexts, KeepTheirLooksFromLineToLine)
{
    const struct {
        std::string text;
        const char* lines;
        RDColor back{0};
    } cases[] = {
        {"一二三四五六七八#DELLINE<STR:甲乙丙丁戊己庚辛壬癸子丑>#。",
         "一二三四五六七八-甲乙\n-丙丁戊己庚辛壬癸子\n-丑。"},
        {"#DELLINE<STR:甲乙丙丁戊己庚辛壬癸>#。", "-甲乙丙丁戊己庚辛壬\n-癸。"},
        {"一二三四五六七#_TEXT<X:1>#八九十#COLORCOLOR_RED#。", "一二三四五六七_八九\n_十。"},
        {"一二三四五六七八九十", "=一二三四五六七八九\n=十。", RDColor(0xff0000ff)},
        {fmt::format("一二三四五六七八九十#_TEXT<X:1>##IMAGE{}#。", kFace), "一二三四五六七八九十\n[]_。"},
    };
    for (const auto& one : cases) {
        edit.Clear();
        edit.SetFillBackColor(one.back);
        edit.AppendString(one.text);
        edit.SetFillBackColor(RDColor(0));
        if (one.back != RDColor(0))
            edit.AppendString("。");
        std::string lines;
        int y = 0;
        for (const auto& piece : edit.GetRenderItemList()) {
            if (std::exchange(y, piece->GetPosY() + piece->GetHeight()) < piece->GetPosY())
                lines += '\n';
            const auto* const text = dynamic_cast<const TextItem*>(piece.get());
            lines += !text                                     ? "[]"
                     : text->GetDataType() == LINKDATA_DELLINE ? "-"
                     : text->m_bUnderLine                      ? "_"
                     : text->m_FillBackColor.Color() != 0      ? "="
                                                               : "";
            lines += piece->GetStr();
        }
        EXPECT_EQ(lines, one.lines) << one.text;
    }
}

// As a chat does it for an evening.
TEST_F(RichTexts, TakeAThousandLinesAndKeepWhatTheyShould)
{
    edit.SetMaxLineNum(100);
    edit.SetFlagsM(flg_wndBase_useBkBuffer);
    for (int i = 0; i < 1000; ++i) {
        edit.AppendString(fmt::format("#COLORCOLOR_RED#{}#COLOREND##ITEMLINK<STR:灯,ID:{}>##IMAGE{}#\n", i, i, kFace));
        edit.SetTopPos(edit.GetMaxTopPos());
    }
    EXPECT_EQ(edit.GetCurLine(), 100);
    EXPECT_EQ(edit.GetRenderItemList().front()->GetStr(), "900");
    edit.SetTopPos(0);
    Pass(), Pass(), Pass();
    EXPECT_TRUE(edit.PressAt({60, 30})); // the first line is as high as its face
    ASSERT_TRUE(edit.GetSelectClickItem());
    EXPECT_EQ(edit.GetSelectClickItem()->GetParam()->Get("ID"), "900");
}

TEST_F(RichTexts, KeepTheNewestLinesWhereTheyAre)
{
    edit.SetMaxLineNum(3);
    for (int i = 0; i < 10; ++i)
        edit.AppendString(fmt::format("{}\n", i));
    edit.AppendString("10");
    EXPECT_EQ(Pieces(), "8@0,0 9@0,26 10@0,52");
    EXPECT_EQ(edit.GetCurLine(), 2);
    edit.Clear();
    EXPECT_EQ(edit.GetCurPosY(), 0);
}

TEST_F(RichTexts, EachLineIsCentredWhereThereIsRoomForOne)
{
    edit.SetMaxLineNum(1);
    edit.SetFlagsM(richEdit_flg_textInCenterAll);
    for (const char* const text : {"甲", "乙", "丙"}) {
        edit.AppendString(fmt::format("{}\n", text));
        EXPECT_EQ(Pieces(), fmt::format("{}@90,0", text));
    }
}

TEST_F(RichTexts, APressChoosesTheLink)
{
    edit.AppendString("看#ITEMLINK<STR:竹节剑,ID:7>#吧");
    Pass();
    Down(140, 110);
    const RichEditRenderItem* piece = edit.GetSelectClickItem();
    ASSERT_TRUE(piece);
    EXPECT_TRUE(piece->GetCurSelect());
    EXPECT_EQ(piece->GetDataType(), LINKDATA_TYPEITEMLINK);
    EXPECT_EQ(piece->GetParam()->Get("ID"), "7");
    Up(140, 110);
    Tap(105, 110); // plain text
    EXPECT_EQ(edit.GetSelectID(), 0);
}

TEST_F(RichTexts, ButtonsCallOnceForEachPress)
{
    int calls = 0;
    edit.AddButton(
        "", 0, 0, 40, 40,
        [&](ButtonItem&) {
            ++calls;
            edit.Clear(); // its own button too
        },
        kPicture);
    Pass();
    Down(110, 110);
    Move(112, 110);
    Pass();
    Up(112, 110);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(edit.GetTextItemCount(), 0);
}

TEST_F(RichTexts, AFingerScrolls)
{
    edit.SetFlagsM(flg_wndBase_useBkBuffer);
    for (int i = 0; i < 20; ++i)
        edit.AppendString(fmt::format("#LINK<STR:{}>#\n", i));
    EXPECT_EQ(edit.GetTopPos(), 0);
    int told = 0;
    edit.SetOnPosChange([&](EventDataD&) { ++told; });
    Pass();
    Down(105, 110);
    Move(105, 90, 50);
    EXPECT_EQ(edit.GetTopPos(), 50);
    EXPECT_EQ(edit.GetSelectID(), 0); // the link isn't meant
    Move(105, 40, -80);
    EXPECT_EQ(edit.GetTopPos(), 0);
    Up(105, 40);
    EXPECT_EQ(told, 2);
    edit.SetTopPos(10000);
    EXPECT_EQ(edit.GetTopPos(), 20 * 26 - 104 + 5);
}

// Laid out anew, it shows the same.
TEST_F(RichTexts, BackspaceAndANewLayoutAgree)
{
    const struct {
        std::string text;
        int presses;
        const char* left;
    } cases[] = {
        {"abc", 1, "ab"},
        {"ab\nc", 1, "ab"},
        {"灯😀", 1, "灯"},
        {"a#COLORCOLOR_RED#bc", 1, "ab"},
        {"a#LINK<STR:bc>#", 1, "ab"},
        {"a#LINK<STR:bc>#", 3, ""},
        {fmt::format("a#IMAGE{}#", kPicture), 1, "a"},
    };
    for (const auto& one : cases) {
        edit.Clear();
        edit.SetEditEnable(true);
        edit.AppendString(one.text);
        for (int i = 0; i < one.presses; ++i)
            edit.PostMessageM(KEYDOWN, engine::Key::Backspace, 0, 0, 0);
        EXPECT_EQ(edit.GetTextM(), one.left) << one.text;
        edit.EnableInvalidateData(true);
        edit.InvalidateData();
        Pass();
        EXPECT_EQ(edit.GetTextM(), one.left) << one.text;
        edit.EnableInvalidateData(false);
    }
}

TEST_F(RichTexts, AScrollBarKeepsInStep)
{
    auto& bar = *new RDWndScrollBarV("Bar", Desktop(), 0, 0, 0, 0, 300, 100, 104, 0, true);
    edit.SetWndParam(uint32_t(bar.GetGUIID()));
    bar.SetWndParam(uint32_t(edit.GetGUIID()));
    for (int i = 0; i < 20; ++i)
        edit.AppendString(fmt::format("{}\n", i));
    SetRichEditScrollBarPos(&edit, nullptr, true);
    EXPECT_EQ(edit.GetTopPos(), edit.GetMaxTopPos());
    EXPECT_EQ(bar.GetCurPos(), 100);
    bar.SetCurPos(50);
    SetRichEditScrollBarPos(nullptr, &bar);
    EXPECT_EQ(edit.GetTopPos(), edit.GetMaxTopPos() / 2);
    edit.SetTopPos(1);
    SetRichEditScrollBarPos(&edit, nullptr);
    EXPECT_EQ(bar.GetCurPos(), 1);
}

// Whatever another player sends.
TEST(RichTextFilters, PlayersTextsOnlyShow)
{
    const struct {
        std::string text, left;
    } cases[] = {
        {"#ITEMLINK<STR:竹节剑,ID:101>#好", "#ITEMLINK<STR:竹节剑,ID:101>#好"},
        {"#FACE<ID:5>#", "#FACE<ID:5>#"},
        {"5 # 6", "5 # 6"},
        {"#COLORCOLOR_RED#红", "红"},
        {"#UILINK<STR:点我,WND:提交表单,PARAM:a;b;c>#", ""},
        {"#LINK<STR:x>##NPCLINK<STR:x>##CLOSE<STR:x>##_TEXT<MapName:m,X:1,Y:2>#走", "走"},
        {"#POSITION<X:0,Y:0>##OFFSET<Y:-30>##TITLE##SELECT##DELLINE<STR:x>##AUTOCOLOR1#a", "a"},
        {"#IMAGE1856000001##IMAGE<ID:1856000001>#", ""},
        {"#PO#POS<X:1>#S<X:1>#b", "b"}, // what is left would be a code again
        {"#ITEMLINK<STR:a", ""},        // would take what follows
        {R"(a\nb)"
         "\n"
         R"(c\\nn)",
         "abc"},
        {"#VOICE<STR:3,WND:语音,PARAM:<a1.amr@3>#", "#VOICE<STR:3,WND:语音,PARAM:<a1.amr@3>#"},
        {"#VOICE<STR:3,WND:提交表单,PARAM:<a1.amr@3>#", ""},
        {"#VOICE<STR:3,WND:语音,PARAM:<../a1.amr@3>#", ""},
    };
    for (const auto& one : cases) {
        std::string text = one.text;
        FilterPlayerText(text, {.faces = true});
        EXPECT_EQ(text, one.left) << one.text;
    }
    std::string coloured = "#COLORCOLOR_RED#红#FACE<ID:5>#";
    FilterPlayerText(coloured, {.colours = true});
    EXPECT_EQ(coloured, "#COLORCOLOR_RED#红");
    std::string letter = "a\r\n#POS<X:1>#b\\n#CLOSE#c";
    FilterPlayerText(letter, {.lines = true});
    EXPECT_EQ(letter, "a\nb\nc");
}

TEST(RichTextFilters, MasksKeepKindsBack)
{
    const std::string all = "#COLORCOLOR_RED#a#LINK<STR:b>##FONTDISTANCE<X:1>##"
                            R"(\n)";
    const struct {
        int allowed, filter;
        const char* left;
    } cases[] = {{-1, -1, "#COLORCOLOR_RED#a#LINK<STR:b>##FONTDISTANCE<X:1>##"},
                 {0, 0, "a#"},
                 {0x2, 0x20, "#COLORCOLOR_RED#a#FONTDISTANCE<X:1>##"}};
    for (const auto& one : cases) {
        std::string text = all;
        RichEditLinkFilter(text, one.allowed, one.filter);
        EXPECT_EQ(text, one.left);
    }
}

TEST_F(RichTexts, OnlyWhatIsInViewHasObjects)
{
    edit.SetFlagsM(flg_wndBase_useBkBuffer);
    edit.SetMaxLineNum(1000);
    edit.SetInputTotalLineNum(1000);
    for (int i = 0; i < 500; ++i)
        edit.AppendString(fmt::format("{}\n", i));
    Pass();
    const engine::GameObject& content = *edit.ComponentTransform->Owner().Find("Content");
    EXPECT_LT(content.ChildCount(), 12u);
    for (int top = 0; top < 12000; top += 500) {
        edit.SetTopPos(top);
        Pass();
    }
    EXPECT_LT(content.ChildCount(), 24u);
}

} // namespace

#include "game/windows/trade/npc_script.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

// Texts as they are, choices as "[function|text]" with their button and their line.
std::string Told(std::string_view text)
{
    std::string told;
    for (const NPCScriptItem& item : ParseNPCScript(text)) {
        const NPCButtonInfo& button = item.NpcButton;
        if (!item.isFunction) {
            told += "(" + item.Text + ")";
            continue;
        }
        told += fmt::format("[{}|{}", item.Function, item.Text);
        if (button != NPCButtonInfo())
            told += fmt::format("|{} {} {} {} {}", button.ButtonImageID, button.XOffset, button.YOffset, button.Width,
                                button.Height);
        for (const auto& [key, value] : item.TextParam)
            if (key == "UNDERLINE")
                told += "|_" + value;
        told += "]";
    }
    return told;
}

TEST(NPCScript, CutsWhatPeopleSayIntoTextsAndChoices)
{
    constexpr std::pair<const char*, const char*> kCases[] = {
        {"欢迎 <@buy *看看货>", "(欢迎 )[buy|看看货]"},
        {"<@OpenShop#1 *1000#5#0#80#30*进店>", "[OpenShop#1|进店|1000 5 0 80 30]"},
        {"<@x *12#3*进>", "[x|进]"},
        {"<@x *a#b#c#d#e*进>", "[x|进]"},
        {"<@x *99999999999999999999#0#0#1#1*进>", "[x|进]"},
        {"<@x 进>", "[x|]"},
        {"<x @y *进>", "[|进]"},
        {"#COLOR<A:255,R:255,G:0,B:0>#红", "(#COLOR<A:255,R:255,G:0,B:0>#红)"},
        {"<@x *#UNDERLINE:0#进>", "[x|进|_0]"},
        {"<@x *#UNDERLINE#进>", "[x|进|_1]"},
        {"<@x *#COLOR:1#进>", "[x|#COLOR:1#进]"},
        {"<@x *#:#进>", "[x|#:#进]"},
        {"五文# <@x *y>", "(五文# <@x *y>)"},
        {"a > b", "[|]( b)"},
        {"Hello <@x *y", "(Hello )(@x *y)"},
        {"", ""},
    };
    for (const auto& [text, told] : kCases)
        EXPECT_EQ(Told(text), told) << text;
}

} // namespace

// What a person says, as the server writes it: text with its rich codes, and things to choose between angle brackets.
//
//     今天的鱼很新鲜。<@buy *看看鱼><@OpenShop#1 *1900340224#5#0#120#30*进店>
//
// A choice names the function that the server runs; three fields further it may be a button with its picture, its
// offset and its size.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct NPCButtonInfo {
    int64_t ButtonImageID = 0; // 0: a link in the text
    int XOffset = 0, YOffset = 0, Width = 0, Height = 0;
    friend bool operator==(const NPCButtonInfo&, const NPCButtonInfo&) = default;
};

struct NPCScriptItem {
    bool isFunction = false;
    std::string Text;
    std::string Function;
    NPCButtonInfo NpcButton;
    std::vector<std::pair<std::string, std::string>> TextParam; // "TEXT", and "UNDERLINE" when it is said
};

// Never refuses a text: what is malformed has no function, no button or no text.
std::vector<NPCScriptItem> ParseNPCScript(std::string_view text);

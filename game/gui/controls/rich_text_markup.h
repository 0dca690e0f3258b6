// The codes inside rich texts: "#COLORCOLOR_RED#", "#IMAGE1857010011#", "#ITEMLINK<STR:竹节剑,ID:7>#". A code goes from
// one "#" to the next; what the control doesn't know is shown as it stands.
#pragma once

#include "game/gui/gui_types.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// What a code says. Links keep it for who handles their presses.
struct RichEditScripData {
    std::string m_ID; // its name
    int m_Index = 0;  // free for the owner of the text
    std::vector<std::pair<std::string, std::string>> m_DataMap;

    // None when there is no such key.
    const std::string* Find(std::string_view key) const;
    std::string Get(std::string_view key) const;
    void Set(std::string_view key, std::string value);
};
using RichEditRecord = std::shared_ptr<RichEditScripData>;

// What kind of link a piece of text is.
enum LINKDATA : int {
    LINKDATA_TYPENORMAL,
    LINKDATA_TYPELINKCONTROL,
    LINKDATA_TYPEITEMLINK,
    LINKDATA_TYPEUILINK,
    LINKDATA_TYPENPCLINKCONTROL,
    LINKDATA_CLOSELINK,
    LINKDATA_DELLINE, // struck through, no link
};

// What is added to a rich text. It keeps these to lay itself out anew.
using AutoColors = std::array<int, 16>; // numbers of ColorUtility::COLORTABLE; -1 is none
struct ImageParam {
    int64_t imageID = 0;
    RichEditRecord param;
    bool canSelect = false;
    float scale = 1;
    int xOffset = 0, yOffset = 0;
};
struct ButtonParam {
    std::string str;
    RichEditRecord param;
    int64_t imageID = 0;
    int xOffset = 0, yOffset = 0;
    int buttonWidth = 0, buttonHeight = 0; // 0 both: the picture's
};
struct LinkStrParam {
    std::string str;
    int itemID = 0;
    RichEditRecord param;
    RDColor color;
    int dataType = LINKDATA_TYPENORMAL;
    std::shared_ptr<const AutoColors> colorTable;
};
struct DelLineStrParam {
    std::string str;
    int itemID = 0;
    RichEditRecord param;
    RDColor color;
};
using RichEditParam = std::variant<std::string, ImageParam, ButtonParam, LinkStrParam, DelLineStrParam>;

// In the order in which a text is tried for them.
enum class RichCode {
    None,
    Select,
    Colour,
    Picture, // by its number alone
    AutoColour,
    Underline,
    Title,
    Image,
    Offset,
    Pos,
    NameLink,
    Link,
    NPCLink,
    ItemLink,
    UILink,
    Close,
    Face, // only where it is registered
    DelLine,
    Voice,
};

// Each takes the text from a "#" on. Lengths are bytes; one that is larger than the text stands for a code without its
// end.
class GUIStringParse {
public:
    static RichCode KindOf(std::string_view text);
    // What stands between the "#" and the next one, or the end.
    static std::string_view InnerText(std::string_view text);
    // By the beginning of its name: "TITLEEND" is a "TITLE" too.
    static bool IsLinkControl(std::string_view text, std::string_view name);

    // Name and parameters. Answers its length with both "#", 0 for a text that doesn't begin with one.
    static size_t ParseControlCode(std::string_view text, RichEditScripData& record);
    static size_t ParseControlCodeZ(std::string_view text, RichEditScripData& record)
    {
        return ParseControlCode(text, record);
    }
    static void ParseControlDataCode(std::string_view parameters, RichEditScripData& record);
    static std::string DeParseScriptData(const RichEditScripData& record);
    // The parameters of a link that brings the player there instead of walking. Empty for a place without such a way.
    static std::string GetExtraMoveDataByScript(const RichEditScripData& record, uint32_t questID);

    // These answer the length of what stands between the two "#", 0 for another code. A colour whose numbers can't be
    // read changes nothing.
    static size_t IsSelect(std::string_view text, bool& on);
    static size_t IsImage(std::string_view text, int64_t& id);
    static size_t IsColor(std::string_view text, RDColor& colour, RDColor textColour, RDColor defaultColour);

    // By a name like "COLOR_RED". "END" is the text colour, any other one the default colour.
    static RDColor GetColor(std::string_view name, const RDColor& textColour, const RDColor& defaultColour);
};

// How links are coloured where a control has no colours of its own.
struct LinkColor {
    RDColor Select, Title, Name, Link, NPCLink, ItemLink, UILink, CloseLink, HighLight;

    LinkColor();
    // None for an unknown key.
    RDColor* Find(std::string_view key);
};

// As the scripts say, else as its row does.
RDColor GetItemLinkColorByItemID(int itemID);

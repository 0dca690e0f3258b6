// Goes through a marked-up text and asks the control for what its codes say.
#include "game/data/prohibited_words.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <algorithm>

namespace {

// Missing and empty change nothing. False for what can't be read.
template <class T>
bool ReadNumber(const RichEditScripData& record, std::string_view key, T& value)
{
    const std::string* text = record.Find(key);
    return !text || text->empty() || ParseNumber(*text, value);
}

// A place that a text names, in pixels: not so far that sums with it leave the numbers.
int NearPlace(int64_t place)
{
    constexpr int64_t kFar = 1 << 20;
    return int(std::clamp(place, -kFar, kFar));
}

} // namespace

class RichTextReader {
public:
    RichTextReader(RDWndRichEdit& edit, float imageScale) : m_edit(edit), m_ImageScale(imageScale) {}

    void Read(std::string_view text);

private:
    struct Code {
        RichCode kind;
        void (RichTextReader::*run)(const RichEditRecord& record);
    };
    static const Code Codes[];

    size_t ReadCode(std::string_view text);
    bool ReadPlainCode(RichCode kind, std::string_view text);
    void Flush(bool checksWords = true);
    void AddLink(std::string text, int itemID, const char* colour, LINKDATA type = LINKDATA_TYPENORMAL,
                 RichEditRecord record = nullptr);

    void Underline(const RichEditRecord& record);
    void Title(const RichEditRecord&);
    void Image(const RichEditRecord& record);
    void MovePen(const RichEditRecord& record);
    template <LINKDATA Type>
    void Link(const RichEditRecord& record);
    void ItemLink(const RichEditRecord& record);
    void Face(const RichEditRecord& record);
    void DelLine(const RichEditRecord& record);
    void Voice(const RichEditRecord& record);
    void AutoColour(std::string_view numbers);

    RDWndRichEdit& m_edit;
    const float m_ImageScale;
    std::string m_StringForAnalyse; // not added yet
    bool m_lastSelect = false;
    int m_faces = 0;
};

const RichTextReader::Code RichTextReader::Codes[] = {
    {RichCode::Underline, &RichTextReader::Underline},
    {RichCode::Title, &RichTextReader::Title},
    {RichCode::Image, &RichTextReader::Image},
    {RichCode::Offset, &RichTextReader::MovePen},
    {RichCode::Pos, &RichTextReader::MovePen},
    {RichCode::NameLink, &RichTextReader::Link<LINKDATA_TYPENORMAL>},
    {RichCode::Link, &RichTextReader::Link<LINKDATA_TYPELINKCONTROL>},
    {RichCode::NPCLink, &RichTextReader::Link<LINKDATA_TYPENPCLINKCONTROL>},
    {RichCode::ItemLink, &RichTextReader::ItemLink},
    {RichCode::UILink, &RichTextReader::Link<LINKDATA_TYPEUILINK>},
    {RichCode::Close, &RichTextReader::Link<LINKDATA_CLOSELINK>},
    {RichCode::Face, &RichTextReader::Face},
    {RichCode::DelLine, &RichTextReader::DelLine},
    {RichCode::Voice, &RichTextReader::Voice},
};

void RDWndRichEdit::AnalyseStr(std::string_view text, float imageScale)
{
    RichTextReader(*this, imageScale).Read(text);
}

void RichTextReader::Read(std::string_view text)
{
    constexpr std::string_view kSpecial("#\n\\\0", 4);
    while (!text.empty() && text[0] != '\0') {
        size_t length = text.find_first_of(kSpecial, 1);
        const bool isWrittenFeed = text.starts_with("\\n");
        if (text[0] == '\n' || isWrittenFeed) {
            if (isWrittenFeed)
                m_StringForAnalyse += ' ';
            Flush(false);
            m_edit.ChangeLine(true);
            length = isWrittenFeed ? 2 : 1;
        } else if (const size_t code = text[0] == '#' ? ReadCode(text) : 0) {
            length = code;
        } else {
            m_StringForAnalyse += text.substr(0, length);
        }
        text.remove_prefix(std::min(length, text.size()));
    }
    Flush();
}

// Answers the length of the code, 0 for one that nobody knows: it is shown as it stands.
size_t RichTextReader::ReadCode(std::string_view text)
{
    const RichCode kind = GUIStringParse::KindOf(text);
    if (kind == RichCode::None || (kind == RichCode::Face && !m_edit.IsRegisterLinkControl("FACE")))
        return 0;
    if (ReadPlainCode(kind, text))
        return GUIStringParse::InnerText(text).size() + 2;
    const auto record = std::make_shared<RichEditScripData>();
    const size_t length = GUIStringParse::ParseControlCode(text, *record);
    (this->*std::ranges::find(Codes, kind, &Code::kind)->run)(record);
    return length;
}

// Those that have no list of parameters.
bool RichTextReader::ReadPlainCode(RichCode kind, std::string_view text)
{
    constexpr std::string_view kAutoColourName = "AUTOCOLOR";
    switch (kind) {
    case RichCode::Select:
        AddLink(std::exchange(m_StringForAnalyse, {}), 1, "Select");
        GUIStringParse::IsSelect(text, m_lastSelect);
        m_edit.m_bSelect = m_lastSelect;
        return true;
    case RichCode::Colour: {
        Flush();
        GUIStringParse::IsColor(text, m_edit.m_CurColor, m_edit.GetWndTextColor(), m_edit.m_DefaultTextColor);
        return true;
    }
    case RichCode::Picture: {
        Flush();
        ImageParam image{.scale = m_ImageScale};
        GUIStringParse::IsImage(text, image.imageID);
        m_edit.AddImageM(image);
        return true;
    }
    case RichCode::AutoColour:
        Flush();
        AutoColour(GUIStringParse::InnerText(text).substr(kAutoColourName.size()));
        return true;
    default:
        return false;
    }
}

void RichTextReader::Flush(bool checksWords)
{
    if (m_StringForAnalyse.empty())
        return;
    const std::string text = std::exchange(m_StringForAnalyse, {});
    const bool isChecked = checksWords && m_edit.m_IsCheckProhibit;
    m_edit.AddStringM(isChecked ? ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(text) : text);
}

void RichTextReader::AddLink(std::string text, int itemID, const char* colour, LINKDATA type, RichEditRecord record)
{
    m_edit.AddLinkStrItemM({.str = std::move(text),
                            .itemID = itemID,
                            .param = std::move(record),
                            .color = m_edit.GetLinkColor(colour),
                            .dataType = type,
                            .colorTable = nullptr});
}

// The text that comes next leads to an item or a place.
void RichTextReader::Underline(const RichEditRecord& record)
{
    Flush();
    auto target = std::make_unique<RDWndRichEdit::Underline>();
    const bool isWhole = ReadNumber(*record, "ITEMID", target->itemID) && ReadNumber(*record, "X", target->x) &&
                         ReadNumber(*record, "Y", target->y);
    if (!isWhole)
        return;
    m_edit.m_bUnderLine = true;
    target->mapName = record->Get("MapName");
    if (target->itemID != 0 || !target->mapName.empty())
        m_edit.m_underline = std::move(target);
}

void RichTextReader::Title(const RichEditRecord&)
{
    AddLink(std::exchange(m_StringForAnalyse, {}), 0, "Title");
    m_edit.m_bSelect = m_lastSelect;
}

void RichTextReader::Image(const RichEditRecord& record)
{
    ImageParam image;
    if (!ReadNumber(*record, "OffsetX", image.xOffset) || !ReadNumber(*record, "OffsetY", image.yOffset))
        return;
    image.xOffset = NearPlace(image.xOffset);
    image.yOffset = NearPlace(image.yOffset);
    ReadNumber(*record, "ID", image.imageID);
    if (image.imageID == 0)
        return;
    Flush();
    m_edit.AddImageM(image);
}

void RichTextReader::MovePen(const RichEditRecord& record)
{
    Flush();
    const bool isOffset = record->m_ID.starts_with("OFFSET");
    int x = m_edit.GetCurPosX(), y = m_edit.GetCurPosY();
    for (const auto& [key, place] : {std::pair("X", &x), std::pair("Y", &y)}) {
        const std::string* text = record->Find(key);
        int value = 0;
        if (text && !ParseNumber(*text, value))
            break;
        if (text)
            *place = NearPlace((isOffset ? int64_t(*place) : 0) + value);
    }
    m_edit.SetCurPos(x, y);
}

template <LINKDATA Type>
void RichTextReader::Link(const RichEditRecord& record)
{
    constexpr const char* kColours[] = {"Name", "Link", "ItemLink", "UILink", "NPCLink", "CloseLink"};
    const std::string* text = record->Find("STR");
    if (!text)
        return;
    Flush();
    AddLink(*text, 1, kColours[Type], Type, Type == LINKDATA_TYPENORMAL ? nullptr : record);
}

void RichTextReader::ItemLink(const RichEditRecord& record)
{
    const std::string* text = record->Find("STR");
    int itemID = 0;
    if (!text || !ReadNumber(*record, "ID", itemID))
        return;
    if (itemID != 0)
        RDWndRichEdit::LinkColors().ItemLink = GetItemLinkColorByItemID(itemID);
    Flush();
    AddLink("[" + *text + "]", 1, "ItemLink", LINKDATA_TYPEITEMLINK, record);
}

void RichTextReader::Face(const RichEditRecord& record)
{
    constexpr float kFaceScale = 0.75f;
    int64_t picture = 0;
    ReadNumber(*record, "ID", picture);
    if (picture == 0 || m_faces >= m_edit.m_MaxFaceCountInLine || !m_edit.IsChatFaceID(picture))
        return;
    Flush();
    m_edit.AddImageM({.imageID = picture, .scale = kFaceScale});
    ++m_faces;
}

void RichTextReader::DelLine(const RichEditRecord& record)
{
    const std::string* text = record->Find("STR");
    if (!text)
        return;
    Flush();
    m_edit.AddDelLineStrItemM(
        {.str = *text, .itemID = 1, .param = record, .color = ColorUtility::GetColor("DARKGREY")});
}

// The file's name stands between the first character and an "@".
void RichTextReader::Voice(const RichEditRecord& record)
{
    constexpr int64_t kBubble = 1856510011;
    const std::string* text = record->Find("STR");
    if (!text)
        return;
    Flush();
    const std::string param = record->Get("PARAM");
    const size_t end = param.find('@');
    if (end == param.npos || end == 0)
        return;
    record->Set("PARAM", param.substr(1, end - 1));
    m_edit.AddBubble(*text, kBubble, record, true, record->Get("PARAM"));
}

void RichTextReader::AutoColour(std::string_view numbers)
{
    Utility::Texts entries;
    Utility::SplitStringBy(numbers, entries, ',');
    if (entries.empty() || entries[0].empty() || entries[0] == "END")
        return m_edit.ClearAutoColorData();
    AutoColors table;
    table.fill(-1);
    if (m_edit.m_AutoColorTable)
        table = *m_edit.m_AutoColorTable;
    for (size_t i = 0; i < std::min(entries.size(), table.size()); ++i) {
        table[i] = NumberOr(entries[i], -1);
        if (table[i] < 0 || table[i] >= ColorUtility::COLORTABLE_COUNT)
            table[i] = -1;
    }
    m_edit.m_AutoColorTable = std::make_shared<const AutoColors>(table);
}

#include "game/overhead/role_talk.h"

#include "common/text.h"
#include "game/data/chat_faces.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/rich_text_markup.h"
#include "game/gui/text_tools.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"

#include <algorithm>

namespace {

constexpr std::string_view kColour = "#COLOR<", kFace = "#FACE";
constexpr size_t kMostPieces = 9; // runs of words, and faces, in a bubble that scripts chose

// The image that a face's code names ("<ID:5>" or "<ID=5>", among other values).
int64_t FaceOf(std::string_view code)
{
    if (code.size() < 2 || code.front() != '<' || code.back() != '>')
        return 0;
    for (const std::string_view value : common::Split(code.substr(1, code.size() - 2), ','))
        if (const size_t at = value.find_first_of("=:"); at != value.npos && value.substr(0, at) == "ID")
            return common::WholeNumber<int64_t>(value.substr(at + 1)).value_or(0);
    return 0;
}

} // namespace

struct RoleTalk::Paper {
    int64_t top, middle, bottom;
    std::string font;
    int left, up; // of the words, from the paper's upper left corner
    int width, mostHeight;
    int lineGap; // more than the font's height
    size_t mostFaces, mostRuns;
    int faceDrop; // faces stand a little higher than words
};

void RoleTalk::SetRoleTalkString(std::string_view text, uint32_t now, bool useEnter, const Filter& filter)
{
    m_useEnter = useEnter;
    m_colour = ColorUtility::COLOR_WHITE_CONST;
    if (text.starts_with(kColour)) {
        const size_t end = text.find('#', kColour.size());
        std::string_view code = text.substr(kColour.size(), end - kColour.size());
        if (code.ends_with('>'))
            code.remove_suffix(1);
        const auto parts = common::Split(code, ',');
        const auto part = [&](size_t i) { return common::WholeNumber<uint8_t>(parts[i]).value_or(0); };
        if (parts.size() > 3)
            m_colour.SetRGBA(part(0), part(1), part(2), part(3));
    }
    Hide();
    Cut(text, filter);
    if (!m_said.empty())
        m_BubbleUpdataTime = now;
}

void RoleTalk::Cut(std::string_view text, const Filter& filter)
{
    std::string words;
    const auto flush = [&] {
        if (!words.empty())
            m_said.push_back({filter ? filter(words) : words});
        words.clear();
    };
    for (size_t at = 0; at < text.size();) {
        const std::string_view rest = text.substr(at);
        const size_t end = rest.front() == '#' ? rest.find('#', 1) : rest.npos;
        if (rest.front() != '#') {
            const size_t next = std::min(rest.find('#'), rest.size());
            words += rest.substr(0, next);
            at += next;
        } else if (end == rest.npos) { // no code, since it has no end
            words += rest;
            break;
        } else {
            if (rest.starts_with(kFace))
                if (const int64_t image = FaceOf(rest.substr(kFace.size(), end - kFace.size()))) {
                    flush();
                    m_said.push_back({{}, image});
                }
            if (GUIStringParse::KindOf(rest) == RichCode::ItemLink) { // as the chat shows it
                RichEditScripData thing;
                GUIStringParse::ParseControlCode(rest, thing);
                words += "[" + thing.Get("STR") + "]";
            }
            at += end + 1;
        }
    }
    flush();
}

void RoleTalk::Hide()
{
    m_said.clear();
    m_TalkItemList.clear();
    m_isLaidOut = false;
    m_pBubbleNode.reset();
}

// In lines of the paper's width; what doesn't fit its height is left out.
void RoleTalk::ParseTalkItem(const Paper& paper)
{
    m_TalkItemList.clear();
    m_TalkItemHeight = 0;
    const FontInfo* const font = FontCfgDataPool::Instance().Get(paper.font);
    if (!font || paper.width < 1 || paper.mostHeight < 1)
        return;
    const ChatFaceData& chat = ChatFaceData::Instance();
    const int height = font->GetHeight(), line = height + paper.lineGap;
    int x = 0, y = 0;
    size_t faces = 0, runs = 0;
    const auto fits = [&] { return y + height <= paper.mostHeight; };
    const auto breakLine = [&] {
        x = 0;
        y += line;
    };
    for (const Piece& piece : m_said) {
        if (piece.image) {
            const GUIAtlas* const face = GUIAtlasDataPool::Instance().Get(piece.image);
            if (!chat.EnableUseChatFace() || !chat.IsFaceImageID(piece.image) || !face || faces >= paper.mostFaces)
                continue;
            const int width = face->Width * 6 / 10;
            if (x > 0 && x + width > paper.width)
                breakLine();
            if (!fits())
                break;
            ++faces;
            m_TalkItemList.push_back({{}, piece.image, x, y - paper.faceDrop});
            x += width;
            continue;
        }
        for (std::string_view rest = piece.text; !rest.empty() && runs < paper.mostRuns && fits();) {
            CutText cut = RDCutU8String(font, rest, paper.width - x, m_useEnter, x > 0);
            const bool isBroken = cut.fits.data() + cut.fits.size() != cut.rest.data(); // the line feed went
            if (cut.fits.empty() && !isBroken && x == 0) { // a character wider than the line has one for itself
                size_t next = 0;
                common::NextCharacter(rest, next);
                cut = {rest.substr(0, next), rest.substr(next), paper.width};
            }
            if (!cut.fits.empty()) {
                ++runs;
                m_TalkItemList.push_back({std::string(cut.fits), 0, x, y});
                x += cut.width;
            }
            rest = cut.rest;
            if (!rest.empty())
                breakLine();
        }
    }
    if (!m_TalkItemList.empty())
        m_TalkItemHeight = m_TalkItemList.back().y + height + (m_TalkItemList.back().image ? paper.faceDrop : 0);
}

void RoleTalk::RenderTalkBubble(const glm::vec3& head, int x, int y, uint32_t now)
{
    if (m_said.empty())
        return;
    constexpr uint32_t kShown = 10000; // milliseconds
    const RoleTalkBubbleConfig& scripts = RoleTalkBubbleConfig::Instance();
    const bool isChosen = scripts.hasConfig();
    const RoleTalkBubbleConfigData& style = scripts.getConfig();
    const uint32_t shown = isChosen ? style.bubble_show_duration * 1000 : kShown;
    if (now - m_BubbleUpdataTime > shown ||
        (isChosen && !(style.bubble_top_image && style.bubble_middle_image && style.bubble_bottom_image)))
        return Hide();

    Paper paper{SceneTalk::m_TopImage,
                SceneTalk::m_MidImage,
                SceneTalk::m_BotImage,
                "system",
                6,
                10,
                162,
                9 * 22,
                2,
                size_t(ChatFaceData::Instance().GetMaxChatFaceCount()),
                100,
                5};
    int bottom = y - 80, padding = 20;
    const auto sizeOf = [](int64_t image) {
        const GUIAtlas* const picture = GUIAtlasDataPool::Instance().Get(image);
        return picture ? RDSize{picture->Width, picture->Height} : RDSize{};
    };
    if (isChosen) {
        const int room = style.bubble_max_height ? int(style.bubble_max_height) : int(AppDelegate::GetWinSize().y);
        paper = {int64_t(style.bubble_top_image),
                 int64_t(style.bubble_middle_image),
                 int64_t(style.bubble_bottom_image),
                 style.font_name,
                 style.padding_left,
                 style.padding_top,
                 sizeOf(int64_t(style.bubble_middle_image)).cx - style.padding_left - style.padding_right,
                 room - style.padding_top - style.padding_bottom,
                 style.line_spacing,
                 std::min(paper.mostFaces, kMostPieces),
                 kMostPieces,
                 0};
        bottom = y + style.bubble_offset_y - sizeOf(paper.bottom).cy;
        padding = style.padding_top + style.padding_bottom;
        x += style.bubble_offset_x;
    }
    if (!m_pBubbleNode)
        m_pBubbleNode = std::make_unique<SceneTalk>();
    SceneTalk& bubble = *m_pBubbleNode;
    Overhead::The().Layer(OverheadLayer::Talk).Add(bubble);
    bubble.SetPos(head);
    // Where it would leave the screen, it comes down as far as the head.
    const auto stayOnScreen = [&] { bubble.SetOffset(0, std::clamp(-bubble.Position().y - m_top, 0, -m_bottom)); };
    if (std::exchange(m_isLaidOut, true))
        return stayOnScreen();
    bubble.ClearDraw();
    ParseTalkItem(paper);

    const RDSize top = sizeOf(paper.top), middle = sizeOf(paper.middle), end = sizeOf(paper.bottom);
    const int left = x - middle.cx / 2, high = std::max(0, m_TalkItemHeight + padding - top.cy - end.cy);
    m_top = bottom - high - top.cy;
    m_bottom = std::min(bottom + end.cy, 0);
    stayOnScreen();
    bubble.DrawBot(left, bottom, paper.bottom);
    bubble.DrawMid(left, bottom - high, middle.cx, high, paper.middle);
    bubble.DrawTop(left, m_top, paper.top);
    for (size_t i = 0; i < m_TalkItemList.size(); ++i) {
        const Piece& piece = m_TalkItemList[i];
        const int atX = left + paper.left + piece.x, atY = m_top + paper.up + piece.y;
        if (piece.image)
            bubble.DrawFace(i, piece.image, atX, atY);
        else
            bubble.DrawText(i, piece.text, m_colour, atX, atY, paper.font);
    }
}

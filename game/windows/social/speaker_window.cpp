#include "game/windows/social/speaker_window.h"

#include "game/base/timer_manager.h"
#include "game/data/prohibited_words.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/hud.h"
#include "game/gui/text_tools.h"
#include "game/lua/game_base_bridge.h"
#include "game/windows/social/chat_lines.h"

HUD_PART(SpeakerWindow);

namespace {

constexpr const char *kFontName = "SIMLI18", *kHorn = "SpeakerAnimate";
constexpr int64_t kHornPictures = 3020200500;

} // namespace

SpeakerWindow::SpeakerWindow(const std::string& ID, RDWndBase* parent)
    : GameWindow(ID, parent), ChatView(ChatView::Speaker)
{
    if (OpenWindowScript(*this, "SpeakerWindow")) {
        m_TextStartYPos = int(GetUserData(0));
        m_TextWidth = int(GetUserData(1));
        m_hasLines = GetUserData(2) == 1;
        m_ShowTick = uint32_t(GetUserData(3));
    }
    if (m_ShowTick == 0)
        m_ShowTick = uint32_t(GameBaseBridge::SpeakerWindowMessageShowDuration());
    if (m_hasLines)
        (new RDWndImage(kHorn, this, kHornPictures, -20, -90))->SetVisibleM(false);
    SetVisibleM(false);
}

std::string SpeakerWindow::PlainText(std::string_view text)
{
    constexpr std::string_view kLink = "#ITEMLINK<STR:";
    std::string plain;
    while (!text.empty()) {
        const size_t code = std::min(text.find('#'), text.size());
        plain += text.substr(0, code);
        text.remove_prefix(code);
        if (text.starts_with(kLink)) {
            text.remove_prefix(kLink.size());
            const size_t name = std::min(text.find_first_of(",#"), text.size());
            plain += text.substr(0, name);
            text.remove_prefix(name);
        } else if (!text.empty()) {
            text.remove_prefix(1);
        }
        const size_t end = text.find('#');
        text.remove_prefix(end == text.npos ? text.size() : end + 1);
    }
    return plain;
}

bool SpeakerWindow::AddContent(const ChatRecordPtr& record, bool isNew)
{
    if (!isNew || record->channel != E_CHAT_SPEAKER || record->type == ECHATTYPE_SYSTEM)
        return true;
    m_ReciveMsgNtfTick = TimerManager::Instance().g_curTime;
    if (m_hasLines)
        ShowLines(record->name + ": " + record->text);
    else
        ShowRichText(*record);
    return true;
}

void SpeakerWindow::ShowLines(const std::string& text)
{
    constexpr int kStep = 150;
    const std::string plain = PlainText(ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(text));
    const FontInfo* font = FontCfgDataPool::Instance().Get(kFontName);
    m_SpeakerString.clear();
    for (std::string_view rest = plain; font && !rest.empty() && m_SpeakerString.size() < kLines;) {
        const auto [line, left] = RDCutString(font, rest, m_TextWidth);
        if (line.empty())
            break; // not even one character fits
        m_SpeakerString.emplace_back(line);
        rest = left;
    }
    PlaceLines();
    if (auto* horn = Part<RDWndImage>(kHorn)) {
        horn->SetAnimateEnable(true, kStep, 1, "0");
        horn->SetVisibleM(true);
    }
}

void SpeakerWindow::ShowRichText(const ChatRecord& record)
{
    auto* content = Part<RDWndRichEdit>("SpeakerContent");
    if (!content)
        return;
    content->Clear();
    content->SetCenterFormat(true);
    content->AppendString("#IMAGE<ID=1881410168,OffsetY=8>##COLORCOLOR_ORANGE#");
    WriteChatText(*content, record.name, false);
    content->AppendString("#COLOREND#");
    WriteChatText(*content, record.text, false);
}

void SpeakerWindow::OnCreate()
{
    GameWindow::OnCreate();
    PlaceLines();
}

void SpeakerWindow::PlaceLines()
{
    constexpr int kLeft = 10, kGap = 22;
    for (size_t i = 0; i < kLines && m_hasLines && ComponentTransform; ++i) {
        TextPart& part = m_parts[i];
        if (!part) {
            part.Create("SpeakerText", *ComponentTransform);
            part.SetFont(kFontName, 0);
            part.SetColour(ColorUtility::COLOR_GOLD);
            part.SetOutline(true, 1, ColorUtility::COLOR_BLACK_ALPHA);
            part.Place(kLeft, m_TextStartYPos + kGap * int(i));
        }
        part.SetText(i < m_SpeakerString.size() ? m_SpeakerString[i] : std::string());
    }
}

void SpeakerWindow::UpDatedataM()
{
    if (m_ReciveMsgNtfTick && TimerManager::Instance().g_curTime - *m_ReciveMsgNtfTick > m_ShowTick) {
        m_ReciveMsgNtfTick.reset();
        m_SpeakerString.clear();
    }
    if (const auto* horn = Part<RDWndImage>(kHorn); horn && !horn->IsAnimating())
        ShowChild(kHorn, false);
    if (GetVisibleM() != m_ReciveMsgNtfTick.has_value())
        SetVisibleM(m_ReciveMsgNtfTick.has_value());
    GameWindow::UpDatedataM();
}

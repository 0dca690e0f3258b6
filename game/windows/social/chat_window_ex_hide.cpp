#include "game/windows/social/chat_window_ex_hide.h"

#include "game/gui/hud.h"
#include "game/lua/lua_manager.h"
#include "game/windows/social/chat_window.h"

HUD_PART(ChatWindowEXHide);

ChatWindowEXHide::ChatWindowEXHide(const std::string& ID, RDWndBase* parent)
    : GameWindow(ID, parent), ChatView(ChatView::Collapsed)
{
    constexpr int kLines = 5;
    const LuaManager& scripts = LuaManager::Instance();
    m_look.colours = &ChatChannels::collapsed;
    m_look.afterName = ":";
    m_look.showsChannel = scripts.GetLuaGlobal("ChatContentShowChannelName", false);
    m_look.fillsBack = scripts.GetLuaGlobal("ChatContentExFillBack", false);
    Build();
    m_content = Child<RDWndRichEdit>("ChatContentRE");
    if (RDWndRichEdit* content = m_content.Get()) {
        PrepareChatBox(*content);
        content->SetMaxLineNum(kLines);
        content->SetOffSet(3);
        content->SetFontIDM("HpFont");
        content->SetOnLButtonUp([this](EventDataD&) { OnPressed(); });
        m_look.isNewStyle = content->GetUserData(0) != 0;
        if (const int64_t colour = content->GetUserData(1); colour > 0 && colour < ColorUtility::COLORTABLE_COUNT)
            m_look.partnerColour = ColorUtility::COLORTABLE[size_t(colour)];
    }
    if (LuaManager::FunctionExist("SetChatWindowExChannelParam"))
        LuaManager::CallFunction("SetChatWindowExChannelParam");
    for (const ChatRecordPtr& record : ChatDataMgr::Instance().GetChatRecords()) // the screen may have turned
        AddContent(record, false);
}

bool ChatWindowEXHide::AddContent(const ChatRecordPtr& record, bool)
{
    const ChatDataMgr& chat = ChatDataMgr::Instance();
    const ChatWindow* window = ChatWindow::Current();
    const bool isSystem = record->type == ECHATTYPE_SYSTEM;
    const bool isChosen =
        isSystem || !window || !window->GetNewStyle() || chat.GetShowChatHideWindowChannel(record->channel);
    if (isChosen && chat.IsChannelOpen(isSystem ? int(E_CHAT_SYS) : record->channel) &&
        ChatChannels::IsThere(record->channel))
        Write(*record);
    return true;
}

void ChatWindowEXHide::Write(const ChatRecord& record)
{
    if (RDWndRichEdit* content = m_content.Get()) {
        WriteChatLine(*content, record, m_look);
        content->SetTopPos(content->GetMaxTopPos());
    }
}

void ChatWindowEXHide::ShowOnly(const std::vector<ChatRecordPtr>& records)
{
    if (RDWndRichEdit* content = m_content.Get())
        content->Clear();
    for (const ChatRecordPtr& record : records)
        AddContent(record, false);
}

void ChatWindowEXHide::OnPressed()
{
    constexpr const char* kOpen = "ChatWindowEXHide_OnShowWndBtnUp";
    if (!RDWndRichEdit::OnRichEditDown(*m_content.Get(), this) && LuaManager::FunctionExist(kOpen))
        LuaManager::CallFunction(kOpen);
}

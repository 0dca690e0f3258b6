#include "game/gui/controls/server_question.h"

#include "game/framework/modules.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/lua_gui_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/dialog_messages.h"

ServerReqMessageBox::ServerReqMessageBox(uint32_t dialogId)
    : RDWndBase(kName, UIManager::The().GetDeskTopM()), m_CurMessageBoxServerID(dialogId)
{
    constexpr int kOrder = 1001;
    m_glance.BeginAtFinger(); // which may just have answered the question before
    m_UseLua = !LuaGUIManager::Instance().RDIsFileExist("SeverReqMessageBox.lay", false) || !LoadLayOut(kName);
    if (m_UseLua)
        OpenWindowScript(*this, "ServerReqMessageBox");
    CalSize();
    SetPosM((GetDeviceWidth() - GetSizeM().cx) / 2, (GetDeviceHeight() - GetSizeM().cy) / 2);
    SetKeyFocusM(true);
    if (auto* const text = Part<RDWndRichEdit>("MessageText"))
        text->SetEditEnable(false);
    OnChildClick("Close", [this] { CloseM(); });
    UIManager::The().PushPopUpDialogM(*this);
    GetParentM()->SetLocalZOrder(*this, kOrder);
}

void ServerReqMessageBox::SetQuestion(std::string_view question)
{
    std::string text;
    std::vector<std::string> buttons;
    bool isButton = false;
    question = question.substr(0, question.find('\0'));
    while (!question.empty()) {
        const std::string_view tag =
            question.front() == '#' ? question.substr(1, question.find('#', 1) - 1) : std::string_view();
        const bool begins = tag.starts_with("BUTTON") && tag.size() > 6 && tag[6] >= '0' && tag[6] <= '9';
        if (begins || tag.starts_with("BUTTONEND")) {
            if (begins)
                buttons.emplace_back();
            isButton = begins;
            question.remove_prefix(std::min(tag.size() + 2, question.size()));
        } else {
            (isButton ? buttons.back() : text) += question.front();
            question.remove_prefix(1);
        }
    }
    if (isButton)
        buttons.pop_back(); // it never ended
    if (auto* const shown = Part<RDWndRichEdit>("MessageText"))
        shown->AppendString(text);
    SetButtonData(buttons);
}

void ServerReqMessageBox::SetButtonData(const std::vector<std::string>& names)
{
    for (int i = 0; i < 2; ++i) {
        const bool isShown = names.size() <= 2 && i < int(names.size());
        const std::string ID = "Button" + std::to_string(i);
        if (!m_UseLua && isShown) {
            const int x = names.size() == 1 ? 127 : 60 + 150 * i;
            (new RDWndButton(ID, this, 1900001108, x, 110, RD_INT_INF, RD_INT_INF))
                ->SetTextColorM(ColorUtility::COLOR_GOLD.Color());
        }
        RDWndBase* const button = FindChildM(ID);
        if (!button)
            continue;
        button->SetVisibleM(isShown);
        if (!isShown)
            continue;
        button->SetTextM(names[size_t(i)]);
        button->SetOnPress([this, i](EventDataD&) {
            if (m_glance.IsOver())
                Answer(i);
        });
    }
}

bool ServerReqMessageBox::OnKeyDownM(uint32_t key)
{
    OnFocusKeyDown(*this, int(key));
    return false;
}

void ServerReqMessageBox::Answer(int button)
{
    protocol::MsgDlgAck answer;
    answer.dlg_id = m_CurMessageBoxServerID;
    answer.key = uint8_t(button);
    if (IsLiveM())
        Modules::Net()->Send(answer);
    CloseM();
}

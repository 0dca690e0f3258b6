#include "game/login/role_dialogs.h"

#include "game/base/debug.h"
#include "game/framework/managers.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_calls.h"
#include "game/lua/lua_gui_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/login_messages.h"
#include "game/scene/sound_manager.h"

namespace {

// With the colour marks of rich texts. "{0}" is the role.
constexpr std::string_view kNotice =
    "\r\n尊敬的用户：\r\n\r\n#COLORCOLOR_RED#请确认是否删除角色“{0}”？一旦删除，此角色将无法还原，请慎重对待。#"
    "COLOREND#\r\n\r\n"
    "删除的角色会在恢复列表里保留 7 天，并标为“删除中”。从删除的那一刻算起，您可以在 7 天内把它恢复：例如 2 月 1 日 "
    "14:00 "
    "删除的角色，到 2 月 8 日 14:00 才真正消失。\r\n\r\n"
    "合区以后，多出来的角色会移到恢复列表里，请在合区后自行恢复。列表较长时，请向下滑动查看。\r\n\r\n"
    "#COLORCOLOR_ORANGE#角色真正删除后，它的全部数据都会清除，包括：#COLOREND#\r\n"
    "名字、等级和各项数值；货币和道具；各种记录、排名和关系；背包、仓库、摆摊、寄售、拍卖和邮件里的东西；"
    "正在交易的物品；尚未到期的服务和卡；以及已充值的数额和奖励。\r\n\r\n"
    "#COLORCOLOR_RED#确认删除，即表示您同意：真正删除的角色不能恢复，也不予补偿。#COLOREND#\r\n";

constexpr uint32_t kChosen = 0xFFF69D3D, kOther = 0xFFFFFFFF; // colours of rows
constexpr int kRowHeight = 30;

} // namespace

DeleteRoleWnd::DeleteRoleWnd(const std::string& ID, RDWndBase& parent, uint64_t guid, const std::string& roleName)
    : LoginWindow(ID, &parent)
{
    OpenScript("DeleteRoleWnd");
    SetIsESCClose(true);
    std::string notice(kNotice);
    notice.replace(notice.find("{0}"), 3, roleName);
    SetChildText("ClipWnd\\Text", notice);
    OnChildClick("Confirm", [this, guid] {
        CDebug::Log("删除角色");
        protocol::DeleteRoleReq request;
        request.guid = guid;
        Modules::Net()->Send(request);
        CloseM();
    });
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("Cancel", [this] { CloseM(); });
    SetOnWndDestroy([](EventDataD&) { GuiCalls::Play2D("Sound/UI/guanbi"); });
}

RecoverRoleList::RecoverRoleList(const std::string& ID, RDWndBase& parent) : LoginWindow(ID, &parent)
{
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
    if (!LuaGUIManager::Instance().GetLayOut("RecoverRoleList").empty())
        LoadLayOut("RecoverRoleList");
    else
        OpenScript("RecoverRoleList");
    SetIsESCClose(true);
    CalSize();
    OnChildClick("Close", [this] { CloseM(); });
    OnChildClick("Cancel", [this] { CloseM(); });
    OnChildClick("Recover", [this] { Recover(); });
    EnableChild("NoticeEdit", false);
    if (auto* const notice = Part<RDWndEdit>("NoticeEdit")) {
        notice->AddFlagsM(flg_dlgEdit_textInCenter);
        notice->SetTextColorM(ColorUtility::COLOR_GOLD.Color());
    }
}

// Rows that the layout doesn't have are made.
RDWndBase* RecoverRoleList::Row(int row)
{
    RDWndBase* const list = GetChildM("RoleList");
    if (!list)
        return nullptr;
    const std::string name = "Name" + std::to_string(row);
    RDWndBase* found = list->FindChildM(name);
    if (!found)
        found = new RDWndButton(name, list, 0, 0, row * kRowHeight + 5, 141, 16);
    found->SetOnLButtonClick([this, row](EventDataD&) { Select(row); });
    return found;
}

void RecoverRoleList::UpdateRoleList(const Roles& roles)
{
    const size_t before = std::max(m_roles.size(), size_t(10)); // those of the layout
    m_roles = roles;
    for (size_t i = 0; i < std::max(before, roles.size()); ++i) {
        const bool isUsed = i < roles.size();
        RDWndBase* const list = GetChildM("RoleList");
        if (!isUsed && (!list || !list->FindChildM("Name" + std::to_string(i))))
            continue;
        RDWndBase* const row = Row(int(i));
        if (!row)
            return;
        row->SetVisibleM(isUsed);
        if (isUsed) {
            row->SetTextM(roles[i].name);
            row->SetUserData(uint32_t(roles[i].guid)); // scripts know him by this half
        }
    }
    Select(roles.empty() ? -1 : 0);
}

void RecoverRoleList::Select(int row)
{
    m_SelectIndex = row;
    for (size_t i = 0; i < m_roles.size(); ++i)
        if (RDWndBase* const other = Row(int(i)))
            other->SetTextColorM(int(i) == row ? kChosen : kOther);
}

void RecoverRoleList::Recover()
{
    if (m_SelectIndex < 0 || size_t(m_SelectIndex) >= m_roles.size() || m_roles[size_t(m_SelectIndex)].guid == 0)
        return;
    protocol::RecoverRoleReq request;
    request.guid = m_roles[size_t(m_SelectIndex)].guid;
    Modules::Net()->Send(request);
    CloseM();
}

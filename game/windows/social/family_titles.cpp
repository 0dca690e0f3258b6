#include "game/windows/social/family_titles.h"

#include "game/gui/controls/input_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_manager.h"
#include "game/stores/prompts.h"
#include "game/windows/social/family_member_window.h"
#include "game/windows/social/family_window.h"

namespace {

const bool s_knowsFamilyTitleWnd =
    GUIFormManager::Know<FamilyTitleWnd>() && GUIFormManager::Know<FamilyNoticeEditWnd>();

constexpr int kLongestTitle = 16;

} // namespace

// ---- FamilyTitleWnd

FamilyTitleWnd::FamilyTitleWnd(const std::string& ID) : FamilyDialog(ID)
{
    OnChildUp("SetBtn", [this] { Award(); });
    OnChildUp("CreateBtn", [] { InputBox::Open(eInputBoxType_TitleCreate, kLongestTitle, "请输入新封号:"); });
    OnChildUp("EditBtn", [this] { Rename(); });
    OnChildUp("DelBtn", [this] { Delete(); });
    ShowTitles();
}

void FamilyTitleWnd::SetInfo(std::optional<protocol::MEMBER_INFO> member)
{
    m_PlayerInfo = std::move(member);
    const LuaManager& scripts = LuaManager::Instance();
    const int64_t image = m_PlayerInfo ? scripts.GetLuaGlobal("FamilyTitleWnd_Set_ImgId", int64_t(1901400210))
                                       : scripts.GetLuaGlobal("FamilyTitleWnd_Edit_ImgId", int64_t(1901400211));
    if (RDWndBase* const back = Part("GUI_2"); back && image != 0)
        back->SetImageID(image);
    ShowChild("SetBtn", m_PlayerInfo.has_value());
    for (const char* const button : {"CreateBtn", "EditBtn", "DelBtn", "CancelBtn"})
        ShowChild(button, !m_PlayerInfo);
}

void FamilyTitleWnd::OnFamilyChanged(FamilyPart part)
{
    if (part == FamilyPart::Titles)
        ShowTitles();
}

void FamilyTitleWnd::ShowTitles()
{
    auto* const rows = Part<RDWndListBox>("TitlesLB");
    if (!rows)
        return;
    rows->FillAnew([rows] {
        for (const auto& [id, name] : Families().GetTitles()) {
            rows->ListAddString(name);
            rows->SetTextID(rows->GetStrNum() - 1, id);
        }
    });
}

int FamilyTitleWnd::GetCurSelTitleID() const
{
    const auto* const rows = Part<RDWndListBox>("TitlesLB");
    const int row = rows ? rows->GetCurSel().y : -1;
    return row >= 0 && row < rows->GetStrNum() ? int(rows->GetTextID(row)) : -1;
}

void FamilyTitleWnd::Award()
{
    const int title = GetCurSelTitleID();
    if (!m_PlayerInfo || m_PlayerInfo->player_guid == 0 || title == -1)
        return;
    Families().FamilyTitleAwardReq(m_PlayerInfo->player_guid, uint8_t(title));
    if (title == FamilyDataMgr::Leader) // the player himself gets another one
        Families().FamilyInfoReqSend(eFamilyInfoReq_BasicInfo | eFamilyInfoReq_Title);
    const FamilyWnd* const family = FamilyWnd::Current();
    if (FamilyMemberWnd* const members = family ? family->GetMemberWnd() : nullptr)
        members->StartAgain();
    CloseM();
}

void FamilyTitleWnd::Rename()
{
    constexpr uint32_t kNoTitle = 100154;
    const int title = GetCurSelTitleID();
    if (title == -1)
        return Prompts::Show(kNoTitle);
    InputBox& box = InputBox::Open(eInputBoxType_TitleEdit, kLongestTitle, "待编辑的封号:");
    box.SetInputBoxText(Families().GetTitleNameByTitleID(uint32_t(title)));
    box.SetWndParam(uint32_t(title));
}

void FamilyTitleWnd::Delete()
{
    constexpr uint32_t kNoTitle = 100155, kFixed = 100156;
    const int title = GetCurSelTitleID();
    if (title == -1)
        Prompts::Show(kNoTitle);
    else if (title < FamilyDataMgr::FirstFree)
        Prompts::Show(kFixed);
    else
        Families().FamilyTitleDelReq(uint8_t(title));
}

// ---- FamilyNoticeEditWnd

FamilyNoticeEditWnd::FamilyNoticeEditWnd(const std::string& ID) : FamilyDialog(ID)
{
    constexpr int kLongest = 900;
    if (auto* const notice = Part<RDWndEdit>("NoticeRE")) {
        notice->SetIsMultipleLine(true);
        notice->SetMaxCharNum(kLongest);
        notice->SetTextM(Families().GetNotice());
        notice->SetActiveM(true);
    }
    OnChildUp("ConfirmBtn", [this] {
        const RDWndBase* const notice = Part("NoticeRE");
        Families().FamilyNoticeEditReq(notice ? notice->GetTextM() : "");
        CloseM();
    });
}

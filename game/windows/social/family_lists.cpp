#include "game/windows/social/family_lists.h"

#include "game/framework/modules.h"
#include "game/gui/gui_form_manager.h"
#include "game/net/net_module.h"
#include "game/player/tools.h"
#include "game/windows/social/family_member_window.h"
#include "game/windows/social/family_window.h"

#include <algorithm>
#include <utility>

using namespace protocol;

namespace {

const bool s_knowsFamilyApplierWnd = GUIFormManager::Know<FamilyApplierWnd>() && GUIFormManager::Know<FamilyListWnd>();

// Its rows stand beside their buttons.
RDWndListBox* SetUpRows(const FamilyDialog& window, const char* name, int columns)
{
    auto* const rows = window.Part<RDWndListBox>(name);
    if (!rows)
        return nullptr;
    rows->SetColumnNum(columns);
    const int missing = FamilyRowButtons::kDistance - rows->GetLineHeight();
    rows->SetOffsetY(rows->GetOffsetY() + std::max(missing, 0)); // a look may have higher ones
    return rows;
}

} // namespace

// ---- FamilyApplierWnd

FamilyApplierWnd::FamilyApplierWnd(const std::string& ID)
    : FamilyDialog(ID), m_pager(*this, FamilyDataMgr::FAMILY_APPLIER_PAGE_SIZE),
      m_accept(*this, "AcceptBtn", {{235, 85}, 1901400130}, [this](int row) { Answer(row, true); }),
      m_refuse(*this, "RefuseBtn", {{268, 85}, 1901400126}, [this](int row) { Answer(row, false); })
{
    OnChildUp("CloseList", [this] { CloseM(); });
    OnChildUp("ClearList", [] { Families().FamilyClearApplierListReq(); });
    MakeLabel("NumEdit");
    SetUpRows(*this, "ApplierLB", 3);
    m_pager.Bind([this] { GetAppliersByPage(); });
    GetAppliersByPage();
}

void FamilyApplierWnd::OnFamilyChanged(FamilyPart part)
{
    if (part == FamilyPart::Appliers)
        UpdateUI_Appliers();
    else if (part == FamilyPart::MemberNews) // whoever has joined doesn't wait any more
        GetAppliersByPage();
}

void FamilyApplierWnd::GetAppliersByPage() const
{
    Families().FamilyInfoReqSend(eFamilyInfoReq_Apply, {.start_index = m_pager.Start(), .req_count = m_pager.Size()});
}

void FamilyApplierWnd::UpdateUI_Appliers()
{
    const FamilyPage<APPLICANTS_INFO>& page = Families().GetApplierList();
    SetChildText("NumEdit", std::to_string(page.total_num));
    auto* const rows = Part<RDWndListBox>("ApplierLB");
    if (rows)
        rows->Clear();
    for (int row = 0; row < FamilyRowButtons::kRows; ++row) {
        const APPLICANTS_INFO* const one = page.At(row);
        m_accept.ShowRow(row, rows && one);
        m_refuse.ShowRow(row, rows && one);
        if (const uint64_t before = std::exchange(m_shown[size_t(row)], one ? one->player_guid : 0);
            one && before != 0 && before != one->player_guid)
            m_glance.Begin();
        if (!rows || !one)
            continue;
        rows->ListAddString(one->player_name);
        rows->ListAddString(std::to_string(one->level));
        rows->ListAddString(Tools::GetPlayerProfession(one->job));
    }
    m_pager.Update(page.total_num);
}

void FamilyApplierWnd::Answer(int row, bool accepts) const
{
    const APPLICANTS_INFO* const one = Families().GetApplierList().At(row);
    if (!one || one->player_name.empty() || !m_glance.IsOver())
        return;
    Families().FamilyApplierAcceptRefuseReq(one->player_guid, accepts);
    if (!accepts)
        return;
    Families().FamilyInfoReqSend(eFamilyInfoReq_BasicInfo | eFamilyInfoReq_Title);
    const FamilyWnd* const family = FamilyWnd::Current();
    if (FamilyMemberWnd* const members = family ? family->GetMemberWnd() : nullptr)
        members->StartAgain();
}

// ---- FamilyListWnd

FamilyListWnd::FamilyListWnd(const std::string& ID)
    : FamilyDialog(ID), m_pager(*this, FamilyDataMgr::FAMILY_APPLIER_PAGE_SIZE),
      m_apply(*this, "ApplyBtn", {{255, 85}, 1901400122}, [this](int row) { Apply(row); })
{
    MakeLabel("NumEdit");
    if (RDWndListBox* const rows = SetUpRows(*this, "FamilyLB", 2))
        for (int column = 0; column < 2; ++column)
            if (RDWndBase* const mark = Part("LBSplit" + std::to_string(column))) {
                mark->SetVisibleM(false);
                rows->SetColumnFmt(column, 1);
                rows->SetColumnPos(column, mark->GetPosM().x - rows->GetPosM().x);
            }
    m_pager.Bind([this] { GetFamilyListByPage(); });
}

void FamilyListWnd::OnFamilyChanged(FamilyPart part)
{
    if (part == FamilyPart::List)
        UpdateUI_FamilyList();
}

void FamilyListWnd::UpDatedataM()
{
    if (m_line.WasCut()) // the family may never have heard of him
        GetFamilyListByPage();
    FamilyDialog::UpDatedataM();
}

void FamilyListWnd::GetFamilyListByPage() const
{
    if (auto* const rows = Part<RDWndListBox>("FamilyLB"))
        rows->Clear();
    Families().FamilyInfoReqSend(eFamilyInfoReq_FamilyList,
                                 {.start_index = m_pager.Start(), .req_count = m_pager.Size()});
}

void FamilyListWnd::UpdateUI_FamilyList()
{
    const FamilyPage<FAMILY_APPLY_INFO>& page = Families().GetFamilyList();
    SetChildText("NumEdit", std::to_string(page.total_num));
    auto* const rows = Part<RDWndListBox>("FamilyLB");
    if (rows)
        rows->Clear();
    for (int row = 0; row < FamilyRowButtons::kRows; ++row) {
        const FAMILY_APPLY_INFO* const family = page.At(row);
        m_apply.ShowRow(row, family, family && !Families().HasFamily() && !family->is_applied);
        if (!rows || !family)
            continue;
        rows->ListAddString(family->name);
        rows->ListAddString(family->leader_name);
    }
    m_pager.Update(page.total_num);
}

void FamilyListWnd::Apply(int row) const
{
    m_apply.ShowRow(row, true, false); // once is enough
    const FAMILY_APPLY_INFO* const family = Families().GetFamilyList().At(row);
    if (family && !family->name.empty())
        Modules::Net()->Send(FamilyJoinReq{family->guid});
}

// Those who want to join the player's family, and the families that he may join himself.
#pragma once

#include "game/gui/first_glance.h"
#include "game/stores/line_watch.h"
#include "game/windows/social/family_dialog.h"

#include <array>
#include <string>

class FamilyApplierWnd : public FamilyDialog {
public:
    explicit FamilyApplierWnd(const std::string& ID);
    void OnFamilyChanged(FamilyPart part) override;

private:
    void GetAppliersByPage() const;
    void UpdateUI_Appliers();
    void Answer(int row, bool accepts) const;

    FamilyPager m_pager;
    FamilyRowButtons m_accept, m_refuse;
    std::array<uint64_t, FamilyRowButtons::kRows> m_shown{};
    FirstGlance m_glance; // at rows that got somebody else
};

class FamilyListWnd : public FamilyDialog {
public:
    explicit FamilyListWnd(const std::string& ID);
    void OnFamilyChanged(FamilyPart part) override;
    void UpDatedataM() override;

private:
    void GetFamilyListByPage() const;
    void UpdateUI_FamilyList();
    void Apply(int row) const;

    FamilyPager m_pager;
    FamilyRowButtons m_apply;
    LineWatch m_line;
};

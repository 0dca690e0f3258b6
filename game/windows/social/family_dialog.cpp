#include "game/windows/social/family_dialog.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"

#include <fmt/format.h>

#include <algorithm>

// ---- FamilyDialog

FamilyDialog::FamilyDialog(const std::string& ID, RDWndBase* parent, std::string_view look)
    : GameWindow(ID, parent), m_isOnDesktop(!parent)
{
    Build(look);
    if (!m_isOnDesktop)
        return;
    DoDialogOpen();
    SetFlagsM(flg_wndBase_autoTop);
    ModifyWndProperty(this, WndClosesByEsc | WndMovable);
    SetActiveM(true); // above the window that it was opened from
    for (const char* const wayOut : {"CloseBtn", "CancelBtn"})
        OnChildUp(wayOut, [this] { CloseM(); });
}

void FamilyDialog::OnDestroy()
{
    if (m_isOnDesktop)
        DoDialogClose();
    GameWindow::OnDestroy();
}

void FamilyDialog::MakeLabel(std::string_view path) const
{
    if (auto* const field = Part<RDWndEdit>(path)) {
        field->AddFlagsM(flg_dlgEdit_textInCenter);
        field->SetEnableM(false);
    }
}

void FamilyDialog::PairWithBar(std::string_view text, std::string_view bar) const
{
    auto* const content = Part<RDWndRichEdit>(text);
    auto* const scroll = Part<RDWndScrollBarV>(bar);
    if (!content)
        return;
    content->SetFlagsM(flg_wndBase_useBkBuffer);
    content->SetEditEnable(false);
    if (!scroll)
        return;
    scroll->SetRangeM(0, 100);
    scroll->SetStep(5);
    scroll->SetWndParam(uint32_t(content->GetGUIID()));
    content->SetWndParam(uint32_t(scroll->GetGUIID()));
    scroll->SetOnScroll([scroll](EventDataD&) { SetRichEditScrollBarPos(nullptr, scroll); });
    content->SetOnPosChange([content](EventDataD&) { SetRichEditScrollBarPos(content, nullptr); });
}

// ---- FamilyPager

void FamilyPager::Bind(std::function<void()> ask)
{
    m_ask = std::move(ask);
    for (const auto& [button, step] : {std::pair("PrevBtn", -1), std::pair("NextBtn", 1)})
        m_window.OnChildUp(button, [this, step] { Turn(step); });
    if (auto* const page = m_window.Part<RDWndEdit>("PageEdit")) {
        page->AddFlagsM(flg_dlgEdit_textInCenter);
        page->SetEnableM(false);
    }
    Reset();
}

void FamilyPager::Reset()
{
    m_window.EnableChild("PrevBtn", false);
    m_window.EnableChild("NextBtn", false);
    m_window.SetChildText("PageEdit", "0/0");
}

void FamilyPager::Turn(int step)
{
    m_CurPageIdx = std::max(std::min(m_CurPageIdx + step, m_TotalPage), 1);
    m_ask();
}

void FamilyPager::Update(int entries)
{
    m_TotalPage = int((std::max<int64_t>(entries, 0) + m_pageSize - 1) / m_pageSize);
    const bool isBehind = m_CurPageIdx > m_TotalPage && m_TotalPage > 0;
    m_CurPageIdx = isBehind ? m_TotalPage : std::max(m_CurPageIdx, std::min(m_TotalPage, 1));
    m_window.SetChildText("PageEdit", fmt::format("{}/{}", m_CurPageIdx, m_TotalPage));
    m_window.EnableChild("PrevBtn", m_CurPageIdx > 1);
    m_window.EnableChild("NextBtn", m_TotalPage != 0 && m_CurPageIdx != m_TotalPage);
    if (isBehind)
        m_ask();
}

// ---- FamilyRowButtons

FamilyRowButtons::FamilyRowButtons(FamilyDialog& window, std::string name, Look usual,
                                   std::function<void(int row)> press)
    : m_window(window), m_name(std::move(name))
{
    Look look = usual;
    std::string caption;
    if (RDWndBase* const pattern = window.Part(m_name)) {
        look = {pattern->GetPosM(), pattern->GetImageID()};
        caption = pattern->GetTextM();
        pattern->SetVisibleM(false);
    }
    for (int row = 0; row < kRows; ++row) {
        RDWndBase* button = window.Part(NameOf(row)); // a look may have its own
        if (!button)
            button =
                new RDWndButton(NameOf(row), &window, look.image, look.place.x, look.place.y + row * kDistance, 0, 0);
        if (!caption.empty())
            button->SetTextM(caption);
        button->SetOnPress([press, row](EventDataD&) { press(row); });
        button->SetVisibleM(false);
    }
}

void FamilyRowButtons::ShowRow(int row, bool on, bool isEnabled) const
{
    m_window.ShowChild(NameOf(row), on);
    m_window.EnableChild(NameOf(row), isEnabled);
}

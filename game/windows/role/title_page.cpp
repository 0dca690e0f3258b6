#include "game/windows/role/title_page.h"

#include "game/data/quest_tables.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/protocol/ranking_messages.h"
#include "game/stores/gui_data_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace {

constexpr int kButtons = 100; // the first one is never used

} // namespace

TitlePage::TitlePage(const std::string& ID, RDWndBase* parent, Whose whose) : RolePage(ID, parent, whose)
{
    BuildPage();
    OnChildClick("ShowTitle", [this] {
        if (const Title* const title = Find(m_chosen); title && title->isOwned)
            Wear(title->row->Id);
    });
    OnChildClick("HideTitle", [this] { Wear(0); });
    MakeShown("CurTitleEdit");
    if (auto* const description = Part<RDWndRichEdit>("CurTitleDescRE")) {
        description->SetFlagsM(flg_wndBase_useBkBuffer);
        description->SetEditEnable(false);
    }
}

const std::vector<int32_t>& TitlePage::Owned() const
{
    const GUIDataManager& data = GUIDataManager::Instance();
    return m_whose == Whose::Hero ? data.m_HeroTitle : data.m_PlayerTitle;
}

void TitlePage::UpDatedataM()
{
    if (!std::exchange(m_isListed, true) || m_owned != Owned())
        TitleDataUpdata();
    RolePage::UpDatedataM();
}

void TitlePage::TitleDataUpdata()
{
    const TitleDBMgr& table = TitleDBMgr::Instance();
    m_owned = Owned();
    m_titles.clear();
    for (const int32_t id : m_owned)
        if (const TitleDB* const row = table.Get(uint16_t(id)))
            m_titles.push_back({row, true});
    for (const auto& [id, row] : table.Data())
        if (row->TetelShow && std::ranges::count(m_owned, int32_t(id)) == 0)
            m_titles.push_back({row, false});
    if (!Find(m_chosen))
        m_chosen = 0;
    ShowList(m_titles);
    ShowDescription();
}

const TitlePage::Title* TitlePage::Find(uint16_t id) const
{
    const auto found = std::ranges::find_if(m_titles, [id](const Title& title) { return title.row->Id == id; });
    return found == m_titles.end() ? nullptr : &*found;
}

void TitlePage::Choose(uint16_t id)
{
    m_chosen = id;
    ShowDescription();
}

// Of one that he hasn't, how to get it.
void TitlePage::ShowDescription() const
{
    auto* const description = Part<RDWndRichEdit>("CurTitleDescRE");
    if (!description)
        return;
    description->Clear();
    if (const Title* const title = Find(m_chosen))
        description->AppendString(title->isOwned ? title->row->Tips : title->row->TipsSource);
}

void TitlePage::Wear(uint16_t id) const
{
    if (PlayerSelf* const role = Owner())
        role->SendPkg(protocol::TitleApply{.title_id = id});
}

void TitlePage::ShowRole(const PlayerSelf& role)
{
    const auto id = uint16_t(role.GetProperty(protocol::role_title));
    const TitleDB* const worn = TitleDBMgr::Instance().Get(id);
    if (worn || id == 0)
        SetChildText("CurTitleEdit", worn ? worn->Name : std::string());
}

// ---- Buttons

PlayerTitle::PlayerTitle(const std::string& ID, RDWndBase* parent) : TitlePage(ID, parent, Whose::Player)
{
    for (int number = 0; number < kButtons; ++number)
        if (RDWndBase* const button = Button(number)) {
            m_textColor = m_textColor ? m_textColor : button->GetTextColorM();
            button->SetVisibleM(false);
        }
}

RDWndBase* PlayerTitle::Button(int number) const
{
    const RDWndBase* const list = FindChildM("titleList");
    return list ? list->FindChildM(fmt::format("TitleBtn{}", number)) : nullptr;
}

void PlayerTitle::ShowList(const std::vector<Title>& titles)
{
    for (int number = 1; number < kButtons; ++number) {
        RDWndBase* const button = Button(number);
        if (!button)
            continue;
        const bool isUsed = size_t(number) <= titles.size();
        button->SetVisibleM(isUsed);
        if (!isUsed)
            continue;
        const Title& title = titles[size_t(number - 1)];
        button->SetTextM(title.row->Name);
        button->SetTextColorM(title.isOwned ? m_textColor : ColorUtility::COLOR_GRAY.Color());
        button->SetOnLButtonClick([this, id = title.row->Id](EventDataD&) { Choose(id); });
    }
}

// ---- Lines

HeroTitle::HeroTitle(const std::string& ID, RDWndBase* parent) : TitlePage(ID, parent, Whose::Hero)
{
    if (auto* const list = Part<RDWndListBox>("TitlesLB"))
        list->SetOnSelectChange([this](EventDataD& data) {
            const auto& lines = static_cast<const RDWndListBox&>(*data.sender);
            Choose(uint16_t(lines.GetTextID(lines.GetCurSel().y)));
        });
}

void HeroTitle::ShowList(const std::vector<Title>& titles)
{
    auto* const list = Part<RDWndListBox>("TitlesLB");
    if (!list)
        return;
    const uint16_t chosen = Chosen(); // the new lines choose none
    list->Clear();
    for (const Title& title : titles) {
        if (title.isOwned)
            list->ListAddString(title.row->Name);
        else
            list->ListAddString(title.row->Name, ColorUtility::COLOR_GRAY);
        list->SetTextID(list->GetStrNum() - 1, 0, title.row->Id);
    }
    if (const int line = list->GetIdx(chosen); chosen && line >= 0)
        list->SetCurSel(line);
}

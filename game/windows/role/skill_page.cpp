#include "game/windows/role/skill_page.h"

#include "common/text.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/language_texts.h"
#include "game/data/skill_tables.h"
#include "game/gui/color_utility.h"
#include "game/gui/mouse_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/main/skill_hot_key_wnd.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <tuple>

using namespace protocol;

namespace {

constexpr int kFirstSlot = 200000;
constexpr uint8_t kBothPanels = 3;
constexpr uint32_t kUnknownColour = 0xff828282;

bool IsSame(const PlayerSkillInfo& one, const PlayerSkillInfo& other)
{
    const auto facts = [](const PlayerSkillInfo& skill) {
        return std::tuple(skill.ID, skill.Site, skill.Proficiency, skill.Disable);
    };
    return facts(one) == facts(other);
}

int Pages(size_t count, int rows)
{
    return std::max((int(count) + rows - 1) / rows, 1);
}

void SetImage(RDWndBase* picture, int64_t id)
{
    if (picture)
        picture->SetImageID(id);
}

void SetVisible(RDWndBase* control, bool on)
{
    if (control && control->GetVisibleM() != on)
        control->SetVisibleM(on);
}

} // namespace

SkillPage::SkillPage(const std::string& ID, RDWndBase* parent, Whose whose, Kind kind)
    : RolePage(ID, parent, whose), m_kind(kind), m_SkillLevel(LuaManager::Instance().GetLuaGlobal("SkillLevel", -1))
{
    BuildPage();
    for (int row = 0; row < m_kind.rows; ++row) {
        ItemGUIDataCL& slot = m_slots.emplace_back();
        slot.ItemPos = kFirstSlot + row;
        slot.Type = GUIITEM_SKILL;
        slot.Invalidate = true;
        if (auto* const cell = OfRow<RDWndItemCtrl>("Skill", row)) {
            cell->SetItemInfo(&slot);
            cell->m_RButtonUse = cell->m_EnableSelect = false;
        }
        for (const char* const name : {"Name", "Level", "Edit"})
            if (RDWndBase* const text = OfRow(name, row))
                text->SetEnableM(false);
    }
    OnChildClick("LeftBtn", [this] { Turn(-1); });
    OnChildClick("RightBtn", [this] { Turn(1); });
    MakeShown("PageEdit");
}

void SkillPage::WriteRow(const char* name, int row, std::string text) const
{
    if (RDWndBase* const control = OfRow(name, row); control && control->GetTextM() != text)
        control->SetTextM(std::move(text));
}

std::string SkillPage::LevelText(const SkillDB& skill) const
{
    return std::to_string(std::max(int(skill.Level) + m_SkillLevel, 0));
}

std::string SkillPage::RateText(uint32_t value, uint32_t most)
{
    const uint64_t thousandths = most ? uint64_t(value) * 1000 / most : 0;
    std::string text = fmt::format("{}.{:03}", thousandths / 1000, thousandths % 1000);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.')
        text.pop_back();
    return text;
}

// ---- The list

void SkillPage::UpDatedataM()
{
    PlayerSelf* const role = Owner();
    if (role && (!m_isListed || !std::ranges::equal(m_skills, role->m_PlayerSkillList, IsSame)))
        UpdataSkill(*role);
    RolePage::UpDatedataM();
}

// Whoever else goes through his skills finds them in this order too.
void SkillPage::UpdataSkill(PlayerSelf& role)
{
    const SkillDBMgr& table = SkillDBMgr::Instance();
    std::ranges::stable_sort(role.m_PlayerSkillList, [this](const PlayerSkillInfo& one, const PlayerSkillInfo& other) {
        return m_kind.lastFirst ? one.Site > other.Site : one.Site < other.Site;
    });
    m_skills = role.m_PlayerSkillList;
    m_entries.clear();
    for (const PlayerSkillInfo& skill : m_skills) {
        const SkillDB* const row = table.Get(skill.ID);
        if (row && row->Site != 0 && row->Site <= m_kind.most)
            m_entries.push_back({row, &skill});
    }
    m_entries.resize(m_skills.size()); // those without a place leave empty rows
    AddUnknown(role);
    m_PageCount = Pages(m_entries.size(), m_kind.rows);
    m_isListed = true;
    Refresh();
}

// One for each chain of his class that he hasn't begun.
void SkillPage::AddUnknown(const PlayerSelf& role)
{
    std::map<uint16_t, const SkillDB*> first;
    for (const auto& [id, row] : SkillDBMgr::Instance().Data())
        if ((row->HeroOrMasterPanel == m_kind.panel || row->HeroOrMasterPanel == kBothPanels) &&
            row->Job == role.Job() && row->Level == 1)
            first[row->Linkage] = row;
    for (const Entry& known : m_entries)
        if (known.row)
            first.erase(known.row->Linkage);
    std::vector<const SkillDB*> rows;
    for (const auto& [link, row] : first)
        rows.push_back(row);
    std::ranges::stable_sort(rows, [this](const SkillDB* one, const SkillDB* other) {
        return m_kind.lastFirst ? one->Site > other->Site : one->Site < other->Site;
    });
    for (const SkillDB* const row : rows)
        m_entries.push_back({row, nullptr});
}

// ---- Pages

void SkillPage::Turn(int by)
{
    const int page = m_CurPage + by;
    UpdataPage(page >= 0 && page < m_PageCount ? page : m_CurPage);
}

const SkillPage::Entry* SkillPage::At(int row) const
{
    const size_t place = size_t(m_CurPage) * size_t(m_kind.rows) + size_t(row);
    return place < m_entries.size() && m_entries[place].row ? &m_entries[place] : nullptr;
}

void SkillPage::UpdataPage(int page)
{
    m_CurPage = page;
    for (int row = 0; row < m_kind.rows; ++row) {
        const Entry* const entry = At(row);
        ItemGUIDataCL& slot = m_slots[size_t(row)];
        slot.ItemID = entry ? entry->row->Id : 0;
        slot.ImageID = entry ? entry->row->Icon : 0;
        if (auto* const cell = OfRow<RDWndItemCtrl>("Skill", row)) {
            cell->SetLook(&RDWndItemCtrl::Look::IsDim, entry && !entry->skill);
            cell->SetGrayImage(entry && !entry->skill);
        }
        ShowRow(row, entry);
    }
    SetChildText("PageEdit", fmt::format("{} / {}", m_CurPage + 1, m_PageCount));
}

// ---- The player's

SkillPage::Kind RoleSkill::Measure()
{
    constexpr int kUsual = 30, kPages = 5;
    const int own = LuaManager::Instance().GetLuaGlobal("RoleSkillItemCount", kUsual);
    const int rows = own < 1 ? kUsual : own;
    return {rows, std::max(rows, kUsual) * kPages, 1, false};
}

RoleSkill::RoleSkill(const std::string& ID, RDWndBase* parent) : SkillPage(ID, parent, Whose::Player, Measure())
{
    constexpr int64_t kNoKey = 1930200099, kFirstKey = 1930200035, kImagesOfAKey = 4;
    constexpr int kDescription = MultiLanguageManager::U8TEXT + 82;
    m_KeyImgVec[0] = kNoKey;
    for (size_t key = 1; key < m_KeyImgVec.size(); ++key)
        m_KeyImgVec[key] = kFirstKey + kImagesOfAKey * int64_t(key - 1);
    const std::string own = LuaManager::Instance().GetLuaGlobal("RoleSkillKeyImageStr", std::string());
    if (const auto images = common::Split(own, ','); images.size() == m_KeyImgVec.size())
        for (size_t key = 0; key < images.size(); ++key)
            m_KeyImgVec[key] = common::WholeNumber<int64_t>(images[key]).value_or(m_KeyImgVec[key]);

    OnChildClick("Close", [this] { CloseM(); });
    for (int row = 0; row < m_kind.rows; ++row) {
        if (auto* const cell = OfRow<RDWndItemCtrl>("Skill", row)) {
            cell->SetMustInRect(true); // it is let go over a bar
            cell->SetOnLButtonDown([this, row](EventDataD&) { PickUp(row); });
        }
        if (RDWndBase* const text = OfRow("Des", row)) {
            text->SetEnableM(false);
            text->SetTextM(LanguageText(kDescription));
        }
        if (RDWndBase* const text = OfRow("HotKeyEdit", row)) {
            text->SetEnableM(false);
            text->SetTextColorM(ColorUtility::COLORTABLE[28].Color()); // as system messages
        }
        if (RDWndBase* const button = OfRow("HotKey", row))
            button->SetOnLButtonClick([this, row](EventDataD&) { ChooseKey(row); });
    }
}

// The keys go to the server with it, once that has told which there were.
void RoleSkill::OnDestroy()
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CLOSESKILLGUI);
    const GUIDataManager& data = GUIDataManager::Instance();
    if (PlayerSelf* const self = data.m_HasSkillHotKeys ? Owner() : nullptr) {
        ShortcutSet keys;
        std::ranges::copy(data.m_SkillHotKey.HotKeySkill, keys.info.begin());
        self->SendPkg(keys);
    }
    SkillPage::OnDestroy();
}

void RoleSkill::UpDatedataM()
{
    const auto& keys = GUIDataManager::Instance().m_SkillHotKey.HotKeySkill;
    if (keys != m_shownKeys) {
        m_shownKeys = keys;
        for (int row = 0; row < m_kind.rows; ++row)
            ShowKey(row, At(row));
    }
    SkillPage::UpDatedataM();
}

void RoleSkill::ShowRow(int row, const Entry* entry)
{
    constexpr int kSuffix = MultiLanguageManager::U8TEXT + 81;
    const PlayerSkillInfo* const skill = entry ? entry->skill : nullptr;
    if (auto* const cell = OfRow<RDWndItemCtrl>("Skill", row))
        cell->m_EnableSelect = cell->m_RButtonUse = skill != nullptr;
    if (RDWndBase* const name = OfRow("Name", row))
        name->SetTextColorM(skill ? ColorUtility::COLOR_WHITE_CONST.Color() : kUnknownColour);
    WriteRow("Name", row, !entry ? "" : skill ? entry->row->Name : entry->row->Name + LanguageText(kSuffix));
    WriteRow("Level", row, skill ? LevelText(*entry->row) : "");
    const uint32_t most = entry ? entry->row->Proficiency : 0, now = skill ? skill->Proficiency : 0;
    WriteRow("Edit", row, skill ? fmt::format("{} / {}", now, most) : "");
    WriteRow("RateEdit", row, skill ? RateText(now, most) : "");
    if (auto* const bar = OfRow<RDWndImage>("Image", row))
        bar->SetDrawRect(0, RatioOf(now, most), 0, 1);
    SetVisible(OfRow("Des", row), entry != nullptr);
    ShowKey(row, entry);
}

void RoleSkill::ShowKey(int row, const Entry* entry) const
{
    RDWndBase* const button = OfRow("HotKey", row);
    if (!button)
        return;
    int64_t image = m_KeyImgVec[0];
    for (size_t key = 0; entry && entry->skill && key < m_shownKeys.size(); ++key)
        if (m_shownKeys[key] == entry->row->Id)
            image = m_KeyImgVec[key + 1];
    button->SetImageID(image);
    button->SetEnableM(entry && entry->skill);
    SetVisible(button, entry != nullptr);
}

void RoleSkill::ChooseKey(int row)
{
    const Entry* const entry = At(row);
    const RDWndBase* const button = OfRow("HotKey", row);
    if (entry && entry->skill && button)
        SkillHotKey::Toggle(*this, *button, entry->row->Id, {});
}

// It hangs on the pointer until the finger is lifted.
void RoleSkill::PickUp(int row) const
{
    if (const Entry* const entry = At(row); entry && entry->skill)
        MouseManager::Instance().SetMouseImageInfo(
            {.ImageID = entry->row->Icon, .ItemID = entry->row->Id, .ItemType = GUIITEM_SKILL});
}

// ---- The hero's

HeroSkill::HeroSkill(const std::string& ID, RDWndBase* parent)
    : SkillPage(ID, parent, Whose::Hero, {.rows = 5, .most = 30, .panel = 2, .lastFirst = true})
{
    for (int row = 0; row < m_kind.rows; ++row)
        if (RDWndBase* const button = OfRow("SkillEnable", row))
            button->SetOnLButtonClick([this, row](EventDataD&) { Switch(row); });
}

void HeroSkill::ShowRow(int row, const Entry* entry)
{
    constexpr int64_t kOn = 1906200019, kOff = 1906200020, kSwitchedOn = 1906300133, kSwitchedOff = 1906300137,
                      kBar = 1906200042;
    constexpr uint32_t kKnownColour = 0xffc99655;
    const PlayerSkillInfo* const skill = entry ? entry->skill : nullptr;
    const bool isOn = skill && !skill->Disable;
    SetImage(OfRow("Back", row), isOn || !entry ? kOn : kOff);
    if (RDWndBase* const button = OfRow("SkillEnable", row)) {
        button->SetImageID(skill && skill->Disable ? kSwitchedOff : kSwitchedOn);
        button->SetEnableM(skill && entry->row->Type != skill_type_passive);
        SetVisible(button, entry != nullptr);
    }
    if (RDWndBase* const name = OfRow("Name", row))
        name->SetTextColorM(skill ? kKnownColour : kUnknownColour);
    WriteRow("Name", row, entry ? entry->row->Name : "");
    WriteRow("Level", row, skill ? LevelText(*entry->row) : "");
    SetVisible(OfRow("Level", row), isOn);
    const uint32_t most = entry ? entry->row->Proficiency : 0, now = skill ? skill->Proficiency : 0;
    const std::string progress = skill ? fmt::format("{} / {}", now, most) : "";
    WriteRow("Edit", row, progress);
    if (auto* const bar = OfRow<RDWndImage>("Image", row)) {
        bar->SetImageID(kBar);
        bar->SetDrawRect(0, RatioOf(now, most), 0, 1);
        bar->SetHint(progress);
        SetVisible(bar, isOn);
    }
}

// The server answers with all that are off.
void HeroSkill::Switch(int row) const
{
    const Entry* const entry = At(row);
    const PlayerSelf* const hero = Owner();
    if (!entry || !entry->skill || !hero || entry->row->Type == skill_type_passive)
        return;
    HeroSkillSwitchReq request;
    request.hero_guid = hero->GetID();
    request.skill_id = entry->row->Id;
    request.disable = !entry->skill->Disable;
    Modules::Net()->Send(request);
}

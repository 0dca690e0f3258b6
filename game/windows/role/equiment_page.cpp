#include "game/windows/role/equiment_page.h"

#include "game/base/timer_manager.h"
#include "game/cells/item_window.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/gui_tip.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_help.h"
#include "game/protocol/role_messages.h"
#include "game/roles/role_manager.h"
#include "game/roles/wnd_avatar.h"
#include "game/stores/bag.h"
#include "game/stores/chat_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/windows/main/game_wnd_lib_api.h"

#include "engine/core/device.h"

#include <fmt/format.h>

#include <utility>

using namespace protocol;

namespace {

constexpr const char* kFamily = "FamilyNameEdit";

// Pressed, the name of a family is copied.
void CopyFamily(const RDWndRichEdit& text)
{
    constexpr int kIsCopied = MultiLanguageManager::U8TEXT + 83;
    const RichEditRenderItem* const piece = text.GetSelectClickItem();
    if (!piece)
        return;
    engine::Device::SetClipboard(piece->GetStr());
    ChatDataMgr::Instance().AddSystemInfo(LanguageText(kIsCopied));
}

} // namespace

EquimentPage::EquimentPage(const std::string& ID, RDWndBase* parent, Whose whose) : RolePage(ID, parent, whose)
{
    const bool hasLayout = BuildPage();
    const auto& sites = RoleEquimentData::ROLEEQUIMENT_INDEX();
    for (size_t i = 0; i < sites.size(); ++i) {
        auto* const cell = Part<RDWndItemCtrl>("Equiment" + std::to_string(i));
        if (!cell)
            continue;
        cell->SetItemInfo(Things().At(sites[i]));
        cell->SetWndParam(uint32_t(i));
        cell->m_RButtonUse = false;
        cell->SetFitSize(false);
        m_cells.emplace_back(cell);
    }
    if (hasLayout && whose != Whose::Player)
        whose == Whose::Hero ? PlaceLargeCells(0, 0) : PlaceLargeCells(-5, 9);
    if (auto* const family = Part<RDWndRichEdit>(kFamily)) {
        family->SetEditEnable(false);
        family->AddFlagsM(richEdit_flg_textInCenter);
        family->SetOnLButtonUp([](EventDataD& data) { CopyFamily(static_cast<const RDWndRichEdit&>(*data.sender)); });
    }
    if (RDWndBase* const badge = Part("EnhanceLv")) {
        badge->SetTipFunction("tipLayoutFunctionMedal");
        badge->SetOnInitTip([this](EventDataD& data) { FillBadgeTip(int(data.lParam)); });
    }
}

RoleEquimentData& EquimentPage::Things() const
{
    GUIDataManager& data = GUIDataManager::Instance();
    return m_whose == Whose::Player ? data.m_RoleEquiment
           : m_whose == Whose::Hero ? data.m_HeroEquiment
                                    : data.m_TarRoleEquiment;
}

void EquimentPage::PlaceLargeCells(int x, int y) const
{
    constexpr struct {
        const char* cell;
        int x, y, width, height;
    } kCells[] = {{"Equiment0", 120, 115, 34, 34}, {"Equiment13", 55, 55, 50, 240}, {"Equiment14", 95, 150, 80, 170}};
    for (const auto& place : kCells)
        if (auto* const cell = Part<RDWndItemCtrl>(place.cell)) {
            cell->SetPosM(place.x + (place.width == 34 ? 0 : x), place.y + y);
            cell->SetSizeM(place.width, place.height);
            cell->m_BigIconOffset = {144, 175};
            cell->SetDrawCenter(true);
        }
    if (auto* const wings = Part<RDWndItemCtrl>("WingShow")) {
        wings->m_BigIconOffset = {144, 175};
        wings->SetCanRevMsg(false);
        wings->SetDrawCenter(true);
    }
}

void EquimentPage::ShowEmptyPlaces(int gender) const
{
    constexpr std::pair<const char*, int64_t> kOfMen[] = {{"Equiment0", 1990401250}, {"Equiment14", 1990401001}};
    for (const auto& [name, picture] : kOfMen)
        if (auto* const cell = Part<RDWndItemCtrl>(name))
            cell->m_DefaultIconID = picture + (gender != gender_male);
}

// ---- His things

void EquimentPage::UpdateDataTOGUI()
{
    for (ItemGUIDataCL& slot : Things().Data) {
        slot.Type = m_whose == Whose::Hero ? HEROGUIITEM_ITEM : GUIITEM_ITEM;
        slot.Invalidate = true;
    }
    ForEachCell([](RDWndItemCtrl& cell) { cell.UpdateRefineAnimate(); });
    UpdateAvatar();
    ShowBadge();
}

void EquimentPage::OnSlotsFilled()
{
    if (m_whose != Whose::Other) // whose things come once
        UpdateDataTOGUI();
}

void EquimentPage::UpDatedataM()
{
    if (m_isHatHidden != Player::HIDE_HAT || m_isShieldHidden != Player::HIDE_SHIELD)
        UpdateAvatar();
    RolePage::UpDatedataM();
}

void EquimentPage::ShowFigure(int gender, int job, uint32_t hair) const
{
    if (auto* const figure = Part<RDWndAvatar>("AvatarShow")) {
        figure->SetShowPlayerInfo(gender, job);
        figure->SetHair(uint16_t(hair));
    }
}

// Clothes may bring a fashion with them, which covers what else he wears.
void EquimentPage::UpdateAvatar()
{
    m_isHatHidden = Player::HIDE_HAT;
    m_isShieldHidden = Player::HIDE_SHIELD;
    auto* const figure = Part<RDWndAvatar>("AvatarShow");
    if (!figure)
        return;
    constexpr std::pair<RDWndAvatar::Slot, int> kWorn[] = {{RDWndAvatar::Clothes, site_armor},
                                                           {RDWndAvatar::Weapon, site_weapon},
                                                           {RDWndAvatar::Wings, site_wings},
                                                           {RDWndAvatar::Head, site_hat},
                                                           {RDWndAvatar::Shield, site_shield}};
    for (const auto& [slot, site] : kWorn)
        figure->SetAvatarItemID(slot, Things().At(site)->ItemID);
    const ItemDB* const clothes = ItemDBMgr::Instance().Get(uint16_t(Things().At(site_armor)->ItemID));
    const FashionDB* const fashion =
        clothes && clothes->FashionId ? FashionDBMgr::Instance().Get(uint32_t(clothes->FashionId)) : nullptr;
    const auto wear = [figure](RDWndAvatar::Slot slot, bool shows, uint32_t model) {
        if (shows && model)
            figure->SetAvatarModelID(slot, uint16_t(model));
    };
    if (fashion) {
        wear(RDWndAvatar::Clothes, true, fashion->ClothModelID);
        wear(RDWndAvatar::Weapon, fashion->BigIconWeaponsShow, fashion->WeapModelID);
        wear(RDWndAvatar::Wings, fashion->BigIconWingShow, fashion->WingModelID);
        wear(RDWndAvatar::Head, fashion->BigIconHatShow, fashion->HatID);
        wear(RDWndAvatar::Shield, fashion->BigIconSheildShow, fashion->SheildID);
    }
    if (Player::HIDE_HAT)
        figure->SetAvatarModelID(RDWndAvatar::Head, 0);
    if (Player::HIDE_SHIELD)
        figure->SetAvatarModelID(RDWndAvatar::Shield, 0);
}

void EquimentPage::ShowEffects(const EquipmentEffects& effects) const
{
    if (auto* const figure = Part<RDWndAvatar>("AvatarShow"))
        for (const int part : {AVATAR_BODY, AVATAR_WEAP, AVATAR_WING, AVATAR_ARMET, AVATAR_SHIELD})
            figure->SetEquipMagicList(part, effects.Of(part));
}

void EquimentPage::ShowFamily(const std::string& name, const std::string& title) const
{
    auto* const text = Part<RDWndRichEdit>(kFamily);
    if (!text)
        return;
    const std::string line = name.empty() ? std::string() : name + "→" + title;
    const auto& pieces = text->GetRenderItemList();
    if ((pieces.size() == 1 ? pieces.front()->GetStr() : std::string()) == line)
        return;
    text->Clear();
    if (!line.empty())
        text->AddLinkStrItem({.str = line, .color = text->GetCurColor()});
}

// ---- The badge of the level that all of it is refined to

int EquimentPage::RefineLevel() const
{
    const LuaHelp& scripts = LuaHelp::Instance();
    return m_whose == Whose::Hero ? scripts.GetHeroEquipedBaseRefineLevel()
                                  : scripts.GetEquipedBaseRefineLevel(m_whose == Whose::Player);
}

void EquimentPage::ShowBadge() const
{
    auto *const frame = Part<RDWndImage>("EnhanceMagic"), *const badge = Part<RDWndImage>("EnhanceLv");
    const ItemRefineDB* const row = frame && badge ? ItemRefineDBMgr::Instance().Get(uint32_t(RefineLevel())) : nullptr;
    const bool isShown = row && row->Icon;
    if (isShown) {
        badge->SetImageID(row->Icon);
        const RDSize outer = frame->GetSizeM(), inner = badge->GetSizeM();
        badge->SetPosM(frame->GetPosM().x + (outer.cx - inner.cx) / 2, frame->GetPosM().y + (outer.cy - inner.cy) / 2);
    }
    ShowChild("EnhanceMagic", isShown);
    ShowChild("EnhanceLv", isShown);
}

void EquimentPage::FillBadgeTip(int window) const
{
    auto* const tip = dynamic_cast<GUITip*>(UIManager::The().GetWndHandle(window));
    if (!tip)
        return;
    const int level = RefineLevel();
    tip->AddParam("LEVEL", level);
    const ItemRefineDB* const row = ItemRefineDBMgr::Instance().Get(uint32_t(level));
    if (!row)
        return;
    tip->AddParam("ITEMCOUNT", ItemRefineDBMgr::Instance().Count());
    using Row = ItemRefineDB;
    constexpr std::pair<uint32_t Row::*, uint32_t Row::*> kAttributes[] = {
        {&Row::Att1, &Row::AttValue1},  {&Row::Att2, &Row::AttValue2}, {&Row::Att3, &Row::AttValue3},
        {&Row::Att4, &Row::AttValue4},  {&Row::Att5, &Row::AttValue5}, {&Row::Att6, &Row::AttValue6},
        {&Row::Att7, &Row::AttValue7},  {&Row::Att8, &Row::AttValue8}, {&Row::Att9, &Row::AttValue9},
        {&Row::Att10, &Row::AttValue10}};
    for (size_t i = 0; i < std::size(kAttributes); ++i) {
        tip->AddParam(fmt::format("ATT{}", i + 1), row->*kAttributes[i].first);
        tip->AddParam(fmt::format("ATTVALUE{}", i + 1), row->*kAttributes[i].second);
    }
}

// ---- The player's own

RoleEquiment::RoleEquiment(const std::string& ID, RDWndBase* parent) : EquimentPage(ID, parent, Whose::Player)
{
    const bool canDrag = BagTools::PackItemCanDrag();
    if (canDrag)
        RegDragHookWnd(this);
    ForEachCell([this, canDrag](RDWndItemCtrl& cell) {
        cell.SetLook(&RDWndItemCtrl::Look::ShowQualityArrow, false);
        cell.SetDragItemIn(canDrag);
        cell.SetMustInRect(canDrag);
        cell.SetOnLButtonDown([this, &cell](EventDataD&) { ItemDragBegin(cell); });
        cell.SetOnLButtonUp([this, &cell](EventDataD&) { OnLBtnUp(cell); });
        cell.SetOnRButtonUp([&cell](EventDataD&) { GameWndLibAPI::EquimentOnRBtnUp(cell); });
        cell.SetOnLButtonDbClick([this, &cell](EventDataD&) {
            m_pressed = nullptr; // and no tip any more
            MouseManager::Instance().RestoreDrag();
            GameWndLibAPI::EquimentOnRBtnUp(cell);
        });
    });
    UpdateDataTOGUI();
    if (PlayerSelf* const self = Owner()) { // for his title in the family
        PlayerQueryEx request;
        request.player_guid = self->GetID();
        self->SendPkg(request);
    }
}

void RoleEquiment::OnDestroy()
{
    GUIFormManager::Instance().CloseItemWindow(ITEMWINDOW_ROLEEQUIPMENT);
    UnRegDragHookWnd(this);
    ItemWindow::LeaveDrag();
    EquimentPage::OnDestroy();
}

void RoleEquiment::UpDatedataM()
{
    constexpr uint32_t kLong = 350; // milliseconds
    if (m_held && TimerManager::Instance().g_curTime - m_DragStartTime >= kLong) {
        const uint64_t item = std::exchange(m_held, 0);
        const ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
        if (carried.HasData() && carried.ItemGUID == item)
            GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_OFFEQUIPMENT, item);
    }
    ItemWindow::EndLostDrag();
    EquimentPage::UpDatedataM();
}

void RoleEquiment::ShowRole(const PlayerSelf& role)
{
    ShowFigure(role.Gender(), role.Job(), role.GetRealHair());
    ShowEffects(role.EquipMagic());
    SetChildText("RoleLevel", std::to_string(role.GetProperty(role_level)));
    ShowFamily(role.m_RoleProperty.family_name, role.m_RoleProperty.family_title);
    const std::optional<Growth> growth = GrowthOf(role);
    if (!growth)
        return;
    const int64_t experience = role.GetProperty(role_exp);
    SetChildText("ExpEdit", fmt::format("{} / {}", experience, growth->UpgradeExp));
    FillBar("ExpImg", ShareOf(experience, growth->UpgradeExp, 1));
}

// ---- Fingers

void RoleEquiment::ItemDragBegin(RDWndItemCtrl& cell)
{
    auto* const slot = dynamic_cast<ItemGUIDataCL*>(cell.GetItemData());
    const uint64_t item = slot ? slot->ItemGUID : 0;
    if (!CheckCanDrag() || !Owner() || !slot || !ItemWindow::PickUp(cell, *slot))
        return;
    m_held = item;
    m_pressed = &cell;
    m_DragStartTime = TimerManager::Instance().g_curTime;
}

// A tap puts the item back where it was, and shows its tip.
void RoleEquiment::OnLBtnUp(RDWndItemCtrl& cell)
{
    constexpr uint32_t kDragIntervalShowTips = 300;
    constexpr int kNotNow = 542;
    m_held = 0;
    const bool isTap = std::exchange(m_pressed, nullptr) == &cell &&
                       TimerManager::Instance().g_curTime - m_DragStartTime < kDragIntervalShowTips;
    if (const ItemGUIDataCL* const carried = ItemWindow::Dropped()) {
        const bool isHeros = carried->Type == HEROGUIITEM_ITEM; // who would have to give it first
        const bool mayWear = Owner() && Owner()->MayUseItems();
        if (!isTap && !isHeros && mayWear)
            GameWndLibAPI::RoleEquimentOnLBtnUp(cell);
        else
            MouseManager::Instance().RestoreDrag();
        if (!isTap && !mayWear)
            ChatDataMgr::Instance().AddSystemInfo(LanguageText(kNotNow));
    }
    if (isTap)
        cell.m_RenderTip = true;
}

// Anywhere else on the page nothing can lie.
bool RoleEquiment::DoHookDrag(RDWndBase& window)
{
    return ItemWindow::Dropped() && !dynamic_cast<RDWndItemCtrl*>(&window) && MouseManager::Instance().RestoreDrag();
}

// ---- The hero's

HeroEquiment::HeroEquiment(const std::string& ID, RDWndBase* parent) : EquimentPage(ID, parent, Whose::Hero)
{
    if (const PlayerSelf* const hero = Owner())
        ShowEmptyPlaces(hero->Gender());
    OnChildClick("Close", [this] { CloseM(); });
    MakeLabel("RoleName");
    if (RDWndBase* const name = Part("RoleName"))
        name->SetTextColorM(Managers::Role()->m_HeroNameColor.Color());
    ForEachCell([](RDWndItemCtrl& cell) {
        cell.SetOnRButtonUp([&cell](EventDataD&) { GameWndLibAPI::EquimentOnRBtnUp(cell); });
    });
    UpdateDataTOGUI();
    GUIFormManager::Instance().OpenItemWindow(ITEMWINDOW_HEROEQUIPMENT, "");
}

void HeroEquiment::OnDestroy()
{
    GUIFormManager::Instance().CloseItemWindow(ITEMWINDOW_HEROEQUIPMENT);
    EquimentPage::OnDestroy();
}

void HeroEquiment::ShowRole(const PlayerSelf& hero)
{
    ShowFigure(hero.Gender(), hero.Job(), hero.GetRealHair());
    SetChildText("RoleLevel", std::to_string(hero.GetProperty(role_level)));
    SetChildText("RoleName", hero.name());
    ShowFamily(hero.m_RoleProperty.family_name, hero.m_RoleProperty.family_title);
}

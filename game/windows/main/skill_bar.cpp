#include "game/windows/main/skill_bar.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/data/skill_tables.h"
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/hud.h"
#include "game/login/leave_game.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_words.h"
#include "game/player/game_proc.h"
#include "game/player/player_controls.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/util/controller_mgr.h"
#include "game/windows/main/game_wnd_lib_api.h"

#include <fmt/format.h>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

HUD_PART(SkillBar);

namespace {

constexpr int kWheelSlots = 10, kGridSlots = 18;
constexpr int kTurningFrom = 1, kTurningTo = 8, kHalf = 4; // those of the wheel that take turns
constexpr float LIMIT_ROTATE = 15;                         // degrees that a finger has to go for a turn
constexpr float kQuarter = 90;                             // where the second half rests, however far it can be turned

glm::vec2 Corner()
{
    return AppDelegate::GetVisibleSize();
}

// Degrees about the corner, against the clock.
float AngleAt(RDPoint point)
{
    return glm::degrees(std::atan2(Corner().y - float(point.y), float(point.x) - Corner().x));
}

} // namespace

SkillBar::SkillBar(const std::string& ID, RDWndBase* parent)
    : SkillSlots(ID, parent, {true, ScriptGlobal("AttackSearchPlayer", false)})
{
    const GameBasicSetting* settings = GameSettingParse::Instance().GetGameBasicSetting();
    const bool isGrid =
        ScriptGlobal("UseNewSkillBarType", false) && settings && settings->m_BasicSettingData[USENEWSKILLBARTYPE];
    Build(isGrid ? "SkillBar9Grid" : "SkillBar");
    m_SkillBarType = isGrid ? 1 : ScriptGlobal("SkillBarType", 0); // that script may choose it
    m_CanRotateSkillBarWnd = ScriptGlobal("SkillBarCanRotate", true);
    m_ShowAllWidgets = ScriptGlobal("SkillBarShowAllWidgets", false);
    m_ClickBankspaceCanRecieveMsg = isGrid || ScriptGlobal("SkillBarCanRecvClickMsgWhenClickBlank", true);
    m_TargetSelectType = ScriptGlobal("TargetSelectType", 0);
    m_SkillBarWnd = Part("SkillBarWnd");
    Bind(AddCell(0, *this), 0);
    if (m_SkillBarType == 0)
        PrepareWheel();
    else
        PrepareGrid();
    PrepareAttackButton();
    PrepareButtons();
    UpdataGUIFromData();
    ChangeSkillPrepareState();
}

void SkillBar::PrepareGrid()
{
    for (int slot = 1; slot < kGridSlots; ++slot) {
        RDWndItemCtrl* const cell = AddCell(slot, *this);
        Bind(cell, slot);
        if (cell)
            cell->SetLook(&RDWndItemCtrl::Look::BackImage, 0);
    }
}

// Its own numbers are the wheel's user data.
void SkillBar::PrepareWheel()
{
    SetPenetratType(PenetratTurn);
    RDWndBase* wheel = m_SkillBarWnd.Get();
    if (!wheel)
        return;
    if (const int64_t radius = wheel->GetUserData(0))
        m_RoteRadius = int(radius);
    if (const int64_t angle = wheel->GetUserData(1))
        m_RoteAngle = float(angle) / 100;
    for (int slot = 1; slot < kWheelSlots; ++slot) {
        RDWndItemCtrl* cell = AddCell(slot, *wheel);
        Bind(cell, slot);
        if (!cell)
            continue;
        m_SkillPosVec[size_t(slot)] = cell->GetPosM();
        cell->SetIgnore2dxPos(slot <= kTurningTo);
    }
    ShowSkills(true, false);
}

void SkillBar::PrepareAttackButton()
{
    for (const char* name : {"bg0", "SkillDefaultImg"})
        if (auto* picture = Part<RDWndImage>(name)) {
            picture->SetDrawCenter(true);
            picture->SetCanRevMsg(false);
        }
    if (const RDWndBase* wheel = m_SkillBarWnd.Get()) {
        const auto scale = [&](int index, float& mine) {
            if (const int64_t value = wheel->GetUserData(index); value > 0)
                mine = float(value) / 10000;
        };
        scale(7, m_AttackBGImgDownScale);
        scale(8, m_AttackImgNormalScale);
        scale(9, m_AttackImgDownScale);
    }
    const Cell* attack = CellOf(0);
    RDWndItemCtrl* button = attack ? attack->cell.Get() : nullptr;
    if (!button)
        return;
    if (m_TargetSelectType == 0)
        button->SetWndParam(kKeepsItsDrags);
    button->SetPenetratType(PenetratSkillButton);
    button->SetOnMouseOut([this](EventDataD&) { ShowAttackPressed(false); });
    ShowAttackPressed(false);
}

void SkillBar::PrepareButtons()
{
    for (const char* name : {"AutoFightImage", "AutoFightImage2"})
        OnTap(name, [] { PlayerControls::SetAutoAttac(!PlayerControls::IsAutoAttac()); });
    OnTap("PickUpItem", [] { PlayerControls::SetAutoPickUpItem(!PlayerControls::IsAutoPickUpItem()); });
    if (RDWndBase* force = Part("ForceAttack")) {
        force->SetOnLButtonDown([](EventDataD&) { PlayerControls::ForceAttack(true); });
        force->SetOnLButtonUp([](EventDataD&) { PlayerControls::ForceAttack(false); });
    }
    const bool bySwipe = m_TargetSelectType == 0;
    for (const char* kind : {"Player", "Monster"}) {
        const bool player = *kind == 'P';
        if (auto* button = Part<RDWndButton>(fmt::format("Btn{}1", kind))) {
            button->SetVisibleM(!bySwipe);
            button->SetOnLButtonDown([this, player, button](EventDataD&) {
                button->ButtonSetScale(1.1f, 1.1f);
                SelectNext(player);
            });
            const auto back = [button](EventDataD&) { button->ButtonSetScale(1, 1); };
            button->SetOnLButtonUp(back);
            button->SetOnMouseOut(back);
        }
        for (const char* hint : {"Flash", "Word", "Arrow"})
            ShowChild(fmt::format("{}{}Img", kind, hint), bySwipe);
        if (auto* flash = Part<RDWndImage>(fmt::format("{}FlashImg", kind)))
            flash->SetImageAlpha(0);
    }
}

// ---- Taps

void SkillBar::Bind(RDWndItemCtrl* cell, int slot)
{
    if (!cell)
        return;
    if (const int64_t prepared = m_SkillBarWnd ? m_SkillBarWnd.Get()->GetUserData(2) : 0; prepared > 0)
        cell->SetLook(&RDWndItemCtrl::Look::PreparedImage, prepared);
    cell->SetOnLButtonDown([this, slot](EventDataD& data) { OnPress(slot, data.pos); });
    cell->SetOnLButtonUp([this, slot](EventDataD& data) { OnRelease(slot, data.pos); });
}

void SkillBar::OnPress(int slot, RDPoint point)
{
    m_PushDownTick = TimerManager::Instance().g_curTime;
    m_held = slot;
    m_pressed = point;
    ShowPressed(slot);
    if (slot == 0)
        ShowAttackPressed(true);
}

void SkillBar::OnRelease(int slot, RDPoint point)
{
    StopAutoSkill();
    if (slot == 0)
        ShowAttackPressed(false);
    if (slot == 0 && m_TargetSelectType == 0 && IsSwipe(point - m_pressed))
        return;
    if (Use(slot) == Used::Nothing && m_SkillBarType == 0)
        GameWndLibAPI::OpenSkillSet(int(GetUserData(0)));
}

// To the right and up is the next player, to the left and down the next monster.
bool SkillBar::IsSwipe(RDPoint way)
{
    constexpr int kTap = 5;
    if (std::min(std::abs(way.x), std::abs(way.y)) <= kTap)
        return false;
    if ((way.x > 0) != (way.y > 0)) {
        SelectNext(way.x > 0);
        Flash(way.x > 0 ? "PlayerFlashImg" : "MonsterFlashImg");
    }
    return true;
}

void SkillBar::ShowAttackPressed(bool pressed)
{
    const auto scale = [this](const char* name, float to) {
        if (auto* picture = Part<RDWndImage>(name))
            picture->SetImageScale(to, to, picture->GetImageRotation());
    };
    scale("bg0", pressed ? m_AttackBGImgDownScale : 1);
    scale("SkillDefaultImg", pressed ? m_AttackImgDownScale : m_AttackImgNormalScale);
}

void SkillBar::SelectNext(bool player)
{
    if (player ? PlayerControls::SelectNextPlayer() : PlayerControls::SelectNextMonster())
        return;
    LuaManager::Instance().RunLuaString(fmt::format("SkillBar.TipNoPlayerOrMonster({})", player ? 1 : 2),
                                        "SkillBar.lua");
}

void SkillBar::Flash(std::string_view name) const
{
    auto* picture = Part<RDWndImage>(name);
    if (!picture)
        return;
    constexpr int kSteps = 25, kStep = 40; // one second
    picture->SetImageAlpha(255);
    picture->DelTimer(1);
    picture->AddTimer(1, kStep, [picture](int) {
        const int alpha = picture->GetImageAlpha() - 255 / kSteps;
        picture->SetImageAlpha(std::max(alpha, 0));
        if (alpha <= 0)
            picture->DelTimer(1);
    });
}

void SkillBar::StopAutoSkill()
{
    m_PushDownTick = 0;
    m_held = -1;
}

// Only skills that are done at once, and only while someone is chosen.
void SkillBar::RepeatHeldSkill()
{
    const int32_t period = RoleDataManager::Instance().AUTOUSESKILL_CLICKTICK;
    if (period <= 0 || m_held < 0)
        return;
    if (PlayerControls::IsAutoAttac())
        return StopAutoSkill();
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (int32_t(now - m_PushDownTick) <= period)
        return;
    const ItemGUIDataCL& slot = Slot(m_held);
    const SkillDB* skill =
        slot.Type == GUIITEM_SKILL && slot.ItemID > 0 ? SkillDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
    const bool waits = skill && (skill->UseTwoStage == 2 || (skill->UseTwoStage == 0 && skill->SkillOnGrid));
    if (!skill || waits || skill->Switch || skill->SummonNew)
        return;
    if (!Managers::Role()->GetCurSelect())
        return StopAutoSkill();
    m_PushDownTick = now;
    Use(m_held);
}

bool SkillBar::TryUseSkillByHotKey(const HotKeyStruct& key, bool repeats)
{
    const int slot = SkillHotKeyMgr::Instance().SlotOf(key);
    if (slot < 0 || (repeats && Slot(slot).Type != GUIITEM_SKILL))
        return false;
    UseUntargeted(slot, repeats);
    return true;
}

// ---- Passes

void SkillBar::UpDatedataM()
{
    FillAttackSlot();
    if (m_SkillBarType != 0) // what is behind an empty cell gets its taps
        for (const Cell& one : Cells())
            if (RDWndItemCtrl* const cell = one.cell.Get())
                cell->SetCanRevMsg(Slot(one.slot).ItemID != 0);
    SkillSlots::ShowStates();
    ShowModes();
    RepeatHeldSkill();
    RDWndBase::UpDatedataM();
}

// In rows the common attack is a skill like the others.
void SkillBar::FillAttackSlot() const
{
    constexpr int64_t kUsual = 1859600000;
    if (const ItemGUIDataCL& slot = Slot(0); m_SkillBarType == 0 || (slot.HasData() && slot.ImageID != 0))
        return;
    const int64_t icon = IconOf(GUIITEM_SKILL, kCommonAttack);
    Fill(0, {.ImageID = icon ? icon : kUsual, .ItemID = kCommonAttack, .ItemType = GUIITEM_SKILL});
}

void SkillBar::ShowModes()
{
    const int attack = Slot(0).ItemID;
    ShowChild("SkillDefaultImg", attack == 0 || attack == kCommonAttack);
    const int prepared = PlayerControls::m_PrepareSkillID;
    const SkillDB* skill = prepared > 0 ? SkillDBMgr::Instance().Get(uint16_t(prepared)) : nullptr;
    ShowChild("PrepareSkillHint", skill != nullptr);
    if (skill && Part("PrepareSkillHint"))
        SetChildText("PrepareSkillHint", skill->Name + LanguageText(MultiLanguageManager::U8TEXT + 63));
    if (auto* fight = Part<RDWndImage>("AutoFightImage")) {
        constexpr int64_t kFighting = 1853710050, kIdle = 1853710046;
        const bool fights = PlayerControls::IsAutoAttac();
        const int64_t own = fight->GetUserData(fights ? 0 : 1);
        const int64_t picture = own ? own : fights ? kFighting : kIdle;
        if (fight->GetImageID() != picture)
            fight->SetImageID(picture);
    }
}

void SkillBar::RenderM()
{
    if (m_glide.seconds > 0) {
        const float gone = float(TimerManager::Instance().g_curTime - m_glide.start) / 1000;
        const float share = std::min(gone / m_glide.seconds, 1.f);
        m_angle = m_glide.from + (m_glide.to - m_glide.from) * share * (2 - share);
        if (share >= 1)
            Settle();
    }
    SkillSlots::RenderM();
    if (m_SkillBarType == 0)
        PlaceCells();
}

// ---- The wheel

bool SkillBar::PtInWindowM(int x, int y)
{
    const glm::vec2 way = glm::vec2(x, y) - Corner();
    return int(glm::length(way)) < m_RoteRadius;
}

bool SkillBar::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    return msg == LBUTTONDOWN && !m_ClickBankspaceCanRecieveMsg ? PostMessageToChildM(msg, flags, x, y, touchID)
                                                                : SkillSlots::PostMessageM(msg, flags, x, y, touchID);
}

bool SkillBar::DragM(uint32_t flags, RDPoint point, int touchID)
{
    if (!CanTurn())
        return SkillSlots::DragM(flags, point, touchID);
    StopAutoSkill();
    m_glide.seconds = 0;
    if (m_Pre.x < 0)
        m_Pre = point;
    float by = AngleAt(m_Pre) - AngleAt(point);
    by -= by > 180 ? 360.f : by < -180 ? -360.f : 0.f;
    Turn(by);
    m_Pre = point;
    return true;
}

bool SkillBar::CanTurn() const
{
    bool hasMore = m_RotateStatus != RotateFirst || m_angle > 0;
    for (int slot = kHalf + 1; slot <= kTurningTo; ++slot)
        hasMore |= Slot(slot).ItemID != 0;
    return m_SkillBarType == 0 && m_CanRotateSkillBarWnd && hasMore;
}

// A step that would leave the range isn't made.
void SkillBar::Turn(float by)
{
    const float angle = m_angle + by;
    if (angle <= 0 || angle > std::max(m_RoteAngle, kQuarter))
        return;
    m_angle = angle;
    ShowSkills(true, true);
}

bool SkillBar::LButtonUpM(uint32_t flags, RDPoint point, int touchID)
{
    if (m_SkillBarType != 0)
        return SkillSlots::LButtonUpM(flags, point, touchID);
    m_Pre = {-1, -1};
    const float rest = m_RotateStatus == RotateFirst ? 0 : kQuarter;
    const bool goesOn = std::abs(m_angle - rest) > LIMIT_ROTATE;
    const bool toSecond = (m_RotateStatus == RotateFirst) == goesOn;
    GoTo(toSecond ? RotateMid : RotateFirst, goesOn ? 0.3f : 0.1f);
    return true;
}

void SkillBar::GoTo(RotateStatus status, float seconds)
{
    m_glide = {m_angle, status == RotateFirst ? 0 : kQuarter, seconds, TimerManager::Instance().g_curTime};
}

// The halves change places, so that presses find the skills where they are seen.
void SkillBar::Settle()
{
    m_glide.seconds = 0;
    m_angle = m_glide.to;
    const bool isFirst = m_angle == 0;
    ShowSkills(isFirst, !isFirst);
    ShowChild("UpImg", true);
    ShowChild("DownImg", false);
    for (int slot = kTurningFrom; slot <= kTurningTo; ++slot) {
        const Cell* one = CellOf(slot);
        RDWndItemCtrl* cell = one ? one->cell.Get() : nullptr;
        const int place = isFirst ? slot : slot > kHalf ? slot - kHalf : slot + kHalf;
        if (cell)
            cell->SetPosM(m_SkillPosVec[size_t(place)].x, m_SkillPosVec[size_t(place)].y);
    }
    const RotateStatus status = isFirst ? RotateFirst : RotateMid;
    if (std::exchange(m_RotateStatus, status) != status)
        RaiseEventM(SkillBar_WheelRotated, {this, m_RotateStatus, {}});
}

void SkillBar::ShowSkills(bool first, bool second)
{
    const RDWndBase* wheel = m_SkillBarWnd.Get();
    if (!wheel)
        return;
    const bool showsAll = !m_CanRotateSkillBarWnd && m_ShowAllWidgets;
    for (int slot = kTurningFrom; slot <= kTurningTo; ++slot)
        for (const char* name : {"Skill{}", "bg{}"})
            if (RDWndBase* control = wheel->FindChildM(fmt::format(fmt::runtime(name), slot))) {
                const bool on = showsAll || (slot > kHalf ? second : first);
                if (control->GetVisibleM() != on)
                    control->SetVisibleM(on);
            }
}

// The wheel's objects turn by themselves. Those of the second half lie on their sides until it is up.
void SkillBar::PlaceCells()
{
    const RDWndBase* wheel = m_SkillBarWnd.Get();
    if (!wheel || !wheel->transform)
        return;
    wheel->transform->SetAngle(-m_angle);
    for (int slot = kTurningFrom; slot <= kTurningTo; ++slot) {
        const Cell* one = CellOf(slot);
        const RDWndItemCtrl* cell = one ? one->cell.Get() : nullptr;
        if (!cell || !cell->transform)
            continue;
        const RDPoint home = m_SkillPosVec[size_t(slot)];
        const bool isTurned = slot > kHalf && m_CanRotateSkillBarWnd;
        cell->transform->SetAngle(isTurned ? 90.f : 0.f);
        cell->transform->SetPosition({home.x, -home.y - (isTurned ? cell->GetSizeM().cy : 0)});
    }
}

// ---- Others

namespace {

void StopSkill()
{
    if (auto* bar = Hud::Find<SkillBar>("SkillBar"))
        bar->StopAutoSkill();
}

void Save()
{
    if (Hud::Find<SkillBar>("SkillBar"))
        SkillSlots::SaveToServer();
}

bool UseKey(int key, bool repeats)
{
    auto* bar = Hud::Find<SkillBar>("SkillBar");
    return bar && bar->TryUseSkillByHotKey(SkillHotKeyMgr::CalculateHotKey(key), repeats);
}

const bool s_fillsStopAutoSkill =
    ControllerMgr::stopAutoSkill.Fill(StopSkill) && GameProc::StopSkillBarAutoSkill.Fill(StopSkill) &&
    GameProc::UseSkillBarKey.Fill(UseKey) && LeaveGame::SaveSkillBar.Fill(Save) &&
    GameProc::IsSkillKey.Fill([](int key) { return SkillHotKeyMgr::Instance().IsHitHotKey(key); }) &&
    GameProc::HasOwnSkillKeys.Fill([] { return SkillHotKeyMgr::Instance().UseNewSet(); });

} // namespace

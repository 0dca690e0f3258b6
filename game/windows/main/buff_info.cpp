#include "game/windows/main/buff_info.h"

#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/skill_tables.h"
#include "game/gui/gui_tip.h"
#include "game/gui/ui_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/skill_messages.h"
#include "game/roles/role.h"

#include <fmt/format.h>

#include <algorithm>

BuffTime BuffTime::Of(const RoleBuffState& state, const BuffDB& row)
{
    if (row.TimeLimit == 0)
        return {};
    const uint32_t gone = (TimerManager::Instance().g_curTime - state.BuffStartTime) / 1000;
    return {std::max<int64_t>(int64_t(state.BuffLife) - gone, 0)};
}

std::string BuffTime::Text() const
{
    constexpr struct {
        int64_t seconds;
        char name;
    } kUnits[] = {{86400, 'D'}, {3600, 'H'}, {60, 'M'}, {0, 'S'}};
    if (left == kEndless)
        return "∞";
    for (const auto& unit : kUnits)
        if (left >= unit.seconds)
            return fmt::format("{}{}", left / std::max<int64_t>(unit.seconds, 1), unit.name);
    return {};
}

void ForEachShownBuff(const Role& role, const std::function<void(const RoleBuffState&, const BuffDB&)>& call)
{
    for (const RoleBuffState& state : role.m_RoleBuffInfo)
        if (const BuffDB* row = BuffDBMgr::Instance().Get(state.BuffID); row && row->ClientShow)
            call(state, *row);
}

bool BuffInfoImage::MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (msg != MOUSEMOVE && !m_MouseClickEnable)
        return true;
    m_CapturedNone = false;
    const bool passed = RDWndImage::MouseMessageM(msg, flags, x, y, touchID);
    m_CapturedNone = !m_MouseClickEnable;
    return passed;
}

BuffInfo::BuffInfo(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
{
    // Layouts and scripts have no such picture; theirs takes its name if they bring one.
    auto* icon = new BuffInfoImage("BuffImage", this, 0, RDColor(0xffffffff), 0, 0, 32, 32);
    icon->SetOnRButtonUp([this](EventDataD&) { BuffImage_OnRButtonUp(); });
    icon->SetOnLButtonDbClick([this](EventDataD&) { BuffImage_OnRButtonUp(); });
    icon->TakeTouches(DoubleTap); // a finger that stays there reads the tip
    icon->SetOnInitTip([this](EventDataD& data) { BuffTipInit(data); });
    if (!Build("BuffInfo")) {
        new RDWndEdit("BuffCount", this, 0, 0, 24, 16);
        new RDWndEdit("BuffTime", this, 0, 0, 32, 14);
    }
    if (auto* picture = Part<RDWndImage>("BuffImage")) {
        picture->SetFitSize(true);
        picture->SetCheckTexturePoint(0);
    }
    MakeLabel("BuffCount");
    MakeLabel("BuffTime");
    for (const char* name : {"BuffCount", "BuffTime"})
        if (auto* text = Part<RDWndEdit>(name)) {
            text->SetScale(0.7f);
            text->SetLimitStringSize(false); // "59M" may be wider than the icon
        }
}

void BuffInfo::SetMouseClickEnable(bool on)
{
    m_MouseClickEnble = on;
    if (auto* icon = Part<BuffInfoImage>("BuffImage"))
        icon->SetMouseClickEnable(on);
}

// The count stands in the icon's lower right corner, the time below it.
void BuffInfo::SetIconSize(RDSize size)
{
    if (RDWndBase* icon = Part("BuffImage"))
        icon->SetSizeM(size.cx, size.cy);
    if (RDWndBase* count = Part("BuffCount"))
        count->SetPosM(size.cx - count->GetSizeM().cx, size.cy - count->GetSizeM().cy);
    if (RDWndBase* time = Part("BuffTime")) {
        time->SetPosM(0, size.cy + 1);
        time->SetSizeM(size.cx, 14);
    }
    CalSize();
}

void BuffInfo::UpdataByBuffState(const RoleBuffState& state)
{
    const BuffDB* row = BuffDBMgr::Instance().Get(state.BuffID);
    m_BuffID = row ? state.BuffID : 0;
    m_TipDesc = state.BuffTipDesc;
    if (!row)
        return;
    if (auto* icon = Part<RDWndImage>("BuffImage")) {
        icon->SetImageID(row->Icon);
        icon->SetImageParam(int(m_BuffID));
    }
    ShowChild("BuffCount", row->Stack > 1);
    if (row->Stack > 1)
        SetChildText("BuffCount", std::to_string(state.Stack));
    const BuffTime time = BuffTime::Of(state, *row);
    m_LeftTime = time.left;
    SetChildText("BuffTime", time.Text());
    UpdateBuffTipInfo();
}

void BuffInfo::UpdateBuffTipInfo()
{
    const std::pair<const char*, std::string> values[] = {
        {"BUFFID", std::to_string(m_BuffID)}, {"BUFFLEFTTIME", std::to_string(m_LeftTime)}, {"BUFFTIPDESC", m_TipDesc}};
    for (const auto& [name, value] : values)
        if (GetWndProperty(name) != value)
            AddWndProperty(name, value);
}

void BuffInfo::BuffImage_OnRButtonUp() const
{
    if (m_BuffID == 0 || !m_EnableClear)
        return;
    CDebug::Log("发送清除buff");
    protocol::BuffDestroyReq request;
    request.id = uint16_t(m_BuffID);
    Modules::Net()->Send(request);
}

// Its script finds there what it writes, and counts down each second.
void BuffInfo::BuffTipInit(const EventDataD& data) const
{
    constexpr int kCountdown = 2; // 1 is the script's own
    auto* const tip = dynamic_cast<GUITip*>(UIManager::The().GetWndHandle(int(data.lParam)));
    if (!tip)
        return;
    const auto fill = [tip, self = WndRef(this)] {
        for (const char* name : {"BUFFID", "BUFFLEFTTIME", "BUFFTIPDESC"})
            if (self)
                tip->AddParam(name, self.Get()->GetWndProperty(name));
    };
    fill();
    if (m_LeftTime > 0)
        tip->AddTimer(kCountdown, 1000, [tip, fill](int) {
            fill();
            tip->LayoutText();
        });
}

// ---- BuffRow

void BuffRow::HidePlaces(const RDWndBase& head)
{
    for (size_t i = 0; i < MAX_BUFF_NUM; ++i)
        for (const char* name : {"Buff{}", "Count{}", "Time{}"})
            if (RDWndBase* place = head.FindChildM(fmt::format(fmt::runtime(name), i))) {
                place->SetCanRevMsg(false);
                place->SetVisibleM(false);
            }
}

void BuffRow::Show(RDWndBase& head, const Role* role)
{
    size_t shown = 0;
    if (role)
        ForEachShownBuff(*role, [&](const RoleBuffState& state, const BuffDB&) {
            if (shown == MAX_BUFF_NUM)
                return;
            RefTo<BuffInfo>& slot = m_BuffInfoList[shown];
            if (!slot.Get()) {
                const RDWndBase* place = head.FindChildM(fmt::format("Buff{}", shown));
                if (!place)
                    return;
                slot = new BuffInfo(fmt::format("BuffInfo{}", shown), &head);
                slot.Get()->SetPosM(place->GetPosM().x, place->GetPosM().y);
                slot.Get()->SetIconSize(place->GetSizeM());
                slot.Get()->SetEnableClear(false);
            }
            slot.Get()->SetVisibleM(true);
            slot.Get()->UpdataByBuffState(state);
            ++shown;
        });
    for (; shown < m_BuffInfoList.size(); ++shown)
        if (BuffInfo* slot = m_BuffInfoList[shown].Get(); slot && slot->GetVisibleM())
            slot->SetVisibleM(false);
}

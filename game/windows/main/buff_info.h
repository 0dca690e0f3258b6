// A state that a role is in for a time, as an icon with the number of its stacks and the time that is left.
#pragma once

#include "game/roles/role_records.h"
#include "game/windows/main/hud_window.h"

#include <array>
#include <cstdint>
#include <functional>
#include <string>

struct BuffDB;

struct BuffTime {
    static constexpr int64_t kEndless = -1;
    int64_t left = kEndless;  // seconds, 0 when it has run out
    std::string Text() const; // in the largest unit: "2D", "1H", "59M", "5S"
    static BuffTime Of(const RoleBuffState& state, const BuffDB& row);
};

// The role's states that players are shown, with their rows, in the order in which they came.
void ForEachShownBuff(const Role& role, const std::function<void(const RoleBuffState&, const BuffDB&)>& call);

// Its picture shows the tip under the pointer, also while it takes no presses.
class BuffInfoImage : public RDWndImage {
public:
    using RDWndImage::RDWndImage;
    void SetMouseClickEnable(bool on) { m_MouseClickEnable = on; }
    bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    bool PtInWindowM(int x, int y) override { return !m_CapturedNone && RDWndImage::PtInWindowM(x, y); }

private:
    bool m_CapturedNone = true, m_MouseClickEnable = false;
};

class BuffInfo : public HudWindow {
public:
    BuffInfo(const std::string& ID, RDWndBase* parent);

    void SetIconSize(RDSize size);
    void UpdataByBuffState(const RoleBuffState& state);
    void SetEnableClear(bool on) { m_EnableClear = on; } // a right click asks the server to end it
    void SetMouseClickEnable(bool on);
    bool PtInWindowM(int x, int y) override { return m_MouseClickEnble && RDWndBase::PtInWindowM(x, y); }

    void BuffImage_OnRButtonUp() const;
    void BuffTipInit(const EventDataD& data) const;

private:
    void UpdateBuffTipInfo();

    uint32_t m_BuffID = 0; // 0 without one
    int64_t m_LeftTime = BuffTime::kEndless;
    std::string m_TipDesc;
    bool m_EnableClear = true, m_MouseClickEnble = false;
};

// The states of a role beside its head. The head's layout says where: "Buff0" and so on are places, and no icons.
class BuffRow {
public:
    static constexpr size_t MAX_BUFF_NUM = 10;

    static void HidePlaces(const RDWndBase& head);
    void Show(RDWndBase& head, const Role* role); // none hides all

private:
    std::array<RefTo<BuffInfo>, MAX_BUFF_NUM> m_BuffInfoList;
};

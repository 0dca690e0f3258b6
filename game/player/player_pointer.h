// What taps on the scene, a held finger and the keys beside it do to the player's role.
//
// A finger that is held walks him on in some editions; the mouse's right button and the keys Shift, Ctrl and Alt change
// what a press means.
#pragma once

#include "game/scene/tile.h"

#include <cstdint>
#include <optional>

class PlayerSelf;
class Role;

class PlayerPointer {
public:
    explicit PlayerPointer(PlayerSelf& self) : m_Self(self) {}

    // What is under the pointer when a finger comes down: someone, or the ground.
    void Tap(Role* role, ::Tile tile);
    void OnRBtnDown(::Tile tile);
    void OnRBtnUp() { m_bRbtnDownFlg = false; }
    void OnKey(bool isDown, int key);
    void MouseMoveOut() { m_bLbtnDownFlg = m_bRbtnDownFlg = false; }
    void Update(); // once a frame

    bool IsHeld() const { return m_bLbtnDownFlg || m_bRbtnDownFlg; }
    void SetShiftDown(bool down) { m_ShiftDown |= down, m_ForceShiftDown = down; }
    void SetUseShiftKey(bool uses) { m_UseShifitKey = uses; }
    bool ClickBlankSpace(bool run); // a step towards the pointer

    void Reset();

private:
    bool IsPressWalk() const;
    void Press(Role* role, ::Tile tile);
    void PressWithShift(::Tile tile);
    void PressWithCtrl(Role* role);
    bool TapStallTitle();
    void TapRole(Role& role);
    void TapGround(::Tile tile);
    void StrikeTowards(::Tile tile);
    bool CancelsAutoFight();
    void CloseCancelWindow();

    PlayerSelf& m_Self;
    bool m_bLbtnDownFlg = false, m_bRbtnDownFlg = false;
    bool m_ShiftDown = false, m_ForceShiftDown = false;
    bool m_UseShifitKey = false; // a press on a player only locks him unless Shift is held
    std::optional<uint32_t> m_MonseLButtonDownTime, m_LastClickTime, m_LastClickGroudTick; // game clock
    double m_LastMouseMoveTime = 0;                                                        // seconds
};

// The skills under the right thumb. Either a large attack button with a wheel of eight skills around it, of which four
// are seen and a drag around the corner of the screen turns to the others; or eighteen slots in rows.
//
// Its script makes "Skill0" in the bar itself and the wheel's cells "Skill1" to "Skill9" in "SkillBarWnd", whose upper
// left corner is the middle that the wheel turns about. The cells 5 to 8 are laid out where a quarter turn to the left
// takes the first four.
#pragma once

#include "game/windows/main/skill_hot_keys.h"
#include "game/windows/main/skill_slots.h"

#include <array>
#include <functional>

class SkillBar : public SkillSlots {
public:
    SkillBar(const std::string& ID, RDWndBase* parent);

    // For keys. False when none of the slots has that one with what is held beside it.
    bool TryUseSkillByHotKey(const HotKeyStruct& key, bool repeats);
    // The finger is gone, or on the stick: a held skill ends.
    void StopAutoSkill();

    void UpDatedataM() override;
    void RenderM() override;
    bool PtInWindowM(int x, int y) override;
    bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    bool DragM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;

private:
    enum RotateStatus { RotateFirst, RotateMid };

    void PrepareGrid();
    void PrepareWheel();
    void PrepareAttackButton();
    void PrepareButtons();

    // ---- Taps
    void Bind(RDWndItemCtrl* cell, int slot);
    void OnPress(int slot, RDPoint point);
    void OnRelease(int slot, RDPoint point);
    bool IsSwipe(RDPoint way); // which has chosen someone then
    void ShowAttackPressed(bool pressed);
    void SelectNext(bool player);
    void Flash(std::string_view picture) const;
    void RepeatHeldSkill();
    void ShowModes();
    void FillAttackSlot() const;

    // ---- The wheel
    bool CanTurn() const; // the other half holds something
    void Turn(float by);
    void GoTo(RotateStatus status, float seconds);
    void Settle();
    void ShowSkills(bool first, bool second);
    void PlaceCells();

    int m_SkillBarType = 0, m_TargetSelectType = 0;
    bool m_CanRotateSkillBarWnd = false, m_ShowAllWidgets = false;
    bool m_ClickBankspaceCanRecieveMsg = true; // else presses between the buttons are the world's
    int m_RoteRadius = 280;
    float m_RoteAngle = 130;
    WndRef m_SkillBarWnd;

    uint32_t m_PushDownTick = 0;
    int m_held = -1; // the slot under the finger
    RDPoint m_pressed;

    RotateStatus m_RotateStatus = RotateFirst;
    float m_angle = 0; // degrees, clockwise
    RDPoint m_Pre{-1, -1};
    struct {
        float from = 0, to = 0, seconds = 0; // 0 while it doesn't glide
        uint32_t start = 0;
    } m_glide;
    std::array<RDPoint, 10> m_SkillPosVec;
    float m_AttackBGImgDownScale = 1.2f, m_AttackImgDownScale = 1.15f, m_AttackImgNormalScale = 1;
};

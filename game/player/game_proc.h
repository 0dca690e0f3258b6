// What becomes of taps and keys. The chat's line may want a key first, then the windows are asked; what they leave
// belongs to the scene: to its roles, the camera, the bound keys and the skills. Main thread only.
//
// One finger at a time owns the scene, from its press to its release.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/gui/mouse_manager.h"
#include "game/roles/role_item.h"

#include <glm/vec2.hpp>

#include <cstdint>
#include <optional>
#include <vector>

class GameProc : public Singleton<GameProc> {
public:
    void WndProc(int msg, uint32_t flags, float x, float y, int touchID);
    // Once a frame: skills whose keys are held, practice, the look of the pointer.
    void Render();
    void onClickBackKey();

    // Who is under the pointer in the scene.
    struct RoleUnderPointer {
        enum Kind { Monster, Player, Other } kind = Other;
        uint64_t id = 0;
        uint32_t templateID = 0; // of a monster
        bool canBeAttacked = false;
    };
    virtual std::optional<RoleUnderPointer> RoleMouseOn() const;

    bool MouseInSence() const { return m_MouseInSence; } // the last event was no window's
    void ResetTouchID() { m_touchID = kNoTouch; }        // the joystick lets its finger go

    // Picked-up things fly to that window, so many pixels in a second; 0 turns it off.
    void SetPickupAnimation(int handle, int speed);
    // The thing has come into the bag.
    void PlayPickupAnimation(uint64_t guid);

    // ---- What other rooms do about it

    // The chat's line opens at some keys and is left at others. True when nobody else may have the key.
    static inline Door<bool(int key)> AskChat{"keys that open the chat"};
    static inline Door<void(int key)> ScrollChat{"keys that scroll the chat"};
    static inline Door<void()> OpenSystemMenu{"the system's menu"};

    static inline Door<void(int msg, glm::vec2 point, int touchID)> TapSelectScene{
        "the figures of the choice of roles"};

    // Keys of skills. The bar is offered each with what is held beside it; true when it used a skill.
    static inline Door<bool(int key)> IsSkillKey{"keys of the skill bar"};
    static inline Door<bool(int key, bool again)> UseSkillBarKey{"using the skill bar by its keys"};
    static inline Door<bool()> HasOwnSkillKeys{"whether scripts chose the skill bar's keys"};
    static inline Door<void()> StopSkillBarAutoSkill{"skills that the bar repeats"};
    static inline Door<bool()> IsFullScreenRocker{"joysticks anywhere on the screen"};

    static inline Door<void(const RoleItem::DrawInfo& item, int speed, glm::vec2 to)> FlyToBag{
        "things that fly to the bag"};

    // The back key.
    static inline Door<void()> ThirdExit{"leaving through the channel's own window"};
    static inline Door<void()> QuitGame{"leaving the game"};

protected:
    virtual void TapRoles(int msg);
    virtual bool MouseOnItem() const;

private:
    static constexpr int kNoTouch = -1;
    struct SkillKey {
        int key;
        uint32_t tick;      // game clock of its last shot
        bool isHeld = true; // and goes on
    };

    void GameMessageProc(int msg, uint32_t flags, glm::vec2 point, int touchID);
    bool IsForScene(int msg, uint32_t flags, int touchID);
    void OnMouseMove();
    void OnKeyDown(int key);
    void OnKeyUp(int key);
    void PressSkillKey(int key);
    void FireSkillKey(int key, bool again);
    void Practise();
    void UpdataMouseStatus();

    bool m_MouseInSence = false;
    int m_touchID = kNoTouch;
    int m_LastFireKey = 0; // function keys go to the hot keys once a second
    uint32_t m_LastFireTick = 0;
    std::vector<SkillKey> m_SkillKeys; // in the order of their first presses
    uint32_t m_LastPracticeTick = 0;
    int m_pickupAnimationDestHandle = 0, m_pickupAnimationSpeed = 600;
    std::optional<uint32_t> m_LastBackPressedTick;
};

// The pointer: where it is, which buttons are held, what it looks like, and the item or icon that hangs on it.
#pragma once

#include "game/base/owner.h"
#include "game/base/singleton.h"
#include "game/gui/gui_types.h"
#include "game/gui/item_gui_data.h"

#include "engine/gfx/picture.h"

#include <glm/vec2.hpp>

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

// Each look has another one for the pressed button: 3 is released, 4 pressed, and so on. The first three are one group.
enum eMouseStatusType : int {
    MOUSESTATUS_INVALID = -1,
    MOUSESTATUS_NORMAL,
    MOUSESTATUS_NORMAL_DOWN,
    MOUSESTATUS_NORMAL_RANDOM,
    MOUSESTATUS_ATTACK,
    MOUSESTATUS_NORMAL_END = MOUSESTATUS_ATTACK,
    MOUSESTATUS_ATTACK_DOWN,
    MOUSESTATUS_AUTOMOVE,
    MOUSESTATUS_AUTOMOVE_DOWN_DUMMY,
    MOUSESTATUS_BOW,
    MOUSESTATUS_BOW_DOWN,
    MOUSESTATUS_BOW_SELECT,
    MOUSESTATUS_BOW_SELECT_DOWN_DUMMY,
    MOUSESTATUS_CATCH,
    MOUSESTATUS_CATCH_DOWN,
    MOUSESTATUS_CATCHHORSE,
    MOUSESTATUS_CATCHHORSE_DOWN,
    MOUSESTATUS_DIALOG,
    MOUSESTATUS_DIALOG_DOWN,
    MOUSESTATUS_ENCHANT,
    MOUSESTATUS_ENCHANT_DOWN,
    MOUSESTATUS_ENTER,
    MOUSESTATUS_ENTER_DOWN_DUMMY,
    MOUSESTATUS_GATHER,
    MOUSESTATUS_GATHER_DOWN,
    MOUSESTATUS_LUMBER,
    MOUSESTATUS_LUMBER_DOWN,
    MOUSESTATUS_MINE,
    MOUSESTATUS_MINE_DOWN,
    MOUSESTATUS_PICKUP,
    MOUSESTATUS_PICKUP_DOWN,
    MOUSESTATUS_REPAIR,
    MOUSESTATUS_REPAIR_DOWN,
    MOUSESTATUS_REPAIR_SELECT,
    MOUSESTATUS_REPAIR_SELECT_DOWN_DUMMY,
    MOUSESTATUS_SEARCH,
    MOUSESTATUS_SEARCH_DOWN,
    MOUSESTATUS_SPLIT,
    MOUSESTATUS_SPLIT_DOWN,
    MOUSESTATUS_TRADE,
    MOUSESTATUS_TRADE_DOWN,
    MOUSESTATUS_ENHANCE,
    MOUSESTATUS_ENHANCE_DOWN,
    MOUSESTATUS_DROPGOLD,
    MOUSESTATUS_DROPGOLD_DOWN,
    MOUSESTATUS_MAX
};

struct MouseStatusDefine {
    static eMouseStatusType GetMouseUpStatusTypeFromAnyType(eMouseStatusType type);
    static eMouseStatusType GetMouseDownStatusTypeFromAnyType(eMouseStatusType type);
};

// An icon beside the pointer while a skill or an item is dragged.
struct MouseImageInfo {
    int64_t ImageID = 0;
    int32_t ItemID = 0;
    GUIITEM_TYPE ItemType = GUIITEM_NONE;
    uint32_t CDTime = 0, CDStartTick = 0; // milliseconds
    bool InCDState = false;
    int32_t LastPos = -1; // the slot it comes from
};

// What the pointer needs of the player's items.
class MouseItems {
public:
    virtual ~MouseItems() = default;
    virtual void PlayItemSound(int itemID, bool isPickedUp) = 0;
    virtual void InvalidateGUIData() = 0; // the views are stale
    virtual void UpdataItemToUI() = 0;    // fills them

    // ---- Dropping into the scene
    virtual bool PackItemCanDrag() = 0;
    virtual void TellOnlyFromPack() = 0;
    virtual bool IsCustomLockItem(uint64_t guid) = 0;
    enum class Owner { None, Player, Hero };
    virtual Owner GetOwner(uint64_t guid) = 0;
    virtual void OnReqItem(uint64_t guid) = 0; // asks the server to drop it
    virtual void OnReqHeroItem(uint64_t guid) = 0;
    virtual bool GetAllowDropHeroPackageItem() = 0;
    virtual std::optional<int> FindEmptyPackSlot() = 0;
    virtual void MoveHeroItem(uint64_t guid, int packSite) = 0;
};

class MouseManager : public Singleton<MouseManager> {
public:
    static inline MouseItems* Items = nullptr; // set by their room

    // ---- Looks

    // False for what isn't one.
    bool SetMouseStatus(int type);
    // As with the button released.
    eMouseStatusType GetMouseStatus() const
    {
        return MouseStatusDefine::GetMouseUpStatusTypeFromAnyType(m_CurMouseStatus);
    }
    void ClearMouseStatue(); // ends the splitting of items
    void PostOnRBtnUp(glm::vec2) { ClearMouseStatue(); }
    // Reads the pictures that the package has of them. Happens by itself for the first look; false when they are there.
    bool InitMouseCursorList();

    // ---- Place and buttons

    // The joystick's finger doesn't point at the scene.
    bool OnMouseMove(glm::vec2 point, bool isRockTouch = false);
    void SetMousePos(int x, int y) { m_CurMouse = {x, y}; } // where it is drawn
    RDPoint GetMousePos() const { return m_CurMouse; }
    glm::vec2 GetMousePosInScreen() const { return m_MousePos; }
    glm::vec2 GetMouseScenePos() const { return m_MouseScenePos; }
    bool OnLBtnDown(glm::vec2) { return m_IsLBtnDown = true, false; }
    bool OnLBtnUp(glm::vec2) { return m_IsLBtnDown = false; }
    bool OnRBtnDown(glm::vec2) { return m_IsRBtnDown = true, false; }
    bool OnRBtnUp(glm::vec2) { return m_IsRBtnDown = false; }
    bool IsLBtnDown() const { return m_IsLBtnDown; }
    bool IsRBtnDown() const { return m_IsRBtnDown; }

    bool m_MouseDropGold = false;
    uint64_t m_MouseEnhanceItemGUID = 0; // chosen for enhancing

    // ---- The dragged item

    void SetMouseGUIItem(const ItemGUIData* item);
    void PutMouseGUIItem(const ItemGUIData* item); // put down
    void ClearMouseGUIItem();
    bool RestoreDrag(); // back to where it came from; false when there was none
    bool HasMouseGUIItemData() const { return m_MouseGUIItemData.HasData(); }
    ItemGUIDataCL& GetMouseGUIItemData() { return m_MouseGUIItemData; }
    uint32_t GetLBtnDownTick() const { return m_LBtnDownTick; } // when it was picked up
    RDPoint GetClickItemPos() const { return m_ClickItemPos; }  // and where
    // The button was released over the scene: drops it there. False when there was none.
    bool GameSenceOnLBtnUp();
    // The same for an item that isn't dragged.
    void GameSenceOnLBtnUp(const ItemGUIData& item);

    void SetMouseImageInfo(MouseImageInfo info);
    const MouseImageInfo& GetMouseImageInfo() const { return m_MouseImageInfo; }
    // Once a frame.
    void RenderMouseImg();
    int m_MouseItemWidth = 0; // a dragged item is drawn as wide; 0 is its picture's own size. Set by the scripts

private:
    std::array<std::vector<engine::Picture>, MOUSESTATUS_MAX> m_hCursor; // what is shown one after the other
    bool m_IsMouseCursorInited = false, m_isNewCursor = false;
    eMouseStatusType m_CurMouseStatus = MOUSESTATUS_INVALID;
    bool m_IsLBtnDown = false, m_IsRBtnDown = false;
    glm::vec2 m_MousePos{0}, m_MouseScenePos{0};
    RDPoint m_CurMouse, m_ClickItemPos;
    uint32_t m_LBtnDownTick = 0;
    MouseImageInfo m_MouseImageInfo;
    ItemGUIDataCL m_MouseGUIItemData;
    const AtLeaving m_end{Owner::Role, [this] {
                              SetMouseStatus(MOUSESTATUS_NORMAL); // nothing is being split or enhanced
                              m_MouseEnhanceItemGUID = 0;
                          }};
};

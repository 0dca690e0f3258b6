// A thing on the ground: a card with its picture, which jumps when it falls, and its name. Nobody chooses it; the
// player walks there and picks it up.
#pragma once

#include "game/gui/color_utility.h"
#include "game/gui/texture_ptr.h"
#include "game/overhead/scene_name.h"
#include "game/roles/obj_actions.h"
#include "game/roles/role.h"

#include <memory>
#include <optional>
#include <string>

struct ItemDB;

class RoleItem : public Role {
public:
    // What the server says.
    uint16_t m_TemplateID = 0;
    int32_t m_SkillID = 0; // of gold: how much
    std::string m_ShowItemName;
    bool m_IsDropAppear = false; // it falls
    uint32_t m_AppearTick = 0;   // game clock
    uint64_t m_ItemOwnerGUID = 0;
    uint32_t m_ProtectEndTick = 0;       // until then it is its owner's
    std::optional<uint32_t> m_AskedTick; // when the player reached for it
    std::optional<RDColor> m_ItemNameColorFromAppearNtf;

    int32_t m_StackIndex = 0; // among those on its tile

    eRoleType RoleType() const override { return eRoleType::Item; }
    bool CanSelect() const override { return false; }
    void Init(uint64_t id) override;
    void Update() override;
    void OnDestroy() override;

    const ItemDB* GetItemDB() const;
    void SetItem();                                    // when the members above are set
    bool IsMagicItem() const { return m_IsMagicItem; } // only the effect of a spell is seen
    bool IsGold() const;
    bool IsAutoPickUp() const;
    bool IsManualPickUp() const;
    bool IsRenderName() const;
    void ReDrawName() { m_UpdateName = true; }

    void Render(bool show) override;
    bool IsJumping() const { return GetChildNode<ObjAction>(); }
    int64_t DropIcon() const { return m_DropIcon; }

    // For a picture that flies from it into the bag: its id, place and size on the screen.
    struct DrawInfo {
        int64_t image = 0;
        RDPoint place;
        float scale = 0;
    };
    std::optional<DrawInfo> GetItemDrawInfo();

private:
    void DestroyRes();
    void SetupIconPannel();
    void ShowIcon();
    void DrawName();

    int64_t m_DropIcon = 0;
    TexturePtr m_TexturePtr;
    engine::Ref<engine::GameObject> m_Pannel;
    bool m_IconInit = false, m_IsMagicItem = false, m_UpdateName = true;
    uint64_t m_Effect = 0, m_ShineEffect = 0; // see RoleEffects
    std::unique_ptr<SceneName> m_pName;
};

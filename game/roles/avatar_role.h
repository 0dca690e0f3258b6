// The figure of a role in a window: it stands alone, dressed as its owner says, and moves on its spot. Main thread
// only.
//
//     NodeRef<AvatarRole> figure = Node::Make<AvatarRole>();
//     figure->SetLayer(int(eLayer::RolePreview));
//     figure->SetModel(8001);
//     figure->SetEquip(site_weapon, 6001);
//
// The owner calls Update() in each frame, and Destroy() at the end.
#pragma once

#include "game/models/avatar.h"
#include "game/roles/equipment_effects.h"
#include "game/roles/role_property.h"

#include <string>

class AvatarRole : public GONode {
public:
    AvatarRole();

    // ---- Who it looks like

    int32_t Job() const { return m_RoleProperty.Job(); }
    int32_t Gender() const { return m_RoleProperty.Gender(); }
    // Its movements begin anew when they change.
    void SetPlayerInfo(int gender, int job);
    bool IsLeftHandWeapon() const { return m_RoleProperty.IsLeftWeapon; }
    void SetLeftHandWeapon(bool left) { m_RoleProperty.IsLeftWeapon = left; }

    uint32_t Body() const { return m_RoleProperty.ClothesID; }
    void SetModel(uint32_t body); // 0 hides it
    // Weapon, wings, helmet or hair, shield; 0 takes it off.
    uint32_t Equip(int site) const;
    void SetEquip(int site, uint32_t model);
    EquipmentEffects Effects; // on these
    // 1 is the model's own size.
    void SetSizes(float body, float weapon, float wings);

    // ---- What it does

    bool AnimLoop = true;
    float AnimSpeed = 1;
    ACTION GetCurAction() const { return m_CurAction; }
    void SetCurAction(ACTION action);
    void SetAnimationDirty() { m_IsPlaying = false; } // the action starts again

    Avatar* RoleAvatar() const { return m_RoleAvatar.Get(); }
    void Update() override;
    void OnDestroy() override;

private:
    uint32_t* Worn(int site);
    // The figures of the choice of roles bring a play of their own with them.
    bool HasTimeline() const;
    void UpdateTimeline();
    void RefreshAvatar();
    void OnAvatarLoaded(std::string id, engine::GameObject* model);
    void CancelLoading();
    void Dress();
    void DressSite(int site);
    void UpdateModelScale();
    uint64_t MakeEffect(uint32_t magic);
    bool PlayAnimation(ACTION action);
    void PlayAvatarPartAnimation(ACTION action);
    ACTION Pose() const;
    int32_t MotionJob() const;

    CRoleProperty m_RoleProperty;
    NodeRef<Avatar> m_RoleAvatar;
    std::string m_Awaited; // the model that is being loaded
    ACTION m_CurAction = AVATARACTION_STAND;
    bool m_IsPlaying = false;
    bool m_IsHumanoid = false;
    int32_t m_ModelGender = protocol::gender_null; // of the body
    float m_BodySize = 1, m_WeaponSize = 1, m_WingSize = 1;
};

// A role's figure in a window. It stands on a stage of its own far from the world, where a camera of its own draws it
// into a picture; a finger that drags across it turns it.
//
//     auto* figure = new RDWndAvatar("Figure", window, 200, 420); // there its feet stand
//     figure->SetShowPlayerInfo(gender_male, job_mage);
//     figure->SetAvatarItemID(RDWndAvatar::Weapon, 103);
#pragma once

#include "game/gui/controls/wnd_stage.h"
#include "game/gui/wnd_base.h"
#include "game/roles/avatar_role.h"

#include <array>

class RDWndAvatar : public RDWndBase {
public:
    static constexpr int SIZE_X = 400, SIZE_Y = 400;
    static constexpr int BODY_SIZE = 130; // percent
    // The choice of roles shows these assets, by job + gender * 4 - 5. Behind the 0 is the number of their body.
    static constexpr std::array<const char*, 8> kChoiceFigures = {"08100_b", "08207_b", "08306_b", "08207_b",
                                                                  "08603_b", "08701_b", "08804_b", "08701_b"};
    enum Slot { Clothes, Weapon, Wings, Head, Shield, SlotCount = 6 };

    RDWndAvatar(std::string ID, RDWndBase* parent, int x, int y);
    ~RDWndAvatar() override;

    // ---- Who is shown

    void SetShowPlayerInfo(int gender, int job);
    void SetAvatarItemID(int slot, int itemId); // as he wears it
    void SetAvatarModelID(int slot, uint16_t model);
    void SetModel(uint16_t model) { SetAvatarModelID(Clothes, model); }
    void SetHair(uint16_t model) { m_HairStyle = model; } // where there is no helmet
    // Percent; 0 is 100.
    void SetModelScale(int slot, uint16_t scale);
    void SetEquipMagicList(int part, const std::vector<uint32_t>& magics); // effects on what it wears
    void SetAvatarSize(int slot, uint16_t size);

    // ---- How

    void SetHalfBody(bool on);  // from where the model wants to be seen
    void SetPartType(int type); // 0 a person, 1 to 5 things that one wears
    void SetRotation(float x, float y, float z);
    void SetAction(int action, bool loop, float speed); // -1: it stands as it likes
    void SetLayer(int index);                           // of three stages: the last is the choice of roles
    // Where it takes presses: a size, and the middle as seen from its feet.
    void SetSelectSize(int width, int height) { m_SelectSize = {width, height}; }
    void SetSelectPoint(int x, int y) { m_SelectPoint = {x, y}; }
    void SetSelectDebug(bool on) { m_SelectDebug = on; } // shows that place

    // Lights of a stage, shared by all that stand on it. Colours to 255, turns in degrees.
    static bool AddLight(int layer, int index, float intensity, int r, int g, int b, float x, float y, float z);
    static bool DelLight(int layer, int index);

    AvatarRole* RoleObj() const { return m_RoleObj.Get(); }
    engine::Camera* Camera() const { return m_Stage.Camera(); }

    bool IsParticipateParentCalcSize() const override { return m_HalfBody; } // else its place is where the feet stand
    bool PtInWindowM(int x, int y) override;
    bool MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    void UpDatedataM() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void HighDrawM() override;

private:
    bool IsFemale() const { return m_ShowGender == protocol::gender_female; }
    uint16_t BareBody() const;
    void InitAvatar();
    void Dress();
    void UpdateCamera();
    void DrawSelectArea();
    float SizeOf(Slot slot) const { return float(m_AvatarSize[slot]) * float(m_ModelScale[slot]) / 10000; }

    std::array<uint32_t, SlotCount> m_AvatarItemID{}; // models
    std::array<int, SlotCount> m_ItemID{};
    std::array<uint16_t, SlotCount> m_AvatarSize{}, m_ModelScale{};
    bool m_IsLeftWeapon = false;
    uint16_t m_HairStyle = 0;
    int m_ShowGender = 0, m_ShowJob = 0;

    bool m_DownIn = false; // the drag began on the figure
    int m_DownPos = 0;
    float m_DownRotation = 0;
    glm::vec3 m_Rotation{0, 180, 0}; // degrees
    RDSize m_SelectSize;
    RDPoint m_SelectPoint;
    bool m_SelectDebug = false;

    bool m_HalfBody = false;
    bool m_Update = true; // the camera must be placed
    int m_Layer = 0;
    int m_PartType = 0;
    int m_Action = -1;
    bool m_AnimLoop = true;
    float m_AnimSpeed = 1;

    EquipmentEffects m_EquipMagic; // also before the figure is there
    WndStage m_Stage;
    engine::Ref<engine::ui::Box> m_SelectArea;
    NodeRef<AvatarRole> m_RoleObj;
};

// The model of a role: a body, up to nine parts on its bones, and what lies over them for a while: outline, hurt flash,
// shadow, the pointer's glow. Main thread only.
//
//     NodeRef<Avatar> avatar = Node::Make<Avatar>("Avatar", role->go());
//     avatar->IsHumanoid = true;                       // else it carries no parts
//     avatar->LoadModel("0800000001");                 // or SetModelObject, when the owner loads it
//     avatar->SetAvatarComponent(AVATAR_WEAP, 900001, gender_male);
//     avatar->animationCtrl.PlayAnimation(AVATARACTION_RUN);
//
// Its look and its effects lie on whatever it wears, now or later. Whoever makes an avatar calls Update() in each
// frame, and Destroy() at the end.
#pragma once

#include "game/models/avatar_obj.h"

#include "engine/core/values.h"

#include <array>
#include <string_view>

// How all of it is seen.
struct AvatarLook {
    engine::Color colour = engine::Color::White();
    engine::Color outline{0, 0, 0, 0}; // none while it is clear
    float alpha = 1;                   // it is seen through below 1
    bool shinesThrough = false;        // what stands before it

    bool operator==(const AvatarLook&) const = default;
};

class Avatar : public AvatarObj {
public:
    Avatar(std::string_view name, engine::GameObject* parent);
    ~Avatar() override;

    bool IsHumanoid = false;

    // ---- Parts

    // Id 0 takes the part's model away.
    void SetAvatarComponent(int part, uint32_t modelId, int gender);
    AvatarComponent* GetAvatarComponent(int part, bool create);
    void SetAvatarComponentOffset(int part, float x, float y, float z); // holds from the next attaching on
    void SetAvatarComponentScale(int part, float scale);
    void DestroyComponents();

    // ---- Look and effects

    void SetLook(const AvatarLook& look); // costs nothing while it stays the same
    void EnableRim();                     // the flash of a blow
    void DisableRim() { SetEffect(Rim, false); }
    void EnableShadow() { SetEffect(Shadow, true); }
    void DisableShadow() { SetEffect(Shadow, false); }
    bool GetEnableShadow() const { return Has(Shadow); }
    void EnableMouseOn() { SetEffect(MouseOn, true); }
    void DisableMouseOn() { SetEffect(MouseOn, false); }

    // Lies over all of it. Each group shows the material that was added last; the effects are groups 1 to 5. What
    // isn't bent by bones takes part only `withMeshRenderers`.
    void AddMaterial(const std::shared_ptr<engine::Material>& material, int group, bool withMeshRenderers);
    bool RemoveMaterial(const std::shared_ptr<engine::Material>& material, int group);
    void RemoveAllMaterials();

    // Between the two, values of its materials may be set for a while. They may be nested.
    void BeginUpdateMaterials();
    void UpdateMaterials(std::string_view name, const glm::vec4& value); // where the shader has it
    void EndUpdateMaterials();
    // Of one piece, in between: the copy that may be changed, and what it shows at other times.
    std::shared_ptr<engine::Material> GetMaterial(const engine::ModelRenderer* renderer) const;
    std::shared_ptr<engine::Material> GetOldMaterial(const engine::ModelRenderer* renderer) const;

    // Makes the materials of all that it wears what they should be: something came.
    void RefreshMaterials();

    void Update() override; // the flash fades
    void DestroyModel() override;

protected:
    void OnModelPrepared() override;
    void OnModelPostChange() override;

private:
    enum Effect { OutlinePrepare = 1, Outline, Rim, Shadow, MouseOn };
    struct Layer {
        std::shared_ptr<engine::Material> material;
        int group;
        bool withMeshRenderers;
    };
    static const std::shared_ptr<engine::Material>& MaterialOf(Effect effect);
    void SetEffect(Effect effect, bool on);
    bool Has(int group) const;
    void RefreshMaterials(const ModelSurface& surface) const;
    void ShowOwnMaterials();
    template <class Do>
    void ForSurfaces(const Do& take) const;

    std::array<NodeRef<AvatarComponent>, AVATAR_NUM> m_Components;
    AvatarLook m_Look;
    std::vector<Layer> m_Layers; // in the order they were added
    int m_UpdateMaterial = 0;    // how deep they are nested
};

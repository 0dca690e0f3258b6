// The model of a role: a body, up to nine parts on its bones, and what lies over them for a while: outline, hurt flash,
// shadow, the pointer's glow. Main thread only.
//
//     NodeRef<Avatar> avatar = Node::Make<Avatar>("Avatar", role->go());
//     avatar->IsHumanoid = true;                       // else it carries no parts
//     avatar->LoadModel("0800000001");                 // or SetModelObject, when the owner loads it
//     avatar->SetAvatarComponent(AVATAR_WEAP, 900001, gender_male);
//     avatar->animationCtrl.PlayAnimation(AVATARACTION_RUN);
//
// Effects don't pass to the next model by themselves: owners switch them on again when MODELOBJ_PREPARED comes. Whoever
// makes an avatar calls Update() in each frame, and Destroy() at the end.
#pragma once

#include "game/models/avatar_obj.h"

#include "engine/core/values.h"

#include <array>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {
class ModelRenderer;
}

class Avatar : public AvatarObj {
public:
    using Materials = std::unordered_map<const engine::ModelRenderer*, std::shared_ptr<engine::Material>>;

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

    // ---- Selection and effects. What is on already only takes the new colour or strength.

    const engine::Color& SelectedColor() const { return m_SelectedColor; }
    void SetSelectedColor(const engine::Color& colour) { m_SelectedColor = colour; }
    bool Selected() const { return m_Selected; }
    void SetSelected(bool selected) { m_Selected = selected; }
    void RefreshOutline(); // as the selection wants it

    void EnableOutline();
    void DisableOutline();
    void EnableRim();
    void DisableRim();
    void EnableShadow();
    void DisableShadow();
    bool GetEnableShadow() const { return m_EnableShadow; }
    void EnableMouseOn();
    void DisableMouseOn();

    // Each group shows the material that was added last. Plain renderers take part only `withMeshRenderers`.
    void AddMaterial(const std::shared_ptr<engine::Material>& material, int group, bool withMeshRenderers);
    bool RemoveMaterial(const std::shared_ptr<engine::Material>& material, int group);
    void RemoveAllMaterials();

    // Between the two, every renderer has a copy of its first material that may be changed. They may be nested.
    const Materials& BeginUpdateMaterials();
    void EndUpdateMaterials();
    std::shared_ptr<engine::Material> GetOldMaterial(const engine::ModelRenderer* renderer) const;

    // Takes the effects off a model that is about to go: the body's or a part's.
    void OnModelDestroy(engine::GameObject& model);

    void Update() override; // the flash fades
    void DestroyModel() override;

protected:
    void OnModelPrepared() override;
    void OnModelPostChange() override;

private:
    void RestoreMaterials(engine::GameObject& model);

    std::array<NodeRef<AvatarComponent>, AVATAR_NUM> m_Components;
    engine::Color m_SelectedColor = engine::Color::White();
    bool m_Selected = false;
    bool m_EnableRim = false;
    bool m_EnableShadow = false;
    std::map<int, std::vector<std::shared_ptr<engine::Material>>> m_AddMaterials;
    Materials m_OldMaterials; // that sat in the first slot before the copies
    Materials m_Materials;    // the copies
    int m_UpdateMaterial = 0; // how deep they are nested
};

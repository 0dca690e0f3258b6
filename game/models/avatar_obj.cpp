#include "game/models/avatar_obj.h"

#include "game/models/animation_mgr.h"
#include "game/models/avatar.h"
#include "game/util/obj_util.h"

#include "engine/world/model_renderer.h"

using engine::GameObject;
using engine::ModelRenderer;

void AvatarObj::DestroyModel()
{
    ModelObj::DestroyModel();
    animationCtrl.ResetModel(nullptr);
    m_Surfaces.clear();
    modelID = 0;
}

void AvatarObj::OnModelPrepared()
{
    std::vector<ModelRenderer*> renderers;
    Model()->GetAll(renderers);
    m_Surfaces.clear();
    for (ModelRenderer* const renderer : renderers)
        if (const std::shared_ptr<engine::Material> material = renderer->FirstMaterial())
            m_Surfaces.push_back({renderer, material, renderer->Materials().size()});
}

void AvatarObj::OnModelPostChange()
{
    animationCtrl.ResetModel(animation());
    if (!m_Avatar)
        return;
    m_Avatar->RefreshMaterials();
    m_Avatar->OnEvent(MODELOBJ_PREPARED, static_cast<GONode*>(this));
}

void AvatarComponent::OnModelPrepared()
{
    AvatarObj::OnModelPrepared();
    if (!Avatar() || !Avatar()->IsHumanoid || !Avatar()->Model())
        return;
    AttachToAvatar();
    if (m_Part == AVATAR_ARMET || !animation())
        return;
    animation()->playsByItself = true;
    PlayAnimation("Stand", 1);
}

void AvatarComponent::AttachToAvatar()
{
    if (go())
        go()->SetActive(true);
    AttachToBody(Avatar()->Model());
    if (Model())
        Avatar()->OnEvent(MODELOBJ_CHANGED, static_cast<GONode*>(this));
}

void AvatarComponent::AttachToBody(GameObject* body)
{
    if (!body || !Model())
        return;
    const char* name = AvatarCfg::GetAttachBone(m_Part);
    GameObject* bone = *name ? ObjUtil::FindChildByBoneName(body, name, true) : nullptr;
    if (!bone) {
        DestroyModel();
        return;
    }
    Model()->SetParent(bone);
    Model()->Place().SetRotation(glm::quat(1, 0, 0, 0));
    Model()->Place().SetPosition(Offset);
    SetModelLayer(Model(), body->layer);
}

bool AvatarComponent::PlayAnimation(std::string_view name, float speed)
{
    if (!animation() || name.empty())
        return false;
    if (const AnimationCtrl::State state = animation()->Find(name)) {
        state->speed = speed;
        return animation()->CrossFade(name, 0.2f);
    }
    if (m_Part != AVATAR_ARMET)
        return false;
    if (const std::shared_ptr<engine::AnimationClip> clip = AnimationMgr::Instance().GetAnimationClip(name)) {
        animation()->AddClip(clip, name);
        animation()->clip = clip;
        animation()->SetEnabled(true);
    }
    return false;
}

void AvatarComponent::StopAllAnimation()
{
    if (animation())
        animation()->Stop();
}

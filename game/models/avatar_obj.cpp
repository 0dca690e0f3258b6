#include "game/models/avatar_obj.h"

#include "game/models/animation_mgr.h"
#include "game/models/avatar.h"
#include "game/util/obj_util.h"

#include "engine/world/model_renderer.h"

using engine::GameObject;
using engine::Material;
using engine::ModelRenderer;

namespace {

ModelRenderer* FirstRenderer(GameObject* model)
{
    std::vector<ModelRenderer*> renderers;
    if (model)
        model->GetAll(renderers);
    return renderers.empty() ? nullptr : renderers[0];
}

} // namespace

void AvatarObj::DestroyModel()
{
    ModelObj::DestroyModel();
    animationCtrl.ResetModel(nullptr);
    modelID = 0;
}

void AvatarObj::OnModelPostChange()
{
    animationCtrl.ResetModel(animation());
    if (m_Avatar)
        m_Avatar->OnEvent(MODELOBJ_PREPARED, static_cast<GONode*>(this));
}

std::shared_ptr<Material> AvatarObj::GetMaterial() const
{
    const ModelRenderer* renderer = FirstRenderer(Model());
    return renderer ? renderer->FirstMaterial() : nullptr;
}

void AvatarComponent::OnModelPrepared()
{
    OnModelPreChange();
    if (!Model() || !Avatar() || !Avatar()->IsHumanoid || !Avatar()->Model())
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

void AvatarComponent::DestroyModel()
{
    if (Model() && Avatar())
        Avatar()->OnModelDestroy(*Model());
    AvatarObj::DestroyModel();
}

std::shared_ptr<Material> AvatarComponent::GetMaterial() const
{
    const ModelRenderer* renderer = FirstRenderer(Model());
    if (!renderer)
        return nullptr;
    const std::shared_ptr<Material> old = Avatar() ? Avatar()->GetOldMaterial(renderer) : nullptr;
    return old ? old : renderer->FirstMaterial();
}

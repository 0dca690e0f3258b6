#include "game/models/model_obj.h"

#include "game/resources/resource_manager.h"
#include "game/util/obj_util.h"

#include "engine/world/model_renderer.h"
#include "engine/world/particles.h"

using engine::GameObject;

ModelObj::~ModelObj()
{
    Release();
}

void ModelObj::LoadModel(const std::string& id)
{
    if (isDestroyed() || id.empty() || (id == m_ModelID && m_Model))
        return;
    DestroyModel();
    m_ModelID = id;
    m_isAwaited = true;
    ResourceManager::Instance().LoadAssetAsync<GameObject>(id, {this, &ModelObj::OnModelLoaded});
}

void ModelObj::OnModelLoaded(std::string id, GameObject* model)
{
    m_isAwaited = false;
    if (!model)
        return OnModelFailed();
    SetModelObject(model);
    if (m_Model == model)
        m_ModelID = std::move(id);
}

void ModelObj::SetModelObject(GameObject* model)
{
    if (isDestroyed()) {
        ResourceManager::Instance().Destroy(model);
        return;
    }
    const NodeRef<ModelObj> held(this);
    OnModelPreChange();
    if (m_Model)
        DestroyModel();
    m_Model = model;
    m_owesModel = model;
    if (!IsPart() && !go()) {
        Destroy(true);
        return;
    }
    if (model) {
        InitModel();
        InitCollider();
        std::vector<engine::Animation*> animations;
        model->GetAll(animations);
        m_animation = animations.empty() ? nullptr : animations[0];
        if (m_animation) {
            m_animation->playsByItself = false;
            m_animation->Stop();
            m_animation->wrapMode = engine::WrapMode::Loop;
        }
        if (!IsPart())
            model->SetParent(go());
        ObjUtil::IdentityTransform(model);
        RefreshLayer();
        OnModelPrepared();
        OnEvent(MODELOBJ_PREPARED, static_cast<GONode*>(this));
    } else {
        m_Collider = nullptr;
        m_animation = nullptr;
    }
    OnModelPostChange();
}

void ModelObj::InitModel()
{
    engine::ParticleSystem::ReplayAll(*m_Model);
    std::vector<engine::ModelRenderer*> renderers;
    m_Model->GetAll(renderers);
    for (engine::ModelRenderer* renderer : renderers)
        renderer->receivesShadows = m_Model->tag == "ReceiveShadow";
    m_Model->SetActive(true);
}

void ModelObj::InitCollider()
{
    std::vector<engine::Collider*> colliders;
    m_Model->GetAll(colliders);
    m_Collider = colliders.empty() ? nullptr : colliders[0];
    if (!m_Collider)
        return;
    m_Collider->SetEnabled(true);
    if (m_Collider->shape != engine::Collider::Shape::Capsule)
        return;
    engine::Collider& capsule = *m_Collider;
    engine::Collider* box = capsule.Owner().Add<engine::Collider>();
    box->middle = capsule.middle;
    box->size = {capsule.radius * 2, capsule.height, capsule.radius * 2};
    capsule.SetEnabled(false);
    m_Collider = box;
}

void ModelObj::SetModelLayer(GameObject* model, int layer)
{
    const auto give = [layer](const auto& self, GameObject& object, int levels) -> void {
        object.layer = layer;
        for (size_t i = 0; levels > 0 && i < object.ChildCount(); ++i)
            self(self, *object.Child(i), levels - 1);
    };
    if (model)
        give(give, *model, 2);
}

void ModelObj::RefreshLayer()
{
    if (go())
        SetModelLayer(Model(), layer());
}

void ModelObj::Release()
{
    ResourceManager& resources = ResourceManager::Instance();
    if (m_Model)
        resources.Destroy(m_Model.Get());
    else if (m_owesModel && !m_ModelID.empty()) // went with its scene
        resources.UnLoadAsset<GameObject>(std::string_view(m_ModelID));
    if (std::exchange(m_isAwaited, false))
        resources.UnLoadAsset<GameObject>(m_ModelID, {this, &ModelObj::OnModelLoaded});
    m_Model = nullptr;
    m_owesModel = false;
    m_animation = nullptr;
    m_Collider = nullptr;
    m_ModelID.clear();
}

void ModelObj::DestroyModel()
{
    Release();
}

void ModelObj::OnDestroy()
{
    DestroyModel();
    GONode::OnDestroy();
}

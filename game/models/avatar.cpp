#include "game/models/avatar.h"

#include "game/resources/shader_asset.h"
#include "game/session/cloud_mode.h"

#include "engine/world/model_renderer.h"

#include <algorithm>

using engine::GameObject;
using engine::Material;
using engine::ModelRenderer;

namespace {

enum Group { OutlinePrepare = 1, Outline, Rim, Shadow, MouseOn };

// One material for all avatars.
const std::shared_ptr<Material>& Shared(Group group)
{
    static const auto make = [](const char* shader) {
        ShaderAsset::Instance().LoadFile(shader);
        return Material::Create(shader);
    };
    static const std::shared_ptr<Material> all[] = {make("Game/OutlinePrepare"), make("Game/Outline"), make("Rim"),
                                                    make("Game/CastShadow"), make("Effect/Add_CenterGlow")};
    static const bool isSet = [] {
        all[Outline - 1]->Set("_Outline", 0.003f);
        return true;
    }();
    static_cast<void>(isSet);
    return all[group - 1];
}

glm::vec4 ToVector(const engine::Color& colour)
{
    return {colour.r, colour.g, colour.b, colour.a};
}

// Until it is asked again, which each blow does.
const std::vector<ModelRenderer*>& RenderersOf(const GameObject& object)
{
    static std::vector<ModelRenderer*> renderers;
    renderers.clear();
    object.GetAll(renderers);
    return renderers;
}

bool TakesEffects(const ModelRenderer& renderer, bool withMeshRenderers)
{
    if (renderer.IsSkinned())
        return renderer.Owner().tag != "MotionEffect" && renderer.castShadows == engine::CastShadows::On;
    const std::shared_ptr<Material> material = renderer.FirstMaterial();
    return withMeshRenderers && renderer.Owner().layer != 0 && material &&
           material->Shader().find("Model/") != std::string::npos;
}

bool EffectsAreSeen()
{
    return !CloudMode::CloudUnRenderImages;
}

} // namespace

Avatar::Avatar(std::string_view name, GameObject* parent) : AvatarObj(nullptr)
{
    CreateObj(name, parent);
}

Avatar::~Avatar()
{
    DestroyComponents(); // they know it
}

// ---- Parts

AvatarComponent* Avatar::GetAvatarComponent(int part, bool create)
{
    if (part < 0 || part >= AVATAR_NUM)
        return nullptr;
    NodeRef<AvatarComponent>& slot = m_Components[size_t(part)];
    if (!slot && create)
        slot = Node::Make<AvatarComponent>(this, part);
    return slot.Get();
}

void Avatar::SetAvatarComponent(int part, uint32_t modelId, int gender)
{
    AvatarComponent* component = GetAvatarComponent(part, true);
    if (!component)
        return;
    if (part == AVATAR_ARMET)
        component->Offset =
            gender == protocol::gender_female && AvatarCfg::IsHatID(modelId) ? glm::vec3(0, 0, -0.05f) : glm::vec3(0);
    if (modelId)
        component->LoadModel(std::to_string(modelId));
    else
        component->DestroyModel();
}

void Avatar::SetAvatarComponentOffset(int part, float x, float y, float z)
{
    if (AvatarComponent* component = GetAvatarComponent(part, true))
        component->Offset = {x, y, z};
}

void Avatar::SetAvatarComponentScale(int part, float scale)
{
    AvatarComponent* component = GetAvatarComponent(part, true);
    if (component && component->Model())
        component->Model()->Place().SetScale(glm::vec3(scale));
}

void Avatar::DestroyComponents()
{
    for (size_t part = m_Components.size(); part-- > 0;)
        if (const NodeRef<AvatarComponent> component = std::exchange(m_Components[part], nullptr))
            component->Destroy(true);
}

// ---- The body

void Avatar::OnModelPrepared()
{
    AvatarObj::OnModelPrepared();
    for (size_t part = 0; IsHumanoid && part < m_Components.size(); ++part)
        if (const NodeRef<AvatarComponent> component = m_Components[part]; component && component->Model())
            component->AttachToAvatar();
    animationCtrl.StopAllAnimation();
}

void Avatar::OnModelPostChange()
{
    AvatarObj::OnModelPostChange();
    if (!IsHumanoid)
        DestroyComponents();
}

void Avatar::DestroyModel()
{
    DestroyComponents();
    if (Model())
        OnModelDestroy(*Model());
    AvatarObj::DestroyModel();
}

void Avatar::Update()
{
    constexpr float kFadeStep = 0.2f;
    if (!m_EnableRim || !EffectsAreSeen())
        return;
    const std::shared_ptr<Material>& rim = Shared(Rim);
    if (const float power = rim->Get("_AllPower").x; power > 0)
        rim->Set("_AllPower", power - kFadeStep);
    else
        DisableRim();
}

// ---- Effects

void Avatar::RefreshOutline()
{
    if (!go())
        return;
    if (m_Selected) {
        EnableOutline();
    } else {
        DisableOutline();
        DisableRim();
    }
}

void Avatar::EnableOutline()
{
    if (!EffectsAreSeen())
        return;
    AddMaterial(Shared(OutlinePrepare), OutlinePrepare, true);
    Shared(Outline)->Set("_OutlineColor", ToVector(m_SelectedColor));
    AddMaterial(Shared(Outline), Outline, false);
}

void Avatar::DisableOutline()
{
    if (!EffectsAreSeen())
        return;
    RemoveMaterial(Shared(OutlinePrepare), OutlinePrepare);
    RemoveMaterial(Shared(Outline), Outline);
}

void Avatar::EnableRim()
{
    if (!EffectsAreSeen())
        return;
    AddMaterial(Shared(Rim), Rim, true); // a new model hasn't got it yet
    Shared(Rim)->Set("_AllPower", 2);
    Shared(Rim)->Set("_AlphaPower", 0.6f);
    m_EnableRim = true;
}

void Avatar::DisableRim()
{
    if (!EffectsAreSeen())
        return;
    RemoveMaterial(Shared(Rim), Rim);
    m_EnableRim = false;
}

void Avatar::EnableShadow()
{
    if (!EffectsAreSeen())
        return;
    m_EnableShadow = true;
    AddMaterial(Shared(Shadow), Shadow, true);
}

void Avatar::DisableShadow()
{
    if (!EffectsAreSeen() || !std::exchange(m_EnableShadow, false))
        return;
    RemoveMaterial(Shared(Shadow), Shadow);
}

void Avatar::EnableMouseOn()
{
    if (!EffectsAreSeen())
        return;
    AddMaterial(Shared(MouseOn), MouseOn, true);
    Shared(MouseOn)->Set("_Emission", 0.1f);
}

void Avatar::DisableMouseOn()
{
    if (EffectsAreSeen())
        RemoveMaterial(Shared(MouseOn), MouseOn);
}

void Avatar::AddMaterial(const std::shared_ptr<Material>& material, int group, bool withMeshRenderers)
{
    if (!go() || !material)
        return;
    std::vector<std::shared_ptr<Material>>& stack = m_AddMaterials[group];
    const std::shared_ptr<Material> before = stack.empty() ? nullptr : stack.back();
    std::erase(stack, material);
    stack.push_back(material);
    for (ModelRenderer* renderer : RenderersOf(*go())) {
        if (before)
            renderer->RemoveMaterial(before.get());
        if (TakesEffects(*renderer, withMeshRenderers))
            renderer->AddMaterial(material);
    }
}

bool Avatar::RemoveMaterial(const std::shared_ptr<Material>& material, int group)
{
    const auto stack = m_AddMaterials.find(group);
    if (!go() || stack == m_AddMaterials.end())
        return false;
    const auto place = std::ranges::find(stack->second, material);
    if (place == stack->second.end())
        return false;
    if (place + 1 == stack->second.end())
        for (ModelRenderer* renderer : RenderersOf(*go()))
            renderer->RemoveMaterial(material.get());
    stack->second.erase(place);
    return true;
}

void Avatar::RemoveAllMaterials()
{
    if (!go())
        return;
    for (ModelRenderer* renderer : RenderersOf(*go()))
        for (const auto& [group, stack] : m_AddMaterials)
            if (!stack.empty())
                renderer->RemoveMaterial(stack.back().get());
    m_AddMaterials.clear();
}

void Avatar::OnModelDestroy(GameObject& model)
{
    for (ModelRenderer* renderer : RenderersOf(model))
        for (const auto& [group, stack] : m_AddMaterials)
            if (!stack.empty())
                renderer->RemoveMaterial(stack.back().get());
    if (m_UpdateMaterial > 0)
        RestoreMaterials(model);
}

// ---- Copies to change

const Avatar::Materials& Avatar::BeginUpdateMaterials()
{
    if (m_UpdateMaterial++ > 0 || !go())
        return m_Materials;
    for (ModelRenderer* renderer : RenderersOf(*go())) {
        const std::shared_ptr<Material> old = renderer->FirstMaterial();
        if (!old)
            continue;
        const std::shared_ptr<Material> copy = old->Clone();
        if (copy->Shader() == "Role/Role" || copy->Shader() == "Role/RoleAdd") {
            copy->Set("_ColorPower", 0);
            copy->Set("_ReflectPower", 0);
            copy->Set("_SpecColor1", glm::vec4(0));
        }
        m_OldMaterials[renderer] = old;
        m_Materials[renderer] = copy;
        renderer->SetMaterial(0, copy);
    }
    return m_Materials;
}

void Avatar::EndUpdateMaterials()
{
    if (m_UpdateMaterial == 0 || --m_UpdateMaterial > 0)
        return;
    if (go())
        RestoreMaterials(*go());
    m_OldMaterials.clear();
    m_Materials.clear();
}

void Avatar::RestoreMaterials(GameObject& model)
{
    for (ModelRenderer* renderer : RenderersOf(model)) {
        const auto old = m_OldMaterials.find(renderer);
        if (old == m_OldMaterials.end())
            continue;
        renderer->SetMaterial(0, old->second);
        m_OldMaterials.erase(old);
        m_Materials.erase(renderer);
    }
}

std::shared_ptr<Material> Avatar::GetOldMaterial(const ModelRenderer* renderer) const
{
    const auto old = m_OldMaterials.find(renderer);
    return old == m_OldMaterials.end() ? nullptr : old->second;
}

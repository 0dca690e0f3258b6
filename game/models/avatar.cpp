#include "game/models/avatar.h"

#include "game/resources/shader_asset.h"
#include "game/session/cloud_mode.h"

#include "engine/world/model_renderer.h"

#include <algorithm>

using engine::GameObject;
using engine::Material;
using engine::ModelRenderer;

namespace {

glm::vec4 ToVector(const engine::Color& colour)
{
    return {colour.r, colour.g, colour.b, colour.a};
}

bool TakesLayers(const ModelSurface& surface, const ModelRenderer& renderer)
{
    if (renderer.IsSkinned())
        return renderer.Owner().tag != "MotionEffect" && renderer.castShadows == engine::CastShadows::On;
    return renderer.Owner().layer != 0 && surface.material->Shader().find("Model/") != std::string::npos;
}

bool EffectsAreSeen()
{
    return !CloudMode::CloudUnRenderImages;
}

} // namespace

Avatar::Avatar(std::string_view name, GameObject* parent) : AvatarObj(nullptr)
{
    CreateObj(name, parent);
    m_Layers.reserve(MouseOn); // the first blow takes no memory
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
    RefreshMaterials();
}

void Avatar::DestroyModel()
{
    DestroyComponents();
    AvatarObj::DestroyModel();
}

void Avatar::Update()
{
    constexpr float kFadeStep = 0.2f;
    if (!Has(Rim))
        return;
    const std::shared_ptr<Material>& rim = MaterialOf(Rim);
    if (const float power = rim->Get("_AllPower").x; power > 0)
        rim->Set("_AllPower", power - kFadeStep);
    else
        DisableRim();
}

// ---- Look and effects

// One material for all avatars.
const std::shared_ptr<Material>& Avatar::MaterialOf(Effect effect)
{
    static const std::vector<std::shared_ptr<Material>> all = [] {
        std::vector<std::shared_ptr<Material>> made;
        for (const char* const shader :
             {"Game/OutlinePrepare", "Game/Outline", "Rim", "Game/CastShadow", "Effect/Add_CenterGlow"}) {
            ShaderAsset::Instance().LoadFile(shader);
            made.push_back(Material::Create(shader));
        }
        made[1]->Set("_Outline", 0.003f);
        made[4]->Set("_Emission", 0.1f);
        return made;
    }();
    return all[size_t(effect) - 1];
}

void Avatar::SetLook(const AvatarLook& look)
{
    if (look == m_Look || !EffectsAreSeen())
        return;
    const bool fades = look.alpha < 1 && m_Look.alpha < 1 && look.shinesThrough == m_Look.shinesThrough;
    if (!fades) // which it may do in each frame, with the same copies
        ShowOwnMaterials();
    m_Look = look;
    if (look.outline.a > 0) {
        MaterialOf(Outline)->Set("_OutlineColor", ToVector(look.outline));
        SetEffect(OutlinePrepare, true);
        SetEffect(Outline, true);
    } else if (Has(Outline)) {
        for (const Effect effect : {OutlinePrepare, Outline, Rim}) // the flash goes with it
            SetEffect(effect, false);
    }
    RefreshMaterials();
}

void Avatar::SetEffect(Effect effect, bool on)
{
    if (Has(effect) == on || !EffectsAreSeen())
        return;
    if (on)
        AddMaterial(MaterialOf(effect), effect, effect != Outline);
    else
        RemoveMaterial(MaterialOf(effect), effect);
}

bool Avatar::Has(int group) const
{
    return std::ranges::count(m_Layers, group, &Layer::group);
}

void Avatar::AddMaterial(const std::shared_ptr<Material>& material, int group, bool withMeshRenderers)
{
    if (!material)
        return;
    std::erase_if(m_Layers, [&](const Layer& one) { return one.material == material && one.group == group; });
    m_Layers.push_back({material, group, withMeshRenderers});
    RefreshMaterials();
}

bool Avatar::RemoveMaterial(const std::shared_ptr<Material>& material, int group)
{
    if (!std::erase_if(m_Layers, [&](const Layer& one) { return one.material == material && one.group == group; }))
        return false;
    RefreshMaterials();
    return true;
}

void Avatar::RemoveAllMaterials()
{
    m_Layers.clear();
    RefreshMaterials();
}

void Avatar::EnableRim()
{
    SetEffect(Rim, true);
    MaterialOf(Rim)->Set("_AllPower", 2);
    MaterialOf(Rim)->Set("_AlphaPower", 0.6f);
}

// Of the body and of its parts; a rider is no part of his mount.
template <class Do>
void Avatar::ForSurfaces(const Do& take) const
{
    std::ranges::for_each(Surfaces(), take);
    for (const NodeRef<AvatarComponent>& component : m_Components)
        if (component)
            std::ranges::for_each(component->Surfaces(), take);
}

void Avatar::RefreshMaterials()
{
    if (EffectsAreSeen())
        ForSurfaces([this](const ModelSurface& surface) { RefreshMaterials(surface); });
}

void Avatar::RefreshMaterials(const ModelSurface& surface) const
{
    ModelRenderer* const renderer = surface.renderer.Get();
    if (!renderer)
        return;
    const std::string& shader = surface.material->Shader();
    const bool isPlain = m_Look.colour == engine::Color::White() && m_Look.alpha >= 1 && !m_Look.shinesThrough;
    std::shared_ptr<Material> shown = renderer->FirstMaterial();
    if (isPlain && !m_UpdateMaterial) {
        shown = surface.material;
    } else if (shown == surface.material) {
        shown = surface.material->Clone();
        ShaderAsset& shaders = ShaderAsset::Instance();
        const auto use = [&shown](const std::string& other) {
            if (!other.empty())
                shown->SetShader(other);
        };
        if (m_Look.shinesThrough && shader.find("Model/") != shader.npos) {
            use(shaders.LoadFile(IsHumanoid && renderer->IsSkinned() ? "Model/rjPlayer" : "Model/rjPlayerParts"));
            shown->Set("_OccludeColor", {0.38f, 0.55f, 0.68f, 0.5f});
        }
        if (m_Look.alpha < 1)
            use(shaders.TransparentTwin(shown->Shader()));
        if (shader == "Role/Role" || shader == "Role/RoleAdd") {
            shown->Set("_ColorPower", 0);
            shown->Set("_ReflectPower", 0);
            shown->Set("_SpecColor1", glm::vec4(0));
        }
    }
    if (!isPlain) {
        shown->Set("_Alpha", m_Look.alpha);
        shown->Set("_StatusColor", ToVector(m_Look.colour));
    }
    if (shown != renderer->FirstMaterial())
        renderer->SetMaterial(0, shown);

    const std::vector<std::shared_ptr<Material>>& slots = renderer->Materials();
    const bool takesLayers = TakesLayers(surface, *renderer);
    size_t slot = surface.slots;
    for (auto layer = m_Layers.begin(); layer != m_Layers.end(); ++layer) {
        if (!takesLayers || (!layer->withMeshRenderers && !renderer->IsSkinned()) ||
            std::ranges::count(layer + 1, m_Layers.end(), layer->group, &Layer::group))
            continue;
        if (slot == slots.size())
            renderer->AddMaterial(layer->material);
        else if (slots[slot] != layer->material)
            renderer->SetMaterial(slot, layer->material);
        ++slot;
    }
    while (slots.size() > slot)
        renderer->RemoveMaterial(slots.back().get());
}

void Avatar::ShowOwnMaterials()
{
    ForSurfaces([](const ModelSurface& surface) {
        if (ModelRenderer* const renderer = surface.renderer.Get())
            renderer->SetMaterial(0, surface.material);
    });
}

void Avatar::BeginUpdateMaterials()
{
    if (m_UpdateMaterial++ == 0)
        RefreshMaterials();
}

void Avatar::UpdateMaterials(std::string_view name, const glm::vec4& value)
{
    ForSurfaces([&](const ModelSurface& surface) {
        const ModelRenderer* const renderer = surface.renderer.Get();
        const std::shared_ptr<Material> shown = renderer ? renderer->FirstMaterial() : nullptr;
        if (shown && shown != surface.material && shown->Has(name))
            shown->Set(name, value);
    });
}

void Avatar::EndUpdateMaterials()
{
    if (m_UpdateMaterial == 0 || --m_UpdateMaterial > 0)
        return;
    ShowOwnMaterials();
    RefreshMaterials();
}

std::shared_ptr<Material> Avatar::GetMaterial(const ModelRenderer* renderer) const
{
    return GetOldMaterial(renderer) ? renderer->FirstMaterial() : nullptr;
}

std::shared_ptr<Material> Avatar::GetOldMaterial(const ModelRenderer* renderer) const
{
    std::shared_ptr<Material> own;
    ForSurfaces([&](const ModelSurface& surface) {
        if (m_UpdateMaterial && surface.renderer.Get() == renderer)
            own = surface.material;
    });
    return own;
}

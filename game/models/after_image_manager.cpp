#include "game/models/after_image_manager.h"

#include "game/resources/shader_asset.h"
#include "game/util/layer_util.h"

#include "engine/core/clock.h"

#include <string>

void AfterImageManager::CreateImage(const GONode& role)
{
    std::vector<AfterImageData>& images = m_RoleAfterImageList[role.InstanceId()];
    if (!role.go())
        return;
    std::vector<engine::ModelRenderer*> renderers;
    role.go()->GetAll(renderers);
    std::erase_if(renderers, [](const engine::ModelRenderer* one) { return !one->IsSkinned() || !one->IsLive(); });
    if (renderers.empty())
        return;
    AfterImageData& image = images.emplace_back();
    image.endTime = engine::Clock::GameTime() + FadeTime;
    for (const engine::ModelRenderer* renderer : renderers) {
        const std::shared_ptr<engine::Material> own = renderer->FirstMaterial();
        const std::string shader = own ? ShaderAsset::Instance().TransparentTwin(own->Shader()) : std::string();
        if (shader.empty())
            continue;
        const std::shared_ptr<engine::Material> material = own->Clone();
        material->SetShader(shader);
        image.shapes.push_back({std::make_shared<engine::FrozenModel>(renderer->Freeze()), material});
    }
}

void AfterImageManager::Update()
{
    const double now = engine::Clock::GameTime();
    for (auto& [role, images] : m_RoleAfterImageList) {
        std::erase_if(images, [now](const AfterImageData& image) { return image.endTime <= now; });
        for (const AfterImageData& image : images)
            for (const Shape& shape : image.shapes) {
                shape.material->Set("_Alpha", Alpha * float(image.endTime - now) / FadeTime);
                engine::Scenery::Draw(shape.model, shape.material, int(eLayer::Role));
            }
    }
}

void AfterImageManager::RemoveImageData(const GONode& role)
{
    const auto images = m_RoleAfterImageList.find(role.InstanceId());
    if (images != m_RoleAfterImageList.end())
        images->second.clear();
}

void AfterImageManager::RemoveImage(const GONode& role)
{
    m_RoleAfterImageList.erase(role.InstanceId());
}

size_t AfterImageManager::CountOf(const GONode& role) const
{
    const auto images = m_RoleAfterImageList.find(role.InstanceId());
    return images == m_RoleAfterImageList.end() ? 0 : images->second.size();
}

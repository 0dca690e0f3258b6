#include "game/gui/texture_ptr.h"

#include "game/resources/resource_manager.h"
#include "game/session/resource_index.h"

#include <algorithm>

void TexturePtr::SetImage(int64_t id)
{
    m_ImageID = id;
    AddImage(id);
}

void TexturePtr::AddImage(int64_t id)
{
    if (id <= 0 || std::ranges::find(m_cache, id, &decltype(m_cache)::value_type::first) != m_cache.end() ||
        !GUIAtlasDataPool::Instance().Has(id))
        return;
    m_cache.emplace_back(id, nullptr);
    ResourceManager::Instance().LoadAssetAsync<engine::Sprite>(id, {this, &TexturePtr::ImageBack});
}

void TexturePtr::ImageBack(int64_t id, std::shared_ptr<engine::Sprite> sprite)
{
    if (const auto found = std::ranges::find(m_cache, id, &decltype(m_cache)::value_type::first);
        found != m_cache.end())
        found->second = std::move(sprite);
}

std::shared_ptr<engine::Sprite> TexturePtr::GetTexture(int64_t id)
{
    for (const auto& [key, sprite] : m_cache)
        if (key == id)
            return sprite;
    AddImage(id);
    return nullptr;
}

void TexturePtr::Clear()
{
    for (const auto& [id, sprite] : std::exchange(m_cache, {}))
        if (sprite)
            ResourceManager::Instance().Destroy(sprite);
        else
            ResourceManager::Instance().UnLoadAsset<engine::Sprite>(id, {this, &TexturePtr::ImageBack});
    m_ImageID = 0;
}

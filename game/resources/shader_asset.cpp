#include "game/resources/shader_asset.h"

#include "game/base/debug.h"
#include "game/resources/resource_manager.h"

#include "engine/assets/bundle.h"
#include "engine/gfx/material.h"

std::string ShaderAsset::LoadFile(std::string_view filepath)
{
    if (engine::Shaders::Has(filepath) || m_ShaderList.contains(filepath))
        return std::string(filepath);
    const std::shared_ptr<engine::ShaderFile> shader =
        ResourceManager::Instance().LoadAsset<engine::ShaderFile>(filepath);
    if (!shader)
        return {};
    m_ShaderList.emplace(filepath);
    return shader->name;
}

void ShaderAsset::Init(engine::Bundle& shaders)
{
    for (const std::string& entry : shaders.File().Names()) {
        std::string error;
        if (!entry.ends_with(kExtension))
            continue;
        if (const auto shader = shaders.Load(entry, engine::AssetKind::Shader, error).As<engine::ShaderFile>())
            m_ShaderList.insert(shader->name);
        else
            CDebug::LogError(error);
    }
    CDebug::Log("{} shaders", m_ShaderList.size());
}

std::string ShaderAsset::TransparentTwin(const std::string& shader)
{
    constexpr std::string_view kTransparent = "-transparent";
    if (shader.find("Model/") == shader.npos || shader.find(kTransparent) != shader.npos)
        return {};
    const std::string own = LoadFile(shader + std::string(kTransparent));
    return own.empty() ? LoadFile("Model/StandardModel-transparent") : own;
}

#include "game/resources/fonts.h"

#include "common/text.h"
#include "game/base/debug.h"
#include "game/index/font_config.h"
#include "game/resources/resource_manager.h"
#include "game/session/cloud_mode.h"

#include "engine/gfx/font.h"

#include <set>

engine::Routine LoadFonts()
{
    if (CloudMode::CloudUnRenderImages)
        co_return;
    std::set<std::string> names;
    for (const auto& [use, font] : FontCfgDataPool::Instance().Data())
        if (!common::WholeNumber<int64_t>(font->FontName)) // else it is made of the interface's pictures
            names.insert(font->FontName);
    for (const std::string& name : names)
        ResourceManager::Instance().LoadAssetAsync<engine::Font>(
            name, [](const std::string& name, std::shared_ptr<engine::Font> font) {
                if (!font)
                    CDebug::LogError("font {} can't be loaded: the default one is shown", name);
                FontCfgDataPool::Instance().AddFont(name, font ? font : engine::Font::Default());
            });
    for (const std::string& name : names) {
        const auto isThere = [&name] { return FontCfgDataPool::Instance().HasFont(name); };
        co_await engine::Until(isThere);
    }
    CDebug::Log("{} fonts", names.size());
}

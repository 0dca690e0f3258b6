#include "game/gui/usual_font.h"

#include "game/base/debug.h"
#include "game/index/font_config.h"

#include <set>
#include <string>

const FontInfo* FontOrUsual(std::string_view name)
{
    const FontCfgDataPool& fonts = FontCfgDataPool::Instance();
    if (const FontInfo* const font = fonts.Get(name))
        return font;
    const FontInfo* const usual = fonts.Get("system");
    static std::set<std::string, std::less<>> s_told;
    if (usual && !name.empty() && !s_told.contains(name)) {
        s_told.emplace(name);
        CDebug::LogError("there is no font \"{0}\": its texts are shown in the usual one", name);
    }
    return usual;
}

// The two packs of the interface: the game's scripts, and the layouts and scripts of windows.
#include "sample/content/commands.h"
#include "sample/hunts.h"

namespace sample {
namespace {

void PackGameScripts(const std::string& sources, const std::string& out)
{
    PackScripts(sources + "/scripts", out + "/data/Resource3D/Lua/GUIScript.dz", {{"Hunts.lua", HuntsAsScript()}});
}
const ContentStep s_scripts{150, "scripts", PackGameScripts, "scripts"};

void PackLayouts(const std::string& sources, const std::string& out)
{
    PackScripts(sources + "/layouts", out + "/data/Resource3D/Lua/GUILayout.dz");
}
const ContentStep s_layouts{150, "layouts", PackLayouts, "layouts"};

} // namespace
} // namespace sample

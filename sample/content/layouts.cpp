// The two packs of the interface: the game's scripts, and the layouts and scripts of windows.
#include "sample/content/commands.h"

namespace sample {
namespace {

void PackInterface(const std::string& sources, const std::string& out)
{
    const std::string packs = out + "/data/Resource3D/Lua/";
    PackScripts(sources + "/scripts", packs + "GUIScript.dz");
    PackScripts(sources + "/layouts", packs + "GUILayout.dz");
}
const ContentStep s_interface{150, "scripts and layouts", PackInterface};

} // namespace
} // namespace sample

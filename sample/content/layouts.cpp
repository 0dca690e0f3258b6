// The layouts of windows, packed and armoured as the game finds them.
#include "game/util/zrc4.h"
#include "sample/content/commands.h"

#include "common/archive.h"
#include "common/file.h"

#include <filesystem>
#include <set>
#include <stdexcept>

namespace sample {
namespace {

void PackLayouts(const std::string& sources, const std::string& out)
{
    common::ZipWriter zip;
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(sources + "/layouts"))
        files.insert(entry.path());
    for (const std::filesystem::path& file : files) {
        const std::optional<std::string> armoured = ZRc4::ParseFileEncode(file);
        if (!armoured)
            throw std::runtime_error(file.string() + " can't be read");
        zip.Add(file.filename(), *armoured);
    }
    if (!common::ReplaceFile(out + "/data/Resource3D/Lua/GUILayout.dz", zip.Finish()))
        throw std::runtime_error("the layouts can't be written");
}
const ContentStep s_layouts{150, "layouts", PackLayouts};

} // namespace
} // namespace sample

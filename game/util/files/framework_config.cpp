/*
 * Maps each path type to a folder and builds full and persistent paths from it. The lookups go
 * through FolderOf, which indexes one constant table by the number of the type. The flag in the
 * entry decides whether a type gets a path of its own or just the package or data folder.
 */
#include "game/util/files/framework_config.h"

#include "engine/core/device.h"

#include <filesystem>

namespace {

struct Folder {
    std::string_view source;
    bool atRunTime = true; // has a full and a persistent path
};

// By the number of the path type.
constexpr Folder kFolders[] = {
    {"", false},
    {"Assets/_ArtResource/", false},
    {"Assets/_ArtResource/Scene/", false},
    {"Assets/_ArtResource/Fight/"},
    {"Assets/_ArtResource/Font/", false},
    {"Assets/_ArtResource/Role/"},
    {"Assets/_ArtResource/Effects/"},
    {"Assets/Shaders/", false},
    {"Assets/_ArtResource/Audio/", false},
    {"Assets/_ArtResource/Weapon/"},
    {"Assets/_ArtResource/UIAtlas/", false},
    {"../../Config/EditorFrameworkSetting", false},
    {"../../Config/EditorGameSetting", false},
    {"../../Config/EditorDB", false},
    {"../../Setting/FrameworkSetting"},
    {"../../Setting/FrameworkSetting"},
    {"../../Setting"},
    {"../../DB"},
    {"../../Resource/"},
    {"../../Script/Script/"},
    {"../../Lua/GUIScript/"},
    {"../../Lua/GUILayout/"},
    {"../../Script/AdditionScript/"},
    {"../../Script/MovieScript/"},
    {"../../Scene/"},
    {"../Luajit/", false},
    {"../Luajit64/", false},
    {"../../Bin/", false},
    {"../../PreviewProject/PreviewClient/"},
    {"../../UI_Image/"},
    {"../../Resource/Launcher/"},
    {"../../Resource/Terrain/"},
    {"../../Config"},
    {"../../Config"},
};
// This catches a missing or surplus entry as long as PlatformConfig is the last type. It can't
// notice swapped entries, so a new type needs its row at the same position as in the enum.
static_assert(std::size(kFolders) == size_t(PathType::PlatformConfig) + 1);

const Folder& FolderOf(PathType type)
{
    // A negative number becomes a huge index in the cast, so every value out of range ends at
    // entry 0, which has no folder.
    const auto index = size_t(type);
    return kFolders[index < std::size(kFolders) ? index : 0];
}

} // namespace

std::string_view FrameworkConfig::GetSrcPath(PathType type)
{
    return FolderOf(type).source;
}

std::string_view FrameworkConfig::GetFolder(PathType type)
{
    constexpr std::string_view kUp = "../";
    std::string_view folder = GetSrcPath(type);
    // Each round drops one step: "../../Setting" becomes "../Setting", then "Setting". A closing
    // slash stays.
    while (folder.starts_with(kUp))
        folder.remove_prefix(kUp.size());
    return folder;
}

std::string FrameworkConfig::GetFullPath(PathType type)
{
    const Folder& folder = FolderOf(type);
    if (!folder.atRunTime)
        return engine::Folders::Package();
    // The path is relative to the working directory, and ".." is resolved by text alone. From
    // "/a/b/c", "../../Setting" gives "/a/Setting", and the next line adds the slash that some
    // entries lack.
    const std::string path = std::filesystem::absolute(folder.source).lexically_normal();
    return path.ends_with('/') ? path : path + "/";
}

std::string FrameworkConfig::GetPersistentPath(PathType type)
{
    if (!FolderOf(type).atRunTime)
        return engine::Folders::Data();
    // Here the ending is as in the table: "Scene/" keeps its slash and "Setting" gets none.
    return engine::Folders::Data() + "/" + std::string(GetFolder(type));
}

std::string_view FrameworkConfig::GetBaseParameter(BaseParameterType type)
{
    switch (type) {
    case BaseParameterType::Company:
        return "Halvric";
    case BaseParameterType::Product:
        return "岑霁";
    case BaseParameterType::PackageName:
        return "veltor3d";
    case BaseParameterType::BundleVersion:
        return "1";
    case BaseParameterType::Count:
        break;
    }
    return "";
}

std::string FrameworkConfig::CombineScriptPath(std::string_view path)
{
    // The test for an empty path keeps size() - 1 from wrapping round. "a/b/" gives "a/b".
    return std::string(path.substr(0, path.empty() ? 0 : path.size() - 1));
}

// Where each kind of file lives, and a few facts of the product.
#pragma once

#include "game/util/files/path_type.h"

#include <string>
#include <string_view>

enum class BaseParameterType { Company, Product, PackageName, BundleVersion, Count };

class FrameworkConfig {
public:
    static constexpr std::string_view Path = "Config/FrameworkConfig";
    static constexpr std::string_view ExtraDir = "Extra";
    static constexpr std::string_view ScriptDir = "Script";

    static inline bool TestMode = false;

    // As in the source tree, "../../Setting"; empty for a type without a folder.
    static std::string_view GetSrcPath(PathType type);
    // The same without the steps upwards, "Setting".
    static std::string_view GetFolder(PathType type);

    // Full paths. Types that have none below the application give its package or data folder.
    static std::string GetPath(PathType type) { return GetFullPath(type); }
    static std::string GetFullPath(PathType type);
    static std::string GetPersistentPath(PathType type);

    static std::string_view GetBaseParameter(BaseParameterType type);
    // Without the last character.
    static std::string CombineScriptPath(std::string_view path);
};

/*
 * Renames an unusable file and logs how that went; a failed rename is reported there instead of
 * thrown.
 */
#include "game/util/files/damaged_file.h"

#include "game/base/debug.h"

#include <filesystem>

void SetAsideDamagedFile(const std::string& path)
{
    std::error_code failed;
    if (!std::filesystem::exists(path, failed))
        return;
    std::filesystem::rename(path, path + ".damaged", failed);
    CDebug::LogError("{} can't be used{}", path, failed ? "" : "; it is kept as " + path + ".damaged");
}

#include "game/session/user_image_manager.h"

#include "game/util/values/utility.h"

#include <fmt/format.h>

#include <filesystem>

void UserImageManager::AddFileNameToPatch()
{
    std::error_code error;
    std::filesystem::recursive_directory_iterator files(userImageFilePath, error), end;
    for (; !error && files != end; files.increment(error)) {
        if (!files->is_regular_file(error))
            continue;
        const std::filesystem::path& path = files->path();
        const std::string extension = path.extension();
        auto is = [&extension](const char* lower, const char* upper) {
            return extension == lower || extension == upper;
        };
        m_types[Utility::Atoll(path.stem().string())] = is(".tga", ".TGA")   ? e_image_tga
                                                        : is(".jpg", ".JPG") ? e_image_jpg
                                                        : is(".png", ".PNG") ? e_image_png
                                                                             : e_image_unknow;
    }
}

UserImageType UserImageManager::GetImageFileType(int64_t imageID) const
{
    auto found = m_types.find(imageID);
    return found == m_types.end() ? e_image_unknow : found->second;
}

std::string UserImageManager::GetUserIntImageFileName(int64_t imageID) const
{
    constexpr const char* kExtensions[] = {"", "tga", "jpg", "png"};
    const UserImageType type = GetImageFileType(imageID);
    if (type == e_image_unknow)
        return {};
    return fmt::format("{}{:02}/{:03}/{}.{}", userImageFilePath, imageID / 100000000, imageID % 100000000 / 100000,
                       imageID, kExtensions[type]);
}

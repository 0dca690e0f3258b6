// Pictures that stand as single files in a folder tree, by their numbers. The client sets no such folder by itself, so
// usually there are none.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <string>
#include <unordered_map>

enum UserImageType { e_image_unknow, e_image_tga, e_image_jpg, e_image_png };

class UserImageManager : public Singleton<UserImageManager> {
public:
    std::string userImageFilePath; // ends in a slash

    // Nothing to do at start.
    void InitUserImageID() {}
    // Lists every file below the folder.
    void AddFileNameToPatch();

    bool IsFileImageID(int64_t imageID) const { return m_types.contains(imageID); }
    UserImageType GetImageFileType(int64_t imageID) const;
    // Empty for a picture that isn't listed.
    std::string GetUserIntImageFileName(int64_t imageID) const;

private:
    friend class Singleton<UserImageManager>;
    UserImageManager() = default;

    std::unordered_map<int64_t, UserImageType> m_types;
};

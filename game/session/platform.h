// What kind of build runs here: a published one, whose resources come in packs, with its limits for getting them.
#pragma once

#include <string_view>

struct Platform {
    static constexpr std::string_view commandLine = "";
    static constexpr bool hasLancher = false, isPublishRes = true, isFullPack = false;
    static inline bool isPublish = true;
    static bool hasPackage() { return isPublish; }
    static bool useWWWCache() { return isPublish; }

    static inline int maxLoadTask = 5, maxDownloadTask = 3, downloadRetryCount = 2;
    static inline float downloadTimeOut = 2;
};

// Small records of settings: the phone's screen, the frames of items by their quality.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>

struct MobileConfig {
    int32_t ResolutionWidth = 1280, ResolutionHeight = 720;
    double SceneScale = 1.2;
    int32_t ResVerify = 1, AutoLogin = 1;

    // The values of the file; those given here for what it lacks. A missing file is written, an unreadable one stays.
    static const MobileConfig& Get();
};

// How the numbers of a picture give its size: times the control's, times its own, or in pixels.
enum class QualityColorType { ctrl_scale_factor, image_scale_factor, size };
struct QualityColorData {
    int64_t image = 0;
    QualityColorType type = QualityColorType::ctrl_scale_factor;
    double width = 1, height = 1;
};
// Scripts give one to each colour of items.
struct QualityColorImageData {
    QualityColorData rect_image;
    QualityColorData bg_image{0, QualityColorType::image_scale_factor, 1, 1};
};

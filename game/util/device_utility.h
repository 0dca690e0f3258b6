// What the game asks about the phone.
#pragma once

#include "engine/core/values.h"

#include <string>
#include <string_view>

class DeviceUtility {
public:
    enum QualityLv { UNKnow = -1, Fast = 0, Simple = 2 };

    // Heads every log of the client. Asked once.
    static const std::string& GetDeviceInfo();
    // Fewer than 4 processors, or slower than 2500 MHz.
    static bool IsLowComputer();
    // The part of the screen that no notch covers, in pixels. Asked once.
    static const engine::Area& SafeArea();

    // "00-1a-2b-3c-4d-5e" of the first network interface that has an address, else a random identifier. Asked once.
    static const std::string& GetMACInfo();
    static std::string GetMacAddress();
    // "001A2B3C4D5E" of the first one in use; empty without any.
    static std::string GetUseMacAddress();

    static bool CopyTextToClipboard(std::string_view text);
    static float GetBatteryLevel(); // 0 to 1
    static int GetBatteryState() { return 4; }
    static float GetScreenBright() { return 0.5f; }
    static void SetScreenBright(float) {}
    static void Restart(int) {}
    static const std::string& GetPersistentDataPath();
    static const std::string& GetPlatformName();
    // As strftime writes it.
    static std::string GetNowTime(const std::string& format);

    static void SetQualityLevel(int level);
    static QualityLv GetQualityLevel();
};

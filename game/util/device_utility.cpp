#include "game/util/device_utility.h"

#include "game/base/debug.h"
#include "game/util/files/path_util.h"
#include "game/util/guid_utility.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"

#include <charconv>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <vector>

namespace {

int s_qualityLevel = DeviceUtility::Simple;

struct Line {
    std::string_view label;
    std::string_view fact;      // the device knows it by this name
    std::string_view otherwise; // when it doesn't
    std::string_view unit = "";
};

constexpr Line kLines[] = {
    {"设备模式: ", "model", "unknown"},
    {"设备名称: ", "name", "unknown"},
    {"设备类型: ", "type", "Handheld"},
    {"设备唯一标识符: ", "device_id", "unknown"},
    {"设备电量: ", "battery", "1"},
    {"设备电池状态: ", "battery_state", "Unknown"},
    {"操作系统: ", "system", "unknown"},
    {"系统内存: ", "memory_mb", "0", "(MB)"},
    {"CPU: ", "processor", "unknown"},
    {"CPU 频率: ", "processor_mhz", "0"},
    {"CPU 数量: ", "processor_count", "0"},
    {"显卡标识符ID: ", "graphics_id", "0"},
    {"显卡名称: ", "graphics", "unknown"},
    {"图形驱动API类型: ", "graphics_api", "OpenGLES3"},
    {"显卡供应商: ", "graphics_vendor", "unknown"},
    {"显卡供应商标识符: ", "graphics_vendor_id", "0"},
    {"显卡支持的图形API版本号: ", "graphics_version", "unknown"},
    {"显存大小: ", "graphics_memory_mb", "0", "MB"},
    {"显卡是否支持多线程渲染: ", "graphics_threads", "False"},
    {"图形着色器支持版本: ", "shader_level", "35"},
    {"显卡支持的渲染目标数量: ", "render_targets", "4"},
    {"最大贴图尺寸支持: ", "largest_texture", "4096"},
    {"GPU NPOT支持类型: ", "npot", "Full"},
    {"同时支持渲染目标数量: ", "render_targets", "4"},
    {"是否支持3D纹理: ", "textures_3d", "True"},
    {"是否支持加速传感器: ", "accelerometer", "False"},
    {"是否支持着色器计算(Compute Shader): ", "compute_shaders", "False"},
    {"是否支持陀螺仪: ", "gyroscope", "False"},
    {"是否图像后期处理效果(Image Effect): ", "image_effects", "True"},
    {"是否支持GPU Instancing: ", "instancing", "True"},
    {"是否支持定位服务: ", "location", "False"},
    {"是否支持动态阴影深度采样: ", "raw_shadow_depth", "True"},
    {"是否支持渲染立方体贴图: ", "render_to_cube", "True"},
    {"是否支持内置阴影: ", "shadows", "True"},
    {"是否支持稀疏纹理: ", "sparse_textures", "False"},
    {"是否支持振动: ", "vibration", "False"},
};

double Number(std::string_view fact, double otherwise)
{
    const std::string text = engine::Device::Fact(fact);
    double value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

struct Interface {
    std::string address; // "00:1a:2b:3c:4d:5e"
    std::string state;
    std::string type; // 1 is Ethernet, also for wireless ones
};

std::vector<Interface> Interfaces()
{
    namespace fs = std::filesystem;
    const auto firstLine = [](const fs::path& path) {
        std::string line;
        std::ifstream in(path);
        std::getline(in, line);
        return line;
    };
    std::vector<Interface> interfaces;
    std::error_code failed;
    for (const auto& entry : fs::directory_iterator("/sys/class/net", failed)) {
        Interface found{firstLine(entry.path() / "address"), firstLine(entry.path() / "operstate"),
                        firstLine(entry.path() / "type")};
        if (found.address == "00:00:00:00:00:00")
            found.address.clear(); // the loopback
        interfaces.push_back(std::move(found));
    }
    return interfaces;
}

} // namespace

const std::string& DeviceUtility::GetDeviceInfo()
{
    static const std::string info = [] {
        std::string text = "=========================SYSTEM INFORMATION START=========================\n";
        for (const Line& line : kLines) {
            const std::string value = engine::Device::Fact(line.fact);
            text += fmt::format("{}{}{}\n", line.label, value.empty() ? line.otherwise : value, line.unit);
        }
        return text + "=========================SYSTEM INFORMATION END=========================\n";
    }();
    return info;
}

bool DeviceUtility::IsLowComputer()
{
    // A frequency that the device doesn't tell says nothing.
    return Number("processor_count", 4) < 4 || Number("processor_mhz", 2500) < 2500;
}

const engine::Area& DeviceUtility::SafeArea()
{
    static const engine::Area area = [] {
        const glm::ivec2 size = engine::Screen::Size();
        constexpr float kWidth = 2172;
        return float(size.x) > kWidth ? engine::Area{132, 63, kWidth, 1062}
                                      : engine::Area{0, 0, float(size.x), float(size.y)};
    }();
    return area;
}

const std::string& DeviceUtility::GetMACInfo()
{
    static const std::string info = [] {
        std::string address = GetMacAddress();
        return address.empty() ? GUIDUtility::Generate_String_16() : address;
    }();
    return info;
}

std::string DeviceUtility::GetMacAddress()
{
    for (Interface& found : Interfaces())
        if (!found.address.empty()) {
            std::replace(found.address.begin(), found.address.end(), ':', '-');
            return std::move(found.address);
        }
    return "";
}

std::string DeviceUtility::GetUseMacAddress()
{
    std::string examined;
    for (Interface& found : Interfaces()) {
        examined += fmt::format("NetworkType:{} | OperationalStatus:{}\n", found.type, found.state);
        if (found.type != "1" || found.state != "up" || found.address.empty())
            continue;
        std::erase(found.address, ':');
        std::transform(found.address.begin(), found.address.end(), found.address.begin(),
                       [](char c) { return c >= 'a' && c <= 'f' ? char(c - 'a' + 'A') : c; });
        return std::move(found.address);
    }
    CDebug::LogError(examined);
    return "";
}

bool DeviceUtility::CopyTextToClipboard(std::string_view text)
{
    engine::Device::SetClipboard(text);
    return true;
}

float DeviceUtility::GetBatteryLevel()
{
    return float(Number("battery", 1));
}

const std::string& DeviceUtility::GetPersistentDataPath()
{
    return engine::Folders::Data();
}

const std::string& DeviceUtility::GetPlatformName()
{
    return PlatformUtility::GetPlatformName();
}

std::string DeviceUtility::GetNowTime(const std::string& format)
{
    const std::time_t now = std::time_t(engine::Clock::UtcMilliseconds() / 1000);
    std::tm parts = {};
    localtime_r(&now, &parts);
    char text[256];
    return std::string(text, std::strftime(text, sizeof text, format.c_str(), &parts));
}

void DeviceUtility::SetQualityLevel(int level)
{
    if (level >= 0)
        s_qualityLevel = level;
}

DeviceUtility::QualityLv DeviceUtility::GetQualityLevel()
{
    return s_qualityLevel == Fast || s_qualityLevel == Simple ? QualityLv(s_qualityLevel) : UNKnow;
}

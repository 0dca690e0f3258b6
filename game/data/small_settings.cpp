#include "game/data/small_settings.h"

#include "common/file.h"
#include "game/base/debug.h"
#include "game/util/files/path_utility.h"
#include "game/util/values/xml_utility.h"

#include <pugixml.hpp>

#include <sstream>

namespace {

struct Place {
    const char *element, *attribute;
    int32_t MobileConfig::* number;
};
constexpr Place kPlaces[] = {
    {"Resolution", "Width", &MobileConfig::ResolutionWidth},
    {"Resolution", "Height", &MobileConfig::ResolutionHeight},
    {"ResVerify", "Verify", &MobileConfig::ResVerify},
    {"AutoLogin", "Login", &MobileConfig::AutoLogin},
};

MobileConfig Read(const pugi::xml_node& root)
{
    MobileConfig config;
    for (const auto& [element, attribute, number] : kPlaces)
        if (const pugi::xml_node node = root.child(element))
            config.*number = XmlUtility::Read<int32_t>(node, attribute);
    if (const pugi::xml_node node = root.child("SceneScale"))
        config.SceneScale = XmlUtility::Read<double>(node, "Scale");
    return config;
}

std::string Write(const MobileConfig& config)
{
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("Root");
    for (const auto& [element, attribute, number] : kPlaces) {
        pugi::xml_node node = root.child(element);
        if (!node)
            node = root.append_child(element);
        XmlUtility::Write(node, attribute, config.*number);
    }
    XmlUtility::Write(root.append_child("SceneScale"), "Scale", config.SceneScale);
    std::ostringstream text;
    document.save(text);
    return text.str();
}

MobileConfig Load()
{
    std::string path;
    PathUtility::GetRealPath("MobileConfig.xml", path, PathType::GameSetting, false);
    const std::optional<std::string> text = common::ReadFile(path);
    if (!text) {
        if (!common::ReplaceFile(path, Write({})))
            CDebug::LogError("{} can't be written", path);
        return {};
    }
    pugi::xml_document document;
    if (const pugi::xml_parse_result read = document.load_buffer(text->data(), text->size()); !read) {
        CDebug::LogError("{}: {}; the usual values are taken", path, read.description());
        return {};
    }
    return Read(document.child("Root"));
}

} // namespace

const MobileConfig& MobileConfig::Get()
{
    static const MobileConfig config = Load();
    return config;
}

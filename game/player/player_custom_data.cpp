#include "game/player/player_custom_data.h"

#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/script/runtime/game_gui_data_bridge.h"
#include "game/util/files/path_utility.h"

#include <pugixml.hpp>

#include <cstdio>
#include <filesystem>
#include <sstream>

namespace {

std::string FileOf(const std::string& role)
{
    return PathUtility::GetExtraPath("/Config/" + role + "/CustomSetting.xml");
}

} // namespace

PlayerSelfCustomData& PlayerSelfCustomData::Own()
{
    static PlayerSelfCustomData s_own;
    return s_own;
}

void PlayerSelfCustomData::Load(const std::string& role)
{
    const std::string path = FileOf(role);
    const std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes)
        return;
    pugi::xml_document file;
    if (const pugi::xml_parse_result read = file.load_buffer(bytes->data(), bytes->size()); !read) {
        std::error_code ignored;
        std::filesystem::rename(path, path + ".damaged", ignored);
        return CDebug::LogError("{0} can't be read and is kept as .damaged: {1}", path, read.description());
    }
    for (const pugi::xml_node row : file.child("Root").children("_CustomData")) {
        const std::string_view type = row.attribute("Type").value(), data = row.attribute("Data").value();
        const char* const key = row.attribute("Key").value();
        if (type == "string")
            values.SetStr(key, data);
        else if (const auto number = common::WholeNumber<int32_t>(data); number && (type.empty() || type == "int"))
            values.SetInt(key, *number);
    }
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CUSTOMDATALOAD);
}

bool PlayerSelfCustomData::Save(const std::string& role) const
{
    pugi::xml_document file;
    pugi::xml_node head = file.append_child(pugi::node_declaration);
    head.append_attribute("version") = "1.0";
    head.append_attribute("encoding") = "utf-8";
    head.append_attribute("standalone") = "yes";
    pugi::xml_node root = file.append_child("Root");
    const auto add = [&root](const std::string& key, const char* type, const std::string& data) {
        pugi::xml_node row = root.append_child("_CustomData");
        row.append_attribute("Key") = key.c_str();
        row.append_attribute("Type") = type;
        row.append_attribute("Data") = data.c_str();
    };
    for (const auto& [key, value] : values.IntMap())
        add(key, "int", std::to_string(value));
    for (const auto& [key, value] : values.StrMap())
        add(key, "string", value);
    std::ostringstream text;
    file.save(text, "  ");
    return common::ReplaceFile(FileOf(role), text.str());
}

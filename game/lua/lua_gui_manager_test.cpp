#include "game/lua/lua_gui_manager.h"

#include "common/file.h"
#include "game/util/files/path_utility.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(LuaGUIManager, UnpackedFilesOfTheAreaWinButForTheOfficialOnes)
{
    using Packs = LuaGUIManager;
    const DoorFilled area(PathUtility::areaID, [] { return "7"; });
    const std::string folders[] = {PathUtility::GetResource3DPath("Lua/GUILayout"),
                                   PathUtility::GetExtraPath("Lua/GUILayout")};
    for (const std::string& folder : folders) {
        std::filesystem::create_directories(folder);
        for (const char* name : {"Bag.lay", "AntiAgain.lua"})
            common::ReplaceFile(folder + "/" + name, folder == folders[0] ? "game's" : "area's");
    }
    common::ReplaceFile(folders[0] + "/Map.lay", "game's");

    EXPECT_EQ(Packs::GetGUILayoutFilePath("any/Bag.lay"), "Extra/7/Lua/GUILayout/Bag.lay");
    EXPECT_EQ(*Packs::GetGUILayoutBytesFromFile("Bag.lay"), "area's");
    EXPECT_EQ(*Packs::GetGUILayoutBytesFromFile("AntiAgain.lua", true), "game's");
    EXPECT_EQ(Packs::GetGUILayoutFilePath("Map.lay"), "Lua/GUILayout/Map.lay");
    EXPECT_EQ(Packs::GetGUILayoutFilePath("Map.lay", true), "");
    EXPECT_EQ(Packs::GetGUILayoutBytesFromFile("Map.lay", true), nullptr);
    EXPECT_EQ(Packs::GetGUIScriptFilePath("Bag.lay"), "");

    for (const std::string& folder : folders)
        std::filesystem::remove_all(folder);
}

// Values that the scripts decide for the game, and tables and handles of the game's objects for them. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/protocol/common_records.h"
#include "game/util/pointer_interface.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct EnhanceType {
    std::string _TypeName;
    int _TypeID = 0;
};
struct ItemCanEnhanceType {
    int _TypeID = 0;
    std::vector<std::string> _CanEnhance;
};

class LuaHelp : public Singleton<LuaHelp> {
public:
    // ---- Handles of objects: of records that have an m_Pointer, and whatever else is an IPointerInterface. 0 is none.

    template <class T>
    int ConverPointerToID(T* object)
    {
        if (!object)
            return 0;
        if constexpr (requires { object->m_Pointer; })
            return IPointerInterface::Give(object->m_Pointer.value, *object);
        else
            return IPointerInterface::Give(*object);
    }
    // None for a handle that means nothing, or something else.
    template <class T>
    T* ConverIDToPointer(int id)
    {
        return IPointerInterface::Find<T>(id);
    }

    // The tip window that is shown, by its handle; 0 for none.
    void SetCurTipPtr(int window) { LuaManager::Instance().SetLuaGlobal("CurTipPointer", window); }
    int GetCurTipPtr() const;

    // ---- Tables

    // The elements at 1, 2, 3...
    template <class List>
    static LuaTable ArrayMake(const List& elements)
    {
        LuaTable table = LuaTable::New(int(std::size(elements)));
        int index = 0;
        for (const auto& element : elements)
            table.Set(++index, element);
        return table;
    }
    // {{attribute, value}, ...}
    static LuaTable PropMake(std::span<const protocol::Property64> properties);

    // ---- Colours of war by their Chinese names, 0xaarrggbb. White for any other.

    uint32_t GetColorByName(std::string_view name) const;

    // ---- What the scripts say. 0, false or empty when they say nothing.

    int GetEquipmentEnhanceLevels() const { return Length("EquipmentEnhanceParam"); }
    int GetEquipmentEnhance2Levels() const { return Length("EquipmentEnhanceParam2"); }
    std::string GetEquipmentEnhanceDesc() const { return Ask<std::string>("GetEquipmentEnhanceDesc"); }
    int GetXinyunPctAddByItemID(int item) const { return Ask<int>("GetXinyunPctAddByItemID", item); }
    int GetEquipmentEnhance2SuccessPctByLevel(int level) const
    {
        return Ask<int>("GetEquipmentEnhance2SuccessPctByLevel", level);
    }
    int GetEquipmentEnhance2StoneByLevel(int level) const
    {
        return Ask<int>("GetEquipmentEnhance2StoneByLevel", level);
    }
    int GetEquipmentEnhance2GoldByLevel(int level) const { return Ask<int>("GetEquipmentEnhance2GoldByLevel", level); }
    int GetEquipmentEnhanceStoneByLevel(int level) const { return Ask<int>("GetEquipmentEnhanceStoneByLevel", level); }
    int GetEquipmentEnhanceGoldByLevel(int level) const { return Ask<int>("GetEquipmentEnhanceGoldByLevel", level); }
    int GetEquipmentIdentifyGold() const { return Ask<int>("GetEquipmentIdentifyGold"); }
    int GetEnhanceTransferGold() const { return Ask<int>("GetEnhanceTransferGold"); }
    int GetEnhanceChangeGold() const { return Ask<int>("GetEnhanceChangeGold"); }
    int GetHorseIdentifyGold() const { return Ask<int>("GetHorseIdentifyGold"); }
    int GetHorseRestoreGold() const { return Ask<int>("GetHorseRestoreGold"); }
    int GetEquipedBaseRefineLevel(bool isSelfEquip) const { return Ask<int>("GetEquipedBaseRefineLevel", isSelfEquip); }
    int GetHeroEquipedBaseRefineLevel() const { return AskIfThere("GetHeroEquipedBaseRefineLevel", 0); }
    std::string GetEnhanceTypeStrByType(int type) const { return Ask<std::string>("GetEnhanceTypeStrByType", type); }
    uint32_t GetVIPLevelImages(int level) const { return AskIfThere("GetVIPLevelImages", 0u, level); }
    int GetMaxAutoAttackPlayer(int monsterType, std::string_view keyName) const
    {
        return AskIfThere("GetMaxAutoAttackPlayer", 1, monsterType, keyName);
    }

    // False, and the list as it was, when the scripts have no such table.
    bool GetEnhanceTypeStr(std::vector<EnhanceType>& types) const;
    // False too at the first entry that enhances nothing; those before it are in the list.
    bool GetItemCanEnhanceTypes(std::vector<ItemCanEnhanceType>& types) const;
    // The items that the function names for a window.
    std::vector<uint64_t> GetItemGUIDByLuaFunc(int itemWindow, std::string_view function) const;

private:
    template <class T, class... Args>
    static T Ask(std::string_view function, const Args&... args)
    {
        return LuaManager::CallFunctionAndReturn<T>(function, args...);
    }
    template <class T, class... Args>
    static T AskIfThere(std::string_view function, T otherwise, const Args&... args)
    {
        return GameBaseBridge::Hook(function, otherwise, args...);
    }
    static int Length(std::string_view table);
};

// What the extension bytes of an item say, and what it is called.
#pragma once

#include "game/protocol/item_records.h"

#include <cstdint>
#include <optional>
#include <string>

struct ItemUtil {
    // Of equipment; anything else, and damaged bytes, give a blank record. What is damaged stands in the log.
    static protocol::Equip64 GetItemExt(const protocol::ITEM_INFO_64* item);
    // Of gold bags and of skill books; none for other items and without bytes.
    static std::optional<protocol::GoldBag> GetGoldExt(const protocol::ITEM_INFO_64& item);
    static std::optional<protocol::SkillItem> GetSkillExt(const protocol::ITEM_INFO_64& item);

    static const char* GetItemColorName(const protocol::ITEM_INFO_64*) { return "WHITE"; }
    // As its table has it; empty without a row.
    static std::string GetItemFullName(uint32_t itemId);
    static std::string GetItemFullName(const protocol::ITEM_INFO_64* item)
    {
        return item ? GetItemFullName(item->id) : std::string();
    }

    // Old servers number attributes in eight bits and leave rubbish above them: cleans equipment of version 0.
    static void CheckEquipPropName(protocol::ITEM_INFO_64& item);
};

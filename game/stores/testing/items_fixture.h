// A player with a bag, a small table of items, and ears for what is sent and told to scripts.
#pragma once

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/mouse_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/protocol/item_messages.h"
#include "game/script/testing/script_spy.h"
#include "game/session/game_status.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <array>
#include <map>
#include <string>
#include <utility>
#include <vector>

class FakeOwner : public ItemOwner {
public:
    explicit FakeOwner(uint64_t id) : m_id(id) { attributes[protocol::role_bag_size_0] = 40; }

    uint64_t GetID() const override { return m_id; }
    int64_t GetProperty(protocol::role_attr attribute) const override
    {
        const auto found = attributes.find(attribute);
        return found == attributes.end() ? 0 : found->second;
    }
    using ItemOwner::SendPkg;
    void SendPkg(const protocol::Layout& layout, const void* message) override
    {
        if (const auto* move =
                &layout == &protocol::ItemMove::kLayout ? static_cast<const protocol::ItemMove*>(message) : nullptr)
            sent.push_back(fmt::format("move {} to {}", move->item_guid, move->dest_site));
        else if (&layout == &protocol::ItemDrop::kLayout)
            sent.push_back(fmt::format("drop {}", static_cast<const protocol::ItemDrop*>(message)->item_guid));
        else
            sent.emplace_back(layout.name);
    }
    bool UseItem(uint64_t guid, bool) override { return sent.push_back(fmt::format("use {}", guid)), true; }
    void UseSkill(uint16_t skill) override { sent.push_back(fmt::format("skill {}", skill)); }
    void PlayItemSound(int, ITEMSOUNDTYPE) override {}
    std::optional<CoolDown> GetSkillCD(uint16_t) const override { return std::nullopt; }
    uint32_t GetClientSkillCD(const SkillDB& skill) const override { return skill.CD; }
    uint32_t GetClientSkillChainCD(const SkillDB& skill) const override { return skill.ChainCD; }

    std::map<int, int64_t> attributes;
    std::vector<std::string> sent;

private:
    uint64_t m_id;
};

class ItemsFixture : public testing::Test {
protected:
    static constexpr uint64_t kPlayer = 7, kHero = 9, kStranger = 11;

    ItemsFixture()
    {
        Row(1, "sword", item_type_equip, 1).SubType = equip_weapon;
        Row(2, "potion", item_type_consumable, 20);
        Row(3, "box", item_type_bundle, 1);
        ItemDBMgr::Instance().Get(2)->BundleDstId = 3;
        ItemDBMgr::Instance().Get(2)->Bundle = 2;
        Row(4, "letter", item_type_sundries, 1).Dropable = 0;
        Row(5, "lantern", item_type_equip, 1).SubType = equip_mount;
        ItemDBMgr::Instance().Get(5)->TimeLimit = 1;
        ItemOwner::Player = &player;
        GameStatus::Instance().m_IsEnterMap = true;
        TimerManager::Instance().g_curTime += 100'000; // away from what earlier cases did
    }
    ~ItemsFixture() override
    {
        Store().Forget();
        GUIDataManager::Instance().Forget();
        MouseManager::Instance().GetMouseGUIItemData().ClearData();
        Store().InvalidateGUIData();
        Store().UpdataItemToUI();
        ItemOwner::Player = ItemOwner::Hero = nullptr;
        GameStatus::Instance().m_IsEnterMap = false;
        ItemDBMgr::Instance().Clear();
        SkillDBMgr::Instance().Clear();
    }

    static GameItemData& Store() { return GameItemData::Instance(); }
    static GUIDataManager& Slots() { return GUIDataManager::Instance(); }
    static ItemDB& Row(uint16_t id, const char* name, item_type type, uint16_t stack)
    {
        ItemDB row;
        row.Id = id;
        row.Name = row.KeyName = name;
        row.Type = type;
        row.Stack = stack;
        row.Dropable = 1;
        row.Icon = 1000 + id;
        ItemDBMgr::Instance().Add(id, row);
        return *ItemDBMgr::Instance().Get(id);
    }
    static protocol::ITEM_INFO_64 Item(uint64_t guid, uint16_t id, int site, int amount = 1, uint64_t owner = kPlayer)
    {
        protocol::ITEM_INFO_64 item;
        item.guid = guid;
        item.id = id;
        item.name = ItemDBMgr::Instance().Get(id) ? ItemDBMgr::Instance().Get(id)->Name : "?";
        item.role = owner;
        item.site = protocol::u16(site);
        item.amount = protocol::u16(amount);
        item.durability = item.max_durability = 5000;
        return item;
    }
    static void Refresh()
    {
        Store().InvalidateGUIData();
        Store().UpdataItemToUI();
    }
    // "56(sword,1000001,1,2)"; none of them twice.
    std::vector<std::string> TakeEvents() { return std::exchange(m_events, {}); }

    FakeOwner player{kPlayer}, hero{kHero};

private:
    std::vector<std::string> m_events;
    ScriptSpy m_spy{"OnGameLuaEvent", [this](int event) {
                        std::string text = fmt::format("{}(", event);
                        const LuaTable values = LuaManager::Instance().GetLuaParam();
                        for (int i = 1; i <= 4; ++i)
                            if (const auto value = values.Find<std::string>(i))
                                text += (i > 1 ? "," : "") + *value;
                        m_events.push_back(text + ")");
                    }};
};

// A small town for roles to live in: its map, its creatures, the managers, and the messages that a server would send.
// Nothing is drawn.
#pragma once

#include "common/archive.h"
#include "common/file.h"
#include "game/base/timer_manager.h"
#include "game/data/creature_tables.h"
#include "game/data/map_tables.h"
#include "game/data/skill_tables.h"
#include "game/data/table_lists.h"
#include "game/framework/modules.h"
#include "game/handlers/role_handlers.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_module.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/map_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/testing/map_pack.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"
#include "game/util/guid_utility.h"

#include "engine/core/clock.h"
#include "engine/core/world.h"

#include <stdexcept>
#include <string>
#include <utility>

class TestTown {
public:
    static constexpr int32_t kSize = 120;
    static constexpr uint64_t kSelf = 7;
    static constexpr uint16_t kCrab = 1, kMoth = 2, kFox = 3, kTurtle = 4, kSmith = 2;

    TestTown()
    {
        engine::Clock::SetStep(20);
        CloudMode::CloudUnRenderImages = true;
        Framework::Instance().OnInitialization();
        Client::Instance().OnInitialization();
        LuaModule::InitializationScriptEngine();
        LuaManager::Instance().Init();
        LuaState::DoString("events = '' function OnGameLuaEvent(id) events = events .. id for i = 1, 9 do if "
                           "LuaParam[i] ~= nil then events = events .. ' ' .. tostring(LuaParam[i]) end end "
                           "events = events .. '; ' end",
                           "test");
        MakeTables();
        MakeMaps();
        HandleAppearanceMessages();
        HandleMovementMessages();
        HandleCombatMessages();
        HandleRoleDataMessages();
        Roles().OnEnterGame();
        if (!Go("town"))
            throw std::runtime_error("the town can't be entered");
        Roles().ReCreatePlayerInstance(kSelf);
    }
    ~TestTown()
    {
        Roles().OnExitGame();
        Managers::Scene()->OnExitGame();
        protocol::Handlers::Clear();
        LuaState::Close();
        Framework::Instance().Release();
        CloudMode::CloudUnRenderImages = false;
        engine::World::End();
    }

    static RoleManager& Roles() { return *Managers::Role(); }
    static ::Map& Town() { return Managers::Scene()->Map; }
    static Player& Me() { return *Roles().GetPlayerSelf(); }
    static uint64_t Id(EObjType kind, uint64_t number) { return uint64_t(kind) << 60 | number; }

    static bool Go(const std::string& map)
    {
        if (!Managers::Scene()->OnEnterMap(map, 1))
            return false;
        Roles().RemoveAllRolesExceptMe();
        return true;
    }

    template <protocol::Declared T>
    static void Tell(T message)
    {
        protocol::SetCounts(message);
        protocol::Handlers::Call(message);
        Roles().TakeSteps(); // the frame ends with it
    }
    static void Tell(const protocol::AnyMessage& message)
    {
        protocol::Handlers::Call(message.GetLayout(), message.Get());
        Roles().TakeSteps();
    }

    static protocol::PlayerAppearNtf64 Guest(uint64_t number, uint16_t x, uint16_t y, std::string name = "小棠")
    {
        protocol::PlayerAppearNtf64 guest;
        guest.player_guid = number;
        guest.name = std::move(name);
        guest.gender = protocol::gender_male;
        guest.job = protocol::job_warrior;
        guest.level = 5;
        guest.dst_x = x;
        guest.dst_y = y;
        guest.hp = guest.max_hp = 100;
        guest.move_speed = 400;
        return guest;
    }
    static protocol::MonsterAppearNtf64Mobile Creature(uint64_t number, uint16_t x, uint16_t y, uint16_t kind = kCrab)
    {
        protocol::MonsterAppearNtf64Mobile creature;
        creature.monster_guid = Id(E_OBJ_MONSTER, number);
        creature.template_id = kind;
        creature.dst_x = x;
        creature.dst_y = y;
        creature.cur_hp = creature.max_hp = 60;
        creature.move_speed = 400;
        return creature;
    }
    // They come into view; the answer is the role.
    static Player& Come(const protocol::PlayerAppearNtf64& guest)
    {
        Tell(guest);
        return *Roles().GetPlayerByGuid(guest.player_guid);
    }
    static Monster& Come(const protocol::MonsterAppearNtf64Mobile& creature)
    {
        Tell(creature);
        return *Roles().GetMonster(creature.monster_guid, false);
    }
    static void Vanish(uint64_t id)
    {
        protocol::ObjDisappearNtf gone;
        gone.obj_guid = id;
        Tell(gone);
    }
    static void Die(uint64_t id)
    {
        protocol::ObjDieNtf death;
        death.die_guid = id;
        Tell(death);
    }

    static void Frame()
    {
        engine::World::The().Frame();
        TimerManager::Instance().RDSetTickCount();
        TimerManager::Instance().RDAddFrameCount();
        Roles().Update();
        Roles().LateUpdate();
    }
    static void Pass(int milliseconds)
    {
        for (int time = 0; time < milliseconds; time += 20)
            Frame();
    }

    // What the scripts were told since.
    static std::string Events()
    {
        std::string events = LuaState::GetVar<std::string>("events");
        LuaState::SetVar("events", "");
        return events;
    }

private:
    static void MakeTables()
    {
        for (IDataPool* const pool : DBDataPoolsInfo::GetDataPools())
            pool->Clear();
        const auto creature = [](uint16_t id, const char* name, uint8_t type, uint32_t corpse) {
            MonsterDB row;
            row.Id = id;
            row.Name = name;
            row.KeyName = name;
            row.Type = type;
            row.Direction = 8;
            row.CanAtk = true;
            row.CorpseTime = corpse;
            row.Level = 2;
            MonsterDBMgr::Instance().Add(id, row);
        };
        creature(kCrab, "泥壳蟹", 0, 0);
        creature(kMoth, "扑灯蛾", 0, 0);
        creature(kFox, "苇尾狐", 0, 0);
        creature(kTurtle, "沉钟龟", 4, 3000);
        NpcDB smith;
        smith.Id = kSmith;
        smith.Name = "顾三";
        NpcDBMgr::Instance().Add(kSmith, smith);
        SkillDB blow;
        blow.Id = 25;
        blow.Type = 1;
        blow.CommonAttack = true;
        blow.ClientStiffCD = 500;
        SkillDBMgr::Instance().Add(uint16_t(25), blow);
    }
    static void MakeMaps()
    {
        MapData data;
        data.m_SceneFile = "\\1000000101";
        data.m_LogicData = MapLogicData(kSize, kSize);
        data.m_LogicHeightList.assign(size_t(kSize * kSize), 0.5f);
        AddNavigationPoints(data);
        MapPack pack;
        pack.Add("open", data);
        pack.Install();
        KnowMap(1, "town", "open");
        KnowMap(2, "field", "open");
    }
};

// A recorded afternoon on the market square: 200 players and 300 monsters appear, walk, fight and die. The same every
// time, so that what a client understood can be compared with it.
#pragma once

#include "game/protocol/appearance_messages.h"
#include "game/protocol/codec.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/map_messages.h"

#include <random>
#include <vector>

namespace sample {

class MarketScene {
public:
    static constexpr int kPlayers = 200, kMonsters = 300;

    explicit MarketScene(int rounds = 4)
    {
        for (int i = 0; i < kPlayers; ++i)
            Add(Player(i));
        for (int i = 0; i < kMonsters; ++i)
            Add(Monster(i));
        for (int round = 0; round < rounds; ++round)
            for (int i = 0; i < kPlayers + kMonsters; ++i)
                Act(i < kPlayers ? 1000 + i : 5000 + i - kPlayers);
        for (int i = 0; i < kMonsters; i += 3) {
            protocol::ObjDieNtf death;
            protocol::ObjDisappearNtf gone;
            death.die_guid = 5000 + i;
            gone.obj_guid = 5000 + i;
            Add(death);
            Add(gone);
        }
    }

    std::vector<protocol::AnyMessage> messages;

private:
    template <class T>
    void Add(T message)
    {
        protocol::SetCounts(message);
        *messages.emplace_back(T::kLayout).template As<T>() = std::move(message);
    }
    int Roll(int below) { return int(m_random() % uint32_t(below)); }

    protocol::PlayerAppearNtf64 Player(int i)
    {
        protocol::PlayerAppearNtf64 player;
        player.player_guid = uint64_t(1000 + i);
        player.name = i % 2 ? "客人" + std::to_string(i) : "Guest " + std::to_string(i);
        player.job = uint8_t(1 + i % 3);
        player.level = uint32_t(1 + Roll(80));
        player.dst_x = uint16_t(Roll(60));
        player.dst_y = uint16_t(Roll(60));
        player.hp = player.max_hp = 500 + Roll(5000);
        player.buffs.resize(size_t(Roll(4)));
        for (protocol::BUFF_INFO& buff : player.buffs)
            buff = {uint16_t(Roll(100)), 1, uint32_t(Roll(600)), player.player_guid};
        player.reserve_values = {0, 1};
        return player;
    }

    protocol::MonsterAppearNtf64Mobile Monster(int i)
    {
        protocol::MonsterAppearNtf64Mobile monster;
        monster.monster_guid = uint64_t(5000 + i);
        monster.template_id = uint16_t(10 + i % 7);
        monster.dst_x = Roll(60);
        monster.dst_y = Roll(60);
        monster.cur_hp = monster.max_hp = 100 + Roll(900);
        return monster;
    }

    void Act(uint64_t guid)
    {
        switch (Roll(4)) {
        case 0:
        case 1: {
            protocol::MoveNtf move;
            move.guid = guid;
            move.dst_x = uint16_t(Roll(60));
            move.dst_y = uint16_t(Roll(60));
            return Add(move);
        }
        case 2: {
            protocol::SpellNtf spell;
            spell.actor = guid;
            spell.id = uint16_t(1 + Roll(60));
            spell.targets.resize(size_t(1 + Roll(5)));
            for (uint64_t& target : spell.targets)
                target = uint64_t(5000 + Roll(kMonsters));
            return Add(spell);
        }
        default: {
            protocol::AttrShowNtf64 hit;
            hit.actor = guid;
            hit.target = uint64_t(5000 + Roll(kMonsters));
            hit.target_hp_ref = -Roll(300);
            hit.target_hp = Roll(900);
            return Add(hit);
        }
        }
    }

    std::mt19937 m_random{2026};
};

} // namespace sample

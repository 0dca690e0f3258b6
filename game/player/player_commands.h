// What the player's role is to do over several frames: go to a tile, chase someone and strike him, or wait with a spell
// for a place. There is one at a time; a newer one takes the place of the last.
#pragma once

#include "game/roles/role.h"

#include <cstdint>
#include <optional>

class PlayerSelf;

class PlayerCommands {
public:
    explicit PlayerCommands(PlayerSelf& self) : m_Self(self) {}

    // A priority of 0 goes before all earlier ones; others are dropped while something more important is done.
    void PushMoveCommand(::Tile tile, int32_t distance = 0, eMoveToAction action = eMoveToAction::None,
                         uint64_t target = 0, int priority = 0);
    // Skill 0 is the common blow.
    void PushAttackTargetCommand(uint16_t skill, uint64_t target, int priority = 0);
    void PushAttackTileCommand(uint16_t skill, int count, int priority = 0);

    void UpdateCommand(); // once a frame, and with each push
    void StopCommand();
    void StopMoveCommand();
    bool IsCommandCanDo(int priority) const { return m_Command.kind == Command::None || m_Command.priority < priority; }
    bool IsIdle() const { return m_Command.kind == Command::None; }
    bool IsAttacking() const { return m_Command.kind == Command::AttackTarget && m_Command.isRunning; }
    uint64_t AttackedRole() const { return IsAttacking() ? m_Command.target : 0; }

private:
    struct Command {
        enum Kind { None, Move, AttackTarget, AttackTile } kind = None;
        int priority = 0;
        bool isRunning = false;

        ::Tile tile = ::Tile::invalid;
        int32_t distance = 0; // tiles before the goal; of a skill, how far it reaches
        eMoveToAction action = eMoveToAction::None;
        uint64_t target = 0;
        bool waits = true; // until he is free to go

        uint16_t skill = 0;
        int count = 0;                                                  // frames in which the place must be in reach
        std::optional<uint32_t> chaseTimer;                             // game clock
        ::Tile targetTile = ::Tile::invalid, ownTile = ::Tile::invalid; // when the last chase began
    };

    bool Take(int& priority);
    void Begin(Command command);
    bool Start(); // false when there is nothing to do
    void End();
    void UpdateMove();
    void UpdateAttackTarget();
    void UpdateAttackTile();
    void MoveToTarget(Role& target, int32_t distance);
    ::Tile BesideRunner(const Role& target, ::Tile there) const;

    PlayerSelf& m_Self;
    Command m_Command;
    int m_CommandPriority = 1000;
    std::optional<uint32_t> m_PushCommandTimer; // game clock
};

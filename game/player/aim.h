// Whom or what a blow or a spell is meant for: someone, or the ground on a tile.
#pragma once

#include "game/roles/role.h"

class Aim {
public:
    Aim() = default;
    Aim(Role* role) : m_Role(role) {}
    static Aim Ground(::Tile tile)
    {
        Aim aim;
        aim.m_Ground = tile;
        return aim;
    }

    // None for the ground, and when he has gone meanwhile.
    Role* Who() const { return m_Role.Get(); }
    bool IsGround() const { return m_Ground != ::Tile::invalid; }
    explicit operator bool() const { return IsGround() || m_Role; }
    // The ground always is.
    bool IsAlive() const { return IsGround() || (m_Role && m_Role->IsAlive()); }
    bool IsAliveOrAllowSelectCorpse() const { return IsGround() || (m_Role && m_Role->IsAliveOrAllowSelectCorpse()); }
    uint64_t Id() const { return m_Role ? m_Role.Id() : 0; }

    ::Tile Where() const { return IsGround() ? m_Ground : m_Role ? m_Role->Tile : ::Tile::invalid; } // as it is seen
    ::Tile ServerPos() const { return IsGround() ? m_Ground : m_Role ? m_Role->GetServerPos() : ::Tile::invalid; }

private:
    RoleRef m_Role;
    ::Tile m_Ground = ::Tile::invalid;
};

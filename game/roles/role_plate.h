// What roles show over themselves: names, bars, talk, numbers, marks. Made when there is something to show.
#pragma once

#include "game/overhead/bind_role_action.h"
#include "game/overhead/role_talk.h"
#include "game/overhead/scene_head.h"
#include "game/overhead/scene_name.h"
#include "game/overhead/scene_player_stall_title.h"
#include "game/overhead/ui_bind_to_role.h"
#include "game/roles/role_hurt_numbers.h"

#include <memory>
#include <string>

class Player;
class Role;

struct RolePlate {
    SceneName m_pName;
    SceneHead m_pHp;
    SceneImage m_pMark;
    RoleTalk m_Talk;
    RoleHurtNumbers m_Hurt;
    BindRoleAction m_Actions;

    // What it shows is looked at in every third frame, and as soon as the role's health or choice is another. In the
    // frames between it only follows the head.
    bool IsDue(const Role& role, bool show);
    void Follow(const glm::vec3& name, const glm::vec3& head);
    // A picture over those whose names the scripts listed.
    bool WantsMark() const;
    void RenderMark(const glm::vec3& head, const std::string& name, bool isAlive);
    // The bar's pictures and how full it is.
    static void ShowBar(SceneHead& bar, int64_t back, int64_t fill, int offy, int64_t value, int64_t total);

    virtual ~RolePlate() = default;

private:
    struct Seen {
        int64_t health = -1;
        bool show = false, isDead = false, isSelected = false;
        bool operator==(const Seen&) const = default;
    } m_seen;
};

struct PlayerPlate : RolePlate {
    SceneHead m_pMp, m_pForce;
    std::unique_ptr<ScenePlayerStallTitle> m_PlayerStallTitle;
    UIBindToRole m_UIBindToRole;

    PlayerPlate();
    void Render(Player& player, const glm::vec3& foot, const glm::vec3& head, bool show);

private:
    struct Lines;
    void DrawLines(Player& player, const Lines& lines, bool show);
    int DrawCustomNames(const Player& player, int y, int lineHeight);
    void DrawName(Player& player, int y, bool show);
    void DrawTitle(const Player& player, int y);
    void DrawBars(Player& player, int lineHeight, bool show);
};

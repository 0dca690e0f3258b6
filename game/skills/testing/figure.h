// Just enough of a role to show skills, for tests and benchmarks.
#pragma once

#include "game/skills/skill_role.h"

#include "engine/core/clock.h"

#include <map>

class Figure : public SkillRole {
public:
    static inline std::map<uint64_t, NodeRef<Figure>> s_all;

    // Skills find them from then on; the first one is the player's own.
    static void Open()
    {
        SkillRole::Find.Fill([](uint64_t id) -> SkillRole* {
            const auto found = s_all.find(id);
            return found == s_all.end() ? nullptr : found->second.Get();
        });
        SkillRole::Self.Fill([] { return SkillRole::Find(1); });
    }
    static Figure& Add(uint64_t id, glm::vec3 place)
    {
        const NodeRef<Figure> figure = s_all[id] = Make<Figure>();
        figure->DBID = id;
        figure->CreateObj("Figure");
        figure->SetPosition(place);
        return *figure;
    }
    void Leave()
    {
        ClearSkillEffect();
        DestroyBindMagic();
        Destroy();
        s_all.erase(DBID);
    }

    uint64_t DBID = 0;
    uint64_t GetID() const override { return DBID; }
    Avatar* RoleAvatar() const override { return nullptr; }
    glm::vec3 GetBonePos(std::string_view bone) const override
    {
        return GetPosition() + (bone.empty() ? glm::vec3(0) : glm::vec3(0, 1, 0));
    }
    ::Tile GetCurGridPos() const override { return {int32_t(GetPosition().x), int32_t(GetPosition().z)}; }
    bool IsPlayerSelf() const override { return DBID == 1; }
    void SetCurAction(ACTION) override {}
    bool PlayAnimation(ACTION played, float speed, float, eAniamtionWrapMode) override
    {
        action = played;
        actionSpeed = speed;
        actionEnd = engine::Clock::GameTime() + double(GetAnimationLength(played) / speed);
        return true;
    }
    bool IsPlayingAnim(ACTION asked) const override { return asked == action && engine::Clock::GameTime() < actionEnd; }
    float GetAnimationLength(ACTION) const override { return 1.2f; }

    ACTION action = AVATARACTION_STAND;
    float actionSpeed = 0;
    double actionEnd = 0;
};

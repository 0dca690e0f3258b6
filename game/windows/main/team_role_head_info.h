// One member of the team: portrait, level, name, health and up to ten states. While he is in sight all of it is his
// own; else it is what the team has heard last.
#pragma once

#include "game/windows/main/buff_info.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class Role;
struct AvatarDB;
struct TeamMemberCache;

class TeamRoleHeadInfo : public HudWindow {
public:
    static constexpr size_t MAX_BUFF_NUM = 10;
    TeamRoleHeadInfo(const std::string& ID, RDWndBase* parent);

    void SetRoleGUID(uint64_t guid); // 0 is an empty place
    uint64_t GetRoleGUID() const { return m_RoleGUID; }
    void UpDatedataM() override;

private:
    struct Face {
        int64_t header = -1, gender = 0, job = 0;
        friend bool operator==(const Face&, const Face&) = default;
    };
    void Look();
    void OfferDeeds() const; // as his head does when he is chosen
    void ShowName(int64_t level, const std::string& name);
    void ShowPortrait(const Face& face, const AvatarDB* look);
    void ShowHealth(int64_t health, int64_t most);
    void ShowCached(const TeamMemberCache& cache);
    void ShowBuffs(const Role& role);
    void HideBuffs(size_t first);

    uint64_t m_RoleGUID = 0;
    uint32_t m_lookedAt = 0; // game clock
    // What is shown, so that nothing is done without news.
    int64_t m_level = -1;
    std::string m_name;
    Face m_face;
    int64_t m_picture = 0, m_shownPicture = -1;
    bool m_isUsualPicture = false; // not the scripts' own
    int64_t m_LastUpdateRoleHp = -1, m_LastUpdateRoleMaxHp = -1;
    std::pair<int64_t, int64_t> m_cachedHealth{-1, -1}; // as the team has heard of it
    std::vector<RoleBuffState> m_states;
    uint32_t m_statesAt = 0; // game clock

    std::array<RefTo<BuffInfo>, MAX_BUFF_NUM> m_BuffInfoList; // made when they are first needed
};

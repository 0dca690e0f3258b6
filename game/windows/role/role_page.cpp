#include "game/windows/role/role_page.h"

#include "game/data/growth_tables.h"
#include "game/data/language_texts.h"
#include "game/lua/lua_gui_manager.h"
#include "game/player/hero_companion.h"

#include <utility>

using namespace protocol;

bool RolePage::BuildPage()
{
    const bool hasLayout = !LuaGUIManager::Instance().GetLayOut(GetIDM()).empty() && LoadLayOut(GetIDM());
    if (!hasLayout)
        Build(GetIDM());
    CalSize();
    return hasLayout;
}

void RolePage::MakeShown(std::string_view ID) const
{
    EnableChild(ID, false);
    if (auto* const edit = Part<RDWndEdit>(ID))
        edit->SetLimitStringSize(false);
}

void RolePage::UpDatedataM()
{
    if (const PlayerSelf* const role = m_isStale ? Owner() : nullptr) {
        m_isStale = false;
        ShowRole(*role);
    }
    HudWindow::UpDatedataM();
}

PlayerSelf* RolePage::Owner() const
{
    return m_whose == Whose::Player ? PlayerSelf::Get() : m_whose == Whose::Hero ? PlayerHeroCL::Get() : nullptr;
}

std::optional<RolePage::Growth> RolePage::GrowthOf(const PlayerSelf& role) const
{
    const auto of = [&](const auto& table) {
        const auto* const row = table.Get(uint32_t(role.GetProperty(role_level)), uint8_t(role.GetProperty(role_job)));
        return row ? std::optional(Growth{int64_t(row->UpgradeExp), row->HPRec, row->MPRec, row->Poison})
                   : std::nullopt;
    };
    return m_whose == Whose::Hero ? of(HeroDBMgr::Instance()) : of(RoleDBMgr::Instance());
}

const std::string& ProfessionOf(int64_t job)
{
    constexpr int kWarrior = MultiLanguageManager::U8TEXT + 80; // the next ones stand before it
    static const std::string none;
    return job >= job_warrior && job <= job_tao ? LanguageText(kWarrior - int(job - job_warrior)) : none;
}

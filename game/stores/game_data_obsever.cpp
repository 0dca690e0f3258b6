#include "game/stores/game_data_obsever.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/item_gui_data.h"
#include "game/stores/item_owner.h"

#include <algorithm>

<<<<<<< HEAD
=======
    RolePropertyObsever::RolePropertyObsever()
{
    GameDataObsever::Instance().m_observers.push_back(this);
    GameDataObsever::Instance().m_allKnow = false;
}

RolePropertyObsever::~RolePropertyObsever()
{
    GameDataObsever& all = GameDataObsever::Instance();
    std::ranges::replace(all.m_observers, this, nullptr);
    if (all.m_telling == 0)
        std::erase(all.m_observers, nullptr);
}

template <class Call>
void GameDataObsever::Tell(Call call)
{
    bool hasGaps = false;
    ++m_telling;
    for (size_t i = 0; i < m_observers.size(); ++i)
        if (RolePropertyObsever* const observer = m_observers[i]; !observer)
            hasGaps = true;
        else if (!observer->m_hasNews)
            call(*observer);
    if (--m_telling == 0 && hasGaps)
        std::erase(m_observers, nullptr);
}

void GameDataObsever::TellOfRole()
{
    Tell([](RolePropertyObsever& observer) { observer.UpdataRoleProperty(); });
    m_allKnow = std::ranges::all_of(m_observers, [](const auto* observer) { return observer && observer->m_hasNews; });
}

void GameDataObsever::HeroPropertyUpdata()
{
    Tell([](RolePropertyObsever& observer) { observer.UpdataHeroProperty(); });
}

>>>>>>> crowds
namespace {

void Begin(ItemGUIData& slot, uint32_t start, uint32_t length)
{
    slot.CDTime = length;
    slot.CDStartTick = start;
    slot.InCDState = true;
}

void BeginOfItem(ItemGUIData& slot, const SkillDB& skill, uint32_t length, uint32_t start)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(slot.ItemID));
    if (row && row->SkillId == skill.Id)
        Begin(slot, start, length);
}

// Another skill of the same chain rests with this one, unless its own rest is longer.
void BeginOfChain(ItemGUIData& slot, const SkillDB& skill, uint32_t chainLength)
{
    const SkillDB* const row = SkillDBMgr::Instance().Get(uint16_t(slot.ItemID));
    if (!row || row->Chain != skill.Chain || row->ChainCD == 0)
        return;
    const uint32_t now = TimerManager::Instance().g_curTime;
    const auto own = ItemOwner::Player ? ItemOwner::Player->GetSkillCD(row->Id) : std::nullopt;
    if (!own || now - own->start >= own->length)
        return Begin(slot, now, chainLength);
    const bool isLater = slot.InCDState && int32_t(slot.CDStartTick - own->start) >= 0;
    Begin(slot, isLater ? slot.CDStartTick : own->start, own->length);
}

} // namespace

void GameDataObsever::CDTimeNotify(uint16_t id, uint32_t elapsed)
{
    const SkillDB* const skill = SkillDBMgr::Instance().Get(id);
    const ItemOwner* const player = ItemOwner::Player;
    const uint32_t length = skill && player ? player->GetClientSkillCD(*skill) : 0;
    if (length == 0)
        return;
    const uint32_t start = TimerManager::Instance().g_curTime - elapsed;
    ItemGUIData::ForEach([&](ItemGUIData& slot) {
        if (slot.IsItem())
            BeginOfItem(slot, *skill, length, start);
        else if (slot.ItemID == skill->Id)
            Begin(slot, start, length);
        else
            BeginOfChain(slot, *skill, player->GetClientSkillChainCD(*skill));
    });
}

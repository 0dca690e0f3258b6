#include "game/stores/game_data_obsever.h"

#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/item_gui_data.h"
#include "game/stores/item_owner.h"

#include <algorithm>

RolePropertyObsever::RolePropertyObsever()
{
    GameDataObsever::Instance().m_allKnow = false;
}

bool RolePropertyObsever::TakeNews()
{
    GameDataObsever::Instance().m_allKnow = false;
    return std::exchange(m_hasNews, false);
}

void GameDataObsever::TellOfRole()
{
    m_allKnow = true;
    bool allKnow = true;
    RolePropertyObsever::TellAll([&](RolePropertyObsever& observer) {
        if (!observer.m_hasNews)
            observer.UpdataRoleProperty();
        allKnow &= observer.m_hasNews;
    });
    m_allKnow &= allKnow;
}

void GameDataObsever::HeroPropertyUpdata()
{
    RolePropertyObsever::TellAll([](RolePropertyObsever& observer) {
        if (!observer.m_hasNews)
            observer.UpdataHeroProperty();
    });
}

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

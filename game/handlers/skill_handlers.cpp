// What the player has learned and where he keeps it, and the titles that he may bear.
#include "game/base/not_built.h"
#include "game/data/skill_tables.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/player/player_self.h"
#include "game/protocol/handlers.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

namespace {

using namespace protocol;

// Whose skills a message is about. None for the hero companion, who has no list yet.
PlayerSelf* Learner()
{
    if (IsForHero()) {
        NotBuilt("the hero companion's skills");
        return nullptr;
    }
    return PlayerSelf::Get();
}

// A new level takes the place of the earlier one, wherever the player has put it.
void ReplaceOnBars(const SkillDB& skill)
{
    constexpr int kSkill = 2; // ItemGUIData::Type
    const auto isEarlier = [&skill](uint32_t id) {
        const SkillDB* const other = id ? SkillDBMgr::Instance().Get(uint16_t(id)) : nullptr;
        return other && other->Linkage == skill.Linkage;
    };
    GUIDataManager& slots = GUIDataManager::Instance();
    for (auto& slot : slots.m_SkillBarData.Data)
        if (slot.Type == kSkill && isEarlier(uint32_t(slot.ItemID)))
            slot.ItemID = skill.Id;
    for (u16& key : slots.m_SkillHotKey.HotKeySkill)
        if (isEarlier(key))
            key = skill.Id;
}

void OnRecv_SkillAddAck2(SkillAddAck2& ack)
{
    PlayerSelf* const self = Learner();
    if (!self)
        return;
    for (const SKILL_INFO2& info : ack.info) {
        const SkillDB* const skill = SkillDBMgr::Instance().Get(info.id);
        if (!skill || self->FindSkill(info.id))
            continue;
        self->m_PlayerSkillList.push_back(
            {info.id, u16(skill->Linkage), info.active, info.proficiency, info.cd, skill->Site});
        self->InitSkillCD(info.id, u32(std::max(info.cd, 0)));
        TellScripts(LUA_EVENT_ONADDSKILL, info.id);
        ReplaceOnBars(*skill);
    }
}

void OnRecv_SkillDestroyAck(SkillDestroyAck& ack)
{
    if (PlayerSelf* const self = Learner())
        std::erase_if(self->m_PlayerSkillList, [&](const PlayerSkillInfo& skill) { return skill.ID == ack.id; });
}

void OnRecv_SkillProficiencyNtf2(SkillProficiencyNtf2& ntf)
{
    PlayerSelf* const self = Learner();
    if (PlayerSkillInfo* const skill = self ? self->FindSkill(ntf.id) : nullptr)
        skill->Proficiency = ntf.proficiency;
}

void OnRecv_SkillSwitchAck(SkillSwitchAck& ack)
{
    const SkillDB* const row = SkillDBMgr::Instance().Get(ack.id);
    if (!row)
        return;
    if (row->NormalAttackType >= 2 && row->NormalAttackType <= 5)
        TellScripts(LUA_EVENT_SWITICHSKILLACTIVE, row->NormalAttackType, ack.active, row->Linkage);
    PlayerSelf* const self = PlayerSelf::Get();
    if (PlayerSkillInfo* const skill = self ? self->FindSkill(ack.id) : nullptr)
        skill->Active = ack.active;
}

// ---- Under his thumbs

void OnRecv_QuickBarSetNtf(QuickBarSetNtf& ntf)
{
    auto& slots = GUIDataManager::Instance().m_SkillBarData.Data;
    for (const QUICK_BAR_INFO& entry : ntf.info) {
        if (entry.slot >= slots.size())
            continue;
        ItemGUIDataCL& slot = slots[entry.slot];
        slot.Type = entry.type;
        slot.ItemID = entry.id;
        slot.ItemGUID = entry.guid;
        slot.Invalidate = true;
    }
    GameItemData::Instance().InvalidateGUIData();
}

void OnRecv_ShortcutNtf(ShortcutNtf& ntf)
{
    GUIDataManager& slots = GUIDataManager::Instance();
    std::ranges::copy(ntf.info, slots.m_SkillHotKey.HotKeySkill.begin());
    slots.m_HasSkillHotKeys = true;
}

// ---- Titles

void OnRecv_TitleAddAck(TitleAddAck& ack)
{
    for (const TITLE_INFO& title : ack.titles)
        GUIDataManager::Instance().AddTitle(title.id);
}

} // namespace

void HandleSkillMessages()
{
    Handlers::On<SkillAddAck2>(OnRecv_SkillAddAck2);
    Handlers::On<SkillDestroyAck>(OnRecv_SkillDestroyAck);
    Handlers::On<SkillProficiencyNtf2>(OnRecv_SkillProficiencyNtf2);
    Handlers::On<SkillSwitchAck>(OnRecv_SkillSwitchAck);
    Handlers::On<SkillCDChangedNtf>([](SkillCDChangedNtf& ntf) { SkillCoolDowns::SetNext(ntf.skill_id, ntf.new_cd); });
    Handlers::On<SkillCDPermenantChangedNtf>(
        [](SkillCDPermenantChangedNtf& ntf) { SkillCoolDowns::SetLasting(ntf.skill_id, ntf.new_cd); });
    Handlers::On<QuickBarSetNtf>(OnRecv_QuickBarSetNtf);
    Handlers::On<ShortcutNtf>(OnRecv_ShortcutNtf);
    Handlers::On<TitleAddAck>(OnRecv_TitleAddAck);
    Handlers::On<TitleRemove>([](TitleRemove& title) { GUIDataManager::Instance().DelTitle(title.title_id); });
    Handlers::On<TitleRemoveAck>([](TitleRemoveAck& title) { GUIDataManager::Instance().DelTitle(title.title_id); });
}

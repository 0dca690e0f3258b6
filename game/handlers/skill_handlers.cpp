// What the player has learned and where he keeps it, the titles that he may bear, his achievements and the top lists.
#include "game/base/now.h"
#include "game/data/skill_tables.h"
#include "game/handlers/refusal_handlers.h"
#include "game/handlers/role_handlers.h"
#include "game/handlers/shortcuts.h"
#include "game/lua/game_base_bridge.h"
#include "game/player/hero_companion.h"
#include "game/player/skill_links.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/ranking_messages.h"
#include "game/protocol/servant_messages.h"
#include "game/protocol/skill_messages.h"
#include "game/stores/achieve_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/rank_data.h"

#include <algorithm>

namespace {

using namespace protocol;

// Whose skills a message is about.
PlayerSelf* Learner()
{
    return IsForHero() ? PlayerHeroCL::Get() : PlayerSelf::Get();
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
        if (!self->IsPlayerSelf())
            continue;
        TellScripts(LUA_EVENT_ONADDSKILL, info.id);
        ReplaceOnBars(*skill);
    }
    self->Auto.UpdataSwitchSkillStatus();
}

void OnRecv_SkillDestroyAck(SkillDestroyAck& ack)
{
    PlayerSelf* const self = Learner();
    if (!self)
        return;
    std::erase_if(self->m_PlayerSkillList, [&](const PlayerSkillInfo& skill) { return skill.ID == ack.id; });
    self->Auto.UpdataSwitchSkillStatus();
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
    if (PlayerSkillInfo* const skill = self ? self->FindSkill(ack.id) : nullptr) {
        skill->Active = ack.active;
        self->Auto.UpdataSwitchSkillStatus();
    }
}

// The server has changed how long a skill rests, from now on.
void OnRecv_SkillCDChangedNtf(SkillCDChangedNtf& ntf)
{
    SkillCoolDowns::SetNext(ntf.skill_id, ntf.new_cd);
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->SkillOnCD(ntf.skill_id);
}

// ---- Charges for the next strikes

void OnRecv_SpellFireNtf(SpellFireNtf& ntf)
{
    enum { Granted, Spent };
    PlayerSelf* const self = PlayerSelf::Get();
    if (!self || ntf.type > Spent)
        return;
    const bool isGranted = ntf.type == Granted;
    if (ntf.linkage == FIRE_SKILLLINK) {
        TellScripts(LUA_EVENT_PLAYERERRORCODE, isGranted ? ERR_SKILL_FIRE_ACTIVE : ERR_SKILL_FIRE_EXPIRE);
        isGranted ? self->Charges.AddFireCount() : self->Charges.SubFireCount(Now());
    } else {
        TellScripts(LUA_EVENT_PLAYERERRORCODE, ntf.linkage, ntf.type);
        isGranted ? self->Charges.AddPreStoredSkillCount(ntf.linkage)
                  : self->Charges.SubPreStoredSkillCount(ntf.linkage);
    }
}

Refusals::Act& EffectOf(int code)
{
    return std::ranges::find(Refusals::Effects, code, &Refusals::Effect::code)->act;
}

// A refusal may say the same.
void Fill(int code, void (*act)(PlayerSelf&))
{
    EffectOf(code).Fill([act](u64) {
        if (PlayerSelf* const self = PlayerSelf::Get())
            act(*self);
    });
}

// One tile of a rush that the server refused is seen, before he is back where he was.
void ShakeRush(Player& player)
{
    player.StopMove(true);
    player.SetCurStatus(STATE_RUSH);
    player.MoveTo(player.Tile + Direction8::GetDirectionOffset(player.GetDir()), move_rush);
    player.SetClientRushState(Now());
}

const bool s_fillsSkills = [] {
    Fill(ERR_SKILL_FIRE_ACTIVE, [](PlayerSelf& self) { self.Charges.AddFireCount(); });
    Fill(ERR_SKILL_FIRE_EXPIRE, [](PlayerSelf& self) { self.Charges.SubFireCount(Now()); });
    Fill(ERR_SKILL_POWER_HIT_ACTIVE, [](PlayerSelf& self) { self.Auto.AddGongShaCount(); });
    Fill(ERR_SKILL_POWER_HIT_DONE, [](PlayerSelf& self) { self.Auto.SubGongShaCount(); });
    Fill(ERR_SKILL_POWER_DISABLE, [](PlayerSelf& self) { self.Auto.SubGongShaCount(); });
    EffectOf(ERR_SKILL_REPEL_COLLIDE).Fill([](u64 id) {
        if (PlayerSelf* const self = PlayerSelf::Get())
            self->Spells.EndRush();
        if (Player* const player =
                GameBaseBridge::RushSkillFailedShake() ? Managers::Role()->GetPlayerByGuid(id) : nullptr)
            ShakeRush(*player);
    });
    EffectOf(ERR_ITEM_PICKUP).Fill([](u64 role) { Managers::Role()->InsertDirtyItem(role); });
    return true;
}();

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
        GUIDataManager::Instance().AddTitle(title.id, IsForHero());
}

template <class Message>
void OnTitleGone(Message& title)
{
    GUIDataManager::Instance().DelTitle(title.title_id, IsForHero());
}

// ---- The hero

// It names the chains of all that are off.
void OnRecv_HeroSkillSwitchAck(HeroSkillSwitchAck& ack)
{
    PlayerHeroCL* const hero = PlayerHeroCL::Get();
    if (!hero || ack.hero_guid != hero->GetID())
        return;
    for (PlayerSkillInfo& skill : hero->m_PlayerSkillList)
        skill.Disable = skill.LinkID != 0 && std::ranges::count(ack.skill_id, skill.LinkID) > 0;
}

} // namespace

void HandleSkillMessages()
{
    Handlers::On<SkillAddAck2>(OnRecv_SkillAddAck2);
    Handlers::On<SkillDestroyAck>(OnRecv_SkillDestroyAck);
    Handlers::On<SkillProficiencyNtf2>(OnRecv_SkillProficiencyNtf2);
    Handlers::On<SkillSwitchAck>(OnRecv_SkillSwitchAck);
    Handlers::On<SkillCDChangedNtf>(OnRecv_SkillCDChangedNtf);
    Handlers::On<SpellFireNtf>(OnRecv_SpellFireNtf);
    Handlers::On<SkillCDPermenantChangedNtf>(
        [](SkillCDPermenantChangedNtf& ntf) { SkillCoolDowns::SetLasting(ntf.skill_id, ntf.new_cd); });
    Handlers::On<QuickBarSetNtf>(OnRecv_QuickBarSetNtf);
    Handlers::On<ShortcutNtf>(OnRecv_ShortcutNtf);
    Handlers::On<TitleAddAck>(OnRecv_TitleAddAck);
    Handlers::On<TitleRemove>(OnTitleGone<TitleRemove>);
    Handlers::On<TitleRemoveAck>(OnTitleGone<TitleRemoveAck>);
    Handlers::On<HeroSkillSwitchAck>(OnRecv_HeroSkillSwitchAck);
    Handlers::On<ToplistAck>([](ToplistAck& ack) { RankDataMgr::Instance().SetLevelRank(ack); });
    Handlers::On<GloryStateAck>([](GloryStateAck& ack) { AchieveDataMgr::Instance().OnRecv_GloryStateAck(ack); });
}

#include "game/player/hero_companion.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"
#include "game/player/around_player.h"
#include "game/player/tools.h"
#include "game/protocol/servant_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/protect_setting.h"
#include "game/stores/chat_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"

#include <algorithm>

using namespace protocol;

namespace {

const bool s_fillsMakePlayerHero = RoleManager::MakePlayerHero.Fill([]() -> NodeRef<Player> {
    return Node::Make<PlayerHeroCL>();
}) && HeroProtectConfigDataPool::UpdataHeroProtectData.Fill([] {
    if (PlayerHeroCL* const hero = PlayerHeroCL::Get())
        hero->LoadProtectSettingData();
});

} // namespace

// ---- What he is to do

void HeroControl::ChangeHeroState()
{
    const int next = m_CurHeroState == CLIENT_DUMMY_STATE_FIGHT     ? CLIENT_DUMMY_STATE_FOLLOW
                     : m_CurHeroState == CLIENT_DUMMY_STATE_IDLE    ? CLIENT_DUMMY_STATE_FIGHT
                     : m_CurHeroState == CLIENT_DUMMY_STATE_CONTROL ? CLIENT_DUMMY_STATE_FIGHT
                                                                    : CLIENT_DUMMY_STATE_IDLE;
    SetCurHeroState(next);
}

void HeroControl::GuardPlace()
{
    if (Managers::Role()->GetPlayerHeroGUID() != 0)
        SetCurHeroState(m_CurHeroState == CLIENT_DUMMY_STATE_PROTECT ? CLIENT_DUMMY_STATE_FOLLOW
                                                                     : CLIENT_DUMMY_STATE_PROTECT);
}

void HeroControl::SetCurHeroState(int state)
{
    m_CurHeroState = state;
    DummyStateSwitchReq request;
    request.dummy_guid = Managers::Role()->GetPlayerHeroGUID();
    request.state = u8(state);
    if (state == CLIENT_DUMMY_STATE_PROTECT) {
        const ::Tile place = Managers::Scene()->GetMouseTile();
        request.x = u16(m_HeroReqPosX = place.x);
        request.y = u16(m_HeroReqPosY = place.z);
    }
    m_Self.SendPkg(request);
}

void HeroControl::OnChangeHeroState(int state)
{
    m_CurHeroState = state;
    PlayerHeroCL* const hero = PlayerHeroCL::Get();
    if (!hero)
        return;
    hero->SetHeroState(state);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_HERO_CHANGESTATE, state, m_HeroReqPosX, m_HeroReqPosY);
}

// ---- Life

PlayerHeroCL* PlayerHeroCL::Get()
{
    const RoleManager* const roles = Managers::Role();
    return roles ? static_cast<PlayerHeroCL*>(roles->GetPlayerHero()) : nullptr;
}

void PlayerHeroCL::Init(uint64_t id)
{
    PlayerSelf::Init(id);
    ItemOwner::Hero = this;
    m_HeroPotions.OnAppear();
}

void PlayerHeroCL::OnDestroy()
{
    if (ItemOwner::Hero == this)
        ItemOwner::Hero = nullptr;
    PlayerSelf::OnDestroy();
}

void PlayerHeroCL::Update()
{
    m_HeroPotions.Update();
    ::Player::Update();
}

void PlayerHeroCL::SendPkg(const Layout& layout, const void* message)
{
    Modules::Net()->SendDummyPkg(DBID, layout, message);
}

// While the player leads him himself, only his place on the server changes.
void PlayerHeroCL::OnMoveAckNtf(int32_t x, int32_t y, int32_t moveType, bool forHero)
{
    if (m_ControlState != CLIENT_DUMMY_STATE_CONTROL)
        return ::Player::OnMoveAckNtf(x, y, moveType, forHero);
    ClearTakeGrid(forHero);
    TakeGrid(x, y, forHero);
    SetServerPos(x, y, false);
}

void PlayerHeroCL::UpdateState()
{
    if (GetCurStatus() == STATE_IDLE && HasJoinHit())
        SetCurStatus(STATE_JOINHIT);
    if (GetCurStatus() == STATE_BATIDLE)
        return BattleIdleProc();
    ::Player::UpdateState();
}

void PlayerHeroCL::WalkProc()
{
    m_Moving ? ::Player::WalkProc() : void(SetCurStatus(STATE_IDLE));
}

void PlayerHeroCL::RunProc()
{
    m_Moving ? ::Player::RunProc() : void(SetCurStatus(STATE_IDLE));
}

// ---- Potions, and the way home

GameProtectSettingData* PlayerHeroCL::HeroProtection::Settings() const
{
    return GameSettingParse::Instance().GetHeroProtectSettingData();
}

void PlayerHeroCL::HeroProtection::OnAppear()
{
    m_HeroAppearTick = Now();
    LoadProtectSettingData();
}

void PlayerHeroCL::HeroProtection::LoadProtectSettingData()
{
    constexpr size_t kHomeForHealth = 8, kHomeForMana = 9;
    Protection::LoadProtectSettingData();
    const GameProtectSettingData* const settings = Settings();
    if (!settings)
        return;
    for (const size_t i : {kHomeForHealth, kHomeForMana}) { // they name no potion
        SelfProtectData& rule = m_SelfProtectData[i];
        const bool isOn = i < settings->m_CheckData.size() && settings->m_CheckData[i];
        rule.Type = !isOn ? SelfProtectData::Off : i == kHomeForMana ? SelfProtectData::Mana : SelfProtectData::Health;
        rule.UseRate = settings->m_UseHPRate;
        rule.HpData = i < settings->m_HPData.size() ? uint32_t(settings->m_HPData[i]) : 0;
        rule.HPRate = i < settings->m_HPRateData.size() ? uint32_t(settings->m_HPRateData[i]) : 0;
    }
}

void PlayerHeroCL::HeroProtection::Update()
{
    constexpr int kFirstHome = 8;
    if (!m_Self.IsAlive())
        return;
    for (int i = 0; i < int(m_SelfProtectData.size()); ++i) {
        const SelfProtectData& rule = m_SelfProtectData[size_t(i)];
        if (rule.Type == SelfProtectData::Off || !IsTriggered(rule))
            continue;
        if (i >= kFirstHome)
            BackHero(i);
        else if (Now() - rule.UseTime > rule.DelayData && OnPreTriggerProtect(i) && !UseProtectItemOrUnpackItem(i))
            TellMissing(rule.ItemID, rule.Type == SelfProtectData::Mana);
    }
}

void PlayerHeroCL::HeroProtection::TellMissing(uint32_t item, bool isMana)
{
    constexpr uint32_t kInterval = 30000; // milliseconds
    constexpr int kBefore = 430, kAfter = 431;
    if (LAST_HINT_TICK && Now() - *LAST_HINT_TICK <= kInterval)
        return;
    LAST_HINT_TICK = Now();
    if (const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(item)))
        Prompts::Show(PromptKind::ChatLine, isMana ? LanguageText(kBefore) + row->Name + LanguageText(kAfter)
                                                   : row->Name + LanguageText(kBefore) + LanguageText(kAfter));
}

void PlayerHeroCL::HeroProtection::BackHero(int index)
{
    constexpr uint32_t kInterval = 10000, kAtLeast = 60000; // milliseconds
    constexpr int kTooEarly = 61, kGoesHome = 62;
    if (m_Self.GetProperty(role_hp) >= m_Self.GetProperty(role_max_hp) ||
        (LAST_BACKHEROTICK && Now() - *LAST_BACKHEROTICK <= kInterval))
        return;
    LAST_BACKHEROTICK = Now();
    if (Now() - m_HeroAppearTick <= kAtLeast)
        return ChatDataMgr::Instance().AddSystemInfo(LanguageText(kTooEarly));
    if (!OnPreTriggerProtect(index))
        return;
    Tools::HeroQuite(m_Self.DBID);
    ChatDataMgr::Instance().AddSystemInfo(LanguageText(kGoesHome));
}

bool PlayerHeroCL::HeroProtection::UNPackItemByItemID(uint32_t item)
{
    return item != 0 && GameItemData::Instance().HeroUNPackItemByItemID(uint16_t(item));
}

bool PlayerHeroCL::HeroProtection::SearchBag(const std::function<bool(const ItemGUIDataCL&)>& use)
{
    return std::ranges::any_of(GUIDataManager::Instance().m_HeroPackageData.Data, use);
}

#include "game/player/protection.h"

#include "game/lua/lua_manager.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/protect_setting.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

#include <algorithm>

using namespace around;
using namespace protocol;

namespace {

constexpr size_t kOnHit = 8; // this rule and the next act when he is hit

const bool s_fillsUpdataPlayerProtectData = GameProtectConfigDataPool::UpdataPlayerProtectData.Fill([] {
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->Potions.LoadProtectSettingData();
});

} // namespace

// ---- Rules

GameProtectSettingData* Protection::Settings() const
{
    return GameSettingParse::Instance().GetGameProtectSettingData();
}

void Protection::LoadProtectSettingData()
{
    GameProtectSettingData* const settings = Settings();
    if (!settings)
        return;
    for (int32_t& rate : settings->m_HPRateData)
        rate = std::min(rate, 100);
    for (size_t i = 0; i < m_SelfProtectData.size(); ++i) {
        m_SelfProtectData[i] = settings->WorkingRow(int(i), 0);
        m_SelfProtectData[i].UseTime = Now();
    }
}

bool Protection::IsTriggered(const SelfProtectData& rule) const
{
    constexpr int64_t kLarge = 10'000'000; // a product of more would lose its accuracy for the servers
    const bool isMana = rule.Type == SelfProtectData::Mana;
    const int64_t now = m_Self.GetProperty(isMana ? role_mp : role_hp);
    const int64_t most = std::max<int64_t>(m_Self.GetProperty(isMana ? role_max_mp : role_max_hp), 0);
    if (m_Self.IsStruckDown() || (most > 0 && now >= most))
        return false; // the threshold may lie above all that he has
    if (!rule.UseRate)
        return now < int64_t(rule.HpData);
    return now < (most > kLarge ? most / 100 * int64_t(rule.HPRate) : most * int64_t(rule.HPRate) / 100);
}

bool Protection::OnPreTriggerProtect(int index) const
{
    constexpr const char* kScript = "OnPreTriggerProtect";
    return !LuaManager::FunctionExist(kScript) ||
           LuaManager::CallFunctionAndReturn<bool>(kScript, index, std::to_string(m_Self.DBID));
}

void Protection::Update()
{
    if (!m_Self.IsAlive())
        return;
    for (size_t i = 0; i < kOnHit; ++i) {
        const SelfProtectData& rule = m_SelfProtectData[i];
        const bool isKept = rule.Type == SelfProtectData::Health || rule.Type == SelfProtectData::Mana;
        if (isKept && IsTriggered(rule) && Now() - rule.UseTime > rule.DelayData && OnPreTriggerProtect(int(i)))
            UseProtectItemOrUnpackItem(int(i));
    }
}

void Protection::SelfOnAttack(uint64_t attacker)
{
    constexpr uint32_t kInterval = 1000; // milliseconds
    constexpr const char* kScript = "IsNeedUseProtectItem";
    for (const size_t i : {kOnHit + 1, kOnHit}) {
        SelfProtectData& rule = m_SelfProtectData[i];
        if (rule.Type != SelfProtectData::HealthWhenHit || !IsTriggered(rule) || Now() - rule.UseTime <= kInterval ||
            !OnPreTriggerProtect(int(i)))
            continue;
        const bool isUsed = SearchBag([&](const ItemGUIDataCL& slot) {
            return slot.ItemID == int(rule.ItemID) &&
                   (!LuaManager::FunctionExist(kScript) ||
                    LuaManager::CallFunctionAndReturn<bool>(kScript, std::to_string(m_Self.DBID), int(i))) &&
                   UseIf(slot, rule, true);
        });
        if (!isUsed)
            UNPackItemByItemID(rule.ItemID);
        else if (m_Self.Settings.m_ReturnIfTriggerCombox9)
            break;
    }
    m_Self.Targets.CounterAttackProcess(attacker);
}

// ---- Things

bool Protection::SearchBag(const std::function<bool(const ItemGUIDataCL&)>& use)
{
    return std::ranges::any_of(GUIDataManager::Instance().m_PackageData.Data, use);
}

bool Protection::UNPackItemByItemID(uint32_t item)
{
    return item != 0 && GameItemData::Instance().UNPackItemByItemID(uint16_t(item));
}

bool Protection::UseIf(const ItemGUIDataCL& slot, SelfProtectData& rule, bool fits)
{
    const ITEM_INFO_64* const thing = fits ? GameItemData::Instance().GetItemInfoByIDNoTemp(slot.ItemGUID) : nullptr;
    if (!thing || thing->role != m_Self.DBID)
        return false;
    rule.UseTime = Now();
    return m_Self.UseItem(slot.ItemGUID);
}

bool Protection::UseProtectItemOrUnpackItem(int index)
{
    constexpr uint32_t kUnpackInterval = 1000; // milliseconds
    SelfProtectData& rule = m_SelfProtectData[size_t(index)];
    if (rule.ItemID != 0 &&
        SearchBag([&](const ItemGUIDataCL& slot) { return UseIf(slot, rule, slot.ItemID == int(rule.ItemID)); }))
        return true;
    if (!LuaManager::Instance().GetLuaGlobal("UseAllProtectItem", false))
        return UNPackItemByItemID(rule.ItemID);

    GameProtectSettingData* const settings = Settings();
    const std::vector<int32_t> offered = settings ? settings->Offered(index) : std::vector<int32_t>();
    if (SearchBag([&](const ItemGUIDataCL& slot) {
            return UseIf(slot, rule, slot.ItemID != 0 && std::ranges::count(offered, slot.ItemID) > 0);
        }))
        return true;
    if (rule.UnpackTick != 0 && Now() - rule.UnpackTick <= kUnpackInterval)
        return false;
    rule.UnpackTick = Now();
    return UNPackItemByItemID(rule.ItemID) || std::ranges::any_of(offered, [&](int32_t item) {
               return item != int32_t(rule.ItemID) && UNPackItemByItemID(uint32_t(item));
           });
}

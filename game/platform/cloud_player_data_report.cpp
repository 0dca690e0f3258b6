#include "game/platform/cloud_player_data_report.h"

#include "common/cipher_keys.h"
#include "common/digest.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/item_tables.h"
#include "game/gui/ui_manager.h"
#include "game/net/http_client_manager.h"
#include "game/net/net_manager.h"
#include "game/platform/urls_manager.h"
#include "game/player/player_self.h"
#include "game/roles/monster.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/custom_data.h"
#include "game/stores/game_item_data.h"
#include "game/util/device_utility.h"

#include "engine/core/clock.h"

#include <cstdlib>

using namespace protocol;

namespace {

constexpr uint32_t kEvery = 4999; // milliseconds
constexpr size_t K_REPORT_LIST_MAX_SIZE = 10;

const bool s_reports = UIManager::FrameSteps[UIManager::CloudReport].Fill([] {
    if (CloudMode::CloudClient)
        CloudPlayerDataReport::Instance().Update();
});
class ItemReporter : ItemView {
    void OnNewItem(const ITEM_INFO_64& item) override
    {
        const ItemDB* const row = CloudMode::CloudClient ? ItemDBMgr::Instance().Get(item.id) : nullptr;
        if (row && GameItemData::IsOf(item, ItemOwner::Player)) // others show theirs in the chat
            CloudPlayerDataReport::Instance().AddNewItem(item.guid, row->Name);
    }
} s_itemReporter;

int64_t Seconds()
{
    return engine::Clock::UtcMilliseconds() / 1000;
}

OrderedJson ListOf(const std::map<uint64_t, std::string>& monsters)
{
    OrderedJson list = OrderedJson::array();
    for (const auto& [id, name] : monsters)
        if (list.size() < K_REPORT_LIST_MAX_SIZE)
            list.push_back({{"name", name}});
    return list;
}

// Ids go out as real numbers of 15 digits.
double Real(uint64_t id)
{
    return std::strtod(fmt::format("{:.15g}", double(id)).c_str(), nullptr);
}

} // namespace

// ---- What happens

void CloudPlayerDataReport::Update()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_report_tick == 0)
        m_report_tick = now;
    if (now - m_report_tick <= kEvery)
        return;
    m_report_tick = now;
    ReportData(TIMED_REPORT);
}

void CloudPlayerDataReport::Death(const std::string& killer)
{
    m_killer_name = killer;
    ReportData(DEATH);
}

void CloudPlayerDataReport::PlayerAppear()
{
    if (!std::exchange(m_player_enter_map, false))
        return;
    m_player_move = false;
    ReportData(ENTER_MAP);
}

void CloudPlayerDataReport::AttackNewMonster(const Monster* target)
{
    if (!target || !CloudMode::CloudClient) // else nobody asks for it
        return;
    const std::string name = target->GetMonsterName(true);
    m_attacked_monsters.emplace(target->DBID, name);
    m_wounded_monsters.emplace(target->DBID, name);
}

void CloudPlayerDataReport::KillNewMonster(const Monster* target)
{
    if (!target || !CloudMode::CloudClient)
        return;
    m_killed_monsters.emplace(target->DBID, target->GetMonsterName(true));
    m_wounded_monsters.erase(target->DBID);
}

void CloudPlayerDataReport::AddNewItem(uint64_t guid, const std::string& name)
{
    if (GameStatus::Instance().m_IsEnterMap)
        m_new_items[guid] = {name, Seconds()};
}

// ---- The report

int64_t CloudPlayerDataReport::Gain(int64_t& before, int64_t now)
{
    if (before == 0)
        before = now;
    return std::max<int64_t>(now - std::exchange(before, now), 0);
}

void CloudPlayerDataReport::ReportData(ReportType type)
{
    const PlayerSelf* const player = PlayerSelf::Get();
    if (!CloudMode::CloudClient || !player)
        return;
    const auto own = [player](auto attribute) { return player->GetProperty(attribute); };
    const int64_t gold = Gain(m_gold, own(role_gold)), ingot = Gain(m_ingot, own(role_ingot)),
                  integral = Gain(m_integral, own(role_integral)), level = Gain(m_level, own(role_level));
    const GameSceneManager& scene = *Managers::Scene();
    const ServerTile place = scene.Map.ToServer(player->m_ServerPos);
    const bool isStanding = m_player_px == 0 || m_player_py == 0 || (m_player_px == place.x && m_player_py == place.y);
    m_player_px = place.x;
    m_player_py = place.y;
    const auto items = std::exchange(m_new_items, {});
    const Names killed = std::exchange(m_killed_monsters, {}), wounded = std::exchange(m_wounded_monsters, {});
    const std::string killer = std::exchange(m_killer_name, {});
    const bool hasMoved = std::exchange(m_player_move, false);
    Names engaged = m_attacked_monsters;
    std::erase_if(engaged, [this](const auto& one) { return m_last_attacked_monsters.contains(one.first); });
    m_last_attacked_monsters = std::exchange(m_attacked_monsters, {});
    if (type == TIMED_REPORT && isStanding && gold + ingot + integral + level == 0 && items.empty() && killed.empty() &&
        wounded.empty() && engaged.empty())
        return;

    OrderedJson itemList = OrderedJson::array();
    for (const auto& [id, item] : items)
        if (itemList.size() < K_REPORT_LIST_MAX_SIZE)
            itemList.push_back({{"itemName", item.name}, {"itemTime", item.get_time}});
    int32_t rebirths = 0;
    PlayerSelfCustomData::Own().GetINTData("reinNum", rebirths);
    const CloudConfig& cloud = CloudConfig::Instance();
    constexpr int kGame = 13;
    const OrderedJson body = {{"bagWeight", own(role_weight)},
                              {"bindGold", own(role_bind_gold)},
                              {"bindIngot", own(role_bind_ingot)},
                              {"brawn", own(role_brawn)},
                              {"currentLocation", scene.GetMapName()},
                              {"equipWeight", own(role_equip_weight)},
                              {"exp", own(role_exp)},
                              {"extraInfo", OrderedJson::object()},
                              {"gameServerId", cloud.zone_id},
                              {"gameInfoId", kGame},
                              {"gold", own(role_gold)},
                              {"goldByAdd", gold},
                              {"hp", own(role_hp)},
                              {"ingot", own(role_ingot)},
                              {"ingotByAdd", ingot},
                              {"integral", own(role_integral)},
                              {"integralByAdd", integral},
                              {"isLevelUp", int(level > 0)},
                              {"itemCount", items.size()},
                              {"itemList", std::move(itemList)},
                              {"job", own(role_job)},
                              {"killerName", killer},
                              {"level", own(role_level)},
                              {"monsterList", ListOf(killed)},
                              {"monsterListCount", killed.size()},
                              {"attackMonsterList", ListOf(wounded)},
                              {"mp", own(role_mp)},
                              {"platformUserId", GameStatus::Instance().m_CurLoginUserID},
                              {"playerId", Real(player->GetID())},
                              {"playerName", player->m_RoleProperty.roleName},
                              {"reinLevel", rebirths},
                              {"reportTime", Seconds()},
                              {"reportType", int(type)},
                              {"spaceResourceId", Real(cloud.cloud_space_resource_id)},
                              {"traceId", cloud.cloud_trace_id},
                              {"warehouseGold", own(role_gold_deposit)},
                              {"willMonsterList", ListOf(engaged)},
                              {"isMove", int(hasMoved)},
                              {"x", place.x},
                              {"y", place.y}};
    Send(body.dump());
}

void CloudPlayerDataReport::Send(std::string body)
{
    const CloudConfig& cloud = CloudConfig::Instance();
    const std::string tag = fmt::format("CLOUD_PLAYER_DATA_REPORT_{}", seq++);
    const std::string address =
        cloud.cloud_game_player_data_report_domain.empty()
            ? UrlsManager::Instance().GetUrlByUrlType(URL_TYPE::MONITOR) + "/api/telegrafLog/cloudGames/reportV2"
            : cloud.cloud_game_player_data_report_domain;
    if (cloud.cloud_online_debug)
        Managers::Net()->CloudLog(fmt::format("[{}] Url:{} Send:\n{}", tag, address, body));
    const std::string sign =
        common::Md5Hex(common::CipherKeys::Get("cloud_report.key") + DeviceUtility::GetNowTime("%Y%m%d%H%M"));
    HttpClientManager::Instance().Post(
        address, body, tag, {{"Content-Type", "application/json;charset=utf-8"}, {"sign", sign}},
        [](int code, const std::string& sent, const std::string& url, const std::optional<std::string>& reply) {
            constexpr int kDone = 200;
            CDebug::Log("game report receive data = {0}", reply.value_or(""));
            if (NetManager* const net = Managers::Net(); net && code != kDone)
                net->CloudLog(
                    fmt::format("[{}] Error: http_code={}, url={}, msg={}", sent, code, url, reply.value_or("")));
        });
}

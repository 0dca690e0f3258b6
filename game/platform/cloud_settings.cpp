#include "game/platform/cloud_settings.h"

#include "common/base64.h"
#include "common/compression.h"
#include "common/json.h"
#include "game/base/debug.h"
#include "game/framework/managers.h"
#include "game/platform/game_report.h"
#include "game/player/assistant_ai.h"
#include "game/player/player_self.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/cloud_config.h"
#include "game/session/game_status.h"
#include "game/settings/auto_battle_config.h"
#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"
#include "game/settings/custom_data.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_classes.h"
#include "game/settings/item_setting.h"
#include "game/settings/protect_setting.h"
#include "game/settings/setting_data_ext.h"
#include "game/util/values/json_extension.h"

#include "engine/core/device.h"

#include <fmt/ranges.h>

namespace {

// ---- One description of each group serves both ways. Lists keep their length: the file may know fewer entries.

struct Writer {
    OrderedJson& json;

    static OrderedJson Value(const Truth& value) { return value.value; }
    template <class T>
    static OrderedJson Value(const T& value)
    {
        return value;
    }
    template <class T>
    static OrderedJson Value(const std::vector<T>& list)
    {
        OrderedJson values = OrderedJson::array();
        for (const T& value : list)
            values.push_back(Value(value));
        return values;
    }
    template <class T>
    void operator()(const char* name, const T& value)
    {
        json[name] = Value(value);
    }
};

struct Reader {
    const nlohmann::json& json;

    static void Take(const nlohmann::json& given, Truth& value) { JsonExtension::Read(given, value.value); }
    template <class T>
    static void Take(const nlohmann::json& given, T& value)
    {
        if constexpr (requires { value.size(); } && !std::is_same_v<T, std::string>)
            for (size_t i = 0; given.is_array() && i < std::min(given.size(), value.size()); ++i)
                Take(given[i], value[i]);
        else
            JsonExtension::Read(given, value);
    }
    template <class T>
    void operator()(const char* name, T& value)
    {
        if (const auto given = json.find(name); given != json.end())
            Take(*given, value);
    }
};

// Of these switches only what belongs to the fight plays on.
void Visit(GameBasicSetting& basic, Writer write)
{
    write("m_BasicSettingData", basic.m_BasicSettingData);
}
void Visit(GameBasicSetting& basic, Reader read)
{
    std::array<bool, 100> given = basic.m_BasicSettingData;
    read("m_BasicSettingData", given);
    for (const int index : {SHOWCHISHAALWAYS, ITEMOVERLAP, GEWEICISHA, ZHOUWEICISHAM, ZHOUWEICISHAP})
        basic.m_BasicSettingData[size_t(index)] = given[size_t(index)];
}

template <class Way>
void Visit(GameProtectSettingData& rows, Way way)
{
    way("m_UseHPRate", rows.m_UseHPRate);
    for (int row = 0; row < GameProtectSettingData::PROTECT_DATA_COUNT; ++row)
        way(fmt::format("m_Combox{}ItemID", row).c_str(), rows.Offered(row));
    way("m_HPData", rows.m_HPData);
    way("m_HPRateData", rows.m_HPRateData);
    way("m_DelayTime", rows.m_DelayTime);
    way("m_CheckData", rows.m_CheckData);
    way("m_SelectDataIndex", rows.m_SelectDataIndex);
}

template <class Way>
void Visit(GameBattleSettingData& battle, Way way)
{
    way("m_BattleSettingData", battle.m_BattleSettingData);
    way("m_SelectIndex", battle.m_SelectIndex);
    way("m_DelayTime", battle.m_DelayTime);
}

template <class Way>
void VisitKinds(GameItemSettingData& items, Way way)
{
    way("m_PickAllItem", items.m_PickAllItem);
    way("m_ShowAllItemName", items.m_ShowAllItemName);
    way("m_Auto", items.m_Auto);
    way("m_Gold", items.m_Gold);
    way("m_Material", items.m_Material);
    way("m_Other", items.m_Other);
    way("m_Consume", items.m_Consume);
    way("m_Warrior", items.m_Warrior);
    way("m_Mage", items.m_Mage);
    way("m_Tao", items.m_Tao);
    way("m_Level", items.m_Level);
}
void Visit(GameItemSettingData& items, Writer write)
{
    VisitKinds(items, write);
    std::vector<uint32_t> picked;
    for (const auto& [id, isPicked] : DroppedItems::m_AutoPickNameMap)
        if (isPicked)
            picked.push_back(id);
    std::ranges::sort(picked);
    if (!DroppedItems::m_AutoPickNameMap.empty())
        write("m_AutoPickID", picked);
}
void Visit(GameItemSettingData& items, Reader read)
{
    VisitKinds(items, read);
    DroppedItems::m_AutoPickNameMap.clear();
    if (const auto picked = read.json.find("m_AutoPickID"); picked != read.json.end() && picked->is_array())
        for (const nlohmann::json& id : *picked)
            DroppedItems::m_AutoPickNameMap[uint32_t(JsonExtension::AsInt(id))] = true;
}

void Visit(GameItemSettingData2&, Writer write)
{
    const std::string bytes =
        Managers::Role()->m_EnableCustomFilterMethods ? GameItemConfigData2Pool::Instance().ToBytes() : "";
    if (bytes.empty())
        return;
    write("data", common::EncodeBase64(common::ZlibPack(bytes)));
    write("raw_size", bytes.size());
}
void Visit(GameItemSettingData2&, Reader read)
{
    std::string data;
    read("data", data);
    if (const std::optional<std::string> packed = common::DecodeBase64(data); packed && !packed->empty())
        GameItemConfigData2Pool::Instance().FromBytes(common::ZlibUnpack(*packed));
}

void Visit(GameSettingDataExt& more, Writer write)
{
    write("data", more.SaveToString());
}
void Visit(GameSettingDataExt& more, Reader read)
{
    std::string data;
    read("data", data);
    if (!more.LoadFromString(data))
        throw std::runtime_error("no further switches");
}

// ---- The groups, in the file's order

struct Section {
    const char* name;
    SettingsFile& group;
    void (*read)(const nlohmann::json& section);
    OrderedJson (*write)(); // null when the role has none
};

template <class Pool>
Section Of(const char* name)
{
    return {name, Pool::Instance(),
            [](const nlohmann::json& section) { Visit(*Pool::Instance().Get(), Reader{section}); },
            [] {
                OrderedJson section = OrderedJson::object();
                auto* const record = Pool::Instance().Get();
                if (record)
                    Visit(*record, Writer{section});
                return record && !section.empty() ? section : OrderedJson();
            }};
}

const std::array<Section, 7>& Sections()
{
    static const std::array<Section, 7> sections = {
        Of<GameBasicConfigDataPool>("GameBasicSetting"),     Of<GameProtectConfigDataPool>("GameProtectSetting"),
        Of<HeroProtectConfigDataPool>("HeroProtectSetting"), Of<GameBattleConfigDataPool>("GameBattleSettingData"),
        Of<GameItemConfigDataPool>("GameItemSettingData"),   Of<GameItemConfigData2Pool>("GameItemSettingData2"),
        Of<GameConfigDataExtPool>("GameSettingDataExt")};
    return sections;
}

const bool s_reads = SettingsFile::TakeFromCloud.Fill([](SettingsFile& group) {
    const CloudGameConfig* const config = CloudConfig::Instance().GetCloudConfigPtr();
    const auto section = std::ranges::find(Sections(), &group, [](const Section& one) { return &one.group; });
    if (!config || section == Sections().end())
        return;
    const auto given = config->GameSetting->find(section->name);
    if (given == config->GameSetting->end() || !given->is_object())
        return;
    if (Guarded(fmt::format("{} from the phone: ", section->name), [&] { section->read(*given); }))
        group.Save();
});

// ---- What the player's role does by itself

OrderedJson GlobalVar(PlayerSelf& player)
{
    const RoleManager& roles = *Managers::Role();
    const GameStatus& status = GameStatus::Instance();
    OrderedJson values = {{"IsAutoAttac", player.Auto.IsAutoAttac()},
                          {"CurrentMapKeyName", Managers::Scene()->GetMapKeyName()},
                          {"AllowAutoPickUpItem", roles.m_AllowAutoPickUpItem},
                          {"PickUpAllItem", status.m_PickUpAllItem},
                          {"EnableCustomFilterMethods", roles.m_EnableCustomFilterMethods},
                          {"DisallowRemoteAutoPick", status.m_DisallowRemoteAutoPick},
                          {"NoPickUpWhenMonstersAround", status.m_NoPickUpWhenMonstersAround},
                          {"CustomMonsterDistance", status.m_CustomMonsterDistance}};
    if (status.m_ToggleAutoBattleLogic)
        values["AutoBattleConfiguration"] = CustomAutoBattleConfiguration::Own().toJson();
    values["UnAttackMonsterSet"] = roles.GetUnableAttackMonster();
    values["MobilePracticeSkillID"] = status.m_MobilePracticeSkillID;
    values["AutoUseSkillLinkID"] = fmt::format("{}", fmt::join(player.Auto.AutoSkillLinks(), ","));
    values["ForbidSkills"] = player.Costs.GetForbidSkills();
    values["ForbidUseNormalAttack"] = player.Targets.GetForbidAttackRoleIdSkillId();
    values["AOEAroundCount"] = player.Assistant().m_AOEAroundCount;
    values["CounterAttackType"] = RoleDataManager::Instance().CounterAttackType;
    values["CounterAttackSkillLinkID"] = player.Targets.m_CounterAttackSkillLinkId;
    values["CurHeroState"] = player.Hero.GetCurHeroState();
    values["AutoAttackSearchPlayer"] =
        fmt::format("{},{}", int(roles.m_SearchPlayer), int(roles.m_SearchPlayerDistance));
    return values;
}

OrderedJson Report(const GameReport::GameReportData& report)
{
    return {{"url", report.url}, {"data", report.data}};
}

} // namespace

std::string MakeCloudGameConfig()
{
    PlayerSelf* const player = PlayerSelf::Get();
    if (!player)
        return {};
    OrderedJson settings = OrderedJson::object();
    for (const Section& section : Sections())
        if (OrderedJson values = section.write(); !values.is_null())
            settings[section.name] = std::move(values);
    const GameReport& reports = GameReport::Instance();
    const PlayerSelfCustomData& custom = PlayerSelfCustomData::Own();
    const OrderedJson config = {
        {"GlobalVar", GlobalVar(*player)},
        {"GameSetting", std::move(settings)},
        {"ReportData",
         {{"gametime", Report(reports.GetGameTimeSendReportData())},
          {"start", Report(reports.GetStartSendReportData())},
          {"day", GameReport::GetDay()},
          {"launcher_type", int(GameStatus::Instance().m_LauncherType)},
          {"gametime_last_report_tick", reports.GetGameTimeLastReportTick()}}},
        {"CustomData", {{"int", OrderedJson(custom.GetIntData())}, {"string", OrderedJson(custom.GetStringData())}}},
        {"Version", "Android|" + engine::Device::Fact("version")}};
    return config.dump();
}

// CL: how roles look in the world. Fashion, shapes that all wear, what stands beside names, numbers of damage, pictures
// and bars over heads.
#include "common/json.h"
#include "game/base/timer_manager.h"
#include "game/data/look_tables.h"
#include "game/gui/color_utility.h"
#include "game/overhead/scene_talk.h"
#include "game/overhead/ui_bind_to_role.h"
#include "game/player/player_self.h"
#include "game/protocol/role_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/window_arguments.h"
#include "game/session/game_status.h"
#include "game/util/guid_utility.h"

#include "common/text.h"

#include <algorithm>

using namespace protocol;

namespace {

RoleManager& Roles()
{
    return *Managers::Role();
}

RoleDataManager& Settings()
{
    return RoleDataManager::Instance();
}

// None for anyone else than a player in view.
Player* PlayerOf(ScriptGuid guid)
{
    return GUIDUtility::IS_CLIENT_PLAYER_GUID(guid) ? Roles().GetPlayerByGuid(guid) : nullptr;
}

template <class Function>
void ForPlayer(ScriptGuid guid, Function function)
{
    if (Player* const player = PlayerOf(guid))
        function(*player);
}

RDColor Rgb(int r, int g, int b)
{
    return {r, g, b, 255};
}

// ---- Fashion

bool ShowsFashion(ScriptGuid guid, bool RoleDataManager::FashionSwitches::* own, role_attr others)
{
    if (guid == Roles().GetPlayerSelfID())
        return Settings().m_OwnFashion.*own;
    const Player* const player = Roles().GetPlayerByGuid(guid);
    return player && player->m_RoleProperty.Property[others];
}

template <Declared Request>
void AskForFashion(ItemOwner* owner, bool show)
{
    if (!owner)
        return;
    Request request;
    request.enable = show;
    owner->SendPkg(request);
}

bool FashionInfo(int id)
{
    const FashionDB* const row = FashionDBMgr::Instance().Get(uint32_t(id));
    return row &&
           Return(LuaTable::Of(LuaTable::Of(1, row->ClothModelID, 0, 0),
                               LuaTable::Of(row->BigIconWeaponsShow, row->WeapModelID, row->WeapOffX, row->WeapOffY),
                               LuaTable::Of(row->BigIconHairShow, row->HairModelID, row->HairOffX, row->HairOffY),
                               LuaTable::Of(row->BigIconWingShow, row->WingModelID, row->WingOffX, row->WingOffY),
                               LuaTable::Of(row->BigIconHatShow, row->HatID, row->HatOffX, row->HatOffY),
                               LuaTable::Of(row->BigIconSheildShow, row->SheildID, row->SheildOffX, row->SheildOffY)));
}

const ClMembers s_fashion = {
    Member("GetPlayerShowFashion",
           [](ScriptGuid guid) {
               return ShowsFashion(guid, &RoleDataManager::FashionSwitches::clothes, role_fashion_switch);
           }),
    Member("GetPlayerShowWeaponFashion",
           [](ScriptGuid guid) {
               return ShowsFashion(guid, &RoleDataManager::FashionSwitches::weapon, role_fashion_weapon_switch);
           }),
    Member("ShowFashion", [](bool show) { AskForFashion<FashionReq>(ItemOwner::Player, show); }),
    Member("ShowWeapFashion", [](bool show) { AskForFashion<FashionWeaponReq>(ItemOwner::Player, show); }),
    Member("HeroShowFashion", [](bool show) { AskForFashion<FashionReq>(ItemOwner::Hero, show); }),
    Member("HeroShowWeapFashion", [](bool show) { AskForFashion<FashionWeaponReq>(ItemOwner::Hero, show); }),
    Member("GetShowFashion", [] { return Settings().m_OwnFashion.clothes; }),
    Member("GetShowWeapFashion", [] { return Settings().m_OwnFashion.weapon; }),
    Member("HeroGetShowFashion", [] { return Settings().m_HeroFashion.clothes; }),
    Member("HeroGetShowWeapFashion", [] { return Settings().m_HeroFashion.weapon; }),
    Member("ShowOtherFashion", [](bool show) { Settings().m_ViewedFashion.clothes = show; }),
    Member("ShowOtherWeapFashion", [](bool show) { Settings().m_ViewedFashion.weapon = show; }),
    Member("GetOtherShowFashion", [] { return Settings().m_ViewedFashion.clothes; }),
    Member("GetOtherShowWeapFashion", [] { return Settings().m_ViewedFashion.weapon; }),
    Member("GetFashionInfo", FashionInfo),
};

// ---- Shapes that all wear, and who is drawn

void TakeModels(RoleDataManager::Uniform& models, std::string_view list)
{
    const auto parts = common::Split(list, ',');
    for (size_t i = 0; i < std::min(parts.size(), models.size()); ++i)
        models[i] = common::WholeNumber<uint32_t>(parts[i]).value_or(0);
}

void SetUniform(std::string_view male, std::string_view female, int job)
{
    if (job < 1 || job > 4)
        return;
    TakeModels(Settings().UniformAvatarMale[size_t(job)], male);
    TakeModels(Settings().UniformAvatarFemale[size_t(job)], female);
}

const ClMembers s_models = {
    Member("SetPlayerUniformAvatar",
           [](std::string_view male, std::string_view female) {
               for (int job = 1; job <= 4; ++job)
                   SetUniform(male, female, job);
           }),
    Member("SetPlayerUniformAvatarWithJob", SetUniform),
    Member("SetMonsterUniformAvatar",
           [](std::string_view models) { TakeModels(Settings().UniformAvatarMonster, models); }),
    Member("SetMonsterIgnoreUniformAvatar",
           [](ScriptGuid guid, bool ignore) {
               if (Monster* const monster = Roles().GetMonster(guid, false))
                   monster->m_IgnoreUniformAvatar = ignore;
           }),
    Member("RoleSetDrawAvatar",
           [](ScriptGuid guid, bool shown) {
               if (Role* const role = Roles().FindRole(guid))
                   role->m_IsDrawWanted = shown;
           }),
    Member("ForceServantShowAvatar",
           [](bool force) {
               for (Monster* const monster : Roles().GetAllMonsters())
                   if (monster->IsAlive() && monster->IsMyServant())
                       monster->m_ForeceShowAvatar = force;
           }),
};

// ---- Names

void SetHeroColor(const RDColor& color)
{
    Roles().m_HeroNameColor = color;
}

NameSide& SideOf(Player& player, int side)
{
    return player.m_NameSides[side == 0 ? 0 : 1];
}

// An array of texts; anything else changes nothing.
bool SetMarks(std::string_view names)
{
    const nlohmann::json read = nlohmann::json::parse(names, nullptr, false);
    if (read.is_discarded())
        CDebug::LogError("SetShowMarkRoleList toJson is error:{0}", names);
    if (!read.is_array())
        return false;
    std::vector<std::string>& marked = Settings().m_ShowMarkRoleVec;
    marked.clear();
    for (const nlohmann::json& name : read)
        if (name.is_string())
            marked.push_back(name.get<std::string>());
    return true;
}

const ClMembers s_names = {
    Member("SetHeroColor", [](std::string_view color) { SetHeroColor(ColorUtility::GetColor(color)); }),
    Member("SetHeroColorRGB", [](int r, int g, int b) { SetHeroColor(Rgb(r, g, b)); }),
    Member("SetForcePlayerNameColorRGB",
           [](ScriptGuid guid, bool force, int r, int g, int b) {
               ForPlayer(guid, [&](Player& player) {
                   player.m_IsForceNameColor = force;
                   player.m_ForceNameColor = Rgb(r, g, b);
               });
           }),
    Member("SetOtherPlayerName",
           [](ScriptGuid guid, std::string_view name) {
               ForPlayer(guid, [&](Player& player) {
                   if (!player.IsPlayerSelf())
                       player.SetName(name);
               });
           }),
    Member("SetTextNearPlayerName",
           [](ScriptGuid guid, std::string text) {
               ForPlayer(guid, [&](Player& player) { player.m_TextNearName = std::move(text); });
           }),
    Member("SetTextNearPlayerNameColor",
           [](ScriptGuid guid, int r, int g, int b) {
               ForPlayer(guid, [&](Player& player) { player.m_NearNameColor = Rgb(r, g, b); });
           }),
    Member("SetPlayerNameSideText",
           [](ScriptGuid guid, std::string text, int side, int x, int y, uint32_t color, int layer) {
               ForPlayer(guid, [&](Player& player) {
                   SideOf(player, side).text = {std::move(text), x, y, RDColor(color), layer};
               });
           }),
    Member("SetPlayerNameSideImage",
           [](ScriptGuid guid, uint32_t image, int side, int x, int y, int layer) {
               ForPlayer(guid, [&](Player& player) { SideOf(player, side).image = {image, x, y, layer}; });
           }),
    Member("SetPlayerNameSideMagic",
           [](ScriptGuid guid, uint32_t image, int side, int x, int y, uint32_t interval, int layer) {
               ForPlayer(guid, [&](Player& player) {
                   SideOf(player, side).magic = {{image, x, y, layer}, std::max(interval, 1u)};
               });
           }),
    Member("SetPlayerEventImageParam",
           [](ScriptGuid guid, uint32_t first, uint32_t last, uint32_t interval, float scaleX, float scaleY) {
               ForPlayer(guid, [&](Player& player) {
                   player.SetEventImageParam(first, last, interval, scaleX, scaleY, TimerManager::Instance().g_curTime);
               });
           }),
    Member("SetShowMarkRoleList", SetMarks),
    Member("GetPlayerSelfGUID", [] { return std::to_string(Roles().GetPlayerSelfID()); }),
};

// ---- Numbers of damage

template <auto List, class Value>
void SetTenth(int index, Value value)
{
    if (index >= 0 && index < 10)
        (Roles().*List)[size_t(index)] = std::move(value);
}

const ClMembers s_numbers = {
    Member("SetUserRoleHurtImage", SetTenth<&HurtNumberLooks::m_OtherAttachHurtImageID, int64_t>),
    Member("SetUserRoleHurtImage2", SetTenth<&HurtNumberLooks::m_OtherAttachHurtImageIDEx, int64_t>),
    Member("SetUserRoleHurtNumImageName", SetTenth<&HurtNumberLooks::m_OtherAttachHurtNumImg, std::string>),
    Member("SetUserRoleHurtNumImageName2", SetTenth<&HurtNumberLooks::m_OtherAttachHurtNumImgEx, std::string>),
    Member("SetHurtPictureNumOffset",
           [](int type, int pictureX, int pictureY, int numberX, int numberY) {
               if (type >= 0 && type < hurt_type_end)
                   Roles().m_PictureNumOffset[size_t(type)] = {pictureX, pictureY, numberX, numberY};
           }),
    Member("SetFixedCriticalHitOffset",
           [](uint32_t index, int pictureX, int pictureY, int numberX, int numberY) {
               Settings().SetFixedCriticalHitOffset(index, {pictureX, pictureY}, {numberX, numberY});
           }),
    Member("SetRoleHurtNum",
           [](ScriptGuid guid, int value, int type, int direction) {
               if (Role* const role = Roles().FindRole(guid))
                   role->SetHurtNum(value, HurtType(type), direction);
           }),
};

// ---- Pictures and bars over heads

int CreateBindRoleImage(ScriptGuid guid, int64_t first, int64_t last, int x, int y, uint32_t color, float anchorX,
                        float anchorY, int loops, int delay)
{
    Role* const role = Roles().FindRole(guid);
    return role ? role->CreateBindRoleImage({first, last, x, y, color, anchorX, anchorY, loops, delay}) : -1;
}

// What the action needs stands in LuaArg; one value that is missing, and nothing happens.
int AddActionToBindRole(ScriptGuid guid, int tag)
{
    Role* const role = Roles().FindRole(guid);
    const auto values = LuaManager::Instance().GetLuaArg<LuaTable>();
    bool isWhole = role != nullptr;
    const auto read = [&](const char* name, auto& field) {
        const auto value = isWhole ? values.Find<double>(name) : std::nullopt;
        isWhole &= value.has_value();
        if (value)
            field = static_cast<std::remove_reference_t<decltype(field)>>(*value);
    };
    NodeAction action;
    read("_Flag", action.nFlag);
    read("_Time", action.nTime);
    action.nTime = std::max(action.nTime, 1);
    if (action.IsScaleAction()) {
        read("_SrcScaleX", action.nSrcScaleX);
        read("_SrcScaleY", action.nSrcScaleY);
        read("_TarScaleX", action.nTarScaleX);
        read("_TarScaleY", action.nTarScaleY);
    }
    if (action.IsRotateAction()) {
        read("_SrcAngle", action.nSrcAngle);
        read("_TarAngle", action.nTarAngle);
    }
    if (action.IsTransAction()) {
        read("_SrcPosX", action.nSrcPosX);
        read("_SrcPosY", action.nSrcPosY);
        read("_TarPosX", action.nTarPosX);
        read("_TarPosY", action.nTarPosY);
    }
    if (action.IsColorAction()) {
        read("_SrcColor", action.nSrcColor);
        read("_TarColor", action.nTarColor);
    }
    if (action.IsAlphaAction()) {
        read("_SrcAlpha", action.nSrcAlpha);
        read("_TarAlpha", action.nTarAlpha);
    }
    if (!isWhole)
        return -1;
    role->AddBindRoleAction(tag, action);
    return 0;
}

template <class Function>
void ForBar(ScriptGuid guid, std::string_view id, Function function)
{
    Player* const player = PlayerOf(guid);
    if (UIRenderItem* const item = player ? player->BoundItems().Find(id) : nullptr)
        function(*item);
}

const ClMembers s_overhead = {
    Member("CreateBindRoleImage", CreateBindRoleImage),
    Member("AddActionToBindRole", AddActionToBindRole),
    Member("CreateUIRenderItem",
           [](ScriptGuid guid, std::string_view id, int64_t front, int64_t back, int x, int y) {
               Player* const player = PlayerOf(guid);
               return player && player->BoundItems().CreateUIRenderItem(id, front, back, x, y);
           }),
    Member("DeleteUIRenderItem",
           [](ScriptGuid guid, std::string_view id) {
               ForPlayer(guid, [&](Player& player) { player.BoundItems().DeleteUIRenderItem(id); });
           }),
    Member(
        "DeleteAllUIRenderItem",
        [](ScriptGuid guid) { ForPlayer(guid, [](Player& player) { player.BoundItems().DeleteAllUIRenderItem(); }); }),
    Member("SetItemFrontImage",
           [](ScriptGuid guid, std::string_view id, int64_t image, uint32_t color) {
               ForBar(guid, id, [&](UIRenderItem& bar) { bar.SetItemFrontImage(image, RDColor(color)); });
           }),
    Member("SetItemBackImage",
           [](ScriptGuid guid, std::string_view id, int64_t image, uint32_t color) {
               ForBar(guid, id, [&](UIRenderItem& bar) { bar.SetItemBackImage(image, RDColor(color)); });
           }),
    Member("SetItemMaxValue",
           [](ScriptGuid guid, std::string_view id, int value) {
               ForBar(guid, id, [&](UIRenderItem& bar) { bar.SetItemMaxValue(value); });
           }),
    Member("SetItemCurValue",
           [](ScriptGuid guid, std::string_view id, int value) {
               ForBar(guid, id, [&](UIRenderItem& bar) { bar.SetItemCurValue(value); });
           }),
    Member("SetItemOffset", [](ScriptGuid guid, std::string_view id, int x,
                               int y) { ForBar(guid, id, [&](UIRenderItem& bar) { bar.SetOffset(x, y); }); }),
    Member("SetItemShowText",
           [](ScriptGuid guid, std::string_view id, bool show) {
               ForBar(guid, id, [&](UIRenderItem& bar) { bar.SetItemShowText(show); });
           }),
    Member("AddMultiHPColor",
           [](uint32_t bar, uint32_t lost) {
               auto& colors = Settings().m_MultiHPColors;
               if (std::ranges::find(colors, bar, &std::pair<uint32_t, uint32_t>::first) == colors.end())
                   colors.emplace_back(bar, lost);
           }),
    Member("SetRoleTalkBubbleConfig",
           [](std::string_view style) { return RoleTalkBubbleConfig::Instance().setConfig(style); }),
};

// ---- The rest

const ClMembers s_others = {
    Member("SetHideRoleFlag", [](int flag) { Roles().SetHideRoleFlag(flag); }),
    Member("WhetherShowPlayerHP", [](int value) { GameStatus::Instance().m_ShowPlayerHP = value; }),
    Member("SetRoleBuffColor",
           [](int index, int r, int g, int b, int a) {
               if (index >= 0 && index < 256)
                   Settings().ROLE_BUFF_COLOR_SETTING[size_t(index)] = {float(r) / 255, float(g) / 255, float(b) / 255,
                                                                        float(a) / 255};
           }),
    Member("SetPlayGatherAnim",
           [](bool gathers) {
               if (Player* const self = Roles().GetPlayerSelf())
                   self->SetCurStatus(gathers ? STATE_GATHER : STATE_IDLE);
           }),
    // Scripts call them, and nothing happens.
    Member("SetSelctDrawColor", [](int, int, int, int) {}),
    Member("SetCurFont", [](std::string_view) {}),
    Member("TextOutEx", [](std::string_view, int, int, std::string_view, uint32_t) {}),
    Member("DrawImage", [](int, int, int64_t) {}),
    Member("SetEquipMagic", [](ScriptGuid, int, int) {}),
    Member("SetMonsterNameColorByLevel", [](int, int, int, int, int) { return false; }),
};

} // namespace

#include "game/roles/role_sounds.h"

#include "game/data/item_tables.h"
#include "game/models/animation_script.h"
#include "game/models/audio_define.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/sound_manager.h"
#include "game/util/guid_utility.h"

namespace {

const ItemDB* WeaponOf(const Role& role)
{
    return ItemDBMgr::Instance().Get(uint16_t(role.m_RoleProperty.WeaponItemID));
}

int32_t PlayAt(const glm::vec3& place, std::string name, eSoundEffectType type, const char* param = nullptr,
               int value = 0)
{
    SoundManager* const sounds = Managers::Sound();
    return !sounds ? 0
                   : sounds->Play({.Flag = param ? uint32_t(SoundPlayD::HasParam) : 0u,
                                   .nType = SOUNDTYPE_3D,
                                   .EventFullName = std::move(name),
                                   .Pos = place,
                                   .ParamName = param ? param : "",
                                   .ParamValue = float(value)},
                                  type);
}

// Steps sound by what lies on the tile; swamps swallow them. A square is full of them, so those that nobody hears
// aren't made.
const bool s_steps = AnimationScript::PlayStep.Fill([](const char* sound, Tile tile, const glm::vec3& place) {
    const MapData* const map = Managers::Scene()->Map.Data();
    const eTileMaterial ground = map ? map->m_LogicData.GetTileMaterial(tile.x, tile.z) : eTileMaterial::Swamp;
    if (ground > eTileMaterial::Sand || !SoundManager::IsInEarshot(place))
        return 0;
    static SoundPlayD step{.Flag = SoundPlayD::HasParam, .nType = SOUNDTYPE_3D, .ParamName = "FootStep"};
    step.EventFullName = sound;
    step.Pos = place;
    step.ParamValue = float(std::max(int(ground) - 1, 0));
    SoundManager* const sounds = Managers::Sound();
    return sounds ? sounds->Play(step, SOUNDEFFECTTYPE_3D_ESE) : 0;
});
const bool s_sounding = AnimationScript::IsStepPlaying.Fill(
    [](int32_t sound) { return Managers::Sound() && Managers::Sound()->IsPlaying(sound); });

} // namespace

void RoleSounds::PlayItemSound(const Role& role, Item kind, const ItemDB* item, uint64_t attacker)
{
    std::string name;
    const auto ofItem = [&](std::string ItemDB::* column) {
        if (item && item->*column != "0")
            name = item->*column;
    };
    const char* folder = AudioDefine::ROLESOUND_ITEM_SOUNDPATH;
    switch (kind) {
    case GoldChange:
        folder = AudioDefine::ROLESOUND_EVENT_SOUNDPATH;
        name = "chushouwupin";
        break;
    case Money:
    case TakeUp:
        ofItem(&ItemDB::NaQiSound);
        break;
    case PutDown:
        ofItem(&ItemDB::FangXiaSound);
        break;
    case Use:
        ofItem(&ItemDB::ShiYongSound);
        break;
    case Drop:
        ofItem(&ItemDB::DiaoLuoSound);
        break;
    case Cut:
    case Fist:
        folder = AudioDefine::ROLESOUND_USEWEAPON_CHAR_SOUNDPATH;
        item ? ofItem(&ItemDB::CutSound) : void(name = "quantou_huiwu");
        break;
    case Hit: {
        const Player* const player =
            GUIDUtility::IS_CLIENT_PLAYER_GUID(attacker) ? Managers::Role()->GetPlayerByGuid(attacker) : nullptr;
        if (!player)
            return;
        folder = AudioDefine::ROLESOUND_USEWEAPON_CHAR_SOUNDPATH;
        item = WeaponOf(*player);
        item ? ofItem(&ItemDB::HitSound) : void(name = "quantou_mingzhong");
        break;
    }
    }
    if (!name.empty())
        PlayAt(role.GetPosition(), folder + name, SOUNDEFFECTTYPE_3D_SSE);
}

void RoleSounds::PlayPhyAttacSound(const Role& role)
{
    const ItemDB* const weapon = WeaponOf(role);
    PlayItemSound(role, weapon ? Cut : Fist, weapon);
}

void RoleSounds::PlayGongShaSound(const Role& role)
{
    if (std::string own = AudioDefine::GetGongShaSound(role.Gender()); !own.empty())
        PlayAt(role.GetPosition(), std::move(own), SOUNDEFFECTTYPE_3D_SSE);
    else
        PlayAt(role.GetPosition(), "Sound/Skills/ZS/gongxinzhan_qishou", SOUNDEFFECTTYPE_3D_SSE, "sex", role.Gender());
}

// CL: what the next levels take, pictures in place of others, and calls that are left of older clients.
#include "game/data/anim_info.h"
#include "game/data/growth_tables.h"
#include "game/gui/convert_image_id.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/player/under_pointer.h"
#include "game/protocol/role_messages.h"
#include "game/roles/magic_weapon.h"
#include "game/script/api/window_arguments.h"

namespace {

// ---- What the next levels take

bool GetSelfUpgradeExp()
{
    const PlayerSelf* const self = PlayerSelf::Get();
    const RoleDB* const row = self ? RoleDBMgr::Instance().Get(uint32_t(self->GetProperty(protocol::role_level)),
                                                               uint8_t(self->GetProperty(protocol::role_job)))
                                   : nullptr;
    return row && Return(std::to_string(row->UpgradeExp));
}

bool GetInnerProperty(int level, int job, int which)
{
    const InnerForceDB* const row = InnerForceDBMgr::Instance().Get(uint32_t(level), uint8_t(job));
    if (!row)
        return false;
    switch (which) {
    case 1:
        return Return(std::to_string(row->UpgradeExp));
    case 2:
        return Return(row->InnerForceValue);
    case 3:
        return Return(row->InnerForceRec);
    case 4:
        return Return(row->Interval);
    case 5:
        return Return(row->DeratePct);
    default:
        return false;
    }
}

const ClMembers s_growth = {
    Member("GetSelfUpgradeExp", GetSelfUpgradeExp),
    Member("GetInnerProperty", GetInnerProperty),
    Member("InnerLevelUp",
           [](int type) {
               Modules::Net()->Send(protocol::InnerForceLevelUpReq{.type = uint8_t(type)});
               return true;
           }),
};

// ---- The player's role

const ClMembers s_player = {
    Member("GetKeepRunning", GetKeepRunning),
    Member("SetKeepRunning", SetKeepRunning),
    Member("SetMagicWeaponOffset", [](int units) { MagicWeapon::MAGICWEAPON_LENGTH = float(units); }),
};

// ---- Pictures

const ClMembers s_pictures = {
    Member("SetSkillImageIDMap",
           [](int64_t from, int64_t to) { ConvertImageId::m_SkillIconImageIDMap.insert_or_assign(from, to); }),
    Member("SetAnimateData",
           [](int group, int elapse) {
               if (group >= 0)
                   AnimInfoDataPool::Instance().AddAnimateData(uint32_t(group), uint32_t(elapse));
           }),
};

// ---- Without effect

template <class... Args>
ScriptMember Ignored(const char* name)
{
    return Member(name, [](Args...) {});
}
using Id = int64_t;

const ClMembers s_nothing = {
    Ignored<int, bool>("SetGUIAnimate"),
    Ignored<int, int>("AddFreeTimeDownloadMPK"),
    Ignored<uint32_t>("SetCursorColor"),
    Member("GetCursorColor", [] { return 0; }),
    Ignored<Id, Id>("SetClothesImageIDMap"),
    Ignored<Id, Id>("SetMonsterImageIDMap"),
    Ignored<Id, Id>("SetWeaponImageIDMap"),
    Ignored<Id, Id>("SetBigIconIDMap"),
    Ignored<Id, Id>("SetBigMapImageID"),
    Ignored<Id, Id>("SetDropItemImageID"),
    Member("AvatarContainerCreate", [](int, uint16_t, int, int, bool) { return 0; }),
    Ignored<int, int, int>("AvatarContainerSetInfo"),
    Ignored<int, int, int>("AvatarContainerSetData"),
    Ignored<int, int, uint32_t>("AvatarContainerSetBigIconData"),
    Ignored<Id, int, int, int>("SetWeapBigIconData"),
    Ignored<Id, int, int, int, int, int>("SetWeapBigIconDataEX"),
    Ignored<int, int, int, int>("AvatarContainerSetWingData"),
    Ignored<int, int, int, int, int>("SetAvatarWingTrasform"),
    Ignored<int>("SaveWndPos"),
    Ignored<int>("RestoreWndPos"),
};

} // namespace

// A role on a map without any server, for those who build maps.
#include "game/base/executors.h"
#include "game/framework/global_fsm.h"
#include "game/framework/managers.h"
#include "game/gui/hud.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/leave_game.h"
#include "game/player/game_manager.h"
#include "game/resources/load_screen.h"
#include "game/roles/player.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/main_camera.h"
#include "game/scene/map.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/data_pools.h"

namespace {

struct OfflineModeInit {
    int32_t Job = 1, Gender = 1;
    std::string MapName = "vur";
    int32_t PositionX = 300, PositionZ = 300; // in the world
    uint16_t RightWeapon = 0;                 // a model
    DATA_ROW_FIELDS(OfflineModeInit, {"Job", &Self::Job}, {"Gender", &Self::Gender}, {"MapName", &Self::MapName},
                    {"PositionX", &Self::PositionX}, {"PositionZ", &Self::PositionZ},
                    {"RightWeapon", &Self::RightWeapon})
};

class OfflineModeInitDataPool : public ListDataPool<OfflineModeInit> {
public:
    static OfflineModeInitDataPool& Instance() { return PoolInstance<OfflineModeInitDataPool>(); }
    std::string Path() const override { return "../Resource3D/Setting/OfflineModeInit.xml"; }
    std::string DesName() const override { return "单机版"; }
    std::string ItemName() const override { return "root/content"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }

    // Without a file one with the defaults is written, to be changed by hand.
    const OfflineModeInit& GetTestModeInitData()
    {
        std::string path;
        PathUtility::GetRealPath("OfflineModeInit.xml", path, PathType::GameSetting, false);
        if (Count() == 0 && (!ReadOwnFile(path) || Count() == 0)) {
            Add(OfflineModeInit());
            ToXml(path);
        }
        return *Get(0);
    }
};

class OfflineModeState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::OfflineMode; }

protected:
    void OnEnter(GlobalAction) override
    {
        m_init = OfflineModeInitDataPool::Instance().GetTestModeInitData();
        LoadScreen::Instance().Destory();
        Managers::Game()->OnEnterGame();
        if (!Managers::Scene()->Map.LoadMap(m_init.MapName))
            return LeaveGame::DoQuiteToServerSelect();
        AddPlayer();
        Executors::RunOnCoroutineNoReturn(Place());
    }

private:
    void AddPlayer() const
    {
        using namespace protocol;
        constexpr uint64_t kId = 1;
        constexpr uint32_t kMagicWeapon = 3; // a thing
        auto* const player = dynamic_cast<Player*>(Managers::Role()->AddRole(kId, eRoleType::PlayerSelf));
        if (!player)
            return;
        CRoleProperty record;
        record.RoleID = kId;
        record.roleName = "测试";
        record.Level = 100;
        record.WeaponID = m_init.RightWeapon;
        record.Property[role_job] = m_init.Job;
        record.Property[role_gender] = m_init.Gender;
        record.Property[role_hp] = record.Property[role_max_hp] = 1000000;
        record.Property[role_move_speed] = 200;
        CRoleProperty::ConvertPropertyByDB(record);
        player->UpdateAppearData(record);
        RoleDataManager::Instance().USE_MAGICWEAPONAVATAR = true;
        player->SetMagicWeaponID(kMagicWeapon);
        player->m_RoleProperty.Property[role_move_speed] = 50;
    }

    // Once the map's data is there.
    engine::Routine Place()
    {
        ::Map& map = Managers::Scene()->Map;
        while (!map.Data())
            co_await engine::NextFrame();
        const glm::vec3 position(m_init.PositionX, 0, m_init.PositionZ);
        const Tile tile = map.WorldToTile(position);
        if (Player* const player = Managers::Role()->GetPlayerSelf())
            player->SetPositionTile(tile.x, tile.z, true, false);
        GameStatus::Instance().m_IsEnterGame = true; // he may walk
        constexpr const char* kStick = "RockerWnd";
        if (const Hud::Part* const stick = Hud::FindPart(kStick))
            stick->make(kStick, UIManager::The().GetDeskTopM());
    }

    OfflineModeInit m_init;
};

GAME_CLASS(GlobalState, OfflineModeState)

} // namespace

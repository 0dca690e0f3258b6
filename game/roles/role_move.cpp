// Where roles stand, how they get from tile to tile, and which way they face.
#include "game/data/map_tables.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/roles/role.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_expand_util.h"
#include "game/scene/search_path.h"
#include "game/session/cloud_mode.h"

#include "engine/core/clock.h"
#include "engine/world/scenery.h"

#include <algorithm>
#include <cmath>

using namespace protocol;

namespace {

float DegreesTo(const glm::vec3& way)
{
    // From tile to tile it is one of eight.
    if (way.x == 0 || way.z == 0 || std::abs(way.x) == std::abs(way.z)) {
        constexpr float kDegrees[3][3] = {{-135, -90, -45}, {180, 0, 0}, {135, 90, 45}};
        const auto sign = [](float value) { return (value > 0) - (value < 0) + 1; };
        return kDegrees[sign(way.x)][sign(way.z)];
    }
    // Nobody sees a fiftieth of a degree.
    const float wide = std::abs(way.x), high = std::abs(way.z);
    const float part = std::min(wide, high) / std::max(wide, high), square = part * part;
    float degrees = part * (57.29578f + square * (-18.771688f + square * (9.128034f - square * 2.664052f)));
    if (wide > high)
        degrees = 90 - degrees;
    if (way.z < 0)
        degrees = 180 - degrees;
    return way.x < 0 ? -degrees : degrees;
}

// From -180 to 180.
float Turn(float from, float to)
{
    return std::remainder(to - from, 360.f);
}

glm::vec3 OnGround(glm::vec3 way)
{
    way.y = 0;
    return way;
}

} // namespace

// ---- Place

void Role::SetPosition(const glm::vec3& position)
{
    if (position == m_Position)
        return;
    const glm::vec3 way = OnGround(position - m_Position);
    m_HeightDirty |= glm::dot(way, way) > 0.000001f;
    m_Position = position;
    m_ObjectIsBehind = true;
}

void Role::SetPositionTile(int32_t x, int32_t z, bool changePos, bool fromServer)
{
    const ::Map& map = World();
    if (!map.Data()) {
        Tile = {x, z};
        m_Pace = Busy;
        m_PlaceWaits = true;
        m_PlaceIsServers = fromServer;
        return;
    }
    const ::Tile tile = fromServer ? map.ToClient({x, z}) : ::Tile{x, z};
    if (!map.Data()->m_LogicData.CheckXZ(tile.x, tile.z))
        return;
    StopMove(true);
    const ::Tile old = Tile;
    Tile = MoveToEnd = tile;
    m_Pace = Busy;
    if (changePos) {
        SetPosition(map.Data()->TileToWorldPos(tile));
        m_HeightDirty = true;
        UpdateHeight();
    }
    OnTileChanged(old);
}

// The map is there at last.
void Role::UpdatePos()
{
    if (m_PlaceWaits && World().Data()) {
        m_PlaceWaits = false;
        SetPositionTile(Tile.x, Tile.z, true, std::exchange(m_PlaceIsServers, false));
        GetServerPos(); // it has waited too
    }
}

::Tile Role::GetCurGridPos() const
{
    return World().WorldToTile(m_Position);
}

void Role::OnTileChanged(::Tile)
{
    const MapData* const map = World().Data();
    if (!map)
        return;
    const MapLogicData& grid = map->m_LogicData;
    const uint32_t before = m_TileType;
    m_TileType = grid.CheckXZ(Tile.x, Tile.z) ? grid.Tiles()[size_t(Tile.x + Tile.z * grid.TileX())] : uint32_t(0);
    if ((before ^ m_TileType) & eTilePropType::SafeZone)
        OnSafeZoneChanged();
    if (Managers::Role()->m_OnlyHidePlayerInSafeZone && IsHiddenModel && !IsModelWithheld())
        RefreshAvatar();
}

bool Role::IsInSafeZone(::Tile tile)
{
    const ServerTile place = World().ToServer(tile);
    return World().Regions().InSafeZone(place.x, place.y);
}

void Role::SetServerPos(int32_t x, int32_t y, bool local)
{
    const ::Map& map = World();
    m_ServerPosWait = !local && !map.Data();
    m_ServerPos = local || m_ServerPosWait ? ::Tile{x, y} : map.ToClient({x, y});
}

::Tile Role::GetServerPos()
{
    if (m_ServerPosWait && World().Data()) {
        m_ServerPosWait = false;
        m_ServerPos = World().ToClient({m_ServerPos.x, m_ServerPos.z});
    }
    return m_ServerPos;
}

bool Role::BackToServerPos()
{
    const ::Tile told = GetServerPos();
    if (m_InAttackBackState || told == ::Tile::invalid || GetCurGridPos() == told)
        return false;
    SetPositionTile(told.x, told.z, true, false);
    return true;
}

void Role::TakeServerPos(int32_t x, int32_t y, bool forHero)
{
    SetServerPos(x, y, false);
    ClearTakeGrid(forHero);
    if (IsAlive())
        TakeGrid(x, y, forHero);
}

// ---- Tiles that are taken

void Role::TakeGrid(int32_t x, int32_t y, bool forHero)
{
    ::Map& map = World();
    if (forHero || !map.Data())
        return;
    ClearTakeGrid(false);
    m_TakeGrid = map.ToClient({x, y});
    if (!m_NeedTakeGrid || m_NeedReleaseGrid || !map.Data()->m_LogicData.CheckXZ(m_TakeGrid.x, m_TakeGrid.z))
        return;
    const GameSceneManager& scene = *Managers::Scene();
    const eRoleType kind = RoleType();
    const bool isPlayer = kind == eRoleType::Player || kind == eRoleType::PlayerSelf || kind == eRoleType::PlayerHero;
    if (kind == eRoleType::Monster ? !scene.IsMonsterTakeGrid : isPlayer && !scene.IsRoleTakeGrid)
        return;
    map.DynamicTileData.AddForbid(m_TakeGrid);
    m_HoldsGrid = true;
}

void Role::ClearTakeGrid(bool forHero)
{
    if (!forHero && std::exchange(m_HoldsGrid, false))
        World().DynamicTileData.DelForbid(m_TakeGrid);
}

void Role::SetNeedTakeGrid(bool need)
{
    if (m_NeedTakeGrid == need)
        return;
    m_NeedTakeGrid = need;
    ClearTakeGrid(false);
    if (need && m_TakeGrid != ::Tile::invalid) {
        const ServerTile tile = World().ToServer(m_TakeGrid);
        TakeGrid(tile.x, tile.y, false);
    }
}

void Role::SetNeedReleaseGrid(bool release)
{
    if (m_NeedReleaseGrid == release)
        return;
    m_NeedReleaseGrid = release;
    ClearTakeGrid(false);
    if (!release && IsAlive() && m_TakeGrid != ::Tile::invalid) {
        const ServerTile tile = World().ToServer(m_TakeGrid);
        TakeGrid(tile.x, tile.y, false);
    }
}

// ---- Ways

void Role::MoveTo(::Tile tile, move_type moveType, int32_t distance, eMoveToAction action, uint64_t target)
{
    if (IsDead || IsStayMove())
        return;
    if (tile == Tile) {
        if (distance == 0 || action != eMoveToAction::None)
            return;
        tile = World().FindNearest(tile, distance);
        if (tile == Tile)
            return;
        distance = 0;
    }
    if (moveType == move_walk || moveType == move_run)
        SetCurStatus(moveType == move_walk ? STATE_WALK : STATE_RUN);
    std::vector<::Tile> path;
    if (!SearchPath(World()).TrySearchPath(Tile, tile, distance, path, !IsPlayerSelf() || moveType == move_rush)) {
        StopMove(false);
        return OnNoWay(tile, moveType);
    }
    MoveToEnd = tile;
    MoveToDistance = distance;
    MoveToAction = action;
    MoveToTarget = target;
    if (m_Moving)
        return StopMove(false); // who asks comes again when it stands
    m_CurrentMoveType = moveType;
    if (path.size() < 2)
        return OnArrive();
    m_Moving = true;
    MovePath = std::move(path);
    MovePathIndex = 1;
    CurrentMoveSteps = 0;
    NextPathIndex();
}

bool Role::CanArrive(::Tile tile, int32_t distance) const
{
    if (m_Moving && size_t(MovePathIndex) >= MovePath.size())
        return false;
    const ::Tile from = m_Moving ? MovePath[size_t(MovePathIndex)] : Tile;
    std::vector<::Tile> path;
    return from == tile || SearchPath(World()).TrySearchPath(from, tile, distance, path, false);
}

void Role::GoAsTold()
{
    m_IsStepTold = false;
    m_TurnsQuietly = true;
    OnMoveAckNtf(m_ToldX, m_ToldY, m_ToldMoveType, false);
    m_TurnsQuietly = false;
}

void Role::DirectMoveTo(int32_t x, int32_t z, move_type moveType)
{
    if (moveType == move_rush) {
        if (World().ToClient({x, z}) == Tile)
            return;
        OnRushed();
        StopMove(true);
        return SetPositionTile(x, z, true, true);
    }
    if (Tile == ::Tile{x, z})
        return;
    MoveToEnd = {x, z};
    if (!std::exchange(m_Moving, true))
        CurrentMoveSteps = 0;
    m_CurrentMoveType = moveType;
    SetCurStatus(moveType == move_run ? STATE_RUN : STATE_WALK);
    MovePath.resize(2);
    MovePath[0] = Tile;
    MovePath[1] = MoveToEnd;
    MovePathIndex = 1;
    m_RunStartIndex = -1;
    m_TimeLeft = 0;
    NextPathIndex();
    if (!m_Moving || !World().Data())
        return;
    // Steps are told unevenly: so that he is still on his way when the next one comes, he takes a moment longer for
    // each, also for what is left of the last one.
    constexpr float kLate = 0.1f; // seconds
    const auto length = [](const glm::vec3& way) { return std::sqrt(glm::dot(way, way)); };
    const glm::vec3 from = World().Data()->TileToWorldPos(MovePath[0]),
                    to = World().Data()->TileToWorldPos(MovePath[1]);
    const float usual = length(to - from) / CurrentMoveSpeed;
    CurrentMoveSpeed = length(OnGround(to - m_Position)) / (usual + kLate);
}

void Role::NextPathIndex()
{
    if (size_t(MovePathIndex) >= MovePath.size())
        return;
    Tile = MovePath[size_t(MovePathIndex)];
    m_Pace = Busy;
    OnTileChanged(MovePathIndex > 0 ? MovePath[size_t(MovePathIndex) - 1] : Tile);
    ++CurrentMoveSteps;
    OnNextPathIndex();
    UpdateMoveSpeed();
    if (m_CurState != STATE_ATTACK && !m_InRushState && !m_InAttackBackState)
        LookAtMoveTarget();
    const float left = std::exchange(m_TimeLeft, 0.f);
    if (m_Moving && left > 0 && size_t(MovePathIndex) < MovePath.size())
        Glide(left);
}

void Role::UpdateMoveSpeed()
{
    if (!m_Moving || MovePath.size() < 2)
        return;
    const RoleDataManager& settings = RoleDataManager::Instance();
    const bool walks = m_CurState == STATE_WALK || settings.ONLY_USEWALK;
    int32_t time = m_RoleProperty.MoveSpeed(); // milliseconds for a tile
    if (m_InRushState)
        time = m_ShiftMoveSpeed > 0 ? m_ShiftMoveSpeed : int32_t(settings.rush_speed);
    else if (m_InAttackBackState)
        time = settings.rush_speed;
    else if (!IsMonster() && walks)
        time *= 2;
    if (time <= 0) {
        CurrentMoveSpeed = 0;
        return StopMove(true);
    }
    CurrentMoveSpeed = 1000.f / float(time);

    if (settings.MoveActionSpeedRate > 0 && m_ModelRoleType == type_player && RoleAvatar() &&
        RoleAvatar()->animationCtrl.CurrentAnimState && (m_CurState == STATE_WALK || m_CurState == STATE_RUN)) {
        const float usual = 1000.f / float(std::max(settings.BaseMoveActionSpeed, 1)) / (walks ? 2 : 1);
        const float speed = std::min(2.f, (CurrentMoveSpeed - usual) * settings.MoveActionSpeedRate + 1);
        for (Avatar* const avatar : {RoleAvatar(), MountAvatar()})
            if (avatar && avatar->animationCtrl.CurrentAnimState)
                avatar->animationCtrl.CurrentAnimState->speed = speed;
    }

    const ::Tile from = MovePath[size_t(MovePathIndex) < MovePath.size() ? size_t(std::max(MovePathIndex - 1, 0)) : 0];
    IsSideWays = Tile.x != from.x && Tile.z != from.z;
    if (IsSideWays)
        CurrentMoveSpeed *= 1.414f;
}

void Role::UpdateMove()
{
    m_TimeLeft = 0;
    if (!m_Moving || size_t(MovePathIndex) >= MovePath.size() || !MayStepOn())
        return;
    const float time = float(engine::Clock::GameFrameTime());
    if (IsStayMove()) {
        m_StayMoveTimer += time;
        if (m_StayMoveTimer > 1) {
            m_StayMoveTimer = 0;
            StopMove(true);
        }
        return;
    }
    m_StayMoveTimer = 0;
    if (!World().Data())
        return;
    if (!IsPlayerSelf() && m_CurState != STATE_SKILL &&
        (m_CurrentMoveType == move_walk || m_CurrentMoveType == move_run))
        SetCurStatus(m_CurrentMoveType == move_walk ? STATE_WALK : STATE_RUN);

    if (!Glide(time))
        return;
    ++MovePathIndex;
    if (size_t(MovePathIndex) >= MovePath.size())
        return OnArrive();
    if (IsPlayerSelf() && !FindWayAround())
        return StopMove(true);
    NextPathIndex();
}

// Answers whether he is there. What is left of the time belongs to the next step.
bool Role::Glide(float seconds)
{
    constexpr float kRounding = 0.001f; // isn't worth a frame
    const glm::vec3 goal = World().Data()->TileToWorldPos(MovePath[size_t(MovePathIndex)], m_Position.y);
    const glm::vec3 way = OnGround(goal - m_Position);
    const float distance = std::sqrt(glm::dot(way, way)), step = CurrentMoveSpeed * seconds;
    if (distance > step + kRounding) {
        SetPosition(m_Position + way * (step / distance));
        return false;
    }
    SetPosition(goal);
    m_TimeLeft = CurrentMoveSpeed > 0 ? seconds - distance / CurrentMoveSpeed : 0;
    return true;
}

// Someone may have stepped into the way. Answers whether there is one. The second tile of a run was asked for with the
// first: whether he may go there is up to the server.
bool Role::FindWayAround()
{
    const ::Tile next = MovePath[size_t(MovePathIndex)];
    if (MovePathIndex < m_RunStartIndex || next == GetServerPos() || !World().IsForbid(next))
        return true;
    const auto free = std::find_if(MovePath.begin() + MovePathIndex + 1, MovePath.end(),
                                   [](::Tile tile) { return World().IsNotForbid(tile); });
    const SearchPath search(World());
    std::vector<::Tile> path;
    if (free != MovePath.end()) {
        if (!search.TrySearchPath(Tile, *free, 0, path, false))
            return false;
        path.insert(path.end(), free + 1, MovePath.end());
    } else if (MoveToDistance < 1 || !search.TrySearchPath(Tile, MoveToEnd, MoveToDistance, path, false)) {
        return false;
    }
    MovePath = std::move(path);
    MovePathIndex = 1;
    m_RunStartIndex = -1;
    return MovePath.size() > 1;
}

void Role::StopMove(bool immediate)
{
    if (!m_Moving)
        return;
    m_Pace = Busy;
    const auto halt = [this] {
        m_Moving = false;
        MovePathIndex = CurrentMoveSteps = 0;
        m_RunStartIndex = -1;
    };
    const int32_t left = int32_t(MovePath.size()) - 1 - MovePathIndex; // tiles behind the one that is walked to
    if (immediate) {
        halt();
        MovePath.clear();
    } else if (m_CurrentMoveType == move_walk && left >= 1) {
        MovePath.assign({MovePath[size_t(MovePathIndex)]});
        MovePathIndex = 0;
        m_RunStartIndex = -1;
    } else if (m_CurrentMoveType == move_run && left >= 2) {
        // A run covers two tiles, so it ends behind the second.
        if (MovePathIndex == m_RunStartIndex) {
            halt();
        } else {
            const int32_t tiles = m_RunStartIndex < 1 ? 2 : m_RunStartIndex - MovePathIndex;
            const auto from = MovePath.begin() + MovePathIndex;
            std::vector<::Tile> rest(from, from + std::clamp(tiles, 1, left + 1));
            rest.insert(rest.begin(), Tile);
            MovePath = std::move(rest);
            MovePathIndex = 1;
            m_RunStartIndex = int32_t(MovePath.size());
        }
    }
    if (!IsPlayerSelf() && !m_InAttackBackState && !m_InRushState)
        SetCurStatus(STATE_IDLE);
    MoveToEnd = Tile;
}

void Role::OnArrive()
{
    if (!IsPlayerSelf() && !m_InAttackBackState && !m_InRushState && m_CurState != STATE_SKILL)
        SetCurStatus(STATE_IDLE);
    m_Moving = false;
    m_ArrivedAt = Now();
    Tile = MoveToEnd = GetCurGridPos();
}

bool Role::MovesLegs() const
{
    constexpr ACTION kSteps[] = {AVATARACTION_WALK, AVATARACTION_RUN, AVATARACTION_HORSEWALK, AVATARACTION_HORSERUN};
    return std::ranges::find(kSteps, m_CurAction) != std::end(kSteps);
}

// The server tells others' ways step by step, and the next one may be a little late.
bool Role::IsBetweenSteps() const
{
    constexpr uint32_t kLate = 150; // milliseconds
    return !IsPlayerSelf() && Now() - m_ArrivedAt < kLate && MovesLegs();
}

// ---- Facing

void Role::SetDir(eDirection8 direction)
{
    if (m_DirValue == direction)
        return;
    m_HasTurned = true;
    if (!m_TurnsQuietly)
        TellTurn(direction);
    m_DirValue = direction;
}

// With hundreds of people about it is by far the most frequent event: scripts may say that they don't listen.
void Role::TellTurn(eDirection8 direction)
{
    if (std::exchange(m_HasTurned, false) && LuaManager::Instance().GetLuaGlobal("TellsRoleTurns", true))
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_ROLE_TURNDIRECTION, DBID, int32_t(direction));
}

void Role::SetRotation(const glm::quat& rotation)
{
    SetYaw(DegreesTo(rotation * glm::vec3(0, 0, 1)), true);
}

void Role::SetYaw(float degrees, bool immediate)
{
    m_ToYaw = degrees;
    m_RotateDirty = true;
    m_Pace = Busy;
    if (immediate) {
        m_Yaw = degrees;
        m_ObjectIsBehind = true;
    }
}

void Role::LookAt(const glm::vec3& point, bool immediate)
{
    const glm::vec3 way = OnGround(point - m_Position);
    if (glm::dot(way, way) >= 0.00001f)
        SetYaw(DegreesTo(way), immediate);
}

void Role::LookAtTile(::Tile tile, bool immediate)
{
    if (tile != Tile && World().Data())
        LookAt(World().TileToWorld(tile), immediate);
}

void Role::TurnDir(eDirection8 direction)
{
    if (!m_EnableTurnDir)
        return;
    SetDir(direction);
    LookAtTile(Tile + Direction8::GetDirectionOffset(direction), false);
}

void Role::LookAtMoveTarget()
{
    const MapData* const map = World().Data();
    if (!map || !m_Moving || size_t(MovePathIndex) >= MovePath.size())
        return;
    const ::Tile next = MovePath[size_t(MovePathIndex)], here = map->WorldPosToTile(m_Position);
    if (next != here)
        SetDir(Direction8::GetDirectionByOffset(next - here));
    LookAt(map->TileToWorldPos(next), false);
}

void Role::UpdateRotation()
{
    if (!m_RotateDirty || IsItem())
        return;
    const float turn = Turn(m_Yaw, m_ToYaw);
    const bool atOnce =
        CloudMode::CloudUnRenderImages || IsNpc() || m_CurState == STATE_STALL || (IsMonster() && !m_Moving);
    if (atOnce || std::abs(turn) < 0.1f) {
        m_Yaw = m_ToYaw;
        m_RotateDirty = false;
    } else {
        m_Yaw += turn / 2;
    }
    m_ObjectIsBehind = true;
}

// ---- The ground

void Role::UpdateHeight()
{
    constexpr float HEIGHT_DAMPING = 10;
    if (m_HeightDirty) {
        m_HeightDirty = false;
        m_Ground = World().GetLogicHeight(Tile);
        if (!CloudMode::CloudUnRenderImages) {
            glm::vec3 above(m_Position.x, 1000, m_Position.z);
            if (!engine::Scenery::WasSeen({m_Position, 4}))
                m_HeightDirty = true; // when somebody sees it
            else if (!World().IsDefaultTerrainActive() && SceneExpandUtil::RaycastTerrain(above, 2000))
                m_Ground = above.y;
            else
                m_HeightDirty = true; // until the scene is there
        }
        m_ChangeHeight = true;
        RefreshHeight();
    }
    if (!m_ChangeHeight)
        return;
    const float away = m_Ground - m_Position.y;
    const bool eases = !IsItem() && std::abs(away) < 1 && std::abs(away) > 0.001f;
    const float part = eases ? std::min(1.f, float(engine::Clock::GameFrameTime()) * HEIGHT_DAMPING) : 1;
    m_Position.y += away * part;
    m_ObjectIsBehind = true;
    m_ChangeHeight = eases;
}

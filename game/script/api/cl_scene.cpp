// CL and UI: what the player sees and hears of the world: sounds and music, maps and their pictures, the camera.
#include "common/json.h"
#include "common/text.h"
#include "game/data/map_tables.h"
#include "game/gui/app_delegate.h"
#include "game/index/resource_index.h"
#include "game/models/audio_define.h"
#include "game/platform/platform_sdk.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_regions.h"
#include "game/scene/scene_player.h"
#include "game/scene/sound_help.h"
#include "game/scene/sound_manager.h"
#include "game/script/api/shared_members.h"
#include "game/session/game_status.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/graphics_setting.h"
#include "game/util/layer_util.h"

#include "engine/core/device.h"
#include "engine/world/collider.h"

#include <map>

namespace {

GameSceneManager& Scene()
{
    return *Managers::Scene();
}

MainCamera& Camera()
{
    return *Scene().MainCamera();
}

const MapDB* MapOf(std::string_view key)
{
    return MapDBMgr::Instance().GetByKeyName(std::string(key));
}

// Scripts count the rows from the top.
ServerTile ScriptTile(int x, int y)
{
    return {x, y};
}

// ---- Sounds

int Play2D(TextOrNil name, int type)
{
    return Managers::Sound()->Play2D(std::string(name), eSoundEffectType(type));
}

// At a scene's tile, whose rows go up; at the player for 0, 0.
int Play3D(TextOrNil name, int x, int y, bool loop)
{
    const ScenePlayer* player = ScenePlayer::Self();
    const glm::vec3 own = player ? player->ScenePosition() : glm::vec3(0);
    return Managers::Sound()->Play({.nType = SOUNDTYPE_3D,
                                    .EventFullName = std::string(name),
                                    .Pos = x || y ? Scene().Map.TileToWorld({x, y}, true) : own,
                                    .Loop = loop},
                                   SOUNDEFFECTTYPE_3D_ESE);
}

const SharedMembers s_playing = {
    Shared<Play2D>("PlaySound"),
    Shared<Play3D>("Play3DSound"),
    Done<[](std::string file, std::string url, uint32_t elapse) { SoundHelp::Instance().PlaySnd(file, url, elapse); }>(
        "PlaySoundEx"),
};

const ClMembers s_sounds = {
    Member("Play2DSound", Play2D),
    Member("StopSoundPlay", [](int id) { Managers::Sound()->Stop(id); }),
    Member("SetGongShaSound", [](int gender, TextOrNil name) { AudioDefine::SetGongShaSound(gender, name); }),
    Member("SetHintSound", [](int gender, TextOrNil name) { AudioDefine::SetHintSound(gender, name); }),
    Member("SetMapBGMPlayCount", [](TextOrNil map, int count) { Scene().SetMapBGMLoopCount(std::string(map), count); }),
};

// ---- Maps and pictures

void PixelOfTile(int x, int y)
{
    const engine::Camera* camera = Camera().camera();
    if (!camera)
        return void(ReturnTable(0, 0));
    const glm::vec3 pixel = camera->ToScreen(Scene().Map.TileToWorld(Scene().Map.ToClient(ScriptTile(x, y)), true));
    const glm::vec2 place = AppDelegate::ConvertToUI(pixel.x, pixel.y);
    ReturnTable(int(place.x + 0.5f), engine::Screen::Size().y - int(place.y + 0.5f));
}

void TileOfPixel(int x, int y)
{
    glm::vec3 from, way;
    if (!Camera().camera())
        return void(ReturnTable(-1, -1));
    Camera().camera()->Ray({x, y}, from, way);
    const auto hit = engine::Rays::Cast(from, way, 150, uint32_t(LayerUtil::TERRAIN_MASK));
    const ServerTile tile = hit ? Scene().Map.ToServer(Scene().Map.WorldToTile(hit->point)) : ServerTile{-1, -1};
    ReturnTable(tile.x, tile.y);
}

const GUIAtlas* PictureOf(int64_t id)
{
    return GUIAtlasDataPool::Instance().Get(id);
}

std::optional<std::string> MapNameOf(TextOrNil key)
{
    const MapDB* map = MapOf(key);
    return map ? std::optional(map->Name) : std::nullopt;
}

const SharedMembers s_names = {
    Shared<[] { return Scene().GetMapKeyName(); }>("GetCurMapKeyName"),
    Shared<MapNameOf>("GetMapNameByKeyName"),
    {Member("InStallRegion",
            [](TextOrNil map, int x, int y) {
                const bool isIn = MapRegions::InStallRegion(map, x, y);
                return Return(isIn) && isIn;
            }),
     Member("InStallRegion", [](TextOrNil map, int x, int y) { return MapRegions::InStallRegion(map, x, y); })},
};

const ClMembers s_maps = {
    Member("GetMapIdByKeyName",
           [](TextOrNil key) {
               const MapDB* map = MapOf(key);
               return map ? int(map->Id) : 0;
           }),
    Member("GetMapOption",
           [] {
               const MapDB* map = MapOf(Scene().GetMapKeyName());
               return map ? int(map->Option) : 0;
           }),
    Member("JumpMapResetShowHide",
           [](TextOrNil name, bool reset) { Managers::Role()->JumpMapResetShowHide(std::string(name), reset); }),
    Member("IsJumpMapResetShowHide",
           [](TextOrNil name) { return Managers::Role()->IsJumpMapResetShowHide(std::string(name)); }),
    Member("SetLockMapAspectStatus", [](bool locked) { GameStatus::Instance().m_LittleMapLockAspect = locked; }),
    Member("GetLogicGridWidth", [] { return 0; }),
    Member("GetLogicGridHeight", [] { return 0; }),
    Member("IsTextureExists", [](int64_t id) { return PictureOf(id) != nullptr; }),
    Member("GetTextureWidth",
           [](int64_t id) {
               const GUIAtlas* picture = PictureOf(id);
               return picture ? picture->Width : 0;
           }),
    Member("GetTextureHeight",
           [](int64_t id) {
               const GUIAtlas* picture = PictureOf(id);
               return picture ? picture->Height : 0;
           }),
    Member("ConvertSencePosToPixPos", PixelOfTile),
    Member("ConvertPixPosToSencePos", TileOfPixel),
};

// ---- The camera

const ClMembers s_camera = {
    Member("ShakeScreen", [](int power, int cut, int time) { Camera().StartShake(power, cut, time); }),
    Member("SceneCameraZoomIn", [] { Camera().ZoomIn(); }),
    Member("SceneCameraZoom", [](bool nearer) { Camera().Zoom(nearer); }),
    Member("SetZoomLevel", [](int level) { Camera().SetZoomLevel(level); }),
    Member("GetZoomLevel", [] { return Camera().ZoomLevel(); }),
    Member("SetZoomMaxAndMinLevel",
           [](int most, int least) {
               if (least >= most)
                   return false;
               Camera().ZoomMaxLevel = most;
               Camera().ZoomMinLevel = least;
               return true;
           }),
    Member("GetZoomMaxAndMinLevel", [] { return ReturnTable(Camera().ZoomMaxLevel, Camera().ZoomMinLevel); }),
    Member("SetCameraRotationOffset", [](float x, float y) { Camera().SetOffsetByRotation({x, y, 0}, 20); }),
    Member("GetCameraRotate", [] { ReturnTable(Camera().GetEuler().x, Camera().GetEuler().y); }),
    Member("SetUseMouseRotate", [](bool on, float minX, float maxX, float minY,
                                   float maxY) { Camera().SetUseMouseRotate(on, minX, maxX, minY, maxY); }),
};

// ---- What is shown

void SetOccludeSceneTranparent(bool on)
{
    GameStatus::Instance().m_NewOcclude = on;
}

GameGraphicsQualitySettingData& Graphics()
{
    return *GameSettingParse::Instance().GetGameGraphicsQualitySettingData();
}

void SetShowPlayerMaxNum(int most)
{
    Managers::Role()->SetShowPlayerMaxNum(most);
    Graphics().m_PlayerMaxNum = most;
    GameSettingParse::Instance().SaveGameGraphicsQualitySettingData();
}

void SetBrightness(float value)
{
    Camera().SetBrightness(value);
    Graphics().m_Brightness = value;
    GameSettingParse::Instance().SaveGameGraphicsQualitySettingData();
}

void EnableEffect(int kind, bool on)
{
    enum { OfScene = 1, OfSkills, OfHits, OfBuffs };
    if (kind == OfScene)
        Scene().EnableSceneEffect(on);
    else if (kind == OfSkills)
        RoleDataManager::Instance().EnableSkillEffect = on;
    else if (kind == OfHits)
        RoleDataManager::Instance().EnableHurtEffect = on;
    else if (kind == OfBuffs)
        Managers::Role()->SetBuffMagicVisible(on);
}

const ClMembers s_look = {
    Member("SetShowPlayerMaxNum", SetShowPlayerMaxNum),
    Member("GetShowPlayerMaxNum", [] { return Graphics().m_PlayerMaxNum; }),
    Member("SetBrightness", SetBrightness),
    Member("GetBrightness", [] { return Graphics().m_Brightness; }),
    Member("EnableEffect", EnableEffect),
    Member("SetMobileBrightness",
           [](float value) { PlatformSDK::Call("setMobileBrightness", nlohmann::json::array({value})); }),
    Member("GetMobileBrightness",
           [] { return common::WholeNumber<float>(engine::Host::Call("getMobileBrightness")).value_or(0); }),
    Member("SetOccludeSceneTranparent", SetOccludeSceneTranparent),
    Member("SetShowDarkMask", [](bool on) { GameStatus::Instance().m_ShowDarkMask = on; }),
    Member("SetShowDarkMaskIgnoreDB", [](int how) { GameStatus::Instance().m_ShowDarkMaskIgnoreDB = how; }),
    Member("SetDarkMaskRange", [](float range) { Camera().SetDarkMaskRange(range); }),
};

} // namespace

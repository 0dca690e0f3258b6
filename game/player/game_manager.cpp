#include "game/player/game_manager.h"

#include "game/base/owner.h"
#include "game/framework/fps.h"
#include "game/framework/message_module.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/lua/lua_manager.h"
#include "game/models/after_image_manager.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/map_sound_manager.h"
#include "game/scene/sound_help.h"
#include "game/scene/sound_manager.h"
#include "game/session/cloud_mode.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/graphics_setting.h"
#include "game/skills/magic_manager.h"

#include "engine/assets/bundle.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/input.h"

GAME_CLASS(Manager, GameManager)

namespace {

// Answers whether the scripts have the function.
bool CallScript(const char* name)
{
    if (!LuaManager::Instance().FunctionExist(name))
        return false;
    LuaManager::Instance().CallFunction(name);
    return true;
}

} // namespace

bool GameManager::OnInitialization()
{
    m_LowMemory = engine::World::The().OnLowMemory([this] { OnLowMemory(); });
    return true;
}

void GameManager::OnUpdate()
{
    if (!IsEnterGame)
        return;
    const double now = engine::Clock::GameTime();
    UpdateAutoGraphicOpt(now);
    UpdateAFK(now);
    MapSoundManager::Instance().Update();
    AfterImageManager::Instance().Update();
    if (now - m_GCTimer > (CloudMode::CloudUnRenderImages ? 60 : 3600))
        GC();
}

// The quality goes down after a minute of slow frames, and again after each further minute.
void GameManager::UpdateAutoGraphicOpt(double now)
{
    constexpr float kLowFrameRate = 20;
    constexpr double kDownQualityInterval = 60;
    const GameGraphicsQualitySettingData* graphics = GameSettingParse::Instance().GetGameGraphicsQualitySettingData();
    if (!graphics->m_GraphicsQualityData[AUTOOPTIMIZATION])
        return;
    if (FPS::Instance().GetFPS() >= kLowFrameRate) {
        m_LowFPSTimer = 0;
    } else if (m_LowFPSTimer == 0) {
        m_LowFPSTimer = now + kDownQualityInterval;
    } else if (now > m_LowFPSTimer) {
        CallScript("DownGraphicQuality");
        m_LowFPSTimer = now + kDownQualityInterval;
    }
}

void GameManager::UpdateAFK(double now)
{
    if (m_AFKInterval <= 0 || !IsEnterMap)
        return;
    if (Managers::Scene()->IsSceneLoading()) {
        m_AFKTimer = now;
    } else if (!engine::Input::Touches().empty()) {
        m_AFKTimer = now;
        if (m_AFKStart && CallScript("AFKResume"))
            m_AFKStart = false;
    } else if (!m_AFKStart && now - m_AFKTimer > m_AFKInterval && CallScript("AFKProcess")) {
        m_AFKStart = true;
    }
}

void GameManager::GC()
{
    engine::Bundle::FreeUnusedAssets();
    m_GCTimer = engine::Clock::GameTime();
}

void GameManager::OnEnterGame()
{
    Managers::Scene()->OnEnterGame();
    Managers::Role()->OnEnterGame();
    if (!CloudMode::CloudClient)
        LeaveStage();
    IsEnterGame = true;
    m_GCTimer = engine::Clock::GameTime();
}

bool GameManager::OnEnterMap(const std::string& logic, uint64_t mapcode)
{
    Leave(Owner::Map);
    Managers::Magic()->DestroyAllMagices(); // they belong to the last one
    if (!Managers::Scene()->OnEnterMap(logic, mapcode)) {
        const std::string text = "加载地图" + logic + "失败！";
        CDebug::LogError(text);
        if (MessageModule* bus = Modules::Message())
            bus->Send(NOTIFY::BackToSelectServer, text);
        return false;
    }
    Managers::Role()->RemoveAllRolesExceptMe();
    if (PlayerSelf* const self = PlayerSelf::Get())
        self->OnJumpMap();
    IsEnterMap = true;
    return true;
}

void GameManager::OnExitGame()
{
    if (Hud::IsOpen()) // nobody has closed the windows yet, as at the door
        GUIFormManager::Instance().CloseAllSenceGUI();
    Managers::Sound()->StopAll();
    SoundHelp::Instance().StopAll();
    Managers::Scene()->OnExitGame();
    Managers::Role()->OnExitGame();
    Managers::Magic()->OnExitGame();
    IsEnterGame = false;
    IsEnterMap = false;
    engine::Screen::targetFrameRate = 60;
    Leave(Owner::Role);
}

void GameManager::OnLowMemory()
{
    Managers::Scene()->OnLowMemory();
}

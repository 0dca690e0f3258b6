#include "game/gui/app_delegate.h"

#include "game/base/debug.h"
#include "game/gui/ui_manager.h"
#include "game/session/game_status.h"
#include "game/session/start_setting.h"

#include "engine/core/device.h"

#include <algorithm>
#include <utility>

void AppDelegate::Init()
{
    const GameStartSetting& start = GameStartSettingDataPool::Instance().GetGameStartSetting();
    GameStatus& status = GameStatus::Instance();
    if (!start.m_Package.empty())
        status.m_Package = start.m_Package;
    if (!std::exchange(m_Init, true))
        status.m_DefaultScreenSizeIndex = start.m_ScreenSizeIndex;
    Update();
}

void AppDelegate::Update()
{
    if (!m_Init)
        return;
    Init(1280, 720, false);
    // The new size counts at once, for pointers too. So must what is measured in it.
    if (glm::vec2(engine::Screen::Size()) != _screenSize)
        Init(1280, 720, false);
}

void AppDelegate::Init(int designWidth, int designHeight, bool /*fullScreen*/)
{
    const glm::vec2 screen = engine::Screen::Size();
    if (screen.x <= 0 || screen.y <= 0)
        return;
    _designResolutionSize = {designWidth, designHeight};
    _screenSize = screen;
    HARDWARE_WIDTH = int(screen.x);
    HARDWARE_HEIGHT = int(screen.y);

    glm::vec2 points = _designResolutionSize;
    points.y = points.x * screen.y / screen.x;
    if (_designResolutionSize.y > points.y) {
        points.y = _designResolutionSize.y;
        points.x = points.y * screen.x / screen.y;
    }
    _winSizeInPoints = points;
    engine::Screen::SetSize(glm::ivec2(points));

    const auto log = [](const char* what, glm::vec2 size) {
        CDebug::Log("---{0}------------{1} , {2} ", what, size.x, size.y);
    };
    log("deisgin", _designResolutionSize);
    log("winSize", _winSizeInPoints);
    log("screenSize", _screenSize);
    log("displaySize", engine::Screen::DisplaySize());
    updateWinSize();
}

void AppDelegate::updateWinSize()
{
    if (std::min({_screenSize.x, _screenSize.y, _winSizeInPoints.x, _winSizeInPoints.y}) > 0) {
        const glm::vec2 scale = _screenSize / _winSizeInPoints;
        scaleX = scaleY = std::max(scale.x, scale.y);
    }
    if (UIManager* windows = Managers::UI())
        windows->SetCanvasScaler();
}

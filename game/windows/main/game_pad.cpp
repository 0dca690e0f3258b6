#include "game/windows/main/game_pad.h"

#include "game/base/timer_manager.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/hud.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"
#include "game/lua/script_words.h"
#include "game/player/player_self.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/windows/main/hud_window.h"

#include "engine/gfx/picture.h"

#include <fmt/format.h>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>

HUD_PART(GamePad);

namespace {

const ClMembers s_members = {
    Member("SetGamePadConfig",
           [](std::string json) {
               const std::string fault = PadConfigs::SetConfig(json);
               LuaManager::Instance().SetLuaRet(fault);
               return fault.empty();
           }),
};

} // namespace

// ---- GamePad

GamePad::GamePad(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent)
{
    PadConfigs::Reset();
    if (const GameBasicSetting* settings = GameSettingParse::Instance().GetGameBasicSetting()) {
        m_fixed = settings->m_BasicSettingData[FIXEDROCKER];
        const bool isTwin = settings->m_SettedTwoRocker ? settings->m_BasicSettingData[SHOWTWOROCKER]
                                                        : ScriptGlobal("ShowTwoRocker", false);
        m_joystick = isTwin && !OnlyWalks() ? joystick_twin : joystick_single;
    }
    OpenWindowScript(*this, "GamePad");
    // Where both lie, the one for walking is asked first.
    for (const pad_mode mode : {mode_run, mode_walk})
        m_pads[mode] = new GamePadLayout(mode, *this);
}

bool GamePad::OnlyWalks()
{
    return ScriptGlobal("OnlyWalk", false);
}

void GamePad::OnJoystickUpdate()
{
    for (const auto& pad : m_pads)
        if (pad.Get())
            pad.Get()->UpdateJoystickMode();
}

void GamePad::ShowTwoRocker(bool on)
{
    m_joystick = on && !OnlyWalks() ? joystick_twin : joystick_single;
    OnJoystickUpdate();
}

void GamePad::ChangeMode()
{
    m_mode = m_mode == mode_run ? mode_walk : mode_run;
    OnJoystickUpdate();
}

// ---- GamePadLayout

GamePadLayout::GamePadLayout(pad_mode mode, GamePad& pad)
    : RDWndBase(fmt::format("GamePadLayout_{}", int(mode)), &pad), m_pad(pad), m_type(mode)
{
    const auto picture = [this](const char* name) {
        auto* made = new RDWndImage(name, this, 0, 0, 0);
        made->SetFixedDrawCenter(true);
        made->SetCanRevMsg(false);
        return made;
    };
    m_zone = picture("Debug_TAG");
    m_zone.Get()->SetFixedDrawCenter(false);
    m_pictures[img_bgBase] = picture("BG_TAG");
    m_pictures[img_arrowTip] = picture("ArrowTips_TAG");
    m_pictures[img_gamePad] = picture("GamePad_TAG");
    m_pictures[img_joystickTip] = picture("JoystickTips_TAG");
    auto* button = new RDWndButton("ButtonMode_TAG", this, 0, 0, 0, 64, 64);
    button->SetOnLButtonClick([this](EventDataD&) { m_pad.ChangeMode(); });
    m_button = button;
    UpdateJoystickMode();
}

const PadConfig& GamePadLayout::Config() const
{
    return PadConfigs::Of(GamePad::Joystick(), m_type);
}

void GamePadLayout::Place(RDWndImage& picture, glm::vec2 point)
{
    picture.SetPosM(int(point.x), int(-point.y));
}

void GamePadLayout::Apply(pad_img image)
{
    const imgConfig& config = Config().images[image];
    RDWndImage& picture = *m_pictures[image].Get();
    picture.SetImageID(config.id);
    picture.SetImageScale(config.scale, config.scale, picture.GetImageRotation());
    picture.SetImageAlpha(config.opacity);
}

void GamePadLayout::UpdateJoystickMode()
{
    const padRect& rect = Config().rect;
    for (const pad_img image : {img_bgBase, img_gamePad, img_joystickTip, img_arrowTip})
        Apply(image);
    const bool isTwin = GamePad::Joystick() == joystick_twin;
    const bool isChosen = GamePad::OnlyWalks() ? m_type == mode_run : m_type == GamePad::Mode();
    SetVisibleM(isTwin || isChosen);
    SetSizeM(int(rect.enable_size.x), int(rect.enable_size.y));
    RDWndButton& button = *m_button.Get();
    const imgConfig& mode = PadConfigs::Of(GamePad::Joystick(), GamePad::Mode()).images[img_buttonMode];
    button.SetOneState();
    button.SetImageID(mode.id);
    button.ButtonSetScale(mode.scale, mode.scale);
    button.SetVisibleM(!isTwin && !GamePad::OnlyWalks());
    button.SetPosM(int(rect.button_mode_pos.x), -int(rect.button_mode_pos.y) - button.GetSizeM().cy);
    ShowZone();
    ResetGamePad();
}

// A white frame, for those who tune the pads.
void GamePadLayout::ShowZone()
{
    const padRect& rect = Config().rect;
    const glm::ivec2 from(rect.enable_pos), size(rect.enable_size);
    RDWndImage& zone = *m_zone.Get();
    zone.SetVisibleM(rect.debug_mode);
    if (!rect.debug_mode || size.x <= 0 || size.y <= 0)
        return;
    engine::Picture frame(size, {0, 0, 0, 0});
    for (int x = 0; x < size.x; ++x)
        frame.At(x, 0) = frame.At(x, size.y - 1) = {255, 255, 255, 255};
    for (int y = 0; y < size.y; ++y)
        frame.At(0, y) = frame.At(size.x - 1, y) = {255, 255, 255, 255};
    zone.SetDrawData(frame.EncodePng());
    zone.SetPosM(from.x, -from.y - size.y);
}

// The knob glides there, a little too far at first.
void GamePadLayout::ResetGamePad()
{
    m_hold.Release();
    m_angle = kNoAngle;
    m_CenterPoint = Config().rect.origin_pos;
    m_pictures[img_bgBase].Get()->SetVisibleM(false);
    m_pictures[img_arrowTip].Get()->SetVisibleM(false);
    Place(*m_pictures[img_bgBase].Get(), m_CenterPoint);
    m_glide = {true, m_knob, TimerManager::Instance().g_curTime};
}

void GamePadLayout::RenderM()
{
    if (m_glide.runs) {
        constexpr float kSeconds = 0.3f, kOver = 1.70158f;
        const float gone = float(TimerManager::Instance().g_curTime - m_glide.start) / 1000 / kSeconds;
        const float left = std::min(gone, 1.f) - 1;
        m_glide.runs = left < 0;
        PlaceKnob(glm::mix(m_glide.from, m_CenterPoint, 1 + left * left * ((kOver + 1) * left + kOver)));
    }
    RDWndBase::RenderM();
}

void GamePadLayout::PlaceKnob(glm::vec2 point)
{
    m_knob = point;
    for (const pad_img image : {img_gamePad, img_joystickTip})
        Place(*m_pictures[image].Get(), point);
}

// ---- The finger

bool GamePadLayout::PtInWindowM(int x, int y)
{
    const padRect& rect = Config().rect;
    const glm::ivec2 from(rect.enable_pos), size(rect.enable_size);
    return RDRect(from.x, -from.y - size.y, from.x + size.x, -from.y).PtInRect(x, y);
}

bool GamePadLayout::LButtonDownM(uint32_t, RDPoint point, int)
{
    if (!GetVisibleM())
        return false;
    const glm::vec2 finger(point.x, -point.y);
    m_glide.runs = false;
    m_CenterPoint = GamePad::IsFixed() ? Config().rect.origin_pos : finger;
    RDWndImage& base = *m_pictures[img_bgBase].Get();
    Place(base, m_CenterPoint);
    base.SetVisibleM(true);
    m_hold.Take();
    m_LButtonDown = true;
    if (StickHold::IsPlaying())
        Steer(finger);
    return true;
}

void GamePadLayout::Steer(glm::vec2 finger)
{
    const padRect& rect = Config().rect;
    const glm::vec2 way = finger - m_CenterPoint;
    const float distance = glm::length(way);
    PlaceKnob(distance > rect.drag_radius ? m_CenterPoint + way * (rect.drag_radius / distance) : finger);
    const bool stands = glm::dot(way, way) < rect.drag_start_sq;
    m_angle = stands ? kNoAngle : glm::degrees(std::atan2(way.y, way.x));
    ShowArrow();
    StickHold::Steer(way, stands ? 0 : m_type == mode_run ? 2 : 1);
}

// Around the base, where the finger is.
void GamePadLayout::ShowArrow()
{
    const RDWndImage& base = *m_pictures[img_bgBase].Get();
    RDWndImage& arrow = *m_pictures[img_arrowTip].Get();
    arrow.SetVisibleM(m_angle != kNoAngle);
    if (m_angle == kNoAngle)
        return;
    const float turn = glm::radians(m_angle), scale = arrow.GetScaleM().x;
    const float radius = base.GetScaleM().x * float(base.GetSizeM().cx) / 2 + 10;
    Place(arrow, m_CenterPoint + radius * glm::vec2(std::cos(turn), std::sin(turn)));
    arrow.SetImageScale(scale, scale, glm::radians(90 - m_angle));
}

bool GamePadLayout::DragM(uint32_t, RDPoint point, int)
{
    if (!m_hold.IsHeld())
        return false;
    if (!StickHold::IsPlaying())
        return true;
    if (std::exchange(m_LButtonDown, false))
        PlayerSelf::Get()->ClearAttacObj();
    Steer({point.x, -point.y});
    const padRect& rect = Config().rect;
    StickHold::Interrupt(rect.move_cancel_auto_attack, rect.move_cancel_auto_pickup);
    return true;
}

bool GamePadLayout::LButtonUpM(uint32_t, RDPoint, int)
{
    if (!m_hold.IsHeld())
        return false;
    ResetGamePad();
    return true;
}

void GamePadLayout::OnDestroy()
{
    m_hold.Release();
    RDWndBase::OnDestroy();
}

bool GamePadLayout::OnVisibleM(bool visible)
{
    if (!visible)
        m_hold.Release();
    return false;
}

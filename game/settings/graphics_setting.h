// What the pictures of the world cost, shared by all roles.
#pragma once

#include "game/settings/settings_group.h"

#include <array>

class RecordType;

enum eGraphicsQualitySetting : int {
    AUTOOPTIMIZATION, // the quality goes down by itself while frames are slow
    HIGHSHADOWQUALITY,
    PLAYERDYNAMICSHADOW,
    MONSTERDYNAMICSHADOW,
    HIGHFRAME,
    FULLSCREENANTIALIASING,
    FULLSCREENEFFECTS, // bloom
    FULLSCREENSHARPEN,
    NPCDYNAMICSHADOW,
    HIGHTEXTUREQUALITY,
    ENABLEFOG,
    ENABLESHAKE,
    ENABLEVSYNC,
    GraphicsQualityCount
};

struct GameGraphicsQualitySettingData {
    std::array<bool, GraphicsQualityCount> m_GraphicsQualityData{};
    int32_t m_PlayerMaxNum = 100; // other players shown at once
    float m_Brightness = 1;
    int32_t m_ZoomLevel = 0; // of the main camera
    static const RecordType& Layout();
};

class GameGraphicsQualityConfigDataPool : public SettingsGroup<GameGraphicsQualitySettingData> {
public:
    static GameGraphicsQualityConfigDataPool& Instance() { return s_Instance; }

    // Stores the switch, lets it take effect and saves. Nothing for another index.
    void Turn(int index, bool isOn);

    // Lets all of them take effect again: what they change may have come since.
    void ApplyStored();

    // What each switch does. Also called for each when the settings are read, but for the first one.
    static Door<void(bool isOn)> Effects[GraphicsQualityCount];
    // What its numbers do, but for the zoom, which the camera asks for.
    static inline Door<void(const GameGraphicsQualitySettingData&)> ApplyNumbers{"the most players and the brightness"};

private:
    constexpr GameGraphicsQualityConfigDataPool()
        : SettingsGroup("GameGraphicsQualitySettingData.xml", "画质设置", Whose::Area)
    {
    }
    GameGraphicsQualitySettingData* Load() override;

    static GameGraphicsQualityConfigDataPool s_Instance;
};

struct SystemSetting {
    // Frames in a second while the player acts.
    static inline int FrameRate = 60;
};

// Volumes and muting, shared by all roles.
#pragma once

#include "game/settings/settings_group.h"

class RecordType;

struct GameAudioSetting {
    bool m_bAllMute = false;
    bool m_bBGMMute = false; // music
    bool m_bSEMute = false;  // effects
    bool m_bMiniMute = true; // while the game is in the background
    int32_t m_nBGMVol = 50;  // percent
    int32_t m_nSEVol = 80;   // percent
    static const RecordType& Layout();
};

class GameAudioConfigDataPool : public SettingsGroup<GameAudioSetting> {
public:
    static GameAudioConfigDataPool& Instance() { return s_Instance; }

    // Lets it be heard: what is stored, or what the player tries out.
    static inline Door<void(const GameAudioSetting& audio)> Apply{"volumes and muting of sounds"};
    void ApplyStored() { Apply(*Get()); }

private:
    constexpr GameAudioConfigDataPool() : SettingsGroup("GameAudioSetting.xml", "音效设置", Whose::Area) {}
    GameAudioSetting* Load() override;

    static GameAudioConfigDataPool s_Instance;
};

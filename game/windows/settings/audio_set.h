// Loudness. What the player tries is heard at once and kept with OK; any other way out brings back what was.
#pragma once

#include "game/settings/audio_setting.h"
#include "game/windows/settings/setting_page.h"

class AudioSet : public SettingPage {
public:
    explicit AudioSet(RDWndBase* parent);

protected:
    void OnDestroy() override;

private:
    void PrepareBar(const char* name, int32_t GameAudioSetting::* volume);
    void Try();
    void ShowBars();

    GameAudioSetting m_pAudioSetting; // as it is tried
};

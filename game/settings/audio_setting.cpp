#include "game/settings/audio_setting.h"

#include "game/settings/setting_templates.h"

constinit GameAudioConfigDataPool GameAudioConfigDataPool::s_Instance;

const RecordType& GameAudioSetting::Layout()
{
    using Self = GameAudioSetting;
    static const RecordType type =
        RecordType::Of<Self>("GameAudioSetting", {{"AudioSetting/m_bAllMute", &Self::m_bAllMute},
                                                  {"AudioSetting/m_bBGMMute", &Self::m_bBGMMute},
                                                  {"AudioSetting/m_bSEMute", &Self::m_bSEMute},
                                                  {"AudioSetting/m_bMiniMute", &Self::m_bMiniMute},
                                                  {"AudioSetting/m_nBGMVol", &Self::m_nBGMVol},
                                                  {"AudioSetting/m_nSEVol", &Self::m_nSEVol}})
            .InDataRows();
    return type;
}

GameAudioSetting* GameAudioConfigDataPool::Load()
{
    GameAudioSetting record;
    if (!ReadFile(record))
        record = GameAudioSettingDataPool::Instance().First();
    return Keep(std::move(record));
}

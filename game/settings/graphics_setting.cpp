#include "game/settings/graphics_setting.h"

#include "game/settings/setting_templates.h"

constinit GameGraphicsQualityConfigDataPool GameGraphicsQualityConfigDataPool::s_Instance;

Door<void(bool isOn)> GameGraphicsQualityConfigDataPool::Effects[GraphicsQualityCount] = {
    Door<void(bool)>{"quality that goes down by itself"},
    Door<void(bool)>{"soft shadows"},
    Door<void(bool)>{"shadows of players"},
    Door<void(bool)>{"shadows of monsters"},
    Door<void(bool)>{"60 frames in a second"},
    Door<void(bool)>{"smooth edges"},
    Door<void(bool)>{"bloom"},
    Door<void(bool)>{"sharp pictures"},
    Door<void(bool)>{"shadows of people"},
    Door<void(bool)>{"fine textures"},
    Door<void(bool)>{"fog"},
    Door<void(bool)>{"a camera that shakes"},
    Door<void(bool)>{"frames in step with the screen"},
};

const RecordType& GameGraphicsQualitySettingData::Layout()
{
    using Self = GameGraphicsQualitySettingData;
    static const RecordType type =
        RecordType::Of<Self>("GameGraphicsQualitySettingData",
                             {{"GameGraphicsQualitySettingData/m_GraphicsQualityData", &Self::m_GraphicsQualityData},
                              {"GameGraphicsQualitySettingData/m_PlayerMaxNum", &Self::m_PlayerMaxNum},
                              {"GameGraphicsQualitySettingData/m_Brightness", &Self::m_Brightness},
                              {"GameGraphicsQualitySettingData/m_ZoomLevel", &Self::m_ZoomLevel}})
            .InDataRows();
    return type;
}

GameGraphicsQualitySettingData* GameGraphicsQualityConfigDataPool::Load()
{
    GameGraphicsQualitySettingData read;
    const bool isPlayers = ReadFile(read);
    if (!isPlayers)
        read = GameGraphicsQualitySettingDataPool::Instance().First();
    GameGraphicsQualitySettingData* record = Keep(std::move(read));
    if (!isPlayers)
        Save();
    ApplyStored();
    return record;
}

void GameGraphicsQualityConfigDataPool::ApplyStored()
{
    for (int i = HIGHSHADOWQUALITY; i < GraphicsQualityCount; ++i)
        Effects[i](Get()->m_GraphicsQualityData[size_t(i)]);
    ApplyNumbers(*Get());
}

void GameGraphicsQualityConfigDataPool::Turn(int index, bool isOn)
{
    if (index < 0 || index >= GraphicsQualityCount)
        return;
    Get()->m_GraphicsQualityData[size_t(index)] = isOn;
    if (index != AUTOOPTIMIZATION) // looked at in each frame
        Effects[index](isOn);
    Save();
}

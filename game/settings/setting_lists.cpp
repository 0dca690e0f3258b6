/*
 * Gathers pools that are defined in different parts of the game into one list, so that a caller
 * can go through them as plain IDataPool pointers.
 */
#include "game/settings/setting_lists.h"

#include "game/data/anim_info.h"
#include "game/data/chat_faces.h"
#include "game/data/language_texts.h"
#include "game/index/resource_index.h"
#include "game/settings/setting_templates.h"
#include "game/settings/user_guide.h"

const std::vector<IDataPool*>& GameSettingDataPoolsInfo::GetDataPools()
{
    // Built at the first call and shared by later ones. A template pool that is missing here isn't
    // read along with the others.
    static const std::vector<IDataPool*> pools = {
        &PreloadInfoDataPool::Instance(),
        &AnimInfoDataPool::Instance(),
        &MultiLanguageManager::Instance(),
        &ChatFaceData::Instance(),
        &GameBasicSettingDataPool::Instance(),
        &GameProtectSettingDataPool::Instance(),
        &GameItemSettingDataPool::Instance(),
        &GameItemSettingData2Pool::Instance(),
        &GameAudioSettingDataPool::Instance(),
        &GameGraphicsQualitySettingDataPool::Instance(),
        &HeroProtectSettingDataPool::Instance(),
        &GameInitSettingDataPool::Instance(),
        &UserGuideMgr::Instance(),
    };
    return pools;
}

#include "game/settings/init_setting.h"

#include "game/util/values/record.h"

const RecordType& GameInitSetting::Layout()
{
    using Self = GameInitSetting;
    static const RecordType type =
        RecordType::Of<Self>("GameInitSetting", {{"m_Package", &Self::m_Package},
                                                 {"LoginScene", &Self::LoginScene},
                                                 {"Camera", &Self::Camera},
                                                 {"CameraMin", &Self::CameraMin},
                                                 {"CameraMax", &Self::CameraMax},
                                                 {"ClickMoveMagicId", &Self::ClickMoveMagicId},
                                                 {"BasicWalkSpeed", &Self::BasicWalkSpeed},
                                                 {"BasicRunSpeed", &Self::BasicRunSpeed},
                                                 {"NpcTalkMaxDistance", &Self::NpcTalkMaxDistance},
                                                 {"SelectedMagicId", &Self::SelectedMagicId}})
            .InDataRows();
    return type;
}

// What the content says once for the start of the game. Read only.
#pragma once

#include <cstdint>
#include <string>

class RecordType;

struct GameInitSetting {
    std::string m_Package = "com.trova.veltor";
    std::string LoginScene = "0000000000.scene"; // behind the choice of roles; the name of a scene's file
    std::string Camera = "40,0,0,20,30";         // empty: the camera stays as it is
    float CameraMin = 8, CameraMax = 30;
    uint16_t ClickMoveMagicId = 6; // the effect where the player is sent by a tap
    float BasicWalkSpeed = 2.7f, BasicRunSpeed = 6;
    int32_t NpcTalkMaxDistance = 4;
    uint16_t SelectedMagicId = 2; // the effect below who is chosen
    static const RecordType& Layout();
};

// The faces of the chat. Players write "#" and a key; it is sent, and shown, as "#FACE<ID:…>#".
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>
#include <string_view>

struct FaceData {
    std::string Key;
    int64_t ImageID = 0;
    RECORD_FIELDS(FaceData, {"Key", &Self::Key}, {"ImageID", &Self::ImageID})
};

class ChatFaceData : public MapDataPool<std::string, FaceData> {
public:
    static ChatFaceData& Instance();

    // The scripts say whether there are any, and how many a message may have.
    bool EnableUseChatFace() const { return m_UseChatFace; }
    void SetUseChatFace(bool on) { m_UseChatFace = on; }
    int GetMaxChatFaceCount() const { return m_MaxChatfaceCount; }
    void SetMaxChatFaceCount(int count) { m_MaxChatfaceCount = count; }

    bool IsFaceImageID(int64_t imageID) const;
    // As it is sent. Of those beyond the limit nothing is left.
    std::string ParseChatReqData(std::string_view text) const;

    std::string Path() const override { return "../Resource3D/Setting/ChatFace.xml"; }
    std::string DesName() const override { return "聊天表情"; }
    std::string ItemName() const override { return "Root/Item"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    std::string GetKey(const FaceData& row) const override { return row.Key; }

private:
    bool m_UseChatFace = false;
    int m_MaxChatfaceCount = 3;
};

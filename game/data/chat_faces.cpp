#include "game/data/chat_faces.h"

#include "common/encoding.h"

#include <fmt/format.h>

#include <algorithm>

POOL_INSTANCE(ChatFaceData)

bool ChatFaceData::IsFaceImageID(int64_t imageID) const
{
    return std::ranges::any_of(Data(), [&](const auto& row) { return row.second->ImageID == imageID; });
}

std::string ChatFaceData::ParseChatReqData(std::string_view text) const
{
    std::string sent;
    int faces = 0;
    // A single character can't be a code.
    while (m_UseChatFace && common::Utf16Length(text) > 1) {
        size_t place = text.npos;
        const FaceData* face = nullptr;
        for (const auto& [key, row] : Data()) // of two at one place the first row counts
            if (const size_t found = text.find("#" + key); found < place) {
                place = found;
                face = row;
            }
        if (!face)
            break;
        sent += text.substr(0, place);
        if (faces++ < m_MaxChatfaceCount)
            sent += fmt::format("#FACE<ID:{}>#", face->ImageID);
        text.remove_prefix(place + 1 + face->Key.size());
    }
    return sent.append(text);
}

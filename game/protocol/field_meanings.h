// What the servers mean by some fields, wherever these occur.
#pragma once

#include "game/protocol/game_codes.h"

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace protocol {

struct Field;
struct Layout;

// ---- An id that travels as two values of 32 bits, the high one first. 0 when they aren't all there.
template <class T>
u64 GuidAt(const std::vector<T>& values, size_t at)
{
    static_assert(sizeof(T) == 4);
    return at + 1 < values.size() ? u64(u32(values[at])) << 32 | u32(values[at + 1]) : 0;
}

// ---- Chat

// Who says something: "Lin:60:3:2:1" is Lin, level 60, VIP level 3, gender 2, job 1. Often it is the name alone.
struct ChatSender {
    std::string name;
    size_t parts = 0; // with 3 and more, level and VIP level count; with 5, gender and job too
    int level = 0;
    int vip = 0;
    int gender = gender_male;
    int job = job_warrior;
};
ChatSender ReadSender(std::string_view descriptor);

// The channel of all servers is 8 in the client and 12 on the way.
constexpr u8 ChannelOf(u8 type)
{
    return type == 12 ? 8 : type;
}
constexpr u8 TypeOf(u8 channel)
{
    return channel == 8 ? 12 : channel;
}

// ---- Names that players give themselves, their families and their stalls. They stand in the game's own lines, where a
// rich text's code in them would be the system's word: "#UILINK<…>#" a link that opens a page or sends a form. So its
// "#" becomes a wide one, and they stay in their line. Each message that arrives comes through here; the rest of the
// client needs no care.
class GivenNames {
public:
    // Finds out once where such a message has them.
    explicit GivenNames(const Layout& layout);
    void MakePlain(void* message) const
    {
        if (!m_places.empty())
            MakePlain(m_places, message);
    }

private:
    struct Place {
        const Field* field;
        std::vector<Place> inner; // of a record; none for a text
    };
    static std::vector<Place> Find(const Layout& layout);
    static void MakePlain(const std::vector<Place>& places, void* object);

    std::vector<Place> m_places;
};
void MakeNamesPlain(google::protobuf::Message& message);

// ---- Mail: the bits of its status. Each attachment that is still there has one: gold 1, ingots 2, the five items from
// 3 on, points 8.
constexpr u32 MAIL_STATUS_UNREAD = 1;
constexpr u32 MAIL_STATUS_ATTACH(u32 attachment)
{
    return 1u << attachment % 32;
}

// ---- Texts that travel as plain bytes

// Some end in zero bytes, which don't belong to them.
std::string BlockText(std::string_view block);

// A dialog or form, packed when `comp` is 1. None when it is damaged, which the log tells.
std::optional<std::string> PackedText(std::string_view bytes, i8 comp);
inline std::optional<std::string> PackedText(const std::vector<u8>& bytes, i8 comp)
{
    return PackedText({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, comp);
}

} // namespace protocol

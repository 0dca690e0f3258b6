#include "game/protocol/field_meanings.h"

#include "common/encoding.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

namespace protocol {

ChatSender ReadSender(std::string_view descriptor)
{
    Utility::Texts parts;
    Utility::SplitStringBy(descriptor, parts, ':');
    ChatSender sender;
    sender.parts = parts.size();
    if (parts.size() >= 1)
        sender.name = parts[0];
    if (parts.size() >= 3) {
        sender.level = Utility::Atoi(parts[1]);
        sender.vip = Utility::Atoi(parts[2]);
    }
    if (parts.size() >= 5) {
        sender.gender = Utility::Atoi(parts[3]);
        sender.job = Utility::Atoi(parts[4]);
    }
    return sender;
}

std::string BlockText(std::string_view block)
{
    return StringParseUtility::SbytesToStr({reinterpret_cast<const i8*>(block.data()), block.size()});
}

std::optional<std::string> PackedText(std::string_view bytes, i8 comp)
{
    if (comp != 1)
        return common::CleanUtf8(std::string(bytes));
    std::optional<std::string> text = GZipUtility::ZlibUncompress(bytes);
    if (text)
        text = common::CleanUtf8(std::move(*text));
    return text;
}

} // namespace protocol

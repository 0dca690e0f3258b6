// What another player said. Its pages get right check sums, else nothing in them is looked at.
#include "game/net/veltor_utility.h"

#include "engine/core/log.h"

#include <ogg/ogg.h>

#include <string>

static void PutRight(std::string& sound)
{
    constexpr size_t kHeader = 27; // bytes; the last one is how many lengths follow
    for (size_t at = 0; (at = sound.find("OggS", at)) != sound.npos && at + kHeader <= sound.size();) {
        auto* const page = reinterpret_cast<unsigned char*>(sound.data() + at);
        const size_t header = kHeader + page[kHeader - 1];
        size_t body = 0;
        for (size_t i = kHeader; i < header && at + i < sound.size(); ++i)
            body += page[i];
        if (at + header + body > sound.size())
            return;
        ogg_page whole{page, long(header), page + header, long(body)};
        ogg_page_checksum_set(&whole);
        at += header + body;
    }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    engine::Log::SetLevel(engine::LogLevel::None);
    std::string sound(reinterpret_cast<const char*>(data), size);
    PutRight(sound);
    VeltorUtility::OggToWav(sound);
    return 0;
}

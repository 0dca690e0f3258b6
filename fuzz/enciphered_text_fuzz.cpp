// Enveloped and armoured texts, packed scripts and the file of the keys. The first byte chooses.
#include "common/cipher_keys.h"
#include "game/util/files/vxk.h"
#include "game/util/files/zrc4.h"

#include "engine/core/log.h"

#include <exception>

// Hands each input to one of four decoders and drops what they return. The keys are loaded once,
// before the first input, because libFuzzer calls the initializer ahead of the inputs. An
// std::exception counts as an ordinary refusal, so a crash or a sanitizer report is what ends a
// run.
extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    engine::Log::SetLevel(engine::LogLevel::None);
    return common::CipherKeys::Load("sample/content/settings/ciphers.cfg").empty() ? 0 : 1;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (!size)
        return 0;
    const std::string_view text(reinterpret_cast<const char*>(data + 1), size - 1);
    try {
        switch (data[0] % 4) {
        case 0:
            // The prefix is put on here, so the fuzzer needn't hit upon it before it gets any
            // further.
            OpenConfigurationText("VXK1" + std::string(text));
            break;
        case 1:
            WebEnvelope::DecryptData(text);
            break;
        case 2:
            ZRc4Utility::GetDecodeBytes(text);
            break;
        case 3:
            ZRc4::Decode(text);
            break;
        }
    } catch (const std::exception&) {
    }
    return 0;
}

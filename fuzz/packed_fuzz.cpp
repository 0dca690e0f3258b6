// Archives, packed streams and the frames around them. The first byte chooses.
#include "common/archive.h"
#include "common/compression.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/files/table_files.h"

#include "engine/core/log.h"

#include <exception>

// Gives the bytes after the first to one of six unpackers, whose results are dropped. An exception
// derived from std::exception is an accepted answer to broken input; anything else that escapes
// ends the run. No state of its own passes from one input to the next.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    engine::Log::SetLevel(engine::LogLevel::None);
    if (!size)
        return 0;
    const std::string_view bytes(reinterpret_cast<const char*>(data + 1), size - 1);
    try {
        switch (data[0] % 6) {
        case 0: {
            common::ZipReader zip = common::ZipReader::OpenBytes(bytes);
            // Read() is called once for each entry that Next() reports, so the loop ends with the
            // archive or with an exception.
            while (zip.Next())
                zip.Read();
            break;
        }
        case 1:
            common::JoinZipStream(bytes);
            break;
        case 2:
            GZipUtility::UnZipBytes(bytes);
            break;
        case 3:
            common::ZlibUnpack(bytes);
            break;
        case 4:
            common::LzmaUnpack(bytes);
            break;
        case 5: {
            // Made anew for each input, so it starts without a value.
            std::optional<std::string> plain;
            DbeFile::DecryptDbeData(bytes, plain);
            break;
        }
        }
    } catch (const std::exception&) {
    }
    return 0;
}

#include "common/archive.h"

#include "common/digest.h"
#include "common/file.h"
#include "common/stop.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include <fmt/format.h>
#include <minizip/unzip.h>
#include <minizip/zip.h>

namespace common {
namespace {

// Memory that an entry gets for its word alone; the rest comes with the data.
constexpr uint64_t kLargestClaim = 1 << 20;
constexpr size_t kBlockSize = 64 * 1024;
// What an archive may unpack to: so much at least, and so many times its own size. Real ones stay far below, while
// zeros shrink to a thousandth and could fill a phone.
constexpr uint64_t kAlwaysFits = 64 << 20, kLargestGrowth = 100;

template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> format, Args&&... args)
{
    throw std::runtime_error(fmt::format(format, std::forward<Args>(args)...));
}

// Lets minizip work on memory: either on foreign bytes to read or on a text that grows.
struct Memory {
    std::string_view input;
    std::string* output = nullptr;
    size_t position = 0;

    size_t Size() const { return output ? output->size() : input.size(); }
};

Memory& At(voidpf stream)
{
    return *static_cast<Memory*>(stream);
}

uLong ReadMemory(voidpf, voidpf stream, void* to, uLong size)
{
    Memory& memory = At(stream);
    const std::string_view all = memory.output ? std::string_view(*memory.output) : memory.input;
    const size_t count = std::min<size_t>(size, all.size() - std::min(memory.position, all.size()));
    if (count)
        std::memcpy(to, all.data() + memory.position, count);
    memory.position += count;
    return uLong(count);
}

uLong WriteMemory(voidpf, voidpf stream, const void* from, uLong size)
{
    Memory& memory = At(stream);
    if (!memory.output || !size)
        return 0;
    memory.output->resize(std::max(memory.output->size(), memory.position + size));
    std::memcpy(memory.output->data() + memory.position, from, size);
    memory.position += size;
    return size;
}

long SeekMemory(voidpf, voidpf stream, ZPOS64_T offset, int origin)
{
    Memory& memory = At(stream);
    const size_t base = origin == ZLIB_FILEFUNC_SEEK_CUR   ? memory.position
                        : origin == ZLIB_FILEFUNC_SEEK_END ? memory.Size()
                                                           : 0;
    if (base + offset > memory.Size())
        return -1;
    memory.position = base + offset;
    return 0;
}

zlib_filefunc64_def MemoryFunctions(Memory& memory)
{
    zlib_filefunc64_def functions = {};
    functions.opaque = &memory;
    functions.zopen64_file = [](voidpf opaque, const void*, int) { return opaque; };
    functions.zread_file = ReadMemory;
    functions.zwrite_file = WriteMemory;
    functions.ztell64_file = [](voidpf, voidpf stream) { return ZPOS64_T(At(stream).position); };
    functions.zseek64_file = SeekMemory;
    functions.zclose_file = [](voidpf, voidpf) { return 0; };
    functions.zerror_file = [](voidpf, voidpf) { return 0; };
    return functions;
}

} // namespace

struct ZipReader::State {
    std::string label; // for messages
    Memory memory;
    unzFile zip = nullptr;
    uint64_t left = kAlwaysFits; // to unpack
    bool started = false;
    std::string name;
    unz_file_info64 info = {};

    ~State()
    {
        if (zip)
            unzClose(zip);
    }
};

ZipReader::ZipReader(std::unique_ptr<State> state) : m_state(std::move(state))
{
    if (!m_state->zip)
        Fail("{} can't be opened as a zip archive", m_state->label);
}
ZipReader::ZipReader(ZipReader&&) noexcept = default;
ZipReader::~ZipReader() = default;

ZipReader ZipReader::OpenFile(const std::string& path)
{
    auto state = std::make_unique<State>();
    state->label = path;
    state->zip = unzOpen64(path.c_str());
    std::error_code missing;
    if (const uint64_t size = std::filesystem::file_size(path, missing); !missing)
        state->left += size * kLargestGrowth;
    return ZipReader(std::move(state));
}

ZipReader ZipReader::OpenBytes(std::string_view bytes)
{
    auto state = std::make_unique<State>();
    state->label = "the data in memory";
    state->memory.input = bytes;
    state->left += bytes.size() * kLargestGrowth;
    zlib_filefunc64_def functions = MemoryFunctions(state->memory);
    state->zip = unzOpen2_64("", &functions);
    return ZipReader(std::move(state));
}

bool ZipReader::Next()
{
    State& state = *m_state;
    do {
        const int result = state.started ? unzGoToNextFile(state.zip) : unzGoToFirstFile(state.zip);
        if (result == UNZ_END_OF_LIST_OF_FILE)
            return false;
        state.started = true;
        char name[UINT16_MAX + 1] = {};
        if (result != UNZ_OK ||
            unzGetCurrentFileInfo64(state.zip, &state.info, name, sizeof name, nullptr, 0, nullptr, 0) != UNZ_OK)
            Fail("{}: the list of entries is damaged", state.label);
        state.name.assign(name, state.info.size_filename);
    } while (state.name.ends_with('/'));
    return true;
}

const std::string& ZipReader::Name() const
{
    return m_state->name;
}

std::string_view ZipReader::FileName() const
{
    return std::string_view(m_state->name).substr(m_state->name.rfind('/') + 1);
}

uint64_t ZipReader::Size() const
{
    return m_state->info.uncompressed_size;
}

std::string ZipReader::Read()
{
    std::string bytes;
    bytes.reserve(std::min<uint64_t>(Size(), kLargestClaim));
    Read([&](std::string_view block) { bytes += block; });
    return bytes;
}

void ZipReader::Read(const std::function<void(std::string_view block)>& take)
{
    State& state = *m_state;
    if (unzOpenCurrentFile(state.zip) != UNZ_OK)
        Fail("{}: the entry \"{}\" can't be read", state.label, state.name);
    std::string block(std::clamp<uint64_t>(state.info.uncompressed_size, 1, kBlockSize), '\0');
    uint64_t total = 0;
    int count;
    while ((count = unzReadCurrentFile(state.zip, block.data(), unsigned(block.size()))) > 0) {
        total += uint64_t(count);
        if (uint64_t(count) > state.left)
            Fail("{} unpacks to far more than its size allows", state.label);
        state.left -= uint64_t(count);
        take(std::string_view(block).substr(0, size_t(count)));
    }
    // Closing compares the check sum.
    if (unzCloseCurrentFile(state.zip) != UNZ_OK || count < 0 || total != state.info.uncompressed_size)
        Fail("{}: the entry \"{}\" is damaged", state.label, state.name);
}

void UnpackTo(ZipReader& zip, const std::string& folder)
{
    std::filesystem::create_directories(folder);
    while (zip.Next()) {
        if (!StaysInFolder(zip.Name()))
            Fail("the archive's entry \"{}\" leads out of the folder {}", zip.Name(), folder);
        const std::string path = folder + "/" + zip.Name();
        NewFile file(path);
        zip.Read([&](std::string_view block) {
            GoOnOrThrow();
            file.Write(block);
        });
        if (!file.Commit(false))
            Fail("{} can't be written", path);
    }
}

struct ZipWriter::State {
    int level = 6;
    std::string bytes;
    Memory memory;
    zipFile zip = nullptr;

    ~State()
    {
        if (zip)
            zipClose(zip, nullptr);
    }
};

ZipWriter::ZipWriter(int level) : m_state(std::make_unique<State>())
{
    m_state->level = level;
    m_state->memory.output = &m_state->bytes;
    zlib_filefunc64_def functions = MemoryFunctions(m_state->memory);
    m_state->zip = zipOpen2_64("", APPEND_STATUS_CREATE, nullptr, &functions);
}

ZipWriter::~ZipWriter() = default;

void ZipWriter::Add(const std::string& name, std::string_view bytes, int64_t time)
{
    const std::time_t moment = std::max<int64_t>(time, 315619200); // 2 January 1980: the first in every time zone
    std::tm parts = {};
    localtime_r(&moment, &parts);
    zip_fileinfo info = {};
    using Number = decltype(info.tmz_date.tm_sec); // some releases have signed ones
    info.tmz_date = {Number(parts.tm_sec),  Number(parts.tm_min), Number(parts.tm_hour),
                     Number(parts.tm_mday), Number(parts.tm_mon), Number(parts.tm_year + 1900)};
    const int method = m_state->level ? Z_DEFLATED : 0;
    constexpr uLong kNamesAreUtf8 = 1 << 11;
    bool good = name.size() <= UINT16_MAX && bytes.size() <= UINT_MAX &&
                zipOpenNewFileInZip4_64(m_state->zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, method,
                                        m_state->level, 0, -MAX_WBITS, DEF_MEM_LEVEL, Z_DEFAULT_STRATEGY, nullptr, 0, 0,
                                        kNamesAreUtf8, 0) == ZIP_OK;
    good = good && zipWriteInFileInZip(m_state->zip, bytes.data(), unsigned(bytes.size())) == ZIP_OK;
    if (!good || zipCloseFileInZip(m_state->zip) != ZIP_OK)
        Fail("\"{}\" can't be put into the archive", name);
}

std::string ZipWriter::Finish()
{
    if (zipClose(std::exchange(m_state->zip, nullptr), nullptr) != ZIP_OK)
        Fail("the archive can't be finished");
    return std::move(m_state->bytes);
}

namespace {

// Little-endian fields of the records that follow each other in an archive.
class Fields {
public:
    explicit Fields(std::string_view bytes) : m_rest(bytes) {}

    uint64_t Number(size_t width)
    {
        uint64_t value = 0;
        const std::string_view bytes = Take(width);
        for (size_t i = 0; i < width; ++i)
            value |= uint64_t(uint8_t(bytes[i])) << 8 * i;
        return value;
    }
    std::string_view Take(uint64_t count)
    {
        if (count > m_rest.size())
            Fail("the zip data is cut");
        const std::string_view taken = m_rest.substr(0, count);
        m_rest.remove_prefix(count);
        return taken;
    }
    std::string_view Rest() const { return m_rest; }
    uint32_t Peek() const { return uint32_t(Fields(m_rest).Number(4)); }

private:
    std::string_view m_rest;
};

enum Signature : uint32_t {
    LocalEntry = 0x04034b50,
    Descriptor = 0x08074b50,
    DirectoryEntry = 0x02014b50,
    DirectoryEnd = 0x06054b50,
    DirectoryEnd64 = 0x06064b50,
    ExtraData = 0x08064b50,
    DirectorySignature = 0x05054b50,
};

bool HasLongSizes(Fields extra)
{
    constexpr uint64_t kZip64 = 1;
    while (extra.Rest().size() >= 4) {
        const uint64_t kind = extra.Number(2);
        const uint64_t size = extra.Number(2);
        if (kind == kZip64)
            return true;
        extra.Take(std::min<uint64_t>(size, extra.Rest().size()));
    }
    return false;
}

// Appends what the deflate stream at the front holds and answers the stream's length.
size_t InflateRaw(std::string_view packed, std::string& output)
{
    z_stream stream = {};
    if (packed.size() > UINT_MAX || inflateInit2(&stream, -MAX_WBITS) != Z_OK)
        Fail("zlib can't unpack the zip data");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> open(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    int result = Z_OK;
    while (result == Z_OK) {
        const size_t done = output.size();
        const size_t step = std::clamp<size_t>(std::max(done, packed.size() * 3), 256, 1 << 24);
        output.resize(done + step);
        stream.next_out = reinterpret_cast<Bytef*>(output.data()) + done;
        stream.avail_out = uInt(step);
        result = inflate(&stream, Z_NO_FLUSH);
        output.resize(output.size() - stream.avail_out);
    }
    if (result != Z_STREAM_END)
        Fail("the zip data is damaged or cut");
    return stream.total_in;
}

} // namespace

std::string JoinZipStream(std::string_view zip)
{
    std::string joined;
    Fields fields(zip);
    while (fields.Peek() == LocalEntry) {
        fields.Take(6);
        const uint64_t flags = fields.Number(2);
        const uint64_t method = fields.Number(2);
        fields.Take(4);
        uint64_t sum = fields.Number(4);
        const uint64_t packedSize = fields.Number(4);
        fields.Take(4);
        const uint64_t nameSize = fields.Number(2);
        const uint64_t extraSize = fields.Number(2);
        fields.Take(nameSize);
        const bool hasLongSizes = HasLongSizes(Fields(fields.Take(extraSize)));
        constexpr uint64_t kEnciphered = 1, kSizesFollow = 8;
        if (flags & kEnciphered || (method != Z_DEFLATED && (method != 0 || flags & kSizesFollow)))
            Fail("the zip data is packed in an unknown way");

        const size_t start = joined.size();
        if (method == Z_DEFLATED)
            fields.Take(InflateRaw(fields.Rest(), joined));
        else
            joined += fields.Take(packedSize);
        if (flags & kSizesFollow) {
            if (fields.Peek() == Descriptor)
                fields.Take(4);
            sum = fields.Number(4);
            fields.Take(hasLongSizes ? 16 : 8);
        }
        if (Crc32(std::string_view(joined).substr(start)) != sum)
            Fail("the zip data has a wrong check sum");
    }
    constexpr uint32_t kEnds[] = {DirectoryEntry, DirectoryEnd, DirectoryEnd64, ExtraData, DirectorySignature};
    if (std::find(std::begin(kEnds), std::end(kEnds), fields.Peek()) == std::end(kEnds))
        Fail("the zip data has an unknown record");
    return joined;
}

} // namespace common

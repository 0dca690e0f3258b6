#include "common/resource_list.h"

#include "common/encoding.h"
#include "common/file.h"
#include "common/text.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <unordered_map>

namespace common {
namespace {

// The second byte of a Chinese character may look like a backslash.
void UseSlashes(std::string& path)
{
    constexpr uint8_t kFirstLead = 0x81;
    for (size_t i = 0; i < path.size(); ++i)
        if (uint8_t(path[i]) >= kFirstLead)
            ++i;
        else if (path[i] == '\\')
            path[i] = '/';
}

// Cuts the next line off; any kind of line end will do.
std::string_view NextLine(std::string_view& rest)
{
    const size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    const std::string_view line = rest.substr(0, end);
    rest.remove_prefix(end);
    if (rest.starts_with("\r\n"))
        rest.remove_prefix(2);
    else if (!rest.empty())
        rest.remove_prefix(1);
    return line;
}

// The first four fields, and how many there are up to that.
size_t SplitFields(std::string_view line, std::array<std::string_view, 4>& fields)
{
    size_t count = 0;
    while (count < fields.size()) {
        const size_t end = std::min(line.find(','), line.size());
        fields[count++] = Trimmed(line.substr(0, end));
        if (end == line.size())
            break;
        line.remove_prefix(end + 1);
    }
    return count;
}

using Places = std::unordered_map<std::string_view, size_t>;

// Where each path stands first.
Places PlacesOf(const ResourceList& list)
{
    Places places;
    places.reserve(list.size());
    for (size_t i = 0; i < list.size(); ++i)
        places.emplace(list[i].path, i);
    return places;
}

const ListedFile* Find(const ResourceList& list, const Places& places, const std::string& path)
{
    const auto found = places.find(path);
    return found == places.end() ? nullptr : &list[found->second];
}

} // namespace

std::string ListedFile::PathText() const
{
    const bool isPlain = std::ranges::all_of(path, [](char c) { return uint8_t(c) < 0x80; });
    return isPlain ? path : Decode(path, Encoding::Gb2312);
}

ResourceList ParseResourceList(std::string_view bytes, std::string_view packExtension)
{
    ResourceList list;
    while (!bytes.empty()) {
        const std::string_view line = NextLine(bytes);
        if (line.empty())
            break;
        std::array<std::string_view, 4> fields;
        const size_t count = SplitFields(line, fields);
        if (count == 4) {
            const auto size = WholeNumber<int64_t>(fields[1]);
            const auto status = WholeNumber<int>(fields[3]);
            if (size.value_or(0) <= 0 || !status || fields[0].empty())
                continue;
            ListedFile& file = list.emplace_back();
            file.path = fields[0];
            UseSlashes(file.path);
            file.size = *size;
            file.md5 = file.encryptMd5 = fields[2];
            file.status = *status;
        } else if (count == 3 && !packExtension.empty() && fields[0].find("Contrast") != std::string_view::npos) {
            std::string pack(fields[0].substr(0, fields[0].find('_')));
            UseSlashes(pack);
            pack += packExtension;
            for (ListedFile& file : list)
                if (file.path == pack)
                    file.encryptMd5 = fields[2];
        }
    }
    return list;
}

ResourceList ReadResourceList(const std::string& file, std::string_view packExtension)
{
    const MappedFile bytes(file);
    return ParseResourceList(bytes.Bytes(), packExtension);
}

std::string ResourceListText(const ResourceList& list)
{
    std::string text;
    for (const ListedFile& file : list)
        text +=
            file.path + "," + std::to_string(file.size) + "," + file.md5 + "," + std::to_string(file.status) + "\r\n";
    return text + "\r\n";
}

bool KeepResourceList(const std::string& file, std::string_view text)
{
    SyncDisk(std::filesystem::path(file).parent_path());
    return ReplaceFile(file, text);
}

ResourceList ChangedFiles(const ResourceList& local, const ResourceList& remote)
{
    ResourceList changed;
    const Places places = PlacesOf(local);
    for (const ListedFile& file : remote) {
        const ListedFile* const known = Find(local, places, file.path);
        if (known && (known->md5 == file.md5 || known->encryptMd5 == file.encryptMd5))
            continue;
        changed.push_back(file);
        if (known)
            changed.back().oldMd5 = known->encryptMd5;
    }
    return changed;
}

ResourceList StaleFiles(const ResourceList& local, const ResourceList& remote)
{
    ResourceList stale;
    const Places places = PlacesOf(remote);
    for (const ListedFile& file : local) {
        const ListedFile* const known = Find(remote, places, file.path);
        if (!known || known->md5 != file.md5)
            stale.push_back(file);
    }
    return stale;
}

void MergeResourceList(ResourceList& list, const ResourceList& arrived)
{
    Places places = PlacesOf(arrived);
    for (size_t i = 0; i < arrived.size(); ++i)
        places[arrived[i].path] = i; // the last one counts
    std::vector<bool> isPlaced(arrived.size());
    for (ListedFile& file : list)
        if (const auto found = places.find(file.path); found != places.end()) {
            file = arrived[found->second];
            isPlaced[found->second] = true;
        }
    for (size_t i = 0; i < arrived.size(); ++i)
        if (!isPlaced[i] && places[arrived[i].path] == i)
            list.push_back(arrived[i]);
}

} // namespace common

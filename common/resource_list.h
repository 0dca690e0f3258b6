// The lists that describe downloadable resources: "full.txt" and "filelist.txt" lie on the servers, and beside the
// files on the phone, where the launcher and the game both read and write them. A line is one file:
//
//     Data/Setting.dz,1048576,0123456789abcdef0123456789abcdef,0
//
// with path, size, MD5 digest and a status that nobody interprets. An empty line ends the list.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace common {

struct ListedFile {
    std::string path; // in the list's own bytes (GBK), with "/" between folders
    int64_t size = 0;
    std::string md5; // compared as text
    int status = 0;
    // The digest of what a pack holds, where the list tells it; else that of the file. Packs of one content may differ
    // in their own digests.
    std::string encryptMd5;
    std::string oldMd5; // of the content that this one replaces, after ChangedFiles

    // The path as text, for addresses and file names.
    std::string PathText() const;
};
using ResourceList = std::vector<ListedFile>;

// Lines that are no file, or a file without size, are left out. `packExtension` is what packs end in (".dz", ".zip"):
// with it, the lines that tell a pack's content count too.
ResourceList ParseResourceList(std::string_view bytes, std::string_view packExtension = {});
// Empty when the file can't be read.
ResourceList ReadResourceList(const std::string& file, std::string_view packExtension = {});

std::string ResourceListText(const ResourceList& list);
// Replaces the list beside the files once the disk has all of them: what the list knows isn't fetched again, also when
// the power went and left it empty.
bool KeepResourceList(const std::string& file, std::string_view text);

// What has to be fetched to get from `local` to `remote`, in the order of `remote`.
ResourceList ChangedFiles(const ResourceList& local, const ResourceList& remote);
// What `local` has and `remote` has not, or has with another digest.
ResourceList StaleFiles(const ResourceList& local, const ResourceList& remote);

// Files that have arrived take the place of their older entries; new ones come last.
void MergeResourceList(ResourceList& list, const ResourceList& arrived);

} // namespace common

// The lists of resources that a client fetches: the game's own, those of the server area, and those of the user. Each
// knows where its files lie, which mirrors have them, and what is missing or stale. Main thread only.
#pragma once

#include "common/resource_list.h"

#include <string>
#include <string_view>
#include <vector>

class BaseFileData {
public:
    enum Kind { Official, Extra, User };
    // Of the area and the user that the launcher knows now.
    explicit BaseFileData(Kind kind);
    Kind GetKind() const { return m_kind; }

    // ---- Mirrors. The one that served last serves on; a failure leads to the next.

    // Addresses with ";" between them, and what stands behind each.
    void AddUrls(std::string_view addresses, std::string_view folder);
    void AddUrl(std::string address) { m_urls.push_back(std::move(address)); }
    bool HasUrls() const { return !m_urls.empty(); }
    void calcNextUrlStr();
    void TestServerUseOssUrlFirst(); // test servers publish to the last one first
    std::string getFileDataUrl() const;
    std::string getDiffFileUrl() const;

    // ---- What is to be fetched, the next one first

    // The server's list against the local one. False for a file that is none. Files that lead out of the folder are
    // left out, and the log tells.
    bool calcDiffFileList(const std::string& serverFile);
    const common::ListedFile* Next() const { return m_next < m_diff.size() ? &m_diff[m_next] : nullptr; }
    std::string getDiffFilePath() const; // where the next one belongs
    void OnArrived();                    // the next one
    int64_t calcDownSumSize() const;

    // ---- At the end. Lists change by a rename.

    bool savePartialDownloadedFileList(); // so that only the rest is fetched the next time
    bool TakeServerList();                // all is there
    void removeLocalDiffRemoteFile();     // folders of packs that the server has no more

    // Below the download folder.
    const std::string& ServerFile() const { return m_serverFile; }

private:
    std::string FolderPath(std::string_view path) const { return m_folder + std::string(path); }

    Kind m_kind;
    std::string m_folder, m_listName; // of the files; the list lies among them
    std::string m_serverFile;
    std::vector<std::string> m_urls;
    std::string m_url;
    size_t m_urlIndex = 0;
    common::ResourceList m_diff, m_completed, m_gone;
    size_t m_next = 0; // of m_diff
};

// How packs lie in the resource folder: most are unpacked beside themselves, into a folder of their name.
struct ResourcePack {
    static bool IsUnpacked(std::string_view file);
    static std::string FolderOf(const std::string& file);
};

#include "game/resources/file_data.h"

#include "common/encoding.h"
#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/oem_server_list.h"
#include "game/util/files/directory_utility.h"
#include "game/util/files/path_utility.h"

#include "engine/core/device.h"

#include <algorithm>
#include <filesystem>

namespace {

void DropOutsiders(common::ResourceList& list)
{
    std::erase_if(list, [](const common::ListedFile& file) {
        const bool isOutside = !common::StaysInFolder(file.PathText());
        if (isOutside)
            CDebug::LogError("{} leads out of the resource folder: it isn't fetched", file.PathText());
        return isOutside;
    });
}

std::string_view FileName(std::string_view path)
{
    return path.substr(path.rfind('/') + 1);
}

} // namespace

bool ResourcePack::IsUnpacked(std::string_view file)
{
    constexpr std::string_view kKept[] = {"Map.dz",       "Task.dz",      "Map.zip",       "Task.zip",
                                          "GUILayout.dz", "GUIScript.dz", "GUILayout.zip", "GUIScript.zip"};
    const std::string_view name = FileName(file), folder = name.substr(0, name.rfind('.'));
    const bool hasFolder = folder.find_first_not_of('.') != folder.npos; // else it is the pack's own, or the one above
    return hasFolder && (name.ends_with(".dz") || name.ends_with(".zip")) &&
           std::ranges::find(kKept, name) == std::end(kKept);
}

std::string ResourcePack::FolderOf(const std::string& file)
{
    return file.substr(0, file.rfind('.'));
}

BaseFileData::BaseFileData(Kind kind) : m_kind(kind), m_listName(kind == Official ? "full.txt" : "filelist.txt")
{
    const LauncherSharedData& launcher = LauncherSharedData::Instance();
    const std::string own = kind == Extra ? std::to_string(launcher.serverId) : launcher.userResourceId;
    m_folder = PathUtility::GetResource3DPath(kind == Official ? ""
                                              : kind == Extra  ? "Extra/" + own + "/"
                                                               : "UserResource/" + own + "/");
    const std::string prefix = kind == Official ? "" : kind == Extra ? own + "_" : "Res" + own + "_";
    m_serverFile = engine::Folders::Data() + "/Download/" + prefix + m_listName;
}

// ---- Mirrors

void BaseFileData::AddUrls(std::string_view addresses, std::string_view folder)
{
    for (const std::string_view address : common::Split(addresses, ';'))
        if (!address.empty())
            m_urls.push_back(std::string(address) + (address.ends_with('/') ? "" : "/") + std::string(folder));
}

void BaseFileData::calcNextUrlStr()
{
    if (!m_urls.empty())
        m_url = m_urls[m_urlIndex++ % m_urls.size()];
    while (m_url.ends_with('/'))
        m_url.pop_back();
}

void BaseFileData::TestServerUseOssUrlFirst()
{
    const Server* const server = OEMServerList::Instance().findServerById(LauncherSharedData::Instance().serverId);
    if (server && server->testServer == "1" && m_urls.size() > 1)
        std::swap(m_urls.front(), m_urls.back());
}

std::string BaseFileData::getFileDataUrl() const
{
    return m_url + "/" + m_listName;
}

std::string BaseFileData::getDiffFileUrl() const
{
    std::string address;
    if (const common::ListedFile* const next = Next()) {
        address = m_url;
        const std::string path = next->PathText();
        for (const std::string_view part : common::Split(path, '/'))
            address += "/" + common::PercentEncode(part);
    }
    return address;
}

// ---- What is missing

bool BaseFileData::calcDiffFileList(const std::string& serverFile)
{
    common::ResourceList remote = common::ReadResourceList(serverFile);
    if (remote.empty() && common::ReadFile(serverFile).value_or("").find_first_not_of("\r\n") != std::string::npos)
        return false;
    DropOutsiders(remote);
    const common::ResourceList local = common::ReadResourceList(FolderPath(m_listName));
    m_diff = common::ChangedFiles(local, remote);
    m_next = 0;
    m_completed.clear();
    m_gone = common::StaleFiles(local, remote);
    std::erase_if(m_gone, [&](const common::ListedFile& file) { // changed ones get a new folder when they arrive
        return std::ranges::any_of(m_diff, [&](const common::ListedFile& next) { return next.path == file.path; });
    });
    return true;
}

std::string BaseFileData::getDiffFilePath() const
{
    return Next() ? FolderPath(Next()->PathText()) : "";
}

void BaseFileData::OnArrived()
{
    m_completed.push_back(m_diff[m_next++]);
}

int64_t BaseFileData::calcDownSumSize() const
{
    int64_t sum = 0;
    for (size_t i = m_next; i < m_diff.size(); ++i)
        sum += m_diff[i].size;
    return sum;
}

// ---- At the end

bool BaseFileData::savePartialDownloadedFileList()
{
    if (m_completed.empty())
        return true;
    common::ResourceList local = common::ReadResourceList(FolderPath(m_listName));
    common::MergeResourceList(local, m_completed);
    m_completed.clear();
    return common::KeepResourceList(FolderPath(m_listName), common::ResourceListText(local));
}

bool BaseFileData::TakeServerList()
{
    const std::optional<std::string> list = common::ReadFile(m_serverFile);
    return list && common::KeepResourceList(FolderPath(m_listName), *list);
}

void BaseFileData::removeLocalDiffRemoteFile()
{
    for (const common::ListedFile& file : m_gone) {
        const std::string path = file.PathText();
        if (ResourcePack::IsUnpacked(path) && common::StaysInFolder(path))
            DirectoryUtility::DeleteFolder(ResourcePack::FolderOf(FolderPath(path)));
    }
    m_gone.clear();
}

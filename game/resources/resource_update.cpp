#include "game/resources/resource_update.h"

#include "common/archive.h"
#include "common/digest.h"
#include "game/base/debug.h"
#include "game/base/executors.h"

#include "engine/core/clock.h"

#include <algorithm>
#include <filesystem>

namespace {

namespace fs = std::filesystem;

struct Step {
    const char *list, *files; // what a failure is called
};
constexpr Step kSteps[] = {{"download OfficailDetail failed", "official file download failed"},
                           {"download ExtraDetail failed", "extra file download failed"},
                           {"download UserDetail failed", "user file download failed"}};

bool IsSameDigest(std::string_view one, std::string_view other)
{
    return std::ranges::equal(one, other, [](char a, char b) { return std::tolower(a) == std::tolower(b); });
}

// On a worker. What arrived takes its place when its digest is right; before that the old one stays as it is.
void Accept(const std::string& arrived, const std::string& target, const std::string& md5)
{
    const std::string found = common::Md5HexOfFile(arrived).value_or("");
    if (!IsSameDigest(found, md5)) {
        fs::remove(arrived);
        throw std::runtime_error(fmt::format("{} has the digest {} and not {}", target, found, md5));
    }
    if (!ResourcePack::IsUnpacked(target))
        return fs::rename(arrived, target);
    const std::string folder = ResourcePack::FolderOf(target), fresh = folder + ".unpacking";
    fs::remove_all(fresh);
    try {
        common::ZipReader zip = common::ZipReader::OpenFile(arrived);
        common::UnpackTo(zip, fresh);
    } catch (...) {
        fs::remove_all(fresh);
        throw;
    }
    fs::create_directories(fresh); // an empty pack has a folder too
    fs::remove_all(folder);
    fs::rename(fresh, folder);
    fs::remove(arrived);
}

} // namespace

void ResourceUpdate::Stop()
{
    m_isStopped = true;
    if (m_transfer && !m_transfer->IsDone())
        m_transfer->Cancel();
}

engine::Routine ResourceUpdate::Run(std::shared_ptr<ResourceUpdate> self)
{
    const engine::RealTimeWork busy; // counted frames wait for the unpacking
    for (BaseFileData& list : *self->m_lists) {
        co_await self->FetchList(&list);
        if (!self->m_failure.empty())
            co_return;
        self->m_total += list.calcDownSumSize();
    }
    for (BaseFileData& list : *self->m_lists) {
        co_await self->FetchFiles(&list);
        if (!self->m_failure.empty())
            co_return;
    }
}

engine::Routine ResourceUpdate::FetchList(BaseFileData* list)
{
    for (int i = 0; i < kMaxDownloadTryCount && !m_isStopped; ++i) {
        list->calcNextUrlStr();
        const std::string address = list->getFileDataUrl();
        co_await Download(address, list->ServerFile());
        if (m_hasArrived && list->calcDiffFileList(list->ServerFile()))
            co_return;
        CDebug::LogError("{}: there is no list", address);
    }
    m_failure = kSteps[list->GetKind()].list;
    CDebug::LogError(m_failure);
}

engine::Routine ResourceUpdate::FetchFiles(BaseFileData* list)
{
    m_current = list;
    m_hasArrived = true;
    while (list->Next() && m_hasArrived)
        co_await FetchNext(list);
    const bool isOfficial = list->GetKind() == BaseFileData::Official, isWhole = !list->Next();
    if (!isWhole) {
        m_failure = kSteps[list->GetKind()].files;
        CDebug::LogError(m_failure);
        if (isOfficial)
            co_return;
    }
    // A worker's task, since it waits until the disk has all that came before.
    const auto saved = Executors::RunAsync([lists = m_lists, list, isPart = isOfficial || !isWhole] {
        return isPart ? list->savePartialDownloadedFileList() : list->TakeServerList();
    });
    co_await engine::Done(saved);
    if (!isWhole)
        co_return;
    if (!saved->Failed() && saved->Result()) {
        list->removeLocalDiffRemoteFile();
    } else {
        m_failure = "the list of the new files can't be written";
        CDebug::LogError(m_failure);
    }
}

engine::Routine ResourceUpdate::FetchNext(BaseFileData* list)
{
    const common::ListedFile& file = *list->Next();
    const std::string target = list->getDiffFilePath(), arrived = target + ".arrived", md5 = file.md5;
    const int64_t size = file.size;
    for (int i = 0; i < kMaxDownloadTryCount && !m_isStopped; ++i) {
        if (i > 0)
            list->calcNextUrlStr();
        const std::string address = list->getDiffFileUrl();
        co_await Download(address, arrived);
        if (m_hasArrived) {
            const auto accepted = Executors::RunAsync([=] { Accept(arrived, target, md5); });
            co_await engine::Done(accepted);
            m_hasArrived = !accepted->Failed();
            if (m_hasArrived) {
                m_completed += size;
                list->OnArrived();
                co_return;
            }
            CDebug::LogError("{}", ErrorText(accepted->Exception()));
        }
        CDebug::LogError("{} download failed URL:{}", list->GetKind() == BaseFileData::Extra ? "extra file" : "file",
                         address);
    }
    m_hasArrived = false;
}

engine::Routine ResourceUpdate::Download(std::string address, std::string target)
{
    m_transfer = WebRequestFileDownloader().DownloadFileAsync(address, target);
    m_transfer->OnProgressCallback([this](const ProgressInfo& progress) { Tell(progress); });
    co_await engine::Done(m_transfer);
    m_hasArrived = !m_transfer->Failed();
    m_isPassing = !m_hasArrived && PassingError::Is(m_transfer->Exception());
    m_transfer.reset();
}

void ResourceUpdate::Tell(const ProgressInfo& progress) const
{
    if (!onProgress || !m_current || !m_current->Next())
        return;
    const float ofAll = m_total ? float(double(m_completed + progress.CompletedSize()) / double(m_total)) : 0;
    onProgress({m_current->GetKind(), m_current->Next()->PathText(), progress.Value(), ofAll});
}

#include "portal/launcher/resource_stage.h"

#include "portal/api/downloads.h"
#include "portal/app/core/app_context.h"

#include "common/digest.h"
#include "common/file.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

namespace portal {

using common::ListedFile;
using common::ResourceList;

namespace {

constexpr int recordMs = 10000;          // a killed app loses no more than this
constexpr qint64 largestList = 16 << 20; // bytes; read, they take thirty times as many
constexpr qint64 largeFile = 1 << 20;    // bytes; smaller ones are soon there again

QString pathOf(const ListedFile& entry)
{
    return QString::fromStdString(entry.PathText());
}

QString targetOf(const StagePlan& plan, const QString& path)
{
    return plan.target(path, joined(plan.folder, path));
}

// A file that was emptied, as by a battery that gave out, is as good as none.
bool hasContent(const QFileInfo& file)
{
    return file.isDir() || file.size() > 0;
}

bool isThere(const StagePlan& plan, const ListedFile& entry)
{
    const QFileInfo target(targetOf(plan, pathOf(entry)));
    const auto isLost = [&](const QString& file) {
        return file.startsWith(target.filePath() + "/") && !hasContent(QFileInfo(file));
    };
    return hasContent(target) && std::ranges::none_of(plan.needed, isLost);
}

bool isInside(const QString& home, const QString& place)
{
    return place == home || (place.startsWith(home + "/") && below(home, place.mid(home.size())));
}

// Lists come from the network: neither the file nor what it unpacks to may lie outside of the plan's home.
bool leadsOut(const StagePlan& plan, const ListedFile& entry)
{
    const QString path = pathOf(entry), place = joined(plan.folder, path), target = targetOf(plan, path);
    const bool leads = !isInside(plan.home, place) || (target != place && !isInside(plan.home, target));
    if (leads)
        qInfo("%s: a file that would lie outside of its folder is left out: %s", qUtf8Printable(plan.name),
              qUtf8Printable(path));
    return leads;
}

} // namespace

Verdict checkArrived(const QString& file, const ListedFile& entry)
{
    const QFileInfo facts(file);
    const QString path = pathOf(entry);
    if (!facts.exists())
        return {Verdict::Lost, "file not exist : " + path};
    if (facts.size() != entry.size)
        return {Verdict::WrongSize,
                QString("%1 in the list size = %2 down size = %3").arg(path).arg(entry.size).arg(facts.size())};
    const std::string digest = common::Md5HexOfFile(file.toStdString()).value_or("");
    if (digest != entry.md5)
        return {Verdict::WrongDigest,
                QString("%1 in the list md5 = %2 down md5 = %3")
                    .arg(path, QString::fromStdString(entry.md5), QString::fromStdString(digest))};
    return {};
}

qint64 ResourceStage::bytes() const
{
    qint64 sum = 0;
    for (const ListedFile& entry : m_queue)
        sum += entry.size;
    return sum;
}

// None when the file is there. Throws when the run is no longer wanted.
Task<std::optional<HttpError>> ResourceStage::download(QString address, QString to, DownloadOptions options,
                                                       Progress progress)
{
    m_control->goOnOrThrow();
    options.cancel = m_control->network();
    if (progress.receive)
        options.progress = [receive = progress.receive](qint64 received, qint64) { receive(received); };
    std::optional<HttpError> fault;
    try {
        const QString unique = appendTimerParam(address);
        co_await portal::fetchFile(unique, to, options);
    } catch (const HttpError& error) {
        fault = error;
    }
    m_control->goOnOrThrow();
    if (fault)
        qInfo("download from %s failed, error: %s", qUtf8Printable(address), fault->what());
    co_return fault;
}

Task<size_t> ResourceStage::fetchList()
{
    QString tries;
    HttpErrorKind transport = HttpErrorKind::Unknown;
    for (size_t list = 0; list < m_plan.lists.size(); ++list)
        for (const QString& base : m_plan.bases) {
            const QString address = joined(base, m_plan.lists[list].address);
            const Progress silent;
            DownloadOptions options;
            options.most = largestList;
            const std::optional<HttpError> fault = co_await download(address, m_plan.fetchedList, options, silent);
            if (!fault)
                co_return list;
            transport = fault->kind;
            tries += " \nurl = " + address + ", " + fault->message;
        }
    throw DownloadException(m_plan.listFault, m_plan.listMessage, tries, transport);
}

Task<> ResourceStage::load()
{
    m_list = co_await fetchList();
    // Another publisher may have listed whatever he liked for what he left here.
    const QString source = app().prefs.getString(sourceKey());
    const bool isKnown = source.isEmpty() || source == m_plan.bases.join(';');
    const QFuture<ResourceList> compared = onWorker(*m_control, [plan = m_plan, list = m_list, isKnown] {
        const std::string extension = plan.packExtension.toStdString();
        ResourceList local;
        if (isKnown)
            local = common::ReadResourceList(plan.lists[list].copy.toStdString(), extension);
        // What isn't there is fetched again. The game and this app change some files, so nothing more is asked.
        std::erase_if(local, [&](const ListedFile& entry) { return !isThere(plan, entry); });
        const ResourceList remote = common::ReadResourceList(plan.fetchedList.toStdString(), extension);
        ResourceList queue = common::ChangedFiles(local, remote);
        std::erase_if(queue, [&](const ListedFile& entry) { return leadsOut(plan, entry); });
        return plan.choose ? plan.choose(std::move(queue), list) : queue;
    });
    m_queue = co_await compared;
}

Task<> ResourceStage::fetchAll(Progress progress)
{
    m_recorded = app().clock.ticks();
    std::exception_ptr fault;
    try {
        co_await fetchQueue(progress);
    } catch (...) {
        fault = std::current_exception();
    }
    co_await record();
    if (fault)
        std::rethrow_exception(fault);
    const std::string copy = m_plan.lists[m_list].copy.toStdString();
    const auto list = m_plan.takesWholeList ? common::ReadFile(m_plan.fetchedList.toStdString()) : std::nullopt;
    if (!list)
        co_return;
    const QFuture<bool> kept =
        onWorker(*m_control, [copy, list = *list] { return common::KeepResourceList(copy, list); });
    const bool isKept = co_await kept;
    if (!isKept)
        throw Failure(QString::fromStdString(copy + " can't be written"));
    app().prefs.setString(sourceKey(), m_plan.bases.join(';'));
}

Task<> ResourceStage::fetchQueue(Progress progress)
{
    for (size_t i = 0; i < m_queue.size(); ++i) {
        const ListedFile entry = m_queue[i];
        co_await fetchFile(entry, progress);
        if (app().clock.ticks() - m_recorded > recordMs)
            co_await record();
    }
}

Task<> ResourceStage::fetchFile(ListedFile entry, Progress progress)
{
    const QString path = pathOf(entry);
    const QString place = joined(m_plan.folder, path);
    const QString arrived = place + ".new";
    const QString name = path.mid(path.lastIndexOf('/') + 1);
    progress.begin(name);
    const bool isChecked = !m_plan.isUnchecked || !m_plan.isUnchecked(path);
    DownloadOptions options;
    if (entry.size >= largeFile)
        options.receiveMs = largeFileMs;
    if (isChecked)
        options.most = entry.size;
    QString tries;
    DownloadErrorKind kind = m_plan.fileFault;
    HttpErrorKind transport = HttpErrorKind::Unknown;
    for (qsizetype i = 0; i < m_plan.bases.size(); ++i) {
        const size_t at = (m_base + size_t(i)) % size_t(m_plan.bases.size());
        const QString encoded = QString::fromUtf8(QUrl::toPercentEncoding(path, "/"));
        const QString address = joined(m_plan.bases[qsizetype(at)], joined(m_plan.remote, encoded));
        const std::optional<HttpError> fault = co_await download(address, arrived, options, progress);
        if (fault) {
            kind = fault->kind == HttpErrorKind::TooLarge ? m_plan.sizeFault : m_plan.fileFault;
            transport = fault->kind;
            tries += "url = " + address + ", " + fault->message + "\n";
            continue;
        }
        const QFuture<Verdict> installed =
            onWorker(*m_control, [plan = m_plan, entry, path, arrived, place, isChecked] {
                Verdict verdict = isChecked ? checkArrived(arrived, entry) : Verdict();
                try {
                    if (verdict.kind == Verdict::Good)
                        plan.install(entry, arrived, place);
                } catch (const std::exception& error) {
                    verdict = {Verdict::Lost, "unzip failure : " + path + ": " + error.what()};
                }
                QFile::remove(arrived);
                return verdict;
            });
        const Verdict verdict = co_await installed;
        m_control->goOnOrThrow();
        if (verdict.kind == Verdict::Good) {
            m_base = at;
            m_done.push_back(entry);
            progress.end(entry.size);
            co_return;
        }
        qInfo("%s: %s", qUtf8Printable(m_plan.name), qUtf8Printable(verdict.why));
        kind = verdict.kind == Verdict::WrongSize     ? m_plan.sizeFault
               : verdict.kind == Verdict::WrongDigest ? m_plan.digestFault
                                                      : m_plan.fileFault;
        tries += "url = " + address + ", " + verdict.why + "\n";
    }
    throw DownloadException(kind, m_plan.fileMessage, tries, transport);
}

// Under which the addresses are kept that a whole list came from.
QString ResourceStage::sourceKey() const
{
    return "RJ_LIST_SOURCE " + m_plan.folder.section('/', -2);
}

// Into the list on the device, which then knows them.
Task<> ResourceStage::record()
{
    m_plan.keep();
    if (!m_done.empty() && m_plan.recordsFiles) {
        const std::string file = m_plan.lists[m_list].copy.toStdString();
        const QFuture<bool> kept = onWorker(*m_control, [file, done = m_done] {
            ResourceList local = common::ReadResourceList(file);
            common::MergeResourceList(local, done);
            return common::KeepResourceList(file, common::ResourceListText(local));
        });
        const bool isKept = co_await kept;
        if (isKept)
            m_done.clear();
        else
            qInfo("%s can't be written: these files will come again", file.c_str());
    }
    m_recorded = app().clock.ticks();
}

} // namespace portal

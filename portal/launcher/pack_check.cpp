#include "portal/launcher/pack_check.h"

#include "common/json.h"
#include "portal/api/downloads.h"
#include "portal/launcher/stage_plans.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"

#include <QFile>
#include <QFileInfo>

namespace portal {
namespace {

constexpr auto basicPack = "GUILayout.zip";
constexpr qint64 largestConfig = 1 << 20; // bytes

} // namespace

PackCheck::PackCheck(const GamePaths& paths, const OemServerList& list, const Server& server,
                     std::shared_ptr<const RunControl> control)
    : m_paths(paths), m_kind(resourceKind(server)), m_bases(foldersOf(gameSetting(list, server, "officialupinfo"))),
      m_control(std::move(control))
{
}

// There until all that came with the pack is on the disk. What broke off, with the app or on a full disk, is none.
QString PackCheck::halfMark(const QString& pack) const
{
    return m_paths.of("/tmp/half_" + pack);
}

bool PackCheck::has(const QString& pack) const
{
    return QFileInfo::exists(joined(m_paths.resources(), pack)) && !QFileInfo::exists(halfMark(pack));
}

// The packs of everybody, and those of this kind of resources, as far as they are missing here.
std::vector<PackCheck::Pack> PackCheck::choose(const std::string& config) const
{
    std::vector<Pack> packs;
    const bool hasBase = has(basicPack), hasKind = hasBase && has(mapPack(m_kind));
    const Json published = Json::parse(config);
    for (const Json& entry : published.at("full")) {
        Pack pack;
        pack.name = QString::fromStdString(entry.at("name").get<std::string>());
        pack.size = entry.at("size").get<qint64>();
        if (entry.contains("md5") && entry["md5"].is_string())
            pack.md5 = QString::fromStdString(entry["md5"].get<std::string>());
        const bool isBase = pack.name.contains("base"), isOfKind = pack.name.contains(m_kind);
        if ((isBase && !hasBase) || (isOfKind && !hasKind && !(isBase && hasBase)))
            packs.push_back(pack);
    }
    return packs;
}

// The list that came with the basic packs may call whole what broke off: file by file, all of it comes again.
void PackCheck::leaveToList() const
{
    const QString marks[] = {halfMark(basicPack), halfMark(mapPack(m_kind))};
    if (std::ranges::none_of(marks, [](const QString& mark) { return QFileInfo::exists(mark); }))
        return;
    for (const QString& file :
         {joined(m_paths.resources(), basicPack), joined(m_paths.resources(), "full.txt"), marks[0], marks[1]})
        QFile::remove(file);
}

Task<bool> PackCheck::load()
{
    if (m_paths.is3D() || (has(basicPack) && has(mapPack(m_kind))))
        co_return false;
    const QString config = m_paths.of("/config.json");
    for (const QString& base : m_bases) {
        m_control->goOnOrThrow();
        DownloadOptions options;
        options.cancel = m_control->network();
        options.most = largestConfig;
        try {
            const QString address = appendTimerParam(base + "config.json");
            co_await fetchFile(address, config, options);
            m_packs = choose(common::ReadFile(config.toStdString()).value_or(""));
            if (!m_packs.empty())
                co_return true;
            break;
        } catch (const std::exception& error) {
            qInfo("DownloadOfficialAllResModel fetch config error:%s", error.what());
        }
    }
    m_control->goOnOrThrow();
    leaveToList();
    co_return false;
}

qint64 PackCheck::bytes() const
{
    qint64 sum = 0;
    for (const Pack& pack : m_packs)
        sum += pack.size;
    return sum;
}

Task<bool> PackCheck::fetchAll(ResourceStage::Progress progress)
{
    for (const QString& base : m_bases) {
        const bool isDone = co_await fetchFrom(base, progress);
        if (isDone)
            co_return true;
    }
    leaveToList();
    co_return false;
}

// What has arrived is done, whichever address the rest comes from.
Task<bool> PackCheck::fetchFrom(QString base, ResourceStage::Progress progress)
{
    while (!m_packs.empty()) {
        const Pack pack = m_packs.back();
        const QString name = pack.name.mid(pack.name.lastIndexOf('/') + 1);
        const QString arrived = m_paths.of("/tmp/" + name);
        progress.begin(name);
        DownloadOptions options;
        options.receiveMs = largeFileMs;
        options.cancel = m_control->network();
        options.most = pack.size;
        options.progress = [receive = progress.receive](qint64 received, qint64) { receive(received); };
        QString fault;
        try {
            const QString address = appendTimerParam(joined(base, pack.name));
            co_await fetchFile(address, arrived, options);
            const QString mark = halfMark(pack.name.contains("base") ? QString(basicPack) : mapPack(m_kind));
            const QFuture<QString> unpacked = onWorker(*m_control, [pack, arrived, mark, root = m_paths.root] {
                const auto cleared = qScopeGuard([&] { QFile::remove(arrived); });
                if (QFileInfo(arrived).size() != pack.size)
                    return QString("it has another size");
                if (!pack.md5.isEmpty() && common::Md5HexOfFile(arrived.toStdString()) != pack.md5.toStdString())
                    return QString("it has another digest");
                common::ZipReader entries = common::ZipReader::OpenFile(arrived.toStdString());
                while (entries.Next()) // beside the resources lies the game's program
                    if (!entries.Name().starts_with("res/"))
                        return "it holds " + QString::fromStdString(entries.Name());
                if (!common::ReplaceFile(mark.toStdString(), ""))
                    return mark + " can't be written";
                unpackArchive(arrived, root);
                common::SyncDisk(root.toStdString());
                QFile::remove(mark);
                return QString();
            });
            fault = co_await unpacked;
        } catch (const std::exception& error) {
            fault = error.what();
        }
        m_control->goOnOrThrow();
        if (!fault.isEmpty()) {
            qInfo("DownloadModel %s from %s: %s", qUtf8Printable(pack.name), qUtf8Printable(base),
                  qUtf8Printable(fault));
            co_return false;
        }
        m_packs.pop_back();
        progress.end(pack.size);
    }
    co_return true;
}

} // namespace portal

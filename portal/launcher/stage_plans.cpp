#include "portal/launcher/stage_plans.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"
#include "common/json.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <filesystem>

namespace portal {

using common::ListedFile;
using common::ResourceList;

namespace {

// What belongs to one kind of resources only. The map comes first.
struct KindPacks {
    const char* kind;
    std::vector<const char*> packs;
};
const std::vector<KindPacks> packsByKind{
    {"resource0", {"map0.zip", "Setting0.zip"}},   {"resource2", {"map.zip"}},
    {"resource3", {"map60.zip", "Setting60.zip"}}, {"resource4", {"map61.zip", "Setting61.zip"}},
    {"resource5", {"map63.zip", "Setting63.zip"}},
};
constexpr auto commonKind = "resource2";

bool containsAny(const QString& text, std::initializer_list<const char*> words)
{
    return std::ranges::any_of(words, [&](const char* word) { return text.contains(QLatin1String(word)); });
}

// Packs that the game reads as they are.
bool staysPacked(const QString& path)
{
    return containsAny(path, {"map.zip", "map0.zip", "map60.zip", "map61.zip", "map63.zip", "GUILayout.zip",
                              "GUIScript.zip", "GUILayout.dz", "GUIScript.dz", "Map.dz", "Task.dz"});
}

bool isArchive(const QString& path)
{
    return path.endsWith(".zip") || path.endsWith(".dz");
}

QString pathOf(const ListedFile& entry)
{
    return QString::fromStdString(entry.PathText());
}

QString folderOf(const QString& file)
{
    return file.left(file.lastIndexOf('/'));
}

QString fileName(const QString& path)
{
    return path.mid(path.lastIndexOf('/') + 1);
}

// The folder of an archive's name. "" for names like "...zip", whose folder would be another one.
QString folderNamedAfter(const QString& archive)
{
    const QString folder = archive.left(archive.lastIndexOf('.'));
    const QString name = fileName(folder);
    return name.isEmpty() || name == "." || name == ".." ? QString() : folder;
}

void moveTo(const QString& from, const QString& to)
{
    QDir().mkpath(folderOf(to));
    std::filesystem::rename(from.toStdString(), to.toStdString());
}

// Archives of the game's resource folders join the folder that they lie in.
bool joinsFolder(const QString& path)
{
    return path.contains("resource");
}

// The others become the folder of their name.
QString targetOf(const QString& path, const QString& place)
{
    if (!isArchive(path) || staysPacked(path))
        return place;
    return joinsFolder(path) ? folderOf(place) : folderNamedAfter(place);
}

void installFile(const ListedFile& entry, const QString& arrived, const QString& place, bool clearsFolder)
{
    const QString path = pathOf(entry), target = targetOf(path, place);
    if (target == place) {
        moveTo(arrived, place);
        return;
    }
    if (clearsFolder && !joinsFolder(path))
        std::filesystem::remove_all(target.toStdString());
    unpackArchive(arrived, target);
}

bool isOfOtherKind(const QString& path, const QString& kind)
{
    for (const auto& [name, packs] : packsByKind)
        if (kind != name &&
            (path.contains(name) || std::ranges::any_of(packs, [&](const char* pack) { return path.contains(pack); })))
            return true;
    return false;
}

// Sounds that the game has no use for any more; outdated ones go.
bool isOldSound(const ListedFile& entry, const QString& folder)
{
    const QString path = pathOf(entry);
    if (!path.contains("bank") || !containsAny(path, {"BGM", "Monster"}))
        return false;
    const std::string file = joined(folder, path).toStdString();
    const auto digest = common::Md5HexOfFile(file);
    if (digest && *digest != entry.md5)
        std::filesystem::remove(file);
    return true;
}

QStringList eachWithSlash(const QString& addresses)
{
    QStringList bases;
    for (const QString& address : addresses.split(';', Qt::SkipEmptyParts))
        if (const QString base = address.trimmed(); !base.isEmpty())
            bases += base.endsWith('/') ? base : base + "/";
    return bases;
}

// Tables join the folder that they lie in.
bool isTable(const QString& path)
{
    return containsAny(path, {"db/", "DB/"});
}

// Many servers have the same packs. What one of them got is copied for the others: `places` tells for each content
// which files have it, and a cache keeps the archives that were unpacked. A copy counts only when it is what the list
// says, since any server's operator may have written it.
class ExtraPacks {
public:
    ExtraPacks(const QString& folder, Num area, const QString& packExtension)
        : m_folder(folder), m_area(QString::number(area)), m_packExtension(packExtension)
    {
    }

    // Reads what is known; files that are to be had from here leave the queue.
    ResourceList choose(ResourceList queue, bool choosesTables)
    {
        read();
        std::erase_if(queue, [&](const ListedFile& entry) { return reuse(entry); });
        for (const char* name : {"db", "DB"})
            if (choosesTables)
                chooseTables(queue, name);
        return queue;
    }

    QString target(const QString& path, const QString& place) const
    {
        if (!path.endsWith(m_packExtension) || staysPacked(path))
            return place;
        return isTable(path) ? folderOf(place) : folderNamedAfter(place);
    }

    void install(const ListedFile& entry, const QString& arrived, const QString& place)
    {
        const QString path = pathOf(entry), target = this->target(path, place);
        if (target == place)
            moveTo(arrived, place);
        else
            unpackArchive(arrived, target);
        remember(entry);
        if (target != place && !isTable(path))
            keepInCache(entry, arrived);
    }

    void save() const
    {
        if (!m_isRead)
            return;
        const OrderedJson json{{"md5list", m_places}};
        if (!common::ReplaceFile(file().toStdString(), json.dump(-1, ' ', false, Json::error_handler_t::replace)))
            qInfo("save extra.json: %s can't be written", qUtf8Printable(file()));
    }

private:
    QString file() const { return m_folder + "/extra.json"; }

    void read()
    {
        m_isRead = true;
        const auto text = common::ReadFile(file().toStdString());
        if (!text)
            return;
        try {
            m_places = Json::parse(*text).at("md5list").get<std::map<std::string, std::vector<std::string>>>();
        } catch (const std::exception& error) {
            qInfo("read extra.json %s", error.what());
        }
    }

    // None for a digest that could lead elsewhere.
    std::optional<QString> cached(const std::string& digest, const QString& path) const
    {
        static const QRegularExpression hexadecimal("^[0-9a-fA-F]+$");
        const QString folder = QString::fromStdString(digest);
        if (!hexadecimal.match(folder).hasMatch())
            return std::nullopt;
        return m_folder + "/cache/" + folder + "/" + fileName(path);
    }

    static bool isGood(const QString& file, const ListedFile& entry)
    {
        return checkArrived(file, entry).kind == Verdict::Good;
    }

    // Also what a start that broke off has left.
    bool reuse(const ListedFile& entry)
    {
        const QString path = pathOf(entry);
        const QString place = joined(m_folder, joined(m_area, path)), target = this->target(path, place);
        try {
            if (target != place) {
                const auto archive = isTable(path) ? std::nullopt : cached(entry.encryptMd5, path);
                if (!archive || !isGood(*archive, entry))
                    return false;
                unpackArchive(*archive, target);
            } else if (!isGood(place, entry) && !copyFromOther(entry, place)) {
                return false;
            }
        } catch (const std::exception& error) {
            qInfo("%s is fetched anew: %s", qUtf8Printable(path), error.what());
            return false;
        }
        remember(entry);
        return true;
    }

    bool copyFromOther(const ListedFile& entry, const QString& place) const
    {
        const auto known = m_places.find(entry.encryptMd5);
        if (known == m_places.end())
            return false;
        for (const std::string& name : known->second) {
            const auto source = below(m_folder, QString::fromStdString(name));
            if (!source || !isGood(*source, entry))
                continue;
            common::NewFile copy(place.toStdString());
            common::ReadBlocks(source->toStdString(), [&](std::string_view block) { copy.Write(block); });
            return copy.Commit(false);
        }
        return false;
    }

    void remember(const ListedFile& entry)
    {
        if (!pathOf(entry).endsWith(m_packExtension) || isTable(pathOf(entry)))
            return;
        const std::string name = joined(m_area, pathOf(entry)).toStdString();
        auto& names = m_places[entry.encryptMd5];
        if (std::ranges::find(names, name) == names.end())
            names.push_back(name);
        const auto old = m_places.find(entry.oldMd5);
        if (old == m_places.end() || entry.oldMd5 == entry.encryptMd5)
            return;
        std::erase(old->second, name);
        if (old->second.empty())
            m_places.erase(old);
    }

    void keepInCache(const ListedFile& entry, const QString& archive) const
    {
        const QString path = pathOf(entry);
        try {
            if (const auto place = cached(entry.encryptMd5, path))
                moveTo(archive, *place);
            const auto old = cached(entry.oldMd5, path);
            if (old && entry.oldMd5 != entry.md5 && entry.oldMd5 != entry.encryptMd5)
                std::filesystem::remove(old->toStdString());
        } catch (const std::exception& error) {
            qInfo("save cache file of %s, error : %s", qUtf8Printable(path), error.what());
        }
    }

    // Tables come in one pack or one by one, whichever is less.
    static void chooseTables(ResourceList& queue, const std::string& name)
    {
        const auto isPack = [&](const ListedFile& entry) {
            return entry.path.find(name + ".zip") != std::string::npos;
        };
        const auto isSingle = [&](const ListedFile& entry) {
            return entry.path.find(name + "/") != std::string::npos && !isPack(entry);
        };
        const auto pack = std::find_if(queue.rbegin(), queue.rend(), isPack);
        const auto singles = std::ranges::count_if(queue, isSingle);
        if (pack == queue.rend() || singles == 0)
            return;
        int64_t size = 0;
        for (const ListedFile& entry : queue)
            size += isSingle(entry) ? entry.size : 0;
        if (pack->size < size * 2 && singles > 2)
            std::erase_if(queue, isSingle);
        else
            queue.erase(std::ranges::find_if(queue, isPack));
    }

    const QString m_folder, m_area, m_packExtension;
    std::map<std::string, std::vector<std::string>> m_places;
    bool m_isRead = false;
};

} // namespace

void unpackArchive(const QString& archive, const QString& folder)
{
    common::ZipReader zip = common::ZipReader::OpenFile(archive.toStdString());
    common::UnpackTo(zip, folder.toStdString());
}

QString gameSetting(const OemServerList& list, const Server& server, const QString& key)
{
    const bool is2D = server.gameInfoId == 13 || server.gameInfoId == 0;
    if (is2D && list.veltorConfig.contains(key))
        return list.veltorConfig[key];
    if (server.gameInfoId == 23 && list.jvqConfig.contains(key))
        return list.jvqConfig[key];
    return list.config.value(key);
}

QString userResourceId(const OemServerList& list, const Server& server)
{
    const QString& own = server.userResourceId;
    return own.isEmpty() || own == "0" || own == "-1" ? list.config.value("userresourceid") : own;
}

QStringList foldersOf(const QString& addresses)
{
    QStringList folders;
    for (const QString& address : addresses.split(';'))
        if (address.contains('/'))
            folders += address.left(address.lastIndexOf('/') + 1).trimmed();
    return folders;
}

QString resourceKind(const Server& server)
{
    const QString& kind = server.res;
    const bool isKnown = std::ranges::any_of(packsByKind, [&](const KindPacks& row) { return kind == row.kind; });
    return isKnown ? kind : QString(commonKind);
}

QString mapPack(const QString& kind)
{
    return std::ranges::find_if(packsByKind, [&](const KindPacks& row) { return kind == row.kind; })->packs.front();
}

StagePlan basePlan(const GamePaths& paths, const OemServerList& list, const Server& server)
{
    StagePlan plan;
    plan.name = "official resources";
    plan.bases = foldersOf(gameSetting(list, server, "officialupinfo"));
    plan.lists = {{paths.is3D() ? "full.txt" : "fullres/md5/full.txt", paths.resources() + "/full.txt"}};
    plan.remote = paths.is3D() ? "" : "fullres/full";
    plan.folder = paths.is3D() ? paths.resources() : paths.root;
    plan.home = paths.resources();
    plan.needed = {paths.serverListFile()};
    plan.fetchedList = paths.of("/tmp/full.txt");
    plan.packExtension = paths.packExtension();
    plan.listFault = DownloadErrorKind::OFFICIAL_LIST_DOWN;
    plan.fileFault = DownloadErrorKind::OFFICIAL_DOWN;
    plan.digestFault = DownloadErrorKind::OFFICIAL_MD5;
    plan.sizeFault = DownloadErrorKind::OFFICIAL_SIZE;
    plan.listMessage = plan.fileMessage = "下载的基础资源出现错误，错误码：";
    plan.choose = [kind = resourceKind(server), folder = plan.folder](ResourceList queue, size_t) {
        std::erase_if(queue, [&](const ListedFile& entry) {
            return isOfOtherKind(pathOf(entry), kind) || isOldSound(entry, folder);
        });
        return queue;
    };
    plan.target = targetOf;
    plan.install = [](const ListedFile& entry, const QString& arrived, const QString& place) {
        installFile(entry, arrived, place, false);
    };
    plan.isUnchecked = [](const QString& path) { return containsAny(path, {"GameStartSetting.xml", "BankNames.xml"}); };
    return plan;
}

StagePlan extraPlan(const GamePaths& paths, const OemServerList& list, const Server& server)
{
    const Num area = server.serverId.value_or(0);
    const QString folder = joined(paths.extraFolder(), QString::number(area));
    StagePlan plan;
    plan.name = "resources of the server";
    plan.bases = eachWithSlash(gameSetting(list, server, "updateserver"));
    for (const char* name : {"filelistv2.txt", "filelist.txt"})
        plan.lists.push_back({QString("%1/%2").arg(area).arg(name), joined(folder, name)});
    plan.remote = QString::number(area);
    plan.folder = plan.home = folder;
    plan.fetchedList = paths.of("/tmp/filelistv2.txt");
    plan.packExtension = paths.packExtension();
    plan.takesWholeList = true;
    plan.recordsFiles = false;
    plan.listFault = DownloadErrorKind::EXTRA_LIST_DOWN;
    plan.fileFault = DownloadErrorKind::EXTRA_DOWN;
    plan.digestFault = DownloadErrorKind::EXTRA_MD5;
    plan.sizeFault = DownloadErrorKind::EXTRA_SIZE;
    plan.listMessage = "下载的自定义资源出现错误, 错误码：";
    plan.fileMessage = "下载的自定义资源出现错误, 错误码: ";
    const auto packs = std::make_shared<ExtraPacks>(paths.extraFolder(), area, plan.packExtension);
    plan.choose = [packs](ResourceList queue, size_t list) { return packs->choose(std::move(queue), list == 0); };
    plan.target = [packs](const QString& path, const QString& place) { return packs->target(path, place); };
    plan.install = [packs](const ListedFile& entry, const QString& arrived, const QString& place) {
        packs->install(entry, arrived, place);
    };
    plan.keep = [packs] { packs->save(); };
    return plan;
}

std::optional<StagePlan> userPlan(const GamePaths& paths, const OemServerList& list, const Server& server)
{
    const Num id = userResourceId(list, server).toLongLong(); // 0 for what is no number
    if (id <= 0 || !paths.is3D())
        return std::nullopt;
    const QString remote = "UserResource/" + QString::number(id);
    StagePlan plan;
    plan.name = "resources of the operator";
    plan.bases = eachWithSlash(list.config.value("downmmpkurl"));
    plan.remote = remote;
    plan.folder = plan.home = joined(paths.resources(), remote);
    plan.lists = {{remote + "/filelist.txt", plan.folder + "/filelist.txt"}};
    plan.fetchedList = paths.of("/tmp/user/filelist.txt");
    plan.packExtension = paths.packExtension();
    plan.takesWholeList = true;
    plan.listFault = DownloadErrorKind::EXTRA_LIST_DOWN;
    plan.fileFault = DownloadErrorKind::USER_DOWN;
    plan.digestFault = DownloadErrorKind::USER_MD5;
    plan.sizeFault = DownloadErrorKind::USER_SIZE;
    plan.listMessage = "下载的用户自定义资源出现错误, 错误码：";
    plan.fileMessage = "下载的用户自定义资源出现错误, 错误码: ";
    plan.target = targetOf;
    plan.install = [](const ListedFile& entry, const QString& arrived, const QString& place) {
        installFile(entry, arrived, place, true);
    };
    return plan;
}

} // namespace portal

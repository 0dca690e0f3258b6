#include "portal/launcher/library.h"

#include "portal/api/client_version.h"
#include "portal/api/downloads.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/xml.h"
#include "portal/launcher/stage_plans.h"

#include "common/digest.h"
#include "common/file.h"

#include <pugixml.hpp>

#include <QFileInfo>

#include <filesystem>

namespace portal {
namespace {

namespace fs = std::filesystem;

constexpr auto engineLibrary = "libcocos2dcpp.so";
constexpr auto patchArchive = "AndroidPatch.zip";
constexpr int engineNumber = 2;

// Program code is described over a safe line, whatever the published address says. Hosts that have none, such as a test
// server, are named in the settings.
QString safeAddress(const QString& address)
{
    QUrl url(address.trimmed());
    const QStringList exempt = app().settings.text("plainVersionHosts").split(';', Qt::SkipEmptyParts);
    if (url.scheme() == "http" && !exempt.contains(url.host()))
        url.setScheme("https");
    return url.toString();
}

QStringList listed(const QString& setting)
{
    return app().settings.text(setting).split(';', Qt::SkipEmptyParts);
}

// "" when the file is what the release promises.
QString compare(const QString& file, qint64 size, const QString& md5)
{
    const QFileInfo facts(file);
    if (!facts.exists())
        return "so文件保存失败 path = " + file;
    if (facts.size() != size)
        return QString("so size mismatch: actual=%1, expected=%2").arg(facts.size()).arg(size);
    const QString actual = QString::fromStdString(common::Md5HexOfFile(file.toStdString()).value_or(""));
    return actual == md5 ? QString() : "so md5 mismatch: actual=" + actual + ", expected=" + md5;
}

// Where the host keeps a library that it took over.
QString supportFolder()
{
    return app().globals.localPath("/support");
}

Task<QString> askHost(QString method, QVariant argument)
{
    const QVariant answer = co_await app().bridge.call(method, argument);
    co_return answer.toString();
}

class HookSoUpdater : public SoUpdater {
public:
    using SoUpdater::SoUpdater;

    QString fileName() const override { return patchArchive; }

protected:
    Source stableSource() const override { return {listed("jvqSoVersionUrls"), m_paths.of("/cache/SoInfo.xml")}; }
    QString arrivalPath() const override { return m_paths.of(m_useStable ? "/so/" : "/testSo/") + patchArchive; }
    bool hasOther() const override { return false; }

    Task<qint64> decide() override
    {
        Prefs& prefs = app().prefs;
        const QString last = lastType();
        const Num apk = hostVersion(), hook = hookVersion();
        qInfo("[hookInfo] lastSoType=%s, soType=%s, serverVer=%lld, apkVer=%lld, hookVer=%lld", qUtf8Printable(last),
              qUtf8Printable(type()), m_release.ver, apk, hook);
        if (last == type()) {
            if (std::max(apk, hook) >= m_release.ver || m_release.size <= 0) {
                co_await chooseLocal();
                co_return 0;
            }
        } else {
            const bool wasStable = last == "stable";
            prefs.remove(wasStable ? "hook_so_version" : "hook_test_so_version");
            prefs.remove(wasStable ? "hook_so_name" : "hook_test_so_name");
            if (m_useStable && apk >= m_release.ver) {
                useHosts();
                forgetHook();
                co_return 0;
            }
            if (m_release.size <= 0) {
                co_await chooseLocal();
                co_return 0;
            }
        }
        hookType = HookType::DownloadNewSo;
        showVerName = m_release.verCode;
        co_return m_release.size;
    }

    Task<QString> install() override
    {
        const QString archive = arrivalPath();
        const QFuture<QString> compared = onWorker(
            *m_control, [archive, release = m_release] { return compare(archive, release.size, release.md5); });
        const QString fault = co_await compared;
        m_control->goOnOrThrow();
        if (!fault.isEmpty()) { // the libraries that are here do
            qInfo("%s", qUtf8Printable(fault));
            co_await chooseLocal();
            co_return QString();
        }
        co_return co_await installPatch(archive);
    }

private:
    QString type() const { return m_useStable ? "stable" : "test"; }
    static QString lastType()
    {
        const QString last = app().prefs.getString("last_hook_so_type");
        return last.isEmpty() ? "stable" : last;
    }
    Num hostVersion() const { return m_useStable ? app().host.soVerCode : 0; }
    QString folder() const { return m_paths.of("/AndroidPatch"); }
    // A library that is no longer there counts as none, and so does one that a lost battery has emptied.
    Num hookVersion() const
    {
        const QFileInfo library(folder() + "/halvric.so");
        const bool isLost = !QFileInfo::exists(folder()) || (library.exists() && library.size() == 0);
        return isLost ? 0 : app().prefs.getInt(key("hook_so_version", "hook_test_so_version"));
    }

    void useHosts()
    {
        hookType = HookType::UseApkVersion;
        showVerName = app().host.soVerName;
    }
    void forgetHook()
    {
        deleteOldLibraries();
        app().prefs.remove(key("hook_so_version", "hook_test_so_version"));
        app().prefs.remove(key("hook_so_name", "hook_test_so_name"));
    }
    void deleteOldLibraries() const
    {
        std::error_code failed;
        fs::remove_all(m_paths.of("/hvrt").toStdString(), failed);
        fs::remove((supportFolder() + "/halvric.so").toStdString(), failed);
    }

    // The newer of the host's own library and the one that an earlier start fetched.
    Task<> chooseLocal()
    {
        const QVariant nothing = false;
        const QString method = "boostrapCheckNewApk";
        const QVariant support = supportFolder();
        constexpr int patience = 3000;
        const QVariant isNewApk = co_await app().bridge.ask(HostChannel::App, method, support, nothing, patience);
        app().prefs.setString("last_hook_so_type", type());
        if (hostVersion() >= hookVersion()) {
            useHosts();
            if (isNewApk.toBool())
                forgetHook();
        } else {
            hookType = HookType::UseHookVersion;
            showVerName = app().prefs.getString(key("hook_so_name", "hook_test_so_name"));
        }
    }

    // Unpacked beside the folder in use, which comes back when the host refuses the new one.
    Task<QString> installPatch(QString archive)
    {
        const QString next = folder() + ".next", before = folder() + ".before";
        const QString init = "boostrapInit", getAbi = "boostrapGetArchAbi", useFolder = "boostrapUseDataDir";
        const QVariant support = supportFolder(), none, place = folder();
        co_await askHost(init, support);
        const QString abi = co_await askHost(getAbi, none);
        const QFuture<QString> unpacked = onWorker(*m_control, [archive, next, abi] {
            QString current = archive;
            try {
                fs::remove_all(next.toStdString());
                unpackArchive(archive, next);
                current = next + "/lib_" + abi + "_halvric.so.zip";
                unpackArchive(current, next);
                common::SyncDisk(next.toStdString()); // before the preferences tell of it
            } catch (const std::exception& error) {
                qInfo("%s", error.what());
                return "zip patch 解压失败" + current + ",是否继续游戏? 若继续进行, 游戏可能有异常";
            }
            return QString();
        });
        const QString fault = co_await unpacked;
        if (!fault.isEmpty()) {
            m_fault = DownloadErrorKind::UNZIP;
            co_return fault;
        }
        m_control->goOnOrThrow();
        swap(next, before);
        const QString refusal = co_await askHost(useFolder, place);
        if (!refusal.isEmpty()) {
            std::error_code failed;
            fs::remove_all(folder().toStdString(), failed);
            fs::rename(before.toStdString(), folder().toStdString(), failed);
            co_return "error:" + refusal + ",是否继续游戏? 若继续进行, 游戏可能有异常";
        }
        recordInstall(before);
        co_return QString();
    }

    void swap(const QString& next, const QString& before) const
    {
        std::error_code failed;
        fs::remove_all(before.toStdString(), failed);
        fs::rename(folder().toStdString(), before.toStdString(), failed); // there may be none
        fs::rename(next.toStdString(), folder().toStdString());
    }

    void recordInstall(const QString& before)
    {
        std::error_code failed;
        fs::remove_all(before.toStdString(), failed);
        deleteOldLibraries();
        Prefs& prefs = app().prefs;
        prefs.setInt(key("hook_so_version", "hook_test_so_version"), m_release.ver);
        prefs.setString(key("hook_so_name", "hook_test_so_name"), m_release.verCode);
        prefs.setString("last_hook_so_type", type());
        qInfo("[SoDownloadSuccess] ver=%lld, name=%s, useStableSo=%d", m_release.ver, qUtf8Printable(m_release.verCode),
              m_useStable);
    }
};

class EngineSoUpdater : public SoUpdater {
public:
    EngineSoUpdater(const GamePaths& paths, std::shared_ptr<const RunControl> control, const QString& abi)
        : SoUpdater(paths, std::move(control)), m_abi(abi)
    {
    }

    QString fileName() const override { return engineLibrary; }
    QString libraryPath() const override { return place(""); }

protected:
    QString abi() const override { return m_abi; }

    Source stableSource() const override
    {
        const auto is3D = [](const QString& address) { return address.contains("resource3d"); };
        const bool isJvq = std::ranges::any_of(clientVersion().SoVersion, is3D);
        qInfo("soVersionUrls is jvq: %s", isJvq ? "true" : "false");
        const QStringList own = clientVersion().VeltorSoVersion;
        const QStringList published = !isJvq          ? clientVersion().SoVersion
                                      : own.isEmpty() ? listed("veltorSoVersionUrls")
                                                      : own;
        return {forEngine(published, false), m_paths.of("/cache/SoInfo.xml")};
    }
    QStringList testAddresses(const QStringList& published) const override { return forEngine(published, true); }
    QStringList libraryAddresses() const override { return forEngine(m_release.urls, !m_useStable); }
    QString arrivalPath() const override { return place("/tmp"); }
    bool hasOther() const override { return QFileInfo::exists(libraryPath()); }

    Task<qint64> decide() override
    {
        const Prefs& prefs = app().prefs;
        const QString engineKey = key("RJ_ENGINE_NUMBER", "RJ_ENGINE_TEST_NUMBER");
        const bool isOfThisEngine = (prefs.containsKey(engineKey) ? prefs.getInt(engineKey) : 1) == engineNumber;
        const QString library = libraryPath(), promised = m_release.md5Map.value(m_abi);
        if (isOfThisEngine && QFileInfo::exists(library) &&
            prefs.getInt(key("so_version", "test_so_version")) >= m_release.ver && !promised.isEmpty()) {
            const QFuture<QString> digest = onWorker(*m_control, [library] {
                return QString::fromStdString(common::Md5HexOfFile(library.toStdString()).value_or(""));
            });
            const QString actual = co_await digest;
            if (actual == promised)
                co_return 0;
        }
        const qint64 size = m_release.sizeMap.value(m_abi);
        if (size > 0 || hasOther())
            co_return size;
        throw DownloadException(DownloadErrorKind::SO_SIZE, "", "服务器XML缺少" + m_abi + "配置");
    }

    Task<QString> install() override
    {
        const QString arrived = arrivalPath(), library = libraryPath(), digest = m_release.md5Map.value(m_abi);
        const qint64 size = m_release.sizeMap.value(m_abi);
        if (size <= 0 || digest.isEmpty())
            co_return " ABI " + m_abi + " 不在服务器 XML 中";
        const QFuture<QString> placed = onWorker(*m_control, [arrived, library, size, digest] {
            const QString fault = compare(arrived, size, digest);
            if (fault.isEmpty()) {
                fs::create_directories(fs::path(library.toStdString()).parent_path());
                fs::rename(arrived.toStdString(), library.toStdString());
            }
            return fault;
        });
        const QString fault = co_await placed;
        if (!fault.isEmpty())
            co_return fault;
        Prefs& prefs = app().prefs;
        prefs.setInt(key("so_version", "test_so_version"), m_release.ver);
        prefs.setInt(key("so_size", "test_so_size"), size);
        prefs.setString(key("so_md5", "test_so_md5"), digest);
        prefs.setInt(key("RJ_ENGINE_NUMBER", "RJ_ENGINE_TEST_NUMBER"), engineNumber);
        co_return QString();
    }

private:
    static QStringList forEngine(QStringList addresses, bool isTest)
    {
        const QString from = isTest ? "/testSo/" : "/so/";
        const QString to = QString(isTest ? "/testEngineV%1/" : "/engineV%1/").arg(engineNumber);
        return addresses.replaceInStrings(from, to);
    }
    QString place(const QString& above) const
    {
        return m_paths.of(above + (m_useStable ? "/so/" : "/testSo/") + m_abi + "/" + engineLibrary);
    }

    const QString m_abi;
};

} // namespace

SoInfo SoInfo::parse(const QByteArray& xml, bool is3D, const QString& abi)
{
    pugi::xml_document document;
    const pugi::xml_parse_result read = document.load_buffer(xml.data(), size_t(xml.size()));
    const pugi::xml_node root = document.document_element();
    if (!read || !root)
        throw Failure(QString("no version file of a library: %1").arg(read.description()));
    const auto addresses = [&](const char* name) {
        QStringList pieces;
        for (const QString& piece : xmlChildText(root, name).split(';', Qt::SkipEmptyParts))
            if (!piece.trimmed().isEmpty())
                pieces += piece.trimmed();
        return pieces;
    };
    SoInfo info;
    info.ver = xmlChildText(root, "soVerCode").trimmed().toLongLong();
    if (info.ver == 0)
        qInfo("soVerCode 为空");
    info.verCode = xmlChildText(root, "soVerName");
    info.testUrls = addresses("testUrl");
    for (const QString& base : addresses("soUrl"))
        info.urls += is3D ? joined(base, patchArchive) : joined(base, abi + "/" + engineLibrary);
    const pugi::xml_node facts = root.child("info");
    info.md5 = facts.attribute("md5").value();
    info.size = facts.attribute("size").as_llong();
    for (const pugi::xml_node& processor : facts.children()) {
        info.md5Map[processor.name()] = processor.attribute("md5").value();
        info.sizeMap[processor.name()] = processor.attribute("size").as_llong();
    }
    return info;
}

QString SoInfo::toString() const
{
    QStringList digests, sizes;
    for (auto entry = md5Map.begin(); entry != md5Map.end(); ++entry)
        digests += entry.key() + ": " + entry.value();
    for (auto entry = sizeMap.begin(); entry != sizeMap.end(); ++entry)
        sizes += entry.key() + ": " + QString::number(entry.value());
    return QString("SoInfo{ver: %1, verCode: %2, urls: [%3], md5Map: {%4}, sizeMap: {%5}}")
        .arg(QString::number(ver), verCode, urls.join(", "), digests.join(", "), sizes.join(", "));
}

Task<SoInfo> SoUpdater::fetchRelease(Source source)
{
    QString tries;
    for (const QString& published : source.addresses) {
        const QString address = safeAddress(published);
        try {
            const QString text = co_await TextFetcher::get(address);
            const SoInfo info = SoInfo::parse(text.toUtf8(), m_paths.is3D(), abi());
            if (!common::ReplaceFile(source.copy.toStdString(), text.toStdString()))
                qInfo("%s can't be written", qUtf8Printable(source.copy));
            co_return info;
        } catch (const std::exception& error) {
            qInfo("%s can't be used: %s", qUtf8Printable(address), error.what());
            tries += "url = " + address + "， " + error.what() + "\n";
        }
        m_control->goOnOrThrow();
    }
    if (const auto text = common::ReadFile(source.copy.toStdString()))
        co_return SoInfo::parse(QByteArray::fromStdString(*text), m_paths.is3D(), abi());
    throw DownloadException(DownloadErrorKind::SO_XML_DOWN, "更新失败, 错误码：", tries);
}

Task<> SoUpdater::load(ServerPtr server)
{
    const Source stable = stableSource();
    m_release = co_await fetchRelease(stable);
    m_useStable = !server || server->clientVerNo == QString("0");
    qInfo("useStableSo: %s", m_useStable ? "true" : "false");
    if (!m_useStable) {
        const Source test{testAddresses(m_release.testUrls), m_paths.of("/cache/TestSoInfo.xml")};
        m_release = co_await fetchRelease(test);
    }
    m_release.urls = libraryAddresses();
    qInfo("curSoInfo : %s", qUtf8Printable(m_release.toString()));
    m_needed = co_await decide();
}

Task<> SoUpdater::fetchAndInstall(std::function<void(qint64 received)> progress)
{
    QString tries;
    HttpErrorKind transport = HttpErrorKind::Unknown;
    for (const QString& address : m_release.urls) {
        DownloadOptions options;
        options.receiveMs = largeFileMs;
        options.cancel = m_control->network();
        options.progress = [progress](qint64 received, qint64) { progress(received); };
        QString fault;
        try {
            const QString unique = appendTimerParam(address), place = arrivalPath();
            co_await fetchFile(unique, place, options);
        } catch (const HttpError& error) {
            transport = error.kind;
            fault = error.message;
        }
        m_control->goOnOrThrow();
        if (fault.isEmpty())
            fault = co_await install();
        if (fault.isEmpty())
            co_return;
        qInfo("the library from %s can't be used: %s", qUtf8Printable(address), qUtf8Printable(fault));
        tries += "url = " + address + ", " + fault + "\n";
    }
    if (!hasOther())
        throw DownloadException(m_fault, "下载的程序文件错误, 错误码: ", tries, transport);
}

std::unique_ptr<SoUpdater> makeHookUpdater(const GamePaths& paths, std::shared_ptr<const RunControl> control)
{
    return std::make_unique<HookSoUpdater>(paths, std::move(control));
}

std::unique_ptr<SoUpdater> makeEngineUpdater(const GamePaths& paths, std::shared_ptr<const RunControl> control,
                                             const QString& abi)
{
    return std::make_unique<EngineSoUpdater>(paths, std::move(control), abi);
}

QString chooseAbi(const QString& hostsChoice, const QString& devices)
{
    QString chosen = hostsChoice;
    for (const QString& abi : devices.split('|'))
        if (chosen.isEmpty() && (abi == "arm64-v8a" || abi == "armeabi-v7a"))
            chosen = abi;
    if (chosen.isEmpty())
        chosen = "armeabi-v7a";
    qInfo("ABI ----------> final abi = %s", qUtf8Printable(chosen));
    return chosen;
}

} // namespace portal

#include "portal/app/home/theme_download.h"

#include "portal/api/api_client.h"
#include "portal/api/downloads.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/device.h"
#include "portal/app/theme/theme_util.h"
#include "portal/app/views/dialogs.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"

#include <QThreadPool>

#include <filesystem>

namespace portal {
namespace {

// Checks the archive and unpacks it beside the skin that is shown, which it then replaces as a whole. Answers the
// archive's digest. Works off the main thread.
QFuture<QString> install(const QString& archive, const QString& md5, const QString& skinFolder)
{
    const Answer<QString> answer;
    QThreadPool::globalInstance()->start(
        [answer, path = archive.toStdString(), md5 = md5.toLower(), folder = skinFolder.toStdString()] {
            namespace fs = std::filesystem;
            const std::string target = folder.substr(0, folder.find_last_not_of('/') + 1);
            const std::string fresh = target + ".new";
            const std::string old = target + ".old";
            std::error_code ignored;
            try {
                const auto bytes = common::ReadFile(path);
                const QString found = QString::fromStdString(common::Md5Hex(bytes.value_or("")));
                qInfo("md5Str---->%s", qUtf8Printable(found));
                if (!bytes || found != md5)
                    throw Failure("the archive isn't the one that was announced");
                fs::remove_all(fresh);
                common::ZipReader zip = common::ZipReader::OpenBytes(*bytes);
                common::UnpackTo(zip, fresh);
                common::SyncDisk(fresh); // before the preferences tell of it
                fs::remove_all(old);
                if (fs::exists(target))
                    fs::rename(target, old);
                fs::rename(fresh, target);
                fs::remove_all(old);
                fs::remove(path);
                answer.give(found);
            } catch (const std::exception& error) {
                fs::remove_all(fresh, ignored);
                fs::remove(path, ignored);
                answer.fail(QString("unzip file failed,  error: ") + error.what());
            }
        });
    return answer.future();
}

} // namespace

bool isThemeSkinCurrent(const QString& md5)
{
    const QString stored = app().prefs.getString("RJ_CURRENT_THEME_SKIN_MD5");
    qInfo("skin client md5: %s \n skin server md5: %s", qUtf8Printable(stored), qUtf8Printable(md5));
    return !stored.isEmpty() && stored.compare(md5, Qt::CaseInsensitive) == 0;
}

Task<std::optional<ThemeSkinPack>> askForThemePack()
{
    const int themeId = usesDefaultApiHost() ? 1 : 3;
    const auto reply = co_await api(ep::getResourceBundle, themeId);
    co_return reply.entity;
}

Task<> applyStartupTheme()
{
    if (theme().isLightStored() || !theme().hasSkin())
        co_return;
    if (theme().skinMatchesApp()) {
        theme().applyStoredMode();
        co_return;
    }
    const auto pack = co_await askForThemePack();
    if (!pack)
        co_return; // light for this run
    if (isThemeSkinCurrent(pack->md5.value_or(""))) {
        theme().applyStoredMode();
        theme().storeSkinRecord(*pack->md5);
        co_return;
    }
    const auto download = std::make_shared<ThemeDownload>(*pack);
    const bool isThere = co_await download->run();
    if (!isThere)
        theme().setMode(RJThemeMode::LIGHT_MODE);
}

ThemeDownload::ThemeDownload(ThemeSkinPack pack) : m_pack(std::move(pack)), m_wasLight(theme().isLightStored()) {}

void ThemeDownload::setProgress(double progress)
{
    if (std::exchange(m_progress, progress) != progress)
        emit changed();
}

void ThemeDownload::cancel()
{
    m_cancel.cancel("cancel");
}

void ThemeDownload::setRunning(bool running)
{
    m_running = running;
    emit changed();
}

Task<bool> ThemeDownload::run()
{
    setRunning(true);
    const auto ended = qScopeGuard([this] { setRunning(false); });
    const NetworkKind network = co_await readNetworkKind();
    if (m_cancel.cancelled())
        co_return false;
    if (network == NetworkKind::NO_NET) {
        co_await tell("当前无网络, 请确保您的网络处于可用状态", "好的");
        co_return false;
    }
    if (network == NetworkKind::MOBILE) {
        const QString question = "当前非wifi状态, 是否继续下载?";
        const QString no = "取消";
        const QString yes = "确定";
        const bool goesOn = co_await confirm(question, no, yes);
        if (!goesOn)
            co_return false;
    }
    while (true) {
        const bool isThere = co_await download();
        if (isThere)
            co_return true;
        if (m_cancel.cancelled())
            co_return false;
        const QString question = "深色版皮肤资源包下载失败，请重新尝试下载";
        const QString no = "下次再说";
        const QString yes = "重新下载";
        const bool again = co_await confirm(question, no, yes);
        if (!again)
            co_return false;
    }
}

Task<bool> ThemeDownload::download()
{
    qInfo("DownlaodTheme zip");
    m_shown = true;
    emit changed();
    const QString path = app().globals.localPath("/asset.zip");
    const QString address = m_pack.resUrl.value_or("");
    DownloadOptions options;
    options.cancel = m_cancel;
    options.receiveMs = largeFileMs;
    options.progress = [this](qint64 received, qint64 total) {
        setProgress(total > 0 ? std::clamp(double(received) / double(total), 0.0, 1.0) : 0);
    };
    try {
        const bool isThere = co_await FileDownloader::download(address, path, options);
        if (!isThere)
            co_return false;
        const QString md5 = m_pack.md5.value_or("");
        const QFuture<QString> installed = install(path, md5, theme().skinFolder());
        const QString found = co_await installed;
        theme().storeSkinRecord(found);
    } catch (const std::exception& error) {
        qInfo("%s", error.what());
        co_return false;
    }
    if (m_cancel.cancelled())
        co_return false;
    if (theme().isLightStored() == m_wasLight) // else the user has chosen anew meanwhile
        theme().setMode(RJThemeMode::DARK_MODE);
    co_return true;
}

Task<> showThemeSwitchDialog(ThemeSkinPack pack, bool isUpdate)
{
    const auto download = std::make_shared<ThemeDownload>(pack);
    std::shared_ptr<Dialog> dialog;
    DialogText text;
    text.title = "切换模式";
    text.message =
        isUpdate ? "当前主题包有更新，是否重新下载并应用？" : "当前主题为浅色模式，是否要下载深色模式主题资源并切换?";
    text.mainText = "下载并应用";
    text.secondText = "我再想想";
    text.content = "app/views/DownloadPanel.qml";
    text.contentLogic = download;
    const auto follow = [&dialog, download] { // the buttons follow the download
        DialogText next = dialog->text();
        next.mainText = download->running() ? "正在下载" : "下载并应用";
        dialog->setButtonColors(download->running() ? QVariantList{QColor("#B8B2A8")} : QVariantList());
        dialog->change(next);
    };
    text.mayClose = [&dialog, download](Choice choice) {
        if (choice == Choice::Main && !download->running())
            spawn(dialog, [&dialog, download] {
                return [](std::shared_ptr<Dialog> dialog, std::shared_ptr<ThemeDownload> download) -> Task<> {
                    co_await download->run();
                    dialog->close();
                }(dialog, download);
            });
        return choice != Choice::Main;
    };
    DialogPicture picture;
    picture.name = "theme_mode_dialog_top";
    dialog = openDialog(text, picture);
    const auto following = QObject::connect(download.get(), &ThemeDownload::changed, dialog.get(), follow);
    co_await dialog->choice();
    QObject::disconnect(following);
    download->cancel();
}

} // namespace portal

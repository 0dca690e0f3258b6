// The last page before a game: shows what is fetched, and hands over when all of it is there. To leave it ends the
// start.
#pragma once

#include "portal/app/core/page_logic.h"
#include "portal/launcher/cloud_support.h"
#include "portal/launcher/download_run.h"
#include "portal/launcher/launch.h"

namespace portal {

class DownloadPageLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(double progress READ progress NOTIFY changed) // 0 to 1
    Q_PROPERTY(QString percentText READ percentText NOTIFY changed)
    Q_PROPERTY(int files READ files NOTIFY changed)
    Q_PROPERTY(int filesBegun READ filesBegun NOTIFY changed)
    Q_PROPERTY(int speed READ speed NOTIFY changed) // KB a second
    Q_PROPERTY(QString notice READ notice CONSTANT)
    Q_PROPERTY(QStringList pictures READ pictures NOTIFY picturesChanged)
public:
    explicit DownloadPageLogic(GameStart start) : m_start(std::move(start)) {}

    void onInit() override;
    void onReady() override;
    void onShown() override;
    void onClose() override;

    double progress() const { return m_progress.share(); }
    QString percentText() const;
    int files() const { return m_progress.files; }
    int filesBegun() const { return m_progress.filesBegun; }
    int speed() const { return m_speed; }
    QString notice() const;
    QStringList pictures() const { return m_pictures; }

    Q_INVOKABLE void showAgeTips();

signals:
    void changed();
    void picturesChanged();

private:
    Task<> startDownload(bool checksNetwork);
    Task<> runDownload(bool checksNetwork);
    Task<bool> mayUseNetwork();
    Task<> launch();
    Task<> triggerError(std::optional<DownloadException> fault);
    Task<> loadPictures();
    Task<> askCloud();
    void onProgress();

    const GameStart m_start;
    std::shared_ptr<DownloadRun> m_run;
    RunProgress m_progress;
    int m_speed = 0; // since the last sample
    qint64 m_sampleTime = 0, m_sampleBytes = 0;
    QStringList m_pictures;
    CancelToken m_pictureTransfer;
    CloudSupport m_cloud;
    Answer<bool> m_cloudAsked;
};

// Opens the page and waits until it closes. Nothing when another game is being started.
Task<> openDownloadPage(GameStart start);

Task<> showAgeTipsDialog(double width, double height);

} // namespace portal

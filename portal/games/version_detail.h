// The page of one version of the game: its video, how it plays, its servers, an introduction and what players say.
#pragma once

#include "portal/app/core/router.h"
#include "portal/games/comments.h"
#include "portal/games/version_servers.h"
#include "portal/games/video_view.h"

namespace portal {

class VersionDetailViewLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap detail READ detail NOTIFY loaded)
    Q_PROPERTY(QString score READ score NOTIFY loaded)
    Q_PROPERTY(QString strategy READ strategy NOTIFY loaded)
    Q_PROPERTY(QStringList screenshots READ screenshots NOTIFY loaded)
    Q_PROPERTY(QVariantList recentServers READ recentServers NOTIFY loaded)
    Q_PROPERTY(bool hasMoreServers READ hasMoreServers NOTIFY loaded)
    Q_PROPERTY(bool showsLevels READ showsLevels CONSTANT)
    Q_PROPERTY(double infoHeight READ infoHeight NOTIFY loaded)
    Q_PROPERTY(QObject* video READ video NOTIFY loaded)
    Q_PROPERTY(QObject* comments READ comments CONSTANT)
public:
    explicit VersionDetailViewLogic(const Arguments& arguments);
    ~VersionDetailViewLogic() override;
    void onInit() override;
    void onReady() override;
    void onClose() override;

    QVariantMap detail() const { return toMap(m_detail); }
    QString score() const;           // "" without one
    QString strategy() const;        // as HTML
    QStringList screenshots() const; // for the introduction
    QVariantList recentServers() const;
    bool hasMoreServers() const { return m_detail.servers && m_detail.servers->size() > 5; }
    bool showsLevels() const;
    double infoHeight() const; // of the levels and the recent servers
    QObject* video() const { return m_videoView.get(); }
    QObject* comments() const { return m_comments.get(); }

    Q_INVOKABLE void load() { reload(true); }
    Q_INVOKABLE void startServer(int recent);
    Q_INVOKABLE void showServers();

signals:
    void loaded();
    void serversWanted(); // the page was opened for its servers, and one can be played on

private:
    void reload(bool isFirst);
    Task<> loadDetail(bool isFirst);
    void setUpVideo(const QString& address);

    const Num m_versionId;
    const VersionEntryKind m_kind;
    const bool m_scrollsToServers;
    VersionDetail m_detail;
    Newest m_load;
    QString m_videoAddress;
    std::shared_ptr<VideoViewLogic> m_videoView;
    const std::shared_ptr<VersionDetailCommentViewLogic> m_comments;
};

} // namespace portal

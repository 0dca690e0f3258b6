// A view of a version's video with its controls. The page's head and the whole screen each have one, of the same
// player.
#pragma once

#include "portal/app/core/page_logic.h"
#include "portal/app/views/video_player.h"

namespace portal {

class VideoViewLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(portal::VideoPlayer* player READ playerObject CONSTANT)
    Q_PROPERTY(bool fullScreen READ fullScreen CONSTANT)
    Q_PROPERTY(bool controlsShown READ controlsShown NOTIFY changed)
    Q_PROPERTY(bool muted READ muted NOTIFY changed)
    Q_PROPERTY(double shownPosition READ shownPosition NOTIFY changed)
public:
    VideoViewLogic(const std::shared_ptr<VideoPlayer>& player, bool fullScreen);
    void onInit() override;
    void onClose() override;

    VideoPlayer& player() const { return *m_player; }
    VideoPlayer* playerObject() const { return m_player.get(); }
    bool fullScreen() const { return m_fullScreen; }
    bool controlsShown() const { return m_controlsShown; }
    bool muted() const;
    double shownPosition() const { return m_dragged >= 0 ? m_dragged : m_player->position(); } // milliseconds

    // The view came into sight, or left it. A video that the user paused, or that has ended, stays so.
    Q_INVOKABLE void setInSight(bool inSight);
    Q_INVOKABLE void togglePlay();
    Q_INVOKABLE void toggleControls();
    Q_INVOKABLE void toggleMute();
    Q_INVOKABLE void toggleFullScreen();
    Q_INVOKABLE void drag(double position);
    Q_INVOKABLE void drop();
    Q_INVOKABLE QString timeText(double milliseconds) const;

signals:
    void changed();

private:
    void showControls(bool shown);
    Task<> askForDefault();
    Task<> watchFullScreen();

    const std::shared_ptr<VideoPlayer> m_player;
    const bool m_fullScreen;
    bool m_wanted = true; // the user hasn't paused it
    bool m_inSight = false;
    bool m_elsewhere = false; // shown on the whole screen
    bool m_goesOn = false;    // once the app is in front again
    bool m_controlsShown = false;
    double m_dragged = -1;
    Timer m_hides;
};

QString formatVideoTime(double milliseconds);

} // namespace portal

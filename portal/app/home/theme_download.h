// Skin packs: archives of pictures that take the place of the app's own in dark mode.
#pragma once

#include "portal/api/endpoints/app_config.h"
#include "portal/api/http.h"
#include "portal/app/core/page_logic.h"

namespace portal {

// Brings back the mode that the user chose, with a newer skin where the installed one is too old for this app.
Task<> applyStartupTheme();

bool isThemeSkinCurrent(const QString& md5);
// What the backend offers for this app; none after a failure.
Task<std::optional<ThemeSkinPack>> askForThemePack();

// Downloads a pack, installs it and switches to dark mode. Asks before it uses mobile data, and again after a failure.
class ThemeDownload : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool shown READ shown NOTIFY changed)
    Q_PROPERTY(double progress READ progress NOTIFY changed)
    Q_PROPERTY(QString label READ label CONSTANT)
public:
    explicit ThemeDownload(ThemeSkinPack pack);

    // False when the user gave it up.
    Task<bool> run();
    void cancel();
    bool running() const { return m_running; }

    bool shown() const { return m_shown; }
    double progress() const { return m_progress; }
    QString label() const { return "正在下载主题资源"; }

signals:
    void changed();

private:
    Task<bool> download();
    void setProgress(double progress);
    void setRunning(bool running);

    ThemeSkinPack m_pack;
    const bool m_wasLight;
    CancelToken m_cancel;
    bool m_running = false;
    bool m_shown = false;
    double m_progress = 0;
};

// Offers the pack; `isUpdate` when an older one is installed. A finished download switches to dark mode by itself.
Task<> showThemeSwitchDialog(ThemeSkinPack pack, bool isUpdate);

} // namespace portal

// The theme mode and the dark skin: where a picture of the app comes from in the mode that shows now.
#pragma once

#include <QObject>

#include <functional>

namespace portal {

class AppContext;

// The index is stored and reported.
enum class RJThemeMode { DARK_MODE, LIGHT_MODE };

class ThemeUtil : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool dark READ isDarkMode NOTIFY changed)
public:
    explicit ThemeUtil(AppContext& app);
    ~ThemeUtil() override;

    RJThemeMode mode() const { return m_mode; }
    bool isDarkMode() const { return m_mode == RJThemeMode::DARK_MODE; }
    // Folder of the pictures that replace the app's own; "" in light mode.
    QString currentSkinPath() const { return isDarkMode() && m_skinned ? skinFolder() : QString(); }
    QString skinFolder() const;

    // The user's choice: stored and reported.
    void setMode(RJThemeMode mode);
    // Only for this run.
    void show(RJThemeMode mode) { apply(mode, mode == RJThemeMode::DARK_MODE); }
    // What an earlier run stored.
    void applyStoredMode();
    bool hasSkin() const;
    bool skinMatchesApp() const;
    bool isLightStored() const;
    void storeSkinRecord(const QString& md5);

    // Where to load the picture `name` from. `dark` is only there so that bindings follow the mode: pass Theme.dark.
    Q_INVOKABLE QUrl url(const QString& name, const QString& format, bool dark) const;

    // The usage report of a mode change, with "1" for dark and "2" for light. The reports fill it in.
    std::function<void(const QString& represent)> reportModeChange;

signals:
    void changed();

private:
    void apply(RJThemeMode mode, bool skinned);

    AppContext& m_app;
    RJThemeMode m_mode = RJThemeMode::LIGHT_MODE;
    bool m_skinned = false;
    bool m_hasSkinFolder = false;
};

ThemeUtil& theme();

// "assets/images/back.png" for "back"; addresses and whole paths stay as they are.
QString picturePath(const QString& name, const QString& format);

} // namespace portal

#include "portal/app/theme/theme_util.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"

#include <QFile>
#include <QUrl>

namespace portal {

namespace {
ThemeUtil* current = nullptr;
}

ThemeUtil& theme()
{
    Q_ASSERT(current);
    return *current;
}

ThemeUtil::ThemeUtil(AppContext& app) : m_app(app)
{
    current = this;
}

ThemeUtil::~ThemeUtil()
{
    current = nullptr;
}

QString picturePath(const QString& name, const QString& format)
{
    if (name.isEmpty() || name.startsWith("assets/") || isHttpUrl(name))
        return name;
    return "assets/images/" + name + '.' + format;
}

QString ThemeUtil::skinFolder() const
{
    return m_app.globals.writablePath + "/theme/";
}

void ThemeUtil::apply(RJThemeMode mode, bool skinned)
{
    const bool switched = mode != m_mode;
    m_mode = mode;
    m_skinned = skinned;
    m_hasSkinFolder = QFile::exists(skinFolder());
    emit changed();
    if (switched)
        m_app.events.post(ThemeChangedEvent{});
}

void ThemeUtil::setMode(RJThemeMode mode)
{
    show(mode);
    m_app.prefs.setInt("RJ_CURRENT_THEME_MODEL", int(mode));
    if (reportModeChange)
        reportModeChange(QString::number(int(mode) + 1));
}

void ThemeUtil::applyStoredMode()
{
    if (m_app.prefs.getInt("RJ_CURRENT_THEME_MODEL") != 0)
        apply(m_mode, false);
    else
        apply(RJThemeMode::DARK_MODE, true);
}

bool ThemeUtil::hasSkin() const
{
    return !m_app.prefs.getString("RJ_CURRENT_THEME_SKIN_MD5").isEmpty();
}

bool ThemeUtil::skinMatchesApp() const
{
    const QString version = m_app.prefs.getString("RJ_CURRENT_THEME_SKIN_VERSION");
    qInfo("skin version: %s ", qUtf8Printable(version));
    return version == m_app.globals.version;
}

bool ThemeUtil::isLightStored() const
{
    return m_app.prefs.getInt("RJ_CURRENT_THEME_MODEL") == int(RJThemeMode::LIGHT_MODE);
}

void ThemeUtil::storeSkinRecord(const QString& md5)
{
    m_app.prefs.setString("RJ_CURRENT_THEME_SKIN_MD5", md5);
    m_app.prefs.setString("RJ_CURRENT_THEME_SKIN_VERSION", m_app.globals.version);
}

QUrl ThemeUtil::url(const QString& name, const QString& format, bool dark) const
{
    const QString path = picturePath(name, format);
    if (path.isEmpty() || isHttpUrl(path))
        return path;
    if (dark && !currentSkinPath().isEmpty()) {
        const QString skinned = currentSkinPath() + path;
        if (QFile::exists(skinned))
            return QUrl::fromLocalFile(skinned);
        if (m_hasSkinFolder)
            qDebug("image file not exists ---> %s", qUtf8Printable(skinned));
    }
    // Our own pictures are drawn, some of them once for each mode.
    const QString own = ":/qt/qml/portal/" + path;
    const QString drawn = own.left(own.lastIndexOf('.'));
    for (const QString& file : {dark ? drawn + ".dark.svg" : drawn + ".svg", drawn + ".svg", own})
        if (QFile::exists(file))
            return "qrc" + file;
    return "image://missing/" + name;
}

} // namespace portal

#include "portal/launcher/game_paths.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"

#include "common/file.h"

#include <QDir>
#include <QFileInfo>

namespace portal {

Num gameInfoId(GameKind kind)
{
    return kind == GameKind::Game3D ? 23 : 13;
}

bool is3DGame()
{
    return app().launcher.gameInfoId == "23";
}

Task<GamePaths> findGamePaths(GameKind kind)
{
    GamePaths paths{kind, app().globals.writablePath};
    if (kind == GameKind::Game3D) {
        const QVariant external = co_await app().bridge.call("getExternalStorageDirectory");
        paths.root = QFileInfo(external.toString()).path() + "/files";
    }
    ensureDirectory(paths.root);
    co_return paths;
}

QString joined(const QString& folder, const QString& name)
{
    QStringView front = folder, back = name;
    while (front.endsWith('/'))
        front.chop(1);
    while (back.startsWith('/'))
        back = back.mid(1);
    return front.toString() + "/" + back.toString();
}

std::optional<QString> below(const QString& folder, const QString& name)
{
    QString relative = name;
    while (relative.startsWith('/'))
        relative.remove(0, 1);
    if (!common::StaysInFolder(relative.toStdString()))
        return std::nullopt;
    const QString path = joined(folder, relative);
    const QString root = QFileInfo(folder).canonicalFilePath();
    if (root.isEmpty()) // not there yet, so it has no links
        return path;
    QString known = path; // the longest part of the way that exists
    while (known.size() > folder.size() && !QFileInfo::exists(known) && !QFileInfo(known).isSymLink())
        known = QFileInfo(known).path();
    const QString real = QFileInfo(known).canonicalFilePath();
    return real == root || real.startsWith(root + "/") ? std::optional(path) : std::nullopt;
}

} // namespace portal

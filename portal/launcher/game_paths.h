// The two games that the portal starts, and where each keeps its files on this device.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

namespace portal {

enum class GameKind { Game2D, Game3D };
Num gameInfoId(GameKind kind); // by which the backend names the game
bool is3DGame();               // whether the host's own game is the 3D one

// Made for each start, and handed to whoever works for it.
struct GamePaths {
    GameKind kind = GameKind::Game3D;
    QString root; // the game's data folder

    bool is3D() const { return kind == GameKind::Game3D; }
    // "/a/b" below the root.
    QString of(const QString& path) const { return root + path; }

    QString resources() const { return of(is3D() ? "/Resource3D" : "/res"); }
    QString extraFolder() const { return resources() + (is3D() ? "/Extra" : "/extra"); } // a folder for each server
    QString packExtension() const { return is3D() ? ".dz" : ".zip"; }
    QString serverListFile() const { return resources() + "/Setting/ServerList.xml"; }
    QString startSettingFile() const
    {
        return resources() + (is3D() ? "/Setting/GameStartSetting.xml" : "/GameStartSetting.xml");
    }
};

// The 3D game lies on the external storage, the 2D game beside the app's documents.
Task<GamePaths> findGamePaths(GameKind kind);

// Two parts of a path or address with one "/" between them.
QString joined(const QString& folder, const QString& name);

// Where a file of that name lies below the folder. None when the name or a link on the way leads out of it: names come
// from the network.
std::optional<QString> below(const QString& folder, const QString& name);

} // namespace portal

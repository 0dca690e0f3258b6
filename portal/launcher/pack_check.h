// A phone that lacks a game's basic packs gets them whole, which is faster than file by file.
#pragma once

#include "portal/launcher/oem_server_list.h"
#include "portal/launcher/resource_stage.h"

namespace portal {

class PackCheck {
public:
    PackCheck(const GamePaths& paths, const OemServerList& list, const Server& server,
              std::shared_ptr<const RunControl> control);

    // Whether there is something to fetch. When not, the file list decides.
    Task<bool> load();
    qint64 bytes() const;
    size_t files() const { return m_packs.size(); }

    // False when no address had all of it: the file list then fetches what is missing.
    Task<bool> fetchAll(ResourceStage::Progress progress);

private:
    struct Pack {
        QString name; // below a base
        QString md5;  // may be ""
        qint64 size = 0;
    };
    bool has(const QString& pack) const;
    QString halfMark(const QString& pack) const;
    void leaveToList() const;
    std::vector<Pack> choose(const std::string& config) const;
    Task<bool> fetchFrom(QString base, ResourceStage::Progress progress);

    const GamePaths m_paths;
    const QString m_kind;
    const QStringList m_bases;
    const std::shared_ptr<const RunControl> m_control;
    std::vector<Pack> m_packs;
};

} // namespace portal

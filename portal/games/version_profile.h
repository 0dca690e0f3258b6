// What an agent's edition of the game is about: pictures, gift codes, an introduction and its newest servers.
#pragma once

#include "portal/app/core/page_logic.h"
#include "portal/games/agent_entry.h"

namespace portal {

// Holds an edition's record and the servers matched to it, and offers them to the page as
// properties. They are empty until load() has finished, and loaded() tells the page to read them
// again. start() takes a row of the servers property, so it makes sense only after a load has
// filled the rows.
class VersionProfileLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title READ title NOTIFY loaded)
    Q_PROPERTY(QStringList pictures READ pictures NOTIFY loaded)
    Q_PROPERTY(QStringList tags READ tags NOTIFY loaded)
    Q_PROPERTY(QVariantList gifts READ gifts NOTIFY loaded)
    Q_PROPERTY(QString introduction READ introduction NOTIFY loaded)
    Q_PROPERTY(QString welfare READ welfare NOTIFY loaded)
    Q_PROPERTY(QVariantList servers READ servers NOTIFY loaded)
    Q_PROPERTY(bool hasRecord READ hasRecord NOTIFY loaded)
public:
    VersionProfileLogic(const AgentEntry& entry, Num editionId) : m_entry(entry), m_editionId(editionId) {}
    void onInit() override;
    void onReady() override { load(); }

    QString title() const { return m_record.templateName.value_or(""); }
    QStringList pictures() const;
    QStringList tags() const;
    QVariantList gifts() const;
    QString introduction() const { return m_record.advertDesc.value_or(""); }
    QString welfare() const { return m_record.templateWelfare.value_or(""); }
    QVariantList servers() const;
    bool hasRecord() const { return m_hasRecord; }

    Q_INVOKABLE void load();
    Q_INVOKABLE void start(int server);

signals:
    void loaded();

private:
    Task<> loadAll();
    QString openingTime(const Server& server) const;

    const AgentEntry m_entry;
    const Num m_editionId;
    // Stays a default record if the backend has none; the getters then give empty values, and
    // hasRecord tells the difference.
    GameVersionInfo m_record;
    bool m_hasRecord = false;
    ServerListPtr m_list;
    // Entries of m_list without repeats. start() hands on both, so they must be replaced together.
    std::vector<ServerPtr> m_servers;
    Newest m_load;
};

} // namespace portal

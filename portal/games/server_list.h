// The servers of one agent: its groups, and the servers of the chosen one. The list is fetched anew every ten minutes.
#pragma once

#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"
#include "portal/games/agent_entry.h"

#include <set>

namespace portal {

MODEL(ServerGroupRow, (Text, name))
// A server without a number is only a line of text.
MODEL(ServerRow, (Text, name), (Text, time), (Flag, isServer), (Flag, featured), (Flag, hasCloud))

class ServerListLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* groups READ groups CONSTANT)
    Q_PROPERTY(QObject* servers READ servers CONSTANT)
    Q_PROPERTY(int group READ group NOTIFY selectionChanged)
    Q_PROPERTY(int server READ server NOTIFY selectionChanged)
    Q_PROPERTY(bool loading READ loading NOTIFY loadingChanged)
public:
    explicit ServerListLogic(const AgentEntry& entry) : m_entry(entry) {}
    void onInit() override;
    void onReady() override { load(); }

    QObject* groups() { return &m_groupRows; }
    QObject* servers() { return &m_serverRows; }
    int group() const { return m_group; }
    int server() const { return m_server; }
    bool loading() const { return m_loading; }

    Q_INVOKABLE void load();
    Q_INVOKABLE void chooseGroup(int index);
    Q_INVOKABLE void chooseServer(int index);
    Q_INVOKABLE void start(int index);
    // Offers to copy a line of text, where it was pressed.
    Q_INVOKABLE void offerCopy(int index, const QPointF& place);

signals:
    void selectionChanged();
    void loadingChanged();
    void groupChosen(); // its servers begin at the top
    void serverFound(); // that the page was opened for: both lists show it

private:
    Task<> loadList();
    Task<> loadVersionServers(ServerListPtr list);
    Task<> loadCloudSupport(ServerListPtr list);
    std::vector<ServerPtr> shownServers(const ServerGroup& group) const;
    bool isAllowed(const Server& server) const;
    void show();
    void showServers();
    void findEntry();
    void countTestTap();
    bool isHome() const { return m_entry.source == PageSource::PROFILE; }

    const AgentEntry m_entry;
    ServerListPtr m_list;
    std::optional<VersionServerIds> m_versionServers;
    std::set<Num> m_onCloud;
    Newest m_load;
    bool m_loading = true;
    bool m_wasFound = false; // the server that the page was opened for

    std::vector<std::shared_ptr<ServerGroup>> m_groups; // as rows show them
    std::vector<ServerPtr> m_servers;
    ListModel<ServerGroupRow> m_groupRows;
    ListModel<ServerRow> m_serverRows;
    int m_group = 0, m_server = -1;
    int m_testTaps = 0;
    qint64 m_lastTestTap = 0; // clock ticks
};

} // namespace portal

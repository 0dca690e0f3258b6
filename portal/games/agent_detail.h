// The page of an agent: its servers, and one tab for each edition of the game that they run. It is also what the home
// tab shows of the app's own group.
#pragma once

#include "portal/api/endpoints/games.h"
#include "portal/app/core/router.h"
#include "portal/games/server_list.h"
#include "portal/games/version_profile.h"

namespace portal {

// Whether the user follows a group, and the button that changes it.
class FollowLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool followed READ followed NOTIFY changed)
public:
    explicit FollowLogic(const CollectionReqVO& game) : m_game(game) {}
    void onInit() override;
    void onReady() override { load(); }

    bool followed() const { return m_followed; }
    Q_INVOKABLE void toggle();

signals:
    void changed();

private:
    void load();
    Task<> ask();
    Task<> change();
    void set(bool followed);

    const CollectionReqVO m_game;
    bool m_followed = false;
    Newest m_load;
};

class AgentDetailLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(bool isHome READ isHome CONSTANT)
    Q_PROPERTY(bool hasTabs READ hasTabs CONSTANT)
    Q_PROPERTY(QVariantList editions READ editions NOTIFY loaded)
    Q_PROPERTY(QStringList pages READ pages NOTIFY loaded) // the servers, then the editions, by their ids
    Q_PROPERTY(bool hasTradingShop READ hasTradingShop NOTIFY shopChanged)
    Q_PROPERTY(QObject* follow READ follow CONSTANT)
    Q_PROPERTY(QObject* servers READ servers CONSTANT)
    Q_PROPERTY(int current READ current WRITE setCurrent NOTIFY currentChanged)
public:
    explicit AgentDetailLogic(const AgentEntry& entry);
    // The agent that the arguments name; without them the app's own.
    explicit AgentDetailLogic(const Arguments& arguments);
    void onInit() override;
    void onReady() override;

    QString title() const { return m_entry.groupName; }
    bool isHome() const { return m_entry.source == PageSource::PROFILE; }
    bool hasTabs() const;
    QVariantList editions() const;
    QStringList pages() const;
    bool hasTradingShop() const { return m_hasShop; }
    QObject* follow() const { return m_follow.get(); }
    QObject* servers() const { return m_servers.get(); }
    int current() const { return m_current; } // 0: the servers
    void setCurrent(int page);

    // The controller of an edition's tab, made when it first shows.
    Q_INVOKABLE QObject* edition(int index);
    Q_INVOKABLE void showNotices();
    Q_INVOKABLE void openShop();

signals:
    void loaded();
    void shopChanged();
    void currentChanged();

private:
    Task<> load();
    Task<> loadShop();

    const AgentEntry m_entry;
    const std::shared_ptr<FollowLogic> m_follow;
    const std::shared_ptr<ServerListLogic> m_servers;
    List<EditionInfo> m_editions;
    std::map<Num, std::shared_ptr<VersionProfileLogic>> m_profiles; // by edition
    bool m_hasShop = false;
    int m_current = 0;
    Newest m_load;
};

} // namespace portal

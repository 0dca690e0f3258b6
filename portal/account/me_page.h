// The user's own tab of the main screen: who is logged in, the points, and the ways to everything about the account.
#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/home/banner.h"
#include "portal/social/medals.h"

namespace portal {

class MePageLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* banners READ banners CONSTANT)
    Q_PROPERTY(QString account READ account NOTIFY changed)
    Q_PROPERTY(bool risky READ risky NOTIFY changed)
    Q_PROPERTY(QStringList medals READ medals NOTIFY changed)    // pictures
    Q_PROPERTY(bool showsPoints READ showsPoints NOTIFY changed) // else the way to the rankings
    Q_PROPERTY(bool scansCodes READ scansCodes CONSTANT)
    Q_PROPERTY(QVariantMap points READ points NOTIFY changed)        // a PointsSummary; empty while nothing is known
    Q_PROPERTY(QVariantList shortcuts READ shortcuts NOTIFY changed) // {name, marked}
    Q_PROPERTY(QVariantList services READ services NOTIFY changed)
public:
    void onInit() override;
    void onReady() override { load(true); }
    void onShown() override { load(false); }

    QObject* banners() const { return m_banners.get(); }
    QString account() const;
    bool risky() const;
    QStringList medals() const;
    bool showsPoints() const;
    bool scansCodes() const;
    QVariantMap points() const { return knowsPoints() ? toMap(m_points) : QVariantMap(); }
    QVariantList shortcuts() const;
    QVariantList services() const;

    // One of the entries, by its name.
    Q_INVOKABLE void choose(const QString& entry);
    Q_INVOKABLE void openPoints();
    Q_INVOKABLE void openLottery();
    Q_INVOKABLE void openMall();
    Q_INVOKABLE void openRankings();
    Q_INVOKABLE void changeTheme();
    Q_INVOKABLE void refresh() { load(false); }

signals:
    void changed();

private:
    void load(bool mayAskForName);
    Task<> fetch(bool mayAskForName);
    bool knowsPoints() const { return m_isOwner && m_isOwner(); }
    Task<> openGames(QString route);
    Task<> proveName();

    const std::shared_ptr<BannerLogic> m_banners = std::make_shared<BannerLogic>();
    PointsSummary m_points;
    MedalLevels m_levels{};
    std::function<bool()> m_isOwner; // whether both are of the user who is logged in; none before the first answer
    Newest m_loads;
    bool m_isProvingName = false; // a login was asked for by that entry, which asks for the name itself
};

} // namespace portal

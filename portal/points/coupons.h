// Coupons that become money in the game, on one of its servers.
#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/list_logic.h"
#include "portal/games/played_groups.h"

namespace portal {

MODEL(CouponRow, (GameCouponRecord, coupon), (Text, title), (Text, scope), (Text, begin), (Text, end), (Text, action),
      (Text, stamp), (Flag, faded))
CouponRow couponRow(const GameCouponRecord& coupon);

// Those at hand (status 1) or those of the past (2); only those from missions, or all.
class CouponListLogic : public ListLogic<CouponRow> {
    Q_OBJECT
    Q_PROPERTY(bool past READ past CONSTANT)
public:
    CouponListLogic(Num status, bool fromMissions) : m_status(status), m_source(fromMissions ? 1 : -1) {}
    void onInit() override;
    void onShown() override { renew(); }

    bool past() const { return m_status == 2; }
    Q_INVOKABLE void use(int row);
    Q_INVOKABLE void openHistory();
    // Missions give coupons.
    Q_INVOKABLE void findSome();

protected:
    Task<List<CouponRow>> loadPage(int page) override;

private:
    const Num m_status;
    const Num m_source;
};

// Spends one coupon. Only those of missions have a server of their own.
void openRecharge(Num couponId, Num source);
// After a coupon was received: offers to use it.
Task<> offerCoupon(QString name, Num couponId);

class GameRechargeLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool fixed READ fixed CONSTANT)
    Q_PROPERTY(bool usable READ usable NOTIFY changed)
    Q_PROPERTY(QVariantMap coupon READ coupon NOTIFY changed) // a CouponRow
    Q_PROPERTY(QVariantMap server READ server NOTIFY changed) // {icon, game, name}; empty while none is chosen
public:
    GameRechargeLogic(Num couponId, Num source) : m_id(couponId), m_isFixed(source == 1) {}
    void onReady() override { load(); }

    bool fixed() const { return m_isFixed; }
    bool usable() const { return m_detail && (m_isFixed || m_server) && !m_isAsking; }
    QVariantMap coupon() const;
    QVariantMap server() const;

    Q_INVOKABLE void load();
    Q_INVOKABLE void chooseServer();
    Q_INVOKABLE void use();

signals:
    void changed();

private:
    Task<bool> fetch(); // whether it is known now
    Task<> choose();
    Task<> spend();

    const Num m_id;
    const bool m_isFixed;
    std::optional<GameCouponRecord> m_detail;
    std::optional<PlayedGame> m_server;
    bool m_isAsking = false; // what the coupon is worth on that server
    Newest m_loads;
};

// The servers where a coupon can be spent, by game.
class CouponServerChooserLogic : public ListLogic<PlayedGroup> {
    Q_OBJECT
    Q_PROPERTY(int selected MEMBER m_selected CONSTANT) // a server's id
public:
    explicit CouponServerChooserLogic(Num couponId, Num selected = 0) : m_couponId(couponId), m_selected(int(selected))
    {
    }
    Q_INVOKABLE void toggle(int row);
    Q_INVOKABLE void choose(int row, int entry);

    std::optional<PlayedGame> chosen;

protected:
    Task<List<PlayedGroup>> loadPage(int page) override;

private:
    const Num m_couponId;
    const int m_selected;
};

} // namespace portal

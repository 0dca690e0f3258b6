// Lists of the points area that are loaded page by page.
#pragma once

#include "portal/api/endpoints/points.h"
#include "portal/app/core/list_logic.h"
#include "portal/games/played_groups.h"

namespace portal {

// The points mall.
class PointsLogic : public ListLogic<MallCommodity> {
public:
    explicit PointsLogic(Num commodityType = -1) : commodityType(commodityType) {}
    void onReady() override;

    Num commodityType;
    Num balance = 0;
    List<CommodityTypeDesc> commodityTypes; // the tabs

protected:
    Task<List<MallCommodity>> loadPage(int page) override;

private:
    Task<> loadCommodityTypes();
};

// Exchanges (source 2) or prizes (source 1).
class ExchangeRecordListLogic : public ListLogic<ExchangeRecord> {
public:
    explicit ExchangeRecordListLogic(Num source) : m_source(source) {}

protected:
    Task<List<ExchangeRecord>> loadPage(int page) override;

private:
    const Num m_source;
};

// Game coupons: current ones (status 1) or those of the past (2); only those from missions, or all.
class CouponListLogic : public ListLogic<GameCouponRecord> {
public:
    CouponListLogic(Num status, bool fromMissions) : m_status(status), m_source(fromMissions ? 1 : -1) {}

protected:
    Task<List<GameCouponRecord>> loadPage(int page) override;

private:
    const Num m_status;
    const Num m_source;
};

// The servers where a coupon can be spent, by game.
class CouponServerChooserLogic : public ListLogic<PlayedGroup> {
public:
    explicit CouponServerChooserLogic(Num couponId) : m_couponId(couponId) {}

protected:
    Task<List<PlayedGroup>> loadPage(int page) override;

private:
    const Num m_couponId;
};

// The task hall, or what a search in it finds.
class MissionListLogic : public ListLogic<MissionSummary> {
public:
    std::optional<Text> searchName;
    std::optional<Num> labelTypeId;

protected:
    Task<List<MissionSummary>> loadPage(int page) override;
};

// The user's tasks of one tab.
class MissionLobbyMineViewLogic : public ListLogic<MissionTask> {
public:
    int tab = 0;

protected:
    Task<List<MissionTask>> loadPage(int page) override;
};

} // namespace portal

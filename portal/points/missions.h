// The task hall: the game's own tasks, which pay with coupons.
#pragma once

#include "portal/api/endpoints/hall.h"
#include "portal/api/endpoints/points.h"
#include "portal/app/core/list_logic.h"
#include "portal/app/core/router.h"
#include "portal/games/search_history.h"

namespace portal {

// EMPTY for numbers that nobody knows.
MissionState missionState(const std::optional<Num>& status);

class MissionListLogic : public ListLogic<MissionSummary> {
    Q_OBJECT
public:
    void onInit() override;

    Q_INVOKABLE void show(int row);

protected:
    Task<List<MissionSummary>> loadPage(int page) override;
    Task<List<MissionSummary>> ask(int page, std::optional<Text> words, std::optional<Num> label);

private:
    void onTask(Num id, MissionState state);
};

// The list with the rows above it, as a tab of the main screen.
class MissionLobbyLogic : public MissionListLogic {
    Q_OBJECT
    Q_PROPERTY(bool risky READ risky NOTIFY userChanged)
public:
    void onInit() override;
    bool risky() const;
    Q_INVOKABLE void showRules();

signals:
    void userChanged();
};

class MissionSearchLogic : public MissionListLogic {
    Q_OBJECT
    Q_PROPERTY(QString keyword READ keyword NOTIFY changed)
    Q_PROPERTY(QString label READ label NOTIFY changed) // the chosen one; "" when the user types
    Q_PROPERTY(QVariantList labels READ labels NOTIFY changed)
    Q_PROPERTY(QStringList history READ history NOTIFY changed) // the newest first
public:
    void onReady() override;

    QString keyword() const { return m_keyword; }
    QString label() const { return m_label ? m_keyword : QString(); }
    QVariantList labels() const;
    QStringList history() const { return m_history.words(); }

    Q_INVOKABLE void type(const QString& text);
    Q_INVOKABLE void chooseLabel(int index);
    Q_INVOKABLE void clear();
    // Keeps what was typed in the history.
    Q_INVOKABLE void submit();
    Q_INVOKABLE void askToForget();
    // Those that fit into two rows.
    Q_INVOKABLE QStringList shownHistory(double width) const;

signals:
    void changed();

protected:
    Task<List<MissionSummary>> loadPage(int page) override;

private:
    Task<> loadLabels();
    Task<> forget();
    void search(const QString& keyword, std::optional<Num> label);

    QString m_keyword;
    std::optional<Num> m_label;
    List<GameLabelType> m_labels;
    SearchHistory m_history{"rj_search_task_record"};
};

MODEL(MissionRow, (MissionTask, task), (Text, time), (Text, action), (Text, stamp))

// The user's own, of one state.
class MissionLobbyMineViewLogic : public ListLogic<MissionRow> {
    Q_OBJECT
public:
    explicit MissionLobbyMineViewLogic(int tab) : m_tab(tab) {}
    void onInit() override;
    void onShown() override { renew(); }

    Q_INVOKABLE void show(int row);
    Q_INVOKABLE void act(int row);

protected:
    Task<List<MissionRow>> loadPage(int page) override;

private:
    Task<> receiveAward(MissionTask task);
    const int m_tab;
};

class MyMissionsLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QList<QObject*> lists READ lists CONSTANT)
    Q_PROPERTY(int first MEMBER m_first CONSTANT)
public:
    explicit MyMissionsLogic(const Arguments& arguments);
    void onInit() override;
    QList<QObject*> lists() const;

private:
    const int m_first;
    std::vector<std::shared_ptr<MissionLobbyMineViewLogic>> m_lists;
};

// One mission over whatever page shows it. From the hall it can be joined.
class MissionDetailLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QVariantMap mission READ mission NOTIFY changed) // a MissionDetail
    Q_PROPERTY(int state READ state NOTIFY changed)
    Q_PROPERTY(QString time READ time NOTIFY changed)
    Q_PROPERTY(QVariantList goals READ goals NOTIFY changed) // [text, now, target]; without numbers only the text
public:
    MissionDetailLogic(Num id, bool fromHall) : m_id(id), m_isFromHall(fromHall) {}
    void onReady() override;

    QVariantMap mission() const { return toMap(m_detail.value_or(MissionDetail())); }
    int state() const;
    QString time() const;
    QVariantList goals() const;

    Q_INVOKABLE void leave();
    Q_INVOKABLE void join();

signals:
    void changed();

private:
    Task<> load();
    Task<> askToJoin();
    Task<> joinTask();
    void tellState();

    const Num m_id;
    const bool m_isFromHall;
    std::optional<MissionDetail> m_detail;
};

void showMission(Num id, bool fromHall);

} // namespace portal

// The search for servers and versions, and its twin for the zones of one brand. Both keep one history.
#pragma once

#include "portal/app/core/router.h"
#include "portal/games/game_cards.h"
#include "portal/games/search_history.h"
#include "portal/games/version_cards.h"

namespace portal {

struct SearchRules;

// What is searched for, as both lists of results need it.
struct SearchQuery {
    QString word;
    bool isLabel = false; // one that the page offered
    std::optional<Num> serviceId = {};
};

class FoundServersLogic : public GameCardsLogic {
    Q_OBJECT
    Q_PROPERTY(int total READ total NOTIFY totalChanged)
public:
    FoundServersLogic(const SearchRules& rules, const SearchQuery& query);
    void onReady() override {} // waits for a word
    int total() const { return m_total; }

signals:
    void totalChanged();

protected:
    Task<List<GameCard>> loadPage(int page) override;
    size_t fullPage() const override;
    QString represent() const override { return m_query.word; }
    int cardsThatOpenBelow() const override { return 2; }

private:
    const SearchRules& m_rules;
    const SearchQuery& m_query;
    int m_total = 0;
};

class FoundVersionsLogic : public VersionCardsLogic {
    Q_OBJECT
    Q_PROPERTY(int total READ total NOTIFY totalChanged)
public:
    explicit FoundVersionsLogic(const SearchQuery& query)
        : VersionCardsLogic(VersionEntryKind::VersionSearch), m_query(query)
    {
    }
    void onReady() override {}
    int total() const { return m_total; }

signals:
    void totalChanged();

protected:
    Task<List<VersionCard>> loadPage(int page) override;

private:
    const SearchQuery& m_query;
    int m_total = 0;
};

// A suggestion with the typed word set apart. `group` stands above the first of each kind.
MODEL(SuggestionRow, (Text, before), (Text, word), (Text, after), (Text, group))

class SearchLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool atHome READ atHome NOTIFY changed)
    Q_PROPERTY(bool suggests READ suggests NOTIFY changed)
    Q_PROPERTY(bool busy READ busy NOTIFY changed)
    Q_PROPERTY(bool failed READ failed NOTIFY changed) // one of the lists of results, or both
    Q_PROPERTY(QString placeholder READ placeholder CONSTANT)
    Q_PROPERTY(QString emptyText READ emptyText CONSTANT)
    Q_PROPERTY(QString word READ word NOTIFY changed)   // in the field
    Q_PROPERTY(QString label READ label NOTIFY changed) // that is searched for in the field's place; "" for none
    Q_PROPERTY(QStringList history READ history NOTIFY historyChanged)
    Q_PROPERTY(QVariantList labels READ labels NOTIFY startLoaded)
    Q_PROPERTY(QVariantList boards READ boards NOTIFY startLoaded)
    Q_PROPERTY(QObject* suggestions READ suggestions CONSTANT)
    Q_PROPERTY(QObject* servers READ servers CONSTANT)
    Q_PROPERTY(QObject* versions READ versions CONSTANT)
    Q_PROPERTY(int shownKind READ shownKind NOTIFY changed) // 0 both, 1 only servers, 2 only versions
public:
    void onInit() override;
    void onReady() override;
    void onClose() override;
    bool onBack() override;

    bool atHome() const { return m_state == Home; }
    bool suggests() const { return m_state == Suggesting; }
    bool busy() const;
    bool failed() const;
    QString placeholder() const;
    QString emptyText() const;
    QString word() const { return m_word; }
    QString label() const { return m_query.isLabel ? m_query.word : QString(); }
    QStringList history() const { return m_history.words(); }
    QVariantList labels() const;
    QVariantList boards() const;
    QObject* suggestions() { return &m_suggestions; }
    QObject* servers() const { return m_servers.get(); }
    QObject* versions() const { return m_versions.get(); }
    int shownKind() const { return m_shownKind; }

    Q_INVOKABLE void edit(const QString& text);
    // The search button: an empty field searches for the hint.
    Q_INVOKABLE void submit();
    Q_INVOKABLE void search(const QString& word);
    Q_INVOKABLE void searchLabel(const QString& label);
    Q_INVOKABLE void pick(int suggestion);
    Q_INVOKABLE void searchAgain();
    Q_INVOKABLE void clear();
    Q_INVOKABLE void back();
    Q_INVOKABLE void askToForget();
    Q_INVOKABLE void startFromBoard(int board, int entry);

signals:
    void changed();
    void historyChanged();
    void startLoaded();

protected:
    SearchLogic(const SearchRules& rules, const Arguments& arguments);

private:
    enum State { Home, Suggesting, Results };

    Task<> loadStart();
    Task<> suggest();
    Task<> forget();
    void run(const SearchQuery& query);
    void show(State state);

    const SearchRules& m_rules;
    const QString m_hint;
    State m_state = Home;
    bool m_isStartLoaded = false;
    QString m_word;
    SearchQuery m_query;
    int m_shownKind = 0;
    SearchHistory m_history{"rj_search_agent_record"};
    List<VersionHighlight> m_labels;
    List<Billboard> m_boards;
    List<SearchKeyword> m_keywords; // behind the suggestions
    ListModel<SuggestionRow> m_suggestions;
    const std::shared_ptr<FoundServersLogic> m_servers;
    const std::shared_ptr<FoundVersionsLogic> m_versions;
    Timer m_typing;
    Newest m_suggesting;
};

class GameSearchLogic : public SearchLogic {
public:
    explicit GameSearchLogic(const Arguments& arguments);
};

class AgentSearchLogic : public SearchLogic {
public:
    explicit AgentSearchLogic(const Arguments& arguments);
};

} // namespace portal

#include "portal/games/search.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/core/router.h"
#include "portal/app/views/dialogs.h"
#include "portal/launcher/launch.h"

namespace portal {

// Where the two pages differ.
struct SearchRules {
    bool isForZones;
    const char *placeholder, *emptyText;
    int typingMs;    // the pause after which suggestions are asked for
    size_t fullPage; // of servers; 1: only an empty page ends the list
};

namespace {

constexpr SearchRules games{false, "区服/版本名称", "没有找到符合条件的游戏，请重新搜索", 500, 20};
constexpr SearchRules zones{true, "请输入版本名称", "无搜索结果", 0, 1};
constexpr const char* usualLabels[]{"三职业", "单职业", "复古", "超变", "金币", "冰雪", "沉默", "暗黑", "打金", "神器"};
enum SuggestionKind { ServerKind = 1, VersionKind, ServiceKind };

Num typeOf(const SearchQuery& query)
{
    return query.isLabel ? 2 : 1;
}

} // namespace

FoundServersLogic::FoundServersLogic(const SearchRules& rules, const SearchQuery& query)
    : GameCardsLogic(PageSource::SEARCH, "search", OpenTimeStyle::TimeOnlyToday), m_rules(rules), m_query(query)
{
}

size_t FoundServersLogic::fullPage() const
{
    return m_rules.fullPage;
}

Task<List<GameCard>> FoundServersLogic::loadPage(int page)
{
    const QString word = m_query.word;
    const Num type = typeOf(m_query);
    if (m_rules.isForZones) {
        const auto found = co_await api(ep::zoneSearchDetails, word, type, page);
        co_return cardsOf(found.entity);
    }
    const std::optional<Num> service = m_query.serviceId;
    const auto found = co_await api(ep::openAreaSearchDetails, word, type, page, service);
    withRows([this, total = int(found.count.value_or(0))] {
        m_total = total;
        emit totalChanged();
    });
    co_return cardsOf(found.entity);
}

Task<List<VersionCard>> FoundVersionsLogic::loadPage(int page)
{
    const Num package = Num(app().config.packageType);
    const QString word = m_query.word;
    const Num type = typeOf(m_query);
    const auto found = co_await api(ep::appHallSearch, package, page, word, type);
    withRows([this, total = int(found.count.value_or(0))] {
        m_total = total;
        emit totalChanged();
    });
    co_return cardsOf(found.entity);
}

GameSearchLogic::GameSearchLogic(const Arguments& arguments) : SearchLogic(games, arguments) {}

AgentSearchLogic::AgentSearchLogic(const Arguments& arguments) : SearchLogic(zones, arguments) {}

SearchLogic::SearchLogic(const SearchRules& rules, const Arguments& arguments)
    : m_rules(rules), m_hint(arguments.value<QString>("hintText")),
      m_servers(std::make_shared<FoundServersLogic>(rules, m_query)),
      m_versions(std::make_shared<FoundVersionsLogic>(m_query))
{
}

void SearchLogic::onInit()
{
    adopt(m_servers);
    adopt(m_versions);
    for (const ListLogicBase* list :
         {static_cast<ListLogicBase*>(m_servers.get()), static_cast<ListLogicBase*>(m_versions.get())})
        connect(list, &PageLogic::statusChanged, this, &SearchLogic::changed);
}

void SearchLogic::onReady()
{
    spawn([this] { return loadStart(); });
}

void SearchLogic::onClose()
{
    if (!m_boards.empty())
        gameReturn().followPromptEnabled = true;
}

Task<> SearchLogic::loadStart()
{
    auto ranking = getBillboardList(); // beside the labels
    if (m_rules.isForZones) {
        const auto found = co_await hotSearch();
        m_labels = found.entity;
    } else {
        const auto found = co_await api(ep::searchServiceLabel);
        for (const GameLabelType& label : found.entity)
            m_labels.push_back({.hiLight = "0", .verName = label.labelTypeName.value_or("")});
        if (m_labels.empty())
            for (const char* label : usualLabels)
                m_labels.push_back({.hiLight = "0", .verName = label});
    }
    const auto boards = co_await ranking;
    if (boards.entity && !app().config.isCps())
        m_boards = boards.entity->list.value_or(List<Billboard>());
    if (!m_boards.empty())
        gameReturn().followPromptEnabled = false;
    m_isStartLoaded = true;
    emit startLoaded();
    emit changed();
}

bool SearchLogic::busy() const
{
    const bool asksVersions = !m_rules.isForZones && m_versions->status() == Loading;
    return !m_isStartLoaded || (m_state == Results && (m_servers->status() == Loading || asksVersions));
}

bool SearchLogic::failed() const
{
    return m_servers->status() == Error || m_versions->status() == Error;
}

QString SearchLogic::placeholder() const
{
    return m_hint.isEmpty() ? m_rules.placeholder : m_hint;
}

QString SearchLogic::emptyText() const
{
    return m_rules.emptyText;
}

QVariantList SearchLogic::labels() const
{
    QVariantList shown;
    for (const VersionHighlight& label : m_labels)
        shown += QVariantMap{{"text", label.verName.value_or("")}, {"bright", label.hiLight == Text("1")}};
    return shown;
}

QVariantList SearchLogic::boards() const
{
    return toMaps(m_boards);
}

void SearchLogic::show(State state)
{
    m_state = state;
    emit changed();
}

void SearchLogic::edit(const QString& text)
{
    m_word = text;
    m_query = {};
    m_shownKind = 0;
    m_suggesting.next(); // what was asked for an older word is void
    m_typing.stop();
    if (text.trimmed().isEmpty()) {
        m_suggestions.show({});
        show(m_rules.isForZones ? Suggesting : Home);
        return;
    }
    show(Suggesting);
    m_typing = after(m_rules.typingMs, [this] { spawn([this] { return suggest(); }); });
}

Task<> SearchLogic::suggest()
{
    const auto isNewest = m_suggesting.next();
    const QString word = m_word.trimmed();
    List<SearchKeyword> found;
    if (m_rules.isForZones) {
        try {
            const auto reply = co_await api(ep::zoneSearch, word);
            for (const Text& text : reply.entity)
                found.push_back({.search = text});
        } catch (const std::exception& error) {
            qInfo("getOpenAreaSearch error happened: %s", error.what());
        }
    } else {
        const auto reply = co_await api(ep::openAreaSearch, word);
        found = reply.entity;
    }
    if (!isNewest() || closed())
        co_return;
    m_keywords.clear();
    std::vector<SuggestionRow> rows;
    for (const SearchKeyword& keyword : found) {
        const QString text = keyword.search.value_or("");
        const qsizetype at = text.indexOf(word);
        if (at < 0)
            continue;
        SuggestionRow& row = rows.emplace_back();
        row.before = text.left(at);
        row.word = word;
        row.after = text.mid(at + word.size());
        const bool isFirst = m_keywords.empty() || m_keywords.back().type != keyword.type;
        if (isFirst && !m_rules.isForZones)
            row.group = keyword.type == Num(ServerKind) ? "开服" : "版本";
        m_keywords.push_back(keyword);
    }
    m_suggestions.show(std::move(rows));
}

void SearchLogic::submit()
{
    if (m_state != Results)
        search(m_word.trimmed().isEmpty() ? m_hint : m_word);
    else if (failed())
        searchAgain();
}

void SearchLogic::search(const QString& word)
{
    run({word});
}

void SearchLogic::searchLabel(const QString& label)
{
    run({label, true});
}

void SearchLogic::pick(int suggestion)
{
    const SearchKeyword keyword = m_keywords.at(size_t(suggestion));
    const bool isService = keyword.type == Num(ServiceKind);
    if (!isService && !m_suggestions[suggestion].group.value_or("").isEmpty())
        m_shownKind = int(keyword.type.value_or(0));
    run({isService ? keyword.searchDesc.value_or("") : keyword.search.value_or(""), false,
         isService ? keyword.serviceId : std::nullopt});
}

void SearchLogic::run(const SearchQuery& query)
{
    constexpr int longest = 10;
    SearchQuery next = query;
    if (!m_rules.isForZones && next.word.size() > longest)
        next.word = firstCharacters(next.word, longest - 1);
    if (next.word.trimmed().isEmpty())
        return;
    m_typing.stop();
    m_suggesting.next();
    m_query = next;
    m_word = next.isLabel ? QString() : next.word;
    if (!next.isLabel) {
        m_history.remember(next.word.trimmed());
        emit historyChanged();
    }
    searchAgain();
    if (!m_rules.isForZones) {
        const QString word = next.word.trimmed();
        if (next.isLabel)
            spawn([word] { return ReportService::reportSearchLabel(word); });
        else
            spawn([word] { return ReportService::reportSearchTerm(word); });
    }
    show(Results);
}

void SearchLogic::searchAgain()
{
    m_servers->reload();
    if (!m_rules.isForZones)
        m_versions->reload();
}

void SearchLogic::clear()
{
    edit("");
    show(Home);
}

void SearchLogic::back()
{
    if (!onBack())
        close();
}

bool SearchLogic::onBack()
{
    if (m_state == Home)
        return false;
    clear();
    return true;
}

void SearchLogic::askToForget()
{
    spawnOnce("forget", [this] { return forget(); });
}

Task<> SearchLogic::forget()
{
    const bool isGone = co_await m_history.forget();
    if (isGone)
        emit historyChanged();
}

void SearchLogic::startFromBoard(int board, int entry)
{
    const Billboard& shown = m_boards.at(size_t(board));
    startFromRankingEntry(shown.appBillboardContentReqBOS->at(size_t(entry)), shown.id.value_or(0),
                          shown.name.value_or(""));
}

} // namespace portal

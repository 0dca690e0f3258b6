// Controller of a page with a list that is loaded page by page: pull to refresh, more at the end.
#pragma once

#include "portal/app/core/clock.h"
#include "portal/app/core/list_model.h"
#include "portal/app/core/page_logic.h"

namespace portal {

class ListLogicBase : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* rows READ rowsObject CONSTANT)
    Q_PROPERTY(Header header READ header NOTIFY headerChanged)
    Q_PROPERTY(Footer footer READ footer NOTIFY footerChanged)
public:
    enum Header { HeaderIdle, Refreshing, Completed, Failed };
    Q_ENUM(Header)
    enum Footer { MoreIdle, MoreLoading, NoMore, MoreFailed };
    Q_ENUM(Footer)

    void onReady() override { refresh(); }

    // Page 1 again; the shown rows stay until it answers.
    Q_INVOKABLE void refresh();
    // All pages that are shown again, for news that nobody asked for: whoever reads on stays where he is.
    void renew();
    // The same for another search or tab: the rows go, and the page shows that it loads.
    Q_INVOKABLE void reload();
    Q_INVOKABLE void loadMore();

    Header header() const { return m_header; }
    Footer footer() const { return m_footer; }
    int page() const { return m_page; }

signals:
    void headerChanged();
    void footerChanged();
    void pullWanted(); // the view refreshes as if it had been pulled

protected:
    struct Fetched {
        int page = 1;     // the last one
        size_t count = 0; // in its reply; the rows may be fewer
        bool shows = false;
        std::function<void(bool replace)> publish;
    };
    virtual Task<Fetched> fetch(int page, int last) = 0;
    virtual RowModel* rowsObject() = 0;
    virtual void clearRows() = 0;
    // A page with fewer rows is the last one.
    virtual size_t fullPage() const { return 20; }
    // Whether a first page of so many rows is the last one. Most lists ask for the second to know.
    virtual bool firstPageEnds(size_t /*received*/) const { return false; }

    void setHeader(Header header);
    void setFooter(Footer footer);

private:
    void begin(int last);
    Task<> load(int page, int last);

    Header m_header = HeaderIdle;
    Footer m_footer = MoreIdle;
    int m_page = 1; // the last one shown
    int m_run = 0;  // only the newest load may publish
    Timer m_headerEnd;
};

template <class Row>
class ListLogic : public ListLogicBase {
public:
    ListModel<Row>& rows() { return m_rows; }
    const ListModel<Row>& rows() const { return m_rows; }

protected:
    // Asks for one page, counted from 1. What it throws is shown as a toast. It changes nothing itself: a newer load
    // may have taken over by the time that it is answered.
    virtual Task<std::vector<Row>> loadPage(int page) = 0;
    // For loadPage, right before it ends: how many rows the reply had when some were taken out. They tell whether there
    // is more.
    void tellReceived(size_t count) { m_received = count; }
    // The same for whatever belongs to the rows: it changes right before they show, or not at all.
    void withRows(std::function<void()> step) { m_withRows = std::move(step); }

private:
    RowModel* rowsObject() final { return &m_rows; }
    void clearRows() final { m_rows.show({}); }
    Task<Fetched> fetch(int page, int last) final
    {
        std::vector<Row> rows;
        Fetched fetched;
        for (; page <= last; ++page) {
            m_received.reset();
            const std::vector<Row> more = co_await loadPage(page);
            rows.insert(rows.end(), more.begin(), more.end());
            fetched.page = page;
            fetched.count = m_received.value_or(more.size());
            if (fetched.count < fullPage())
                break;
        }
        fetched.shows = !rows.empty();
        fetched.publish = [this, rows, before = std::exchange(m_withRows, {})](bool replace) {
            if (before)
                before();
            replace ? m_rows.show(rows) : m_rows.append(rows);
        };
        co_return fetched;
    }

    ListModel<Row> m_rows;
    std::optional<size_t> m_received;
    std::function<void()> m_withRows;
};

} // namespace portal

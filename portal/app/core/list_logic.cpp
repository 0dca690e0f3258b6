#include "portal/app/core/list_logic.h"

#include "portal/app/core/app_context.h"

namespace portal {

namespace {
constexpr int headerResultShown = 1000; // ms
}

void ListLogicBase::refresh()
{
    begin(1);
}

void ListLogicBase::renew()
{
    begin(m_page);
}

void ListLogicBase::begin(int last)
{
    setHeader(Refreshing);
    if (m_footer == MoreLoading)
        setFooter(MoreIdle);
    spawn([this, last] { return load(1, last); });
}

void ListLogicBase::reload()
{
    clearRows();
    setStatus(Loading);
    refresh();
}

void ListLogicBase::loadMore()
{
    if (m_header == Refreshing || m_footer == MoreLoading)
        return;
    if (rowsObject()->count() == 0) {
        refresh();
        return;
    }
    setFooter(MoreLoading);
    spawn([this, next = m_page + 1] { return load(next, next); });
}

Task<> ListLogicBase::load(int page, int last)
{
    const int run = ++m_run;
    Fetched fetched;
    std::exception_ptr fault;
    try {
        fetched = co_await fetch(page, last);
    } catch (...) {
        fault = std::current_exception();
    }
    if (run != m_run || closed()) // a newer load took over, or nobody looks any more
        co_return;

    if (fault) {
        page == 1 ? setHeader(Failed) : setFooter(MoreFailed);
        try {
            std::rethrow_exception(fault);
        } catch (const std::exception& error) {
            logException(error);
            showErrorToast(error);
        }
    } else if (page == 1) {
        fetched.publish(true);
        m_page = fetched.page;
        setHeader(fetched.count ? Completed : HeaderIdle);
        if (firstPageEnds(fetched.count))
            setFooter(NoMore);
        else if (fetched.count >= fullPage() || m_footer != NoMore)
            setFooter(MoreIdle);
    } else {
        if (fetched.count) {
            fetched.publish(false);
            m_page = page;
        }
        setFooter(fetched.count >= fullPage() ? MoreIdle : NoMore);
    }
    // A full page of which nothing is shown: what the user waits for may be on the next one.
    if (!fault && !fetched.shows && fetched.count >= fullPage()) {
        const int next = fetched.page + 1;
        co_await load(next, next);
        co_return;
    }
    setStatus(rowsObject()->count() ? Success : fault ? Error : Empty);
}

void ListLogicBase::setHeader(Header header)
{
    m_headerEnd.stop();
    if (header == Completed || header == Failed)
        m_headerEnd = app().clock.after(headerResultShown, [this] { setHeader(HeaderIdle); });
    if (std::exchange(m_header, header) != header)
        emit headerChanged();
}

void ListLogicBase::setFooter(Footer footer)
{
    if (std::exchange(m_footer, footer) != footer)
        emit footerChanged();
}

} // namespace portal

#include "portal/launcher/file_worker.h"

#include "common/stop.h"

#include <QThreadPool>

namespace portal {

void RunControl::cancel() const
{
    m_files.request_stop();
    m_network.cancel("the start was left");
}

void RunControl::goOnOrThrow() const
{
    if (cancelled())
        throw HttpError(HttpErrorKind::Cancel, m_network.reason());
}

void detail::runOnWorker(std::function<void()> job, std::stop_token stop)
{
    static QThreadPool* const worker = [] {
        auto* pool = new QThreadPool(qApp);
        pool->setMaxThreadCount(1);
        return pool;
    }();
    worker->start([job = std::move(job), stop] {
        common::HeedStop(stop);
        job();
        common::HeedStop({});
    });
}

} // namespace portal

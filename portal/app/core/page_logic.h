// A page's controller. Its steps may run on after the page closed; it lives until the last of them ends.
#pragma once

#include "portal/app/core/task.h"

#include <QObject>

namespace portal {

class PageLogic : public QObject, public std::enable_shared_from_this<PageLogic> {
    Q_OBJECT
public:
    // The page is shown for the first time.
    virtual void onReady() = 0;

protected:
    template <class Step>
    void spawn(Step step)
    {
        portal::spawn(shared_from_this(), std::move(step));
    }
};

} // namespace portal

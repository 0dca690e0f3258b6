// Registers the account holder's true name and identity card, which games and some services need.
#pragma once

#include "portal/app/core/router.h"

namespace portal {

class RealNameAuthLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool busy READ busy NOTIFY busyChanged)
public:
    bool busy() const { return m_busy; }
    Q_INVOKABLE void submit(const QString& trueName, const QString& idCard);

signals:
    void busyChanged();

private:
    Task<> ask(QString trueName, QString idCard);
    void setBusy(bool busy);

    bool m_busy = false;
};

} // namespace portal

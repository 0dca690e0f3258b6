// The banners over the lists of played games and on the user's own page.
#pragma once

#include "portal/app/core/page_logic.h"

namespace portal {

class BannerLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList pictures READ pictures NOTIFY changed) // none: there is no strip
    Q_PROPERTY(int interval READ interval NOTIFY changed)         // ms
public:
    void onInit() override;

    QStringList pictures() const;
    int interval() const;

    Q_INVOKABLE void choose(int index);

signals:
    void changed();
};

} // namespace portal

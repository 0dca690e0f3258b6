// What pages with a form have in common: one submission at a time under the loading cover, and pictures that go with
// it. A failure is told, and the form keeps everything.
#pragma once

#include "portal/app/core/page_logic.h"

#include <QImage>

namespace portal {

// Pictures from the album, as a row of thumbnails. None may be larger than 2 MiB.
class PictureRow : public QObject, public std::enable_shared_from_this<PictureRow> {
    Q_OBJECT
    Q_PROPERTY(QVariantList thumbnails READ thumbnails NOTIFY changed)
    Q_PROPERTY(int most READ most CONSTANT)
public:
    explicit PictureRow(int most);

    // Adds what the user chooses while there is room; a single picture makes room for the next.
    Q_INVOKABLE void pick();
    Q_INVOKABLE void remove(int index);

    QVariantList thumbnails() const { return m_thumbnails; }
    int most() const { return m_most; }
    const QList<QByteArray>& files() const { return m_files; }

signals:
    void changed();

private:
    Task<> choose();

    const int m_most;
    bool m_isPicking = false;
    QList<QByteArray> m_files;
    QVariantList m_thumbnails;
};

class FormPageLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(bool busy READ busy NOTIFY busyChanged)
public:
    bool busy() const { return m_busy; }

signals:
    void busyChanged();

protected:
    // Where a failure is told.
    enum Telling { AtBottom, Centred };
    template <class Step>
    void submit(Step step, Telling telling = AtBottom)
    {
        if (!m_busy)
            spawn([this, step, telling] { return run(step, telling); });
    }

private:
    Task<> run(std::function<Task<>()> step, Telling telling);
    void setBusy(bool busy);

    bool m_busy = false;
};

} // namespace portal

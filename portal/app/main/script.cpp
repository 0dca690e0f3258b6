#include "portal/app/main/script.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/main/shell.h"

#include <QCoreApplication>
#include <QDebug>
#include <QFile>
#include <QMouseEvent>
#include <QMutex>

#include <cstdio>

namespace portal {
namespace {

QMutex logLock;
QStringList logLines;
QtMessageHandler usualHandler = nullptr;

void keepLine(QtMsgType type, const QMessageLogContext& context, const QString& text)
{
    {
        const QMutexLocker locked(&logLock);
        logLines += text;
    }
    usualHandler(type, context, text);
}

bool hasLogged(const QString& text)
{
    const QMutexLocker locked(&logLock);
    return !logLines.filter(text).isEmpty();
}

class Player {
public:
    Player(Shell& shell, const QString& captures) : m_shell(shell), m_captures(captures) {}

    // Throws a Failure that says what went wrong.
    Task<> play(QString line)
    {
        const QString step = line.section(' ', 0, 0), rest = line.section(' ', 1);
        if (step == "pause")
            co_await pause(rest);
        else if (step == "wait" || step == "gone" || step == "wait-log")
            co_await until(step, rest);
        else
            act(step, rest);
    }

private:
    void act(const QString& step, const QString& rest)
    {
        const QString first = rest.section(' ', 0, 0), second = rest.section(' ', 1);
        if (step == "tap")
            tap(needed(rest));
        else if (step == "type")
            type(needed(first), second);
        else if (step == "back")
            m_shell.router->back();
        else if (step == "web")
            QMetaObject::invokeMethod(&needed("webView"), "runJavaScript", Q_ARG(QString, rest));
        else if (step == "open")
            m_shell.router->open(rest);
        else if (step == "expect" && needed(first).property("text").toString() != second)
            throw Failure(first + " says \"" + needed(first).property("text").toString() + "\"");
        else if (step == "capture" && !m_shell.window.grabWindow().save(m_captures + '/' + rest))
            throw Failure("can't write " + rest);
        else if (step != "expect" && step != "capture")
            throw Failure("nobody knows this step");
    }
    QQuickItem* find(const QString& name) const { return findShown(m_shell.window, name); }
    QQuickItem& needed(const QString& name) const
    {
        if (QQuickItem* const found = find(name))
            return *found;
        throw Failure("nothing shown is named " + name);
    }
    void tap(QQuickItem& item)
    {
        const QPointF place = bringIntoSight(item);
        for (const auto& [kind, held] : {std::pair(QEvent::MouseButtonPress, Qt::LeftButton),
                                         std::pair(QEvent::MouseButtonRelease, Qt::NoButton)}) {
            QMouseEvent event(kind, place, place, Qt::LeftButton, held, Qt::NoModifier);
            QCoreApplication::sendEvent(&m_shell.window, &event);
        }
    }
    static void type(QQuickItem& field, const QString& text)
    {
        field.setProperty("text", text);
        QMetaObject::invokeMethod(&field, "edited");
    }
    static Task<> pause(QString seconds)
    {
        const int ms = int(seconds.toDouble() * 1000);
        co_await app().clock.pause(ms);
    }
    bool isSo(const QString& step, const QString& what) const
    {
        return step == "wait-log" ? hasLogged(what) : (find(what) != nullptr) == (step == "wait");
    }
    Task<> until(QString step, QString what)
    {
        constexpr int patience = 120000, stepMs = 50, restSteps = 8;
        const qint64 end = app().clock.ticks() + patience;
        while (!isSo(step, what)) {
            if (app().clock.ticks() > end)
                throw Failure("that didn't happen");
            co_await app().clock.pause(stepMs);
        }
        for (int i = 0; step == "wait" && i < restSteps; ++i) // pages and dialogs move in, frame by frame
            co_await app().clock.pause(stepMs);
    }

    Shell& m_shell;
    const QString m_captures;
};

} // namespace

Task<> playScript(Shell& shell, QString file, QString captures, int& code)
{
    code = 1;
    usualHandler = qInstallMessageHandler(keepLine);
    ensureDirectory(captures);
    QFile source(file);
    if (!source.open(QFile::ReadOnly))
        qCritical("tavenport: can't read %s", qUtf8Printable(file));
    const QStringList lines = QString::fromUtf8(source.readAll()).split('\n');
    Player player(shell, captures);
    int number = 0;
    QString fault = source.isOpen() ? QString() : "no script";
    for (const QString& written : lines) {
        const QString line = written.trimmed();
        ++number;
        if (line.isEmpty() || line.startsWith('#'))
            continue;
        if (line == "quit" || !fault.isEmpty())
            break;
        try {
            co_await player.play(line);
        } catch (const std::exception& error) {
            const bool isLeft = shell.context.clock.isClosed(); // and the window is gone: who draws it now dies
            fault = isLeft ? QString("the app was closed") : QString::fromUtf8(error.what());
            qCritical("%s:%d: %s: %s", qUtf8Printable(file), number, qUtf8Printable(line), qUtf8Printable(fault));
            if (!isLeft)
                shell.window.grabWindow().save(captures + "/fault.png");
        }
    }
    if (fault.isEmpty())
        code = 0;
    QCoreApplication::quit();
}

QQuickItem* findShown(const QQuickWindow& window, const QString& name)
{
    const auto isBeside = [&](const QQuickItem* item) { // on a page that was swiped away
        const QRectF place = item->mapRectToScene(item->boundingRect());
        return place.width() > 0 && (place.right() <= 0 || place.left() >= window.width());
    };
    const std::function<QQuickItem*(QQuickItem*)> search = [&](QQuickItem* item) -> QQuickItem* {
        if (!item->isVisible())
            return nullptr;
        if (item->objectName() == name && !isBeside(item))
            return item;
        QList<QQuickItem*> children = item->childItems();
        std::ranges::stable_sort(children, {}, &QQuickItem::z);
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (QQuickItem* found = search(*child))
                return found;
        return nullptr;
    };
    return search(window.contentItem());
}

QPointF bringIntoSight(QQuickItem& item)
{
    for (QQuickItem* box = &item; box; box = box->parentItem())
        box->ensurePolished(); // rows that are newer than the last frame all lie in the first one's place
    for (QQuickItem* view = item.parentItem(); view; view = view->parentItem()) {
        if (!view->inherits("QQuickFlickable"))
            continue;
        const double top = item.mapToItem(view, QPointF(0, 0)).y();
        const double below = top + item.height() - view->height();
        if (top < 0 || below > 0)
            view->setProperty("contentY", view->property("contentY").toDouble() + (top < 0 ? top : below));
    }
    return item.mapToScene(QPointF(item.width() / 2, item.height() / 2));
}

} // namespace portal

// A video from the network. Its picture can move from one view to another while it plays.
#pragma once

#include <QObject>
#include <QUrl>

#include <functional>
#include <memory>

namespace portal {

class VideoPlayer : public QObject {
    Q_OBJECT
    Q_PROPERTY(double duration READ duration NOTIFY changed) // milliseconds; 0 until it is known
    Q_PROPERTY(double position READ position NOTIFY moved)
    Q_PROPERTY(bool playing READ playing NOTIFY changed)
    Q_PROPERTY(bool ready READ ready NOTIFY changed)
    Q_PROPERTY(bool ended READ ended NOTIFY changed)
    Q_PROPERTY(bool failed READ failed NOTIFY changed)
    Q_PROPERTY(bool hasPicture READ hasPicture CONSTANT)
public:
    virtual double duration() const = 0;
    virtual double position() const = 0;
    virtual bool playing() const = 0;
    virtual bool ready() const = 0;
    virtual bool ended() const = 0;
    virtual bool failed() const = 0;
    virtual bool hasPicture() const { return true; }

    Q_INVOKABLE virtual void play() = 0; // from the start, once it has ended
    Q_INVOKABLE virtual void pause() = 0;
    Q_INVOKABLE virtual void seek(double milliseconds) = 0;
    virtual void setMuted(bool muted) = 0;
    // The VideoOutput that shows it from now on.
    Q_INVOKABLE virtual void showOn(QObject* output) = 0;

    // Makes all players. Tests put in their own.
    static std::function<std::shared_ptr<VideoPlayer>(const QUrl& address)> make;

signals:
    void changed();
    void moved();
};

} // namespace portal

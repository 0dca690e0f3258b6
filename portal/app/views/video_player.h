// A video from the network. Any number of views may show its picture.
#pragma once

#include <QImage>
#include <QObject>
#include <QPointer>
#include <QQuickPaintedItem>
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
    Q_PROPERTY(QString fault READ fault NOTIFY changed)    // why it can't be shown; "" while it can
    Q_PROPERTY(double arrived READ arrived NOTIFY changed) // the share that was fetched, from 0 to 1
public:
    virtual double duration() const = 0;
    virtual double position() const = 0;
    virtual bool playing() const = 0;
    virtual bool ready() const = 0;
    virtual bool ended() const = 0;
    virtual QString fault() const = 0;
    virtual double arrived() const = 0;

    virtual void play() = 0; // from the start, once it has ended
    virtual void pause() = 0;
    virtual void seek(double milliseconds) = 0;
    virtual void setMuted(bool muted) = 0;

    const QImage& picture() const { return m_picture; }

    // Makes all players. Tests put in their own.
    static std::function<std::shared_ptr<VideoPlayer>(const QUrl& address)> make;

signals:
    void changed();
    void moved();
    void painted(); // another picture

protected:
    void show(const QImage& picture);

private:
    QImage m_picture;
};

// Shows the whole picture, as large as fits.
class VideoPicture : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(portal::VideoPlayer* player READ player WRITE setPlayer NOTIFY playerChanged)
public:
    VideoPlayer* player() const { return m_player; }
    void setPlayer(VideoPlayer* player);
    void paint(QPainter* painter) override;

signals:
    void playerChanged();

private:
    QPointer<VideoPlayer> m_player;
};

} // namespace portal
